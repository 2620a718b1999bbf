/*
 * Opens the level-up dialog in the lobby and checks which rewards it claims and which feature it
 * names. The claim and hide callbacks append to one string, told, in the order they run, so a
 * single comparison covers both the rewards and the sequence. ShowLevel brings the dialog to its
 * prompt, then TapAway dismisses it and empties the string, so the two are called in turn.
 */
#include "lobby/level_up/level_up_dialog.h"

#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

class LevelUpDialogTest : public GameStage {
 protected:
  LevelUpDialogTest() {
    clock->SetFrameMicros(50'000);
    StartInLobby();
  }
  // Shows the new level, with taps that come too early, until the dialog asks for a tap.
  void ShowLevel(int level) {
    const auto claim = [this] {
      for (const auto& reward : GameData::UserClaimedRewards())
        told += EnumName(reward->rewardType) + std::to_string(reward->rewardValue) + " ";
      told += "claimed ";
    };
    DialogManager::Instance()->Show<LevelUpDialog>(
        LevelUpDialog::ConstructParameters(claim, DataManager::Instance()->GetLevelUpDataByLevel(level)), [this] { told += "hidden"; });
    WaitFor("LevelUpDialog/Level");
    // The dialog opens with the old number: ShowLevel(3) first finds 2, and 3 once the prompt is
    // there.
    EXPECT_EQ(TextOf("LevelUpDialog/Number"), std::to_string(level - 1));
    TapAt({540, 960});
    WaitFor("LevelUpDialog/Prompt");
    EXPECT_EQ(TextOf("LevelUpDialog/Number"), std::to_string(level));
  }
  // The comma makes the tap run first. Its callbacks fill told, which is then returned and left
  // empty for the next level.
  std::string TapAway() { return TapAt({540, 960}), std::exchange(told, ""); }

  std::string told;
};

TEST_F(LevelUpDialogTest, HandsOverTheChestsOfTheLevelBeforeMergedByKind) {
  DataList<ChestData>& chests = DataManager::Instance()->GetLevelUpDataByLevel(2)->chests;
  const auto own = chests.front();
  chests.push_back(own->Duplicate());
  // This puts the same reward object into two chests. Its 290 coins count twice, 290 + 290 = 580,
  // and the check of 290 further down shows that the sum wasn't written into the shared record.
  chests.back()->fixedRewards = {own->fixedRewards[0]};
  chests.back()->additionalRewards = {own->fixedRewards[2], DataManager::Instance()->GetLevelUpDataByLevel(3)->chests[0]->fixedRewards[2]};
  ShowLevel(3);
  EXPECT_EQ(Find("LevelUpDialog/Items")->Children().size(), 6U);
  EXPECT_EQ(told, "");
  EXPECT_EQ(TapAway(), "Coin580 Gem3 Collection4 Collection2 claimed hidden");
  EXPECT_EQ(own->fixedRewards[0]->rewardValue, 290);

  ShowLevel(2);  // the first level has no chest
  EXPECT_FALSE(IsShown("LevelUpDialog/Items"));
  EXPECT_EQ(TapAway(), "claimed hidden");
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(LevelUpDialogTest, NamesTheFeatureThatTheLevelOpens) {
  const auto stake = Config().feeMultipliersData.back();
  stake->visibleUnlock = true;
  stake->unlockLevel = 40;
  const std::pair<int, const char*> levels[] = {
      {2, "New Mode: Classic Mode"}, {5, "New Tropical Adventure: Tropical Adventure"}, {39, ""}, {40, "New Multiplier: Multiplier"}};
  for (const auto& [level, named] : levels) {
    ShowLevel(level);
    // An empty string stands for a hidden feature panel, as expected at level 39, one short of the
    // stake's unlock level.
    EXPECT_EQ(IsShown("LevelUpDialog/Feature") ? TextOf("LevelUpDialog/Kind") + ": " + TextOf("LevelUpDialog/Name") : "", named);
    TapAway();
  }
}

}  // namespace
}  // namespace ludo
