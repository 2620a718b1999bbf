/*
 * Plays the landing animations of a die and reads which effects are switched on by the launcher
 * that sits on the same object as the skeleton. The tests don't call the launcher: they set an
 * animation or raise a dice event, then look at the three effect objects.
 */
#include <gtest/gtest.h>

#include "core/managers/gameplay_events_manager.h"
#include "match_ui/dice/dice_fx_launcher.h"
#include "match_ui/dice/dice_look.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class DiceFXTest : public AppTest {
 protected:
  // Rolls the die and names the effects that show when it has landed.
  std::string Roll(int value) {
    die.Get()->SetAnimation("to" + std::to_string(value), false);
    Wait(0.5);
    std::string shown;
    if (effects.fXDust->IsActiveSelf()) shown += "dust ";
    if (effects.fXRollingSix->IsActiveSelf()) shown += "six ";
    if (effects.fXRollingThirdSix->IsActiveSelf()) shown += "third six ";
    Wait(1.2);
    EXPECT_FALSE(effects.fXDust->IsActiveSelf() || effects.fXRollingSix->IsActiveSelf() || effects.fXRollingThirdSix->IsActiveSelf());
    return shown;
  }

  // The order of these members matters: the skeleton is taken from the item, and the launcher from
  // the skeleton's object.
  DiceItem& item = BuildDie(Canvas::New(Scenes::Root()).Object(), 100);
  Ref<Skeleton> die = item.diceSpineImage;
  DiceFXLauncher& effects = *die->Object().Get<DiceFXLauncher>();
};

TEST_F(DiceFXTest, ASixBurstsAndAThirdOneInRed) {
  Frames(1);
  EXPECT_EQ(Roll(3), "dust ");
  EXPECT_EQ(Roll(6), "dust six ");
  // The flag true makes the next six count as the third one. That roll uses it up, so the six
  // after it bursts normally again.
  GameplayEventsManager::Instance()->TriggerEvent(DiceResultGameplayEvent({6}, 0, true));
  EXPECT_EQ(Roll(6), "dust third six ");
  EXPECT_EQ(Roll(6), "dust six ");
}

}  // namespace
}  // namespace ludo
