/*
 * Starts real matches from the lobby and checks how the things around the board share the screen
 * with it: who gets the taps, what lies in front, and what stays visible when the window, the
 * notch or a banner changes. Positions are compared in screen pixels with y growing upwards. The
 * tests wait for a widget or a condition before they measure, because the match scene takes time
 * to build.
 */
#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "core/ui/popup_manager.h"
#include "data/enums/game_types.h"
#include "data/records/config_data.h"
#include "match/controller/game_controller.h"
#include "match_ui/hints/in_game_hint_popup.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/device/input.h"
#include "platform/device/screen.h"
#include "platform/scene/camera.h"
#include "services/ads/ads_manager.h"
#include "support/game_stage.h"
#include "support/match_setup.h"

namespace ludo {
namespace {

// What stands around the board, in the real match scene.
class MatchDisplayTest : public GameStage {
 protected:
  // Fetched anew on each call, since some tests play several matches and must not keep the
  // controller of an earlier one.
  static GameViewController& View() { return *GameViewController::Instance(); }
  bool BoardTakesTaps() {
    // The game only looks again at what lies under the pointer when the pointer has moved.
    for (const float x : {539.0F, 540.0F}) {
      Input::FeedMove({x, 960});
      Frames();
    }
    return View().AllowWorldTouches();
  }
  Rect BoundsOf(const std::string& widget) { return Find(widget)->Rect().BoundsIn(Camera::View()); }
};

TEST_F(MatchDisplayTest, TheRulesAndDialogsKeepTapsFromTheBoardWhileTheyAreOpen) {
  StartInLobby({.level = 5});
  StartMatch();
  ASSERT_TRUE(WaitFor("Mode/Info"));
  // The board may still be covered just after the start, so the rounds begin only when it is free.
  ASSERT_TRUE(WaitUntil([&] { return BoardTakesTaps(); }, 10, "a free board"));
  const auto areRulesOpen = [] { return PopupManager::Instance()->Get<InGameHintPopUp>(0)->IsOpen(); };
  // The second round shows that the rules can be opened again after they were closed, and that the
  // board is really released each time.
  for (int round = 0; round < 2; round++) {
    Tap("Mode/Info");
    Wait(0.4);
    EXPECT_TRUE(areRulesOpen());
    EXPECT_FALSE(BoardTakesTaps());
    // Taps the place of the button rather than the widget, whatever lies over it now. This tap
    // closes the rules.
    TapAt(BoundsOf("Mode/Info").Center());
    Wait(1.2);
    EXPECT_FALSE(areRulesOpen());
    EXPECT_TRUE(BoardTakesTaps());
  }
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters("", "", "Ok", nullptr));
  // Asked directly, because BoardTakesTaps would run frames and so give the dimming time to
  // appear.
  EXPECT_FALSE(View().AllowWorldTouches()) << "before its dimming is under the finger";
}

TEST_F(MatchDisplayTest, WhatFliesOverTheBoardPassesBehindTheDialogs) {
  StartInLobby({.level = 5});
  StartMatch();
  ASSERT_TRUE(WaitFor("Mode/Info"));
  const auto layers = Find("Effects")->Parent()->Children();
  // Looks for the first layer that contains a dialog. Effects must stand before it among the
  // children of their common parent.
  const auto dialogs = std::ranges::find_if(layers, [](SceneObject* layer) { return layer->GetInChildren<ADialog>(true) != nullptr; });
  EXPECT_TRUE(std::find(layers.begin(), dialogs, Find("Effects")) != dialogs);
}

TEST_F(MatchDisplayTest, TheFacesRollOnlyWhileItIsOpenWhoPlays) {
  for (const EGameType type : {EGameType::Multiplayer, EGameType::MultiplayerWithFriends}) {
    StartInLobby({.level = 5});
    StartMatch({.gameType = type});
    ASSERT_TRUE(WaitUntil([] { return !View().PlayerPanels().empty(); }));
    EXPECT_FALSE(View().PlayerPanels()[0]->playerAvatarScrollContiner->IsActive());
    // The other seat's faces roll while opponents are being searched for. With friends it is known
    // who plays, so nothing rolls.
    EXPECT_EQ(View().PlayerPanels()[1]->playerAvatarScrollContiner->IsActive(), type != EGameType::MultiplayerWithFriends);
    // Ends the match so that the next game type can start from the lobby.
    End(Ending::Quit);
  }
}

TEST_F(MatchDisplayTest, TheBoardFollowsTheShapeOfTheWindow) {
  StartInLobby({.level = 5});
  StartMatch();
  ASSERT_TRUE(WaitFor("Mode/Info"));
  // The last size is 1080 x 1920, so the board must also find its way back from a wider shape.
  for (const Vec2 size : {Vec2{960, 1920}, {1080, 2340}, {1536, 2048}, {1080, 1920}}) {
    SCOPED_TRACE(std::to_string(static_cast<int>(size.x)) + " x " + std::to_string(static_cast<int>(size.y)));
    Screen::Set(size);
    Frames(3);
    // Read again for each window. The board is centred at x = 0, so its sides lie at minus and
    // plus half its size.
    const float edge = GameController::Instance()->Board()->BoardSize() / 2;
    EXPECT_GE(Camera::WorldToScreen({-edge, 0}).x, 0);
    EXPECT_LE(Camera::WorldToScreen({edge, 0}).x, size.x);
    for (const auto& panel : View().PlayerPanels()) {
      const Rect face = panel->playerAvatar->Object().Rect().BoundsIn(Camera::View());
      EXPECT_TRUE(face.x >= 0 && face.Max().x <= size.x && face.y >= 0 && face.Max().y <= size.y);
    }
  }
}

// The board makes way for the banner, and the search goes with it.
TEST_F(MatchDisplayTest, TheSearchLeavesTheNamesOfTheSeatsVisible) {
  for (const bool hasBanner : {false, true}) {
    // The number of finished matches decides about the banner: with 8 there is one, with 5 there
    // is none.
    StartInLobby({.level = 5, .finishedMatches = hasBanner ? 8 : 5});
    StartMatch({.gameType = EGameType::Multiplayer});
    // Being shown isn't enough: the header must also have come within 5 pixels of the middle, or
    // it would be measured on its way.
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Header") && std::abs(BoundsOf("Header").Center().x - Screen::Size().x / 2) < 5; }));
    for (const float notch : {0.0F, 120.0F}) {
      SCOPED_TRACE((hasBanner ? "with a banner and a notch of " : "with a notch of ") + std::to_string(notch));
      // Cuts the notch off the top: with 120 the safe area ends at 1800 of 1920.
      Screen::SetSafeArea({0, 0, 1080, 1920 - notch});
      Frames(2);
      for (const auto& panel : View().PlayerPanels()) {
        const Rect name = panel->playerStateIndicator->Object().Rect().BoundsIn(Camera::View()), header = BoundsOf("Header");
        // The name must lie entirely above or entirely below the header; sharing even one line of
        // pixels fails.
        EXPECT_TRUE(name.y > header.Max().y || name.Max().y < header.y);
      }
    }
    End(Ending::Quit);
  }
}

TEST_F(MatchDisplayTest, ABannerBelowLeavesTheButtonsAtTheEndFree) {
  StartInLobby({.level = 5, .finishedMatches = 8});
  // Set before the match starts, so that the scene is laid out with the banner at the bottom.
  Config().isBannerOnTop = false;
  VideoAdService::Instance()->Init({{"applovin_enabled", true}}, "", {.Area = EBannerArea::BottomCenter},
                                   {AdsManager::Instance(), &AdsManager::OnBannerLoadedHandler});
  StartMatch();
  ASSERT_TRUE(WaitFor("PlaceholderBanner"));
  // The test doesn't open these dialogs. It measures where their buttons lie: the lower edge must
  // be above the top of the banner.
  for (const std::string dialog : {"GameFinishDialog", "ChestRewardOpenDialog"})
    EXPECT_GT(BoundsOf(dialog + "/EndButtons").y, BoundsOf("PlaceholderBanner/Banner").Max().y) << dialog;
}

}  // namespace
}  // namespace ludo
