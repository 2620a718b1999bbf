/*
 * Checks the rules that configuration and user records keep: which objects they point to, what
 * they hold when the backend leaves parts out, and how chests, badges, races and schedules work
 * out their results. Some tests read the configuration copy owned by DataManager, while others
 * build records by hand with small numbers that can be followed on paper. Times are seconds, and a
 * factor such as 13 * day is a day counted from zero.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/content/built_in_content.h"
#include "data/data_manager.h"
#include "data/embedded_data_manager.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/recurrence_rule.h"
#include "data/records/user_data.h"
#include "platform/base/random.h"
#include "platform/loop/engine.h"

namespace ludo {
namespace {

constexpr int64_t day = 86400;

class DataRecords : public testing::Test {
 protected:
  Engine engine{std::make_shared<VirtualClock>(15'625)};
};

// Compares the pointers and not the contents, so an equal record that belongs to another
// configuration isn't found.
template <class T>
bool Holds(const DataList<T>& list, const std::shared_ptr<T>& record) {
  return std::ranges::find(list, record) != list.end();
}

// If the copy still pointed to records of the built-in configuration, it would change them for the next start.
TEST_F(DataRecords, ACopyRefersOnlyToItself) {
  ConfigData& config = *DataManager::Instance()->configData;
  // Must come first: if both were one object, the pointer checks below would pass without proving
  // anything.
  ASSERT_NE(&config, EmbeddedDataManager::Instance()->ConfigData().get());
  ASSERT_EQ(config.roomsData.size(), EmbeddedDataManager::Instance()->ConfigData()->roomsData.size());
  size_t links = 0;
  for (const auto& [type, items] : config.collectionItemsData) {
    for (const auto& item : items) {
      auto room = item->UnlockesAtRoom();
      auto skinned = std::dynamic_pointer_cast<SkinnedCollectionItemData>(item);
      EXPECT_TRUE(!room || Holds(config.roomsData, room)) << item->id;
      EXPECT_TRUE(!skinned || Holds(config.collectionItemSkins, skinned->skin)) << item->id;
      links += room != nullptr;
    }
  }
  // Items without a room pass the check above unseen, so at least eleven links must have been
  // followed for it to mean something.
  EXPECT_GT(links, 10);
  for (const auto& chest : config.chests)
    for (const auto& reward : chest->fixedRewards)
      EXPECT_TRUE(Holds(config.rewardsData, reward) &&
                  (!reward->collectionItem || Holds(config.collectionItemsData.At(reward->collectionItem->type), reward->collectionItem)));
  for (const auto& level : config.levelMap)
    for (const auto& chest : level->chests) EXPECT_TRUE(Holds(config.chests, chest));
  EXPECT_EQ(config.levelMap[1]->chests.size(), 1);
  for (const auto& mode : config.gameModesData)
    EXPECT_TRUE(Holds(config.gameLogicSetups, std::static_pointer_cast<GameLogicSetupData>(mode->GameLogicSetup)));
  for (const auto& room : config.roomsData) {
    auto city = std::dynamic_pointer_cast<LudoRoomData>(room);
    EXPECT_TRUE(Holds(config.roomGroupData, room->roomGroup));
    EXPECT_EQ(city->playerModeGameModeRewardsDatas.size(), 2);
    for (const auto& entry : city->playerModeGameModeRewardsDatas) {
      EXPECT_TRUE(Holds(config.playerModesData, entry->playerModeData));
      for (const auto& [mode, rewards] : entry->gameModeConfigsDictionary)
        EXPECT_TRUE(Holds(config.gameModesData, mode) && Holds(config.gameboardRewardsDataList, rewards));
    }
  }
  // The navigation bar must contain the same feature records that count the news of the collections.
  auto collections = config.navigationBarFeatures[1];
  EXPECT_TRUE(std::ranges::find(collections->subFeatures, config.diceCollectionFeature) != collections->subFeatures.end());
  for (const auto& entry : DataManager::Instance()->userData->userDiceDatas)
    EXPECT_TRUE(Holds(config.collectionItemsData.At(CollectionItemType::Dice), entry->collectionItemData));
}

TEST_F(DataRecords, BeforeLoadingOnlyTheBuiltInSectionsAreThere) {
  const ConfigData& config = *DataManager::Instance()->configData;
  EXPECT_TRUE(config.currenciesData.empty() && config.dailyGiftsData.IsAbsent() && config.staticBots.empty() &&
              config.rarityColorMap.empty());
  EXPECT_TRUE(!config.serviceStatuses && !config.botDiceWeightModifierConfig && !config.socialRewardConfigData);
  EXPECT_FALSE(config.IsGameLooping || config.IsSkipTutorial || config.IsAutomaticDice || config.HasZumvekModeBlocker);
  EXPECT_TRUE(config.hasBotPersonality && config.isBannerOnTop);
  EXPECT_EQ(config.playerColorAssets.size(), 4);
  EXPECT_EQ(config.playerColorAssets[0]->mainColor, Color::Hex(0xE5383B));
}

// Any optional part of the backend's answer may be missing.
TEST_F(DataRecords, EmptyModelsMakeEmptyRecords) {
  DataManager::Instance();
  auto chest = std::make_shared<ChestData>();
  chest->Init(ChestDataModel());
  EXPECT_TRUE(chest->fixedRewards.empty() && chest->possibleCollectionItems.empty());
  chest->InitCollectionItemsRewards({});
  auto room = std::make_shared<LudoRoomData>();
  room->Init(RoomDataModel());
  EXPECT_TRUE(!room->roomGroup && !room->gameBoardData && !room->unlockReward);
  auto rewards = std::make_shared<GameboardRewardsData>();
  EXPECT_EQ(rewards->winnerExpReward, (std::vector<int>{100, 50, 30, 10}));
  rewards->Init(GameboardRewardsDataModel());
  EXPECT_EQ(rewards->captureExpReward, 0);
  auto mode = std::make_shared<GameModeData>();
  mode->Init(GameModeDataModel());
  EXPECT_TRUE(mode->GameLogicSetup && mode->GoalDatas.empty());
  std::make_shared<SocialRewardConfigData>()->Init(SocialRewardConfigModel());
  std::make_shared<LeaderBoardConfig>()->Init(LeaderBoardConfigModel());
}

TEST_F(DataRecords, ChestsDrawTheirCollectiblesWithoutRepeating) {
  const auto& dice = DataManager::Instance()->configData->collectionItemsData.At(CollectionItemType::Dice);
  ChestData chest;
  chest.possibleRewardsMinCount = 2;
  chest.possibleRewardsMaxCount = 4;
  chest.possibleRewardsMinValue = 3;
  chest.possibleRewardsMaxValue = 5;
  std::set<size_t> counts;
  std::set<int> amounts;
  for (int i = 0; i < 200; i++) {
    // Six candidates are more than the maximum of four, so the list never limits the count here.
    // Each call replaces the rewards of the previous one, otherwise the count would soon exceed
    // four.
    chest.InitCollectionItemsRewards({dice.begin(), dice.begin() + 6});
    std::set<CollectionItemData*> drawn;
    for (const auto& reward : chest.additionalRewards) {
      EXPECT_TRUE(drawn.insert(reward->collectionItem.get()).second);
      amounts.insert(reward->rewardValue);
    }
    counts.insert(chest.additionalRewards.size());
  }
  EXPECT_EQ(counts, (std::set<size_t>{2, 3, 4}));
  EXPECT_EQ(amounts, (std::set{3, 4, 5}));
  // The minimum of two yields to the number of candidates, as no item may repeat.
  chest.InitCollectionItemsRewards({dice[0]});
  EXPECT_EQ(chest.additionalRewards.size(), 1);
  chest.InitCollectionItemsRewards({nullptr, nullptr});
  EXPECT_TRUE(chest.additionalRewards.empty());
}

// The avatar number wraps around the list of three in both directions: 2 gives c, 3 gives a, 4
// gives b, and -1 counts from the end and gives c.
TEST_F(DataRecords, BotsTakeTheAvatarsInTurn) {
  ConfigData config;
  config.avatarUrls = {"a", "b", "c"};
  auto add = [&](int avatar) {
    auto model = std::make_shared<AIPlayerDataModel>();
    model->AvatarId = avatar;
    // Adds to the players that are already there, so the new one is at the back and five are left
    // at the end.
    config.SetAiPlayers({model});
    return config.aiPlayersData.back()->avatarUrl;
  };
  EXPECT_EQ(add(2) + add(3) + add(4) + add(-1), "cabc");
  config.avatarUrls.clear();
  EXPECT_EQ(add(1), "");
  EXPECT_EQ(config.aiPlayersData.size(), 5);
}

// Once a feature has subfeatures, its own count of 100 is ignored and theirs are added: 2 + 3 = 5.
TEST_F(DataRecords, ABadgeCountsWhatLiesBehindIt) {
  auto feature = [](int count) {
    auto made = std::make_shared<FeatureData>();
    made->newFeaturesCount = count;
    return made;
  };
  auto parent = feature(100);
  parent->subFeatures = {feature(2), feature(3)};
  EXPECT_EQ(parent->GetNewFeaturesCount(), 5);
  auto collection = std::make_shared<CollectionFeatureData>();
  EXPECT_EQ(collection->GetNewFeaturesCount(), 0);
}

TEST_F(DataRecords, RanksOfARaceFindTheirReward) {
  DataManager::Instance();
  LeaderBoardConfig race;
  race.maximumOfBot = 20;
  auto tier = [](bool isRank, int rank) { return ChestRewardByRankData{isRank, rank, "", {std::make_shared<RewardData>()}}; };
  race.rewardDatas = {tier(true, 1), tier(true, 2), tier(true, 3), tier(false, 50), tier(false, 25), tier(false, 10)};
  // Each tier has a reward object of its own, so the returned list identifies its tier by pointer.
  // -1 stands for no reward.
  auto tierOf = [&](int rank) {
    auto rewards = race.GetRewardUserByRank(rank);
    for (size_t i = 0; i < race.rewardDatas.size(); i++)
      if (!rewards.empty() && race.rewardDatas[i].Rewards == rewards) return static_cast<int>(i);
    return -1;
  };
  EXPECT_EQ(tierOf(2), 1);
  // The last three tiers are percentages of the field. Rank 4 of 20 is 20%, which lies within 50
  // and 25 but not within 10, so index 4 wins. Rank 8 is 40% and fits only 50, and rank 15 is 75%
  // and fits none.
  EXPECT_EQ(tierOf(4), 4);
  EXPECT_EQ(tierOf(8), 3);
  EXPECT_EQ(tierOf(15), -1);
  EXPECT_EQ(tierOf(0), -1);
  // Now the percentages run 10, 25, 50. Rank 4 gets the 50% tier at index 5, because the last
  // fitting tier decides and not the narrowest. The order in the list therefore matters.
  std::reverse(race.rewardDatas.begin() + 3, race.rewardDatas.end());
  EXPECT_EQ(tierOf(4), 5);
}

std::shared_ptr<Schedule> MakeSchedule(int64_t start, int64_t end, int64_t duration, MaybeText rule = {}) {
  auto model = std::make_shared<ScheduleConfigModel>();
  model->Start = start;
  model->End = end;
  model->Duration = duration;
  model->Rule = std::move(rule);
  return std::make_shared<Schedule>(model);
}

TEST_F(DataRecords, SchedulesOpenAndComeAgain) {
  auto once = MakeSchedule(100, 0, 50);
  EXPECT_FALSE(once->Occurs(99).isOpen);
  EXPECT_TRUE(once->Occurs(100).isOpen && once->Occurs(149).isOpen);
  EXPECT_FALSE(once->Occurs(150).isOpen);
  EXPECT_TRUE(MakeSchedule(0, 0, 0)->Occurs(12345).isOpen);

  auto daily = MakeSchedule(10 * day, 0, 3600, "FREQ=DAILY");
  // Daily windows of an hour begin with day 10. Half an hour into day 13 falls in that day's
  // window, two hours in falls between windows, and then the next one is that of day 14.
  Schedule::Window window = daily->HasInstance(13 * day + 1800);
  EXPECT_TRUE(window.isOpen);
  EXPECT_EQ(window.start, 13 * day);
  EXPECT_EQ(window.end, 13 * day + 3600);
  EXPECT_FALSE(daily->HasInstance(13 * day + 7200).isOpen);
  EXPECT_EQ(daily->NextReccurentOccurance(13 * day + 7200).start, 14 * day);
  EXPECT_FALSE(daily->HasInstance(5 * day).isOpen);

  // A window without a duration lasts until the next one begins, also when the time is its very first second.
  auto weekly = MakeSchedule(4 * day, 0, 0, "FREQ=WEEKLY");
  // Windows begin on days 4, 11 and 18. At day 11 exactly, the window that has just begun still
  // counts as the next one, so the end is 18 and not 25.
  EXPECT_EQ(weekly->NextReccurentOccurance(11 * day).end, 18 * day);
  EXPECT_TRUE(weekly->HasInstance(11 * day).isOpen);
  // After the last repetition of a rule, the last window stays open.
  EXPECT_EQ(MakeSchedule(day, 0, 0, "FREQ=DAILY;COUNT=2")->HasInstance(5 * day).start, 2 * day);
  // Text that can't be read as a rule doesn't close the schedule: it is open after its start, as
  // if it had no rule.
  EXPECT_TRUE(MakeSchedule(day, 0, 0, "every day")->Occurs(2 * day).isOpen);
}

TEST_F(DataRecords, RecurrenceRulesJumpToAnyTime) {
  struct Case {
    const char* rule;
    int64_t start, time, current, next;  // days
  };
  // In the first case, 20007 - 4 = 20003 days hold 1428 full periods of 14 days, so the current
  // one is 4 + 19992 = 19996 and the next is 20010. In the last case weeks start on Sunday, so the
  // Sunday after the start, 20856, already lies in the following week, which the interval of two
  // skips. The first Sunday is therefore 20863.
  for (const Case& c :
       {Case{"FREQ=WEEKLY;INTERVAL=2", 4, 20007, 19996, 20010}, Case{"FREQ=DAILY;INTERVAL=3", 10, 20001, 19999, 20002},
        Case{"FREQ=MONTHLY;BYDAY=1SA", 0, 20000, 19973, 20001}, Case{"FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=29", 1000, 20000, 19782, 21243},
        Case{"FREQ=WEEKLY", 0, 20000, 19996, 20003}, Case{"RRULE:FREQ=HOURLY;INTERVAL=72", 10, 20001, 19999, 20002},
        // Starting on a Friday, the Sunday of the same week is the first one.
        Case{"FREQ=WEEKLY;INTERVAL=2;BYDAY=SU", 20854, 20857, 20856, 20870},
        Case{"FREQ=WEEKLY;INTERVAL=2;BYDAY=SU;COUNT=3", 20854, 20871, 20870, 20884},
        Case{"FREQ=WEEKLY;INTERVAL=2;BYDAY=SU;WKST=SU", 20854, 20864, 20863, 20877}}) {
    auto rule = RecurrenceRule::Parse(c.rule, c.start * day);
    ASSERT_TRUE(rule) << c.rule;
    EXPECT_EQ(rule->CurrentAt(c.time * day), c.current * day) << c.rule;
    EXPECT_EQ(rule->NextAfter(c.time * day), c.next * day) << c.rule;
  }
  // A million steps of 420 seconds have passed, plus one second, so the next is step 1,000,001.
  // Walking through the repetitions one by one would be slow here.
  EXPECT_EQ(RecurrenceRule::Parse("FREQ=MINUTELY;INTERVAL=7", day)->NextAfter(day + 420'000'001), day + 420'000'420);
  EXPECT_FALSE(RecurrenceRule::Parse("INTERVAL=2", 0));
}

TEST_F(DataRecords, ARaceMovesWithItsDefinitionButItsCopyDoesNot) {
  DataManager::Instance();
  LeaderBoardConfig definition;
  definition.id = "weekly";
  definition.name = "Weekly";
  definition.schedule = MakeSchedule(100, 0, 0);
  LeaderBoardData race;
  // The race shares this schedule object with the definition, while UpdateDataWithConfig gives it
  // a configuration with a schedule of its own. That copy is made while the start is still 100, so
  // moving it to 200 through the race reaches the definition but not the copy.
  race.SetSchedule(definition.schedule);
  race.UpdateDataWithConfig(definition, "weekly");
  race.schedule->SetStartTime(200);
  EXPECT_EQ(definition.schedule->StartTime(), 200);
  EXPECT_EQ(race.LeaderBoardConfig->schedule->StartTime(), 100);
  EXPECT_EQ(race.LeaderBoardConfig->id, "");
  EXPECT_EQ(race.LeaderBoardConfig->name, "Weekly");
}

}  // namespace
}  // namespace ludo
