#include "support/tapping_player.h"

#include <algorithm>

#include "core/ui/system_sheet.h"
#include "match/board/token.h"
#include "match/board/token_holder.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"

namespace ludo {
namespace {

// The buttons that a match can show to the player, the most urgent first.
constexpr std::pair<const char*, const char*> Offers[] = {{"ad", "CollectAdReward"},
                                                          {"bonus card", "AdIcon"},
                                                          {"chest", "ChestRewardOpenDialog/ContinueCTA"},
                                                          {"chest", "ChestRewardOpenDialog/Continue"},
                                                          {"result", "GameFinishDialog/ContinueCTA"},
                                                          {"result", "GameFinishDialog/Continue"},
                                                          {"value", "DiceChoosePopup/Choice"},
                                                          {"reroll", "PlayerPanels/Reroll/Button"},
                                                          {"die", "PlayerPanels/OwnDice/Tray"}};

}  // namespace

std::string TappingPlayer::TapOffer() {
  if (Scenes::Find<SystemSheet>() && !app.IsShown("CollectAdReward")) return "";  // an ad is running
  if (app.IsShown("EstimatedTimeDialog/Container")) return "";                    // still covers the board when the first turn begins
  for (const auto& [kind, widget] : Offers) {
    if (!app.IsShown(widget)) continue;
    const Button* button = app.Find(widget)->GetInParents<Button>();
    const bool isWanted =
        std::string_view(kind) == "reroll" ? taps[kind] < rerolls : std::string_view(kind) != "bonus card" || takesBonusCards;
    if (!button || !button->IsInteractable() || !isWanted) continue;
    app.Tap(widget);
    return kind;
  }
  return TapToken() ? "token" : "";
}

// Taps the token to which the hint points, if there is one.
bool TappingPlayer::TapToken() {
  // Aims at the figure, because a figure in the row below can cover the middle of the place.
  const auto middle = [](const TokenHolder* place) {
    const Token* figure = place->Tokens.empty() ? nullptr : place->Tokens.back().Get();
    const Vec2 foot = place->Object().Position(), point = figure ? figure->GetPositionForPointing() : foot;
    return place->TakesTapAt(point) ? point : foot;
  };
  std::vector<TokenHolder*> places = Scenes::Root().GetAllInChildren<TokenHolder>(false);
  std::erase_if(places, [&](TokenHolder* place) { return !place->TakesTapAt(middle(place)); });
  if (places.empty()) return false;
  TokenHolder* chosen = places.back();
  if (app.IsShown("BoardBubbleHintPopUp/Container")) {
    const Vec2 hint = app.Find("BoardBubbleHintPopUp/Container")->Position();
    chosen = *std::ranges::min_element(places, {}, [&](TokenHolder* place) { return Distance(middle(place), hint); });
  }
  const Vec2 point = middle(chosen);
  Input::FeedPress(Camera::WorldToScreen(point));
  Input::FeedRelease(Camera::WorldToScreen(point));
  // With long frames, the game may already be waiting for the next move in the third frame.
  bool hasReacted = false;
  for (int frame = 0; frame < 3; frame++) {
    app.Frames();
    hasReacted |= !chosen->TakesTapAt(point) || app.IsShown("DiceChoosePopup/Choice");
  }
  EXPECT_TRUE(hasReacted) << "the token doesn't react";
  return true;
}

bool TappingPlayer::PlayUntil(const std::string& kind) {
  const int before = taps[kind];
  return PlayUntil([&] { return taps[kind] > before; });
}

bool TappingPlayer::PlayToLobby() {
  return PlayUntil([] { return Scenes::ActiveName() == "MainScreen"; });
}

bool TappingPlayer::PlayUntil(const std::function<bool()>& condition) {
  int repeats = 0;
  std::string last;
  for (double idle = 0; idle < 300 && repeats < 100; idle += 0.3) {
    app.Wait(0.3);
    if (condition()) return true;
    EXPECT_FALSE(app.IsShown("TakeOver")) << "the seat plays by itself";
    const std::string tapped = TapOffer();
    if (tapped.empty()) continue;
    idle = 0;
    repeats = std::exchange(last, tapped) == tapped ? repeats + 1 : 0;
    taps[tapped]++;
    if (condition()) return true;
  }
  ADD_FAILURE() << "the match doesn't go on; the last tap was: " << last;
  return false;
}

}  // namespace ludo
