/*
 * Looks up tutorial targets by key in a running match and checks that each key leads to the right
 * object. The test plays to a step where the dice show a six, then opens the dice popup itself and
 * restricts touches to one of its dice.
 */
#include "core/ui/popup_manager.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/hud/player_panel_base.h"
#include "platform/scene/camera.h"
#include "support/game_stage.h"
#include "support/tutorial_player.h"
#include "tutorial/tutorial_config.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

using TutorialTargets = GameStage;

// No packaged script uses these keys. So the tests that play the scripts don't show whether they can be found.
TEST_F(TutorialTargets, TheMatchOffersItsDiceAndItsReroll) {
  Start();
  ASSERT_TRUE(TutorialPlayer(*this).PlayToStep("aSix"));
  const auto target = [](const std::string& key) { return TutorialConfig::Instance()->FindTarget(key).object; };
  ASSERT_TRUE(target("DiceResult_6"));
  EXPECT_TRUE(target("DiceResult_6")->IsActive());
  // Only the result that was rolled can be found. The key of another number gives null.
  EXPECT_FALSE(target("DiceResult_5"));
  ASSERT_TRUE(target("Reroll"));
  EXPECT_EQ(target("Reroll")->GetInParents<PlayerPanelBase>(), target("RollDice")->GetInParents<PlayerPanelBase>()) << "it is the user's";

  int chosen = 0;
  // Offers 3 and 6, so that there is one die to restrict touches to and one that must ignore them.
  PopupManager::Instance()->Show<DiceChoosePopup>(DiceChoosePopup::ConstructParameters(
      {}, colors::White, nullptr, {3, 6}, [&](int value) { chosen = value; }, false, -1));
  Wait(0.4);
  ASSERT_TRUE(target("Dice_3") && target("Dice_6"));
  TutorialManager::Instance()->RestrictTouchesToUIObject(*target("Dice_6"));
  // Both dice are tapped, the 3 first, but just the 6 may report its value.
  for (const char* key : {"Dice_3", "Dice_6"}) TapAt(Camera::WorldToScreen(target(key)->Position()));
  EXPECT_EQ(chosen, 6);
  EXPECT_EQ(errors, std::vector<std::string>{});
}

}  // namespace
}  // namespace ludo
