#include <algorithm>
#include <map>

#include "app/app_start.h"
#include "match/board/token_holder.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// What the interface can offer to a player, the most pressing first.
constexpr std::pair<const char*, const char*> Offers[] = {{"bonus card", "AdIcon"},
                                                          {"chest", "ChestRewardOpenDialog/ContinueCTA"},
                                                          {"chest", "ChestRewardOpenDialog/Continue"},
                                                          {"result", "GameFinishDialog/ContinueCTA"},
                                                          {"result", "GameFinishDialog/Continue"},
                                                          {"value", "DiceChoosePopup/Choice"},
                                                          {"reroll", "PlayerPanels/Reroll/Button"},
                                                          {"die", "PlayerPanels/OwnDice/Tray"}};

struct TappedKind {
  const char* gameMode;
  int playersCount;
  bool hasTwoDice;
};

// The game as it starts for a player who knows of it only what the screen shows and does nothing but tap.
class TappedMatchTest : public AppTest, public testing::WithParamInterface<TappedKind> {
 protected:
  // Taps one thing that is offered and says what it was; nothing when there is none.
  std::string TapOffer() {
    for (const auto& [kind, widget] : Offers) {
      if (!IsShown(widget)) continue;
      const Button* button = Find(widget)->GetInParents<Button>();
      const bool isWanted = std::string_view(kind) != "reroll" || taps[kind] < 3;  // the price doubles
      if (!button || !button->IsInteractable() || !isWanted) continue;
      Tap(widget);
      return kind;
    }
    return TapToken() ? "token" : "";
  }
  // Follows the hint, if there is one.
  bool TapToken() {
    const auto middle = [](const TokenHolder* place) { return place->Object().Position(); };
    std::vector<TokenHolder*> places = Scenes::Root().GetAllInChildren<TokenHolder>(false);
    std::erase_if(places, [&](TokenHolder* place) { return !place->TakesTapAt(middle(place)); });
    if (places.empty()) return false;
    TokenHolder* chosen = places.back();
    if (IsShown("BoardBubbleHintPopUp/Container")) {
      const Vec2 hint = Find("BoardBubbleHintPopUp/Container")->Position();
      chosen = *std::ranges::min_element(places, {}, [&](TokenHolder* place) { return Distance(middle(place), hint); });
    }
    TapAt(Camera::WorldToScreen(middle(chosen)));
    EXPECT_TRUE(!chosen->TakesTapAt(middle(chosen)) || IsShown("DiceChoosePopup/Choice")) << "the token doesn't react";
    return true;
  }
  // Plays until something of this kind has been tapped.
  bool PlayUntil(const std::string& wanted) {
    for (double idle = 0; idle < 300; idle += 0.3) {
      Wait(0.3);
      EXPECT_FALSE(IsShown("TakeOver")) << "the seat plays by itself";
      const std::string tapped = TapOffer();
      if (tapped.empty()) continue;
      idle = 0;
      taps[tapped]++;
      if (tapped == wanted) return true;
    }
    ADD_FAILURE() << "nothing to tap for minutes; waited for: " << wanted;
    return false;
  }

  std::map<std::string, int> taps;
};

TEST_P(TappedMatchTest, IsPlayedFromTheFirstRollToTheChestAndIntoTheNextMatch) {
  Random::Seed(1);
  PreferenceManager::SetPlayedMatchesCount(10);
  StartApp({.gameMode = GetParam().gameMode, .playersCount = GetParam().playersCount});
  // Only winners get a chest, the others just the next match.
  ASSERT_TRUE(PlayUntil("chest"));
  ASSERT_TRUE(PlayUntil("die"));
  for (const char* kind : {"die", "token", "reroll", "result", "bonus card"}) EXPECT_GT(taps[kind], 0) << kind;
  EXPECT_EQ(taps["value"] > 0, GetParam().hasTwoDice);
  EXPECT_EQ(errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Modes, TappedMatchTest,
                         testing::Values(TappedKind{"Quick", 4, false}, TappedKind{"Classic", 2, false}, TappedKind{"Zumvek", 4, true}),
                         [](const auto& info) { return std::string(info.param.gameMode); });

}  // namespace
}  // namespace ludo
