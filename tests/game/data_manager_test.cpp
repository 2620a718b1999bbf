/*
 * Runs the game's data layer with the packaged configuration and a new player and checks the rules
 * for levels, rewards, modes, collections, cities and bots. The fixture fills the configuration
 * first and then builds the player on top of it. `data` and `config` refer to the state of the one
 * DataManager, so what a test changes there directly is what the manager's methods work with next.
 * Some results also pass through GameData, which holds the current match and city, and through the
 * stored preferences.
 */
#include <gtest/gtest.h>

#include <regex>

#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/mode_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// An app life with the packaged configuration and a new player.
class DataManagerTest : public testing::Test {
 protected:
  DataManagerTest() {
    // Read once and shared by all tests of this process, therefore const: a test that changed it
    // would change the start of the others.
    static const std::shared_ptr<const ConfigDataModel> model = ReadConfigDocument();
    FillWorld(config, *model);
    // Hands the list back to its own owner, because this call also settles the current city, as
    // TheCurrentCityIsTheStoredOne shows.
    config.SetRoomsData(config.roomsData);
    config.SetDefaultCollectionItems(model->ConfigModel->DefaultCollectionItems);
    config.botDiceWeightModifierConfig = std::make_shared<BotDiceWeightModifierConfig>();
    config.botDiceWeightModifierConfig->Init(*model->ConfigModel->BotDiceWeightModifierConfig);
    config.ResetFeaturesData();
    start = model->UserStartingDataModel;
    MakePlayer(*start);
  }
  // Puts a new UserData in the place of the present one, so a test can call it again for another
  // player. The configuration must be filled before. The four kinds of items go in first, then the
  // data built on them and the default modes; data.InitUserData() comes last, when the player is
  // complete.
  void MakePlayer(const UserDataModel& player) {
    data.userData = std::make_shared<UserData>();
    data.userData->Init(player);
    for (const auto& items : {player.UserKeyDataModels, player.UserDiceDataModels, player.UserTokenDataModels, player.UserEmojiDataModels})
      data.userData->InitUserCollectionItems(items);
    data.userData->InitUserCollectionData();
    data.userData->InitDefaultPlayerMode();
    data.userData->InitDefaultGameMode();
    data.InitUserData();
  }
  void Frames(int count) {
    while (count-- > 0) engine.RunFrame();
  }
  // Numbers the levels from 1 on by the size of the list so far. A cost is the experience needed
  // to leave that level: with {100, 200, 300}, level 1 costs 100 and level 2 costs 200.
  void SetLevels(std::vector<int> costs) {
    config.levelMap.clear();
    for (int cost : costs)
      config.levelMap.push_back(std::make_shared<LevelUpData>(static_cast<int>(config.levelMap.size()) + 1, cost, DataList<ChestData>()));
  }
  // Gives the levels that the player would newly reach with this experience, counted from the
  // level the player has now. Asking can lengthen config.levelMap, so tests set the levels again
  // before they count on its size.
  std::vector<int> ReachedWith(int exp) {
    data.userData->exp = exp;
    std::vector<int> levels;
    for (const auto& step : data.GetUserLevelUpData()) levels.push_back(step->level);
    return levels;
  }
  std::shared_ptr<RewardData> Reward(RewardType type, int value) {
    auto reward = std::make_shared<RewardData>();
    reward->Init(type, value);
    return reward;
  }
  // The result of the lookup is dereferenced at once, so the id must exist in the configuration.
  std::shared_ptr<UserCollectionItemData> Entry(const std::string& id) {
    return data.userData->GetUserCollectionItem(*data.GetCollectionItemDataById(id));
  }

  // Declared first and therefore made before DataManager::Instance() is asked for and destroyed
  // after the other members.
  Engine engine{std::make_shared<VirtualClock>(250'000)};
  DataManager& data = *DataManager::Instance();
  // Bound once for the whole test, so data.configData must go on pointing to the same object.
  ConfigData& config = *data.configData;
  std::shared_ptr<const UserDataModel> start;
};

TEST_F(DataManagerTest, ExperienceTurnsIntoLevels) {
  using Levels = std::vector<int>;
  SetLevels({100, 200, 300});
  // 99 is one short of the first cost. 299 pays 100 and leaves 199, one short of 200. 300 pays
  // both, and 600 pays all three.
  EXPECT_EQ(ReachedWith(99), Levels());
  EXPECT_EQ(ReachedWith(299), Levels({2}));
  EXPECT_EQ(ReachedWith(300), Levels({2, 3}));
  EXPECT_EQ(ReachedWith(600), Levels({2, 3, 4}));
  // Reaching level 4 has added a level to the three that were set.
  EXPECT_EQ(config.levelMap.size(), 4);

  SetLevels({100, 200, 300});
  EXPECT_EQ(data.GetExpSumToReachLevel(1), 0);
  // Levels beyond the list cost as much as the last one: 100 + 200 + 300 for the first three, then
  // 300 each for levels 4 and 5.
  EXPECT_EQ(data.GetExpSumToReachLevel(6), 1200);
  EXPECT_EQ(data.GetLevelUpDataByLevel(0)->level, 1);
  data.userData->level = 2;
  // Of 150 experience, 100 went into level 1, which leaves 50 of the 200 for level 2, a quarter.
  EXPECT_EQ(data.GetUserLevelProgress(150).count, "50/200");
  EXPECT_FLOAT_EQ(data.GetUserLevelProgress(150).value, 0.25F);
  EXPECT_EQ(data.GetUserLevelProgress(70).count, "0/200") << "the level before cost less when it was reached";

  // Levels that need no experience, or a configuration without levels, must not put the game into an endless loop.
  SetLevels({100, 0});
  data.userData->level = 1;
  // The 5000 pay for level 1, but level 2 costs nothing, and the climb ends there instead of going
  // on forever.
  EXPECT_EQ(ReachedWith(5000), Levels({2}));
  EXPECT_EQ(data.GetUserLevelProgress(0).value, 0);
  SetLevels({});
  EXPECT_EQ(ReachedWith(5000), Levels());
  // Without levels there is nothing left to reach, so the progress counts as full.
  EXPECT_EQ(data.GetUserLevelProgress(0).value, 1);
}

TEST_F(DataManagerTest, AnEmptyPrizedPlaceKeepsTheOthersWhereTheyAre) {
  // Takes the ids from the loaded configuration, because Init() has to find the chest by its id.
  const std::string text = R"({"feeMultipliers":[{"multiplierId":")" + config.feeMultipliersData[0]->id +
                           R"(","prizedPlaceRewards":[null,{"chestId":")" + config.chests[0]->id + R"("}]}]})";
  GameboardRewardsData rewards;
  rewards.Init(*ReadRecord<GameboardRewardsDataModel>(std::string_view(text)));
  const auto& places = rewards.FeeMultipliers.at(0)->prizedPlaceRewardsData;
  ASSERT_EQ(places.size(), 2);
  // The empty place stays in the list without a chest. If it were dropped, the chest of the second
  // place would move up to the winner.
  EXPECT_EQ(places->front()->Chest, nullptr);
  EXPECT_EQ(places->back()->Chest, config.chests[0]);
}

TEST_F(DataManagerTest, RewardsReachThePlayer) {
  SetLevels({100, 200, 300});
  UserData& user = *data.userData;
  int coins = user.coins;
  auto dice = std::make_shared<RewardData>();
  dice->Init(data.GetCollectionItemDataById("dice_coral"), 7);
  // The experience adds up to 350: 100 for level 1 and 200 for level 2 leave 50, too little for
  // the 300 of level 3. So the player ends at level 3, and each of the two steps waits in the
  // queue by itself, the lower one first.
  data.GiveRewardsToUser({Reward(RewardType::Coin, 50), Reward(RewardType::Exp, 100), Reward(RewardType::Exp, 250), dice,
                          Reward(RewardType::EventCurrency, 5)});
  EXPECT_EQ(user.coins, coins + 50);
  EXPECT_EQ(user.GoldAccumulated, 50);
  EXPECT_EQ(user.level, 3);
  EXPECT_EQ(Entry("dice_coral")->Count(), 7);
  EXPECT_EQ(Entry("dice_coral")->state, CollectionItemState::ReadyToClaim);
  EXPECT_EQ(data.TryDequeueLevelUpData()->level, 2);
  EXPECT_EQ(data.TryDequeueLevelUpData()->level, 3);
  EXPECT_EQ(data.TryDequeueLevelUpData(), nullptr);
  // The player already has coins, so the sum doesn't fit into an int. It must stop at the largest
  // value instead of turning negative.
  data.GiveRewardsToUser({Reward(RewardType::Coin, 2'147'483'647)});
  EXPECT_EQ(user.coins, 2'147'483'647);
}

TEST_F(DataManagerTest, TheLobbyIsToldWhatAMatchGave) {
  auto key = std::make_shared<RewardData>();
  key->Init(config.collectionItemsData.At(CollectionItemType::Key).front(), 2);
  // Nothing is kept for the lobby from the first training match, not even the key.
  data.isFirstTrainingMatch = true;
  data.StoreRewardsToShowInLobby({Reward(RewardType::Coin, 5), key});
  EXPECT_FALSE(data.userData->HasRewardsFromLastGame());
  data.isFirstTrainingMatch = false;
  // Rewards of the same kind are added up, 5 + 6 coins to 11, so two entries remain of four.
  data.StoreRewardsToShowInLobby({Reward(RewardType::Coin, 5), Reward(RewardType::Coin, 6), Reward(RewardType::EventCurrency, 3), key});
  auto shown = data.userData->GetUserRewardsFromLastGame();
  ASSERT_EQ(shown.size(), 2);  // without a race, event currency isn't shown
  EXPECT_EQ(shown[0]->rewardValue, 11);
  EXPECT_EQ(shown[1]->collectionItem, key->collectionItem);
  data.userData->ClearLastRoomRewards();
  EXPECT_FALSE(data.userData->HasRewardsFromLastGame());
}

TEST_F(DataManagerTest, TheServersTimeGoesOn) {
  data.SetServerTime(500);
  // The later time replaces the earlier one. The 13 frames must then move it on by 2.4 to 3.6
  // seconds.
  data.SetServerTime(1000);
  Frames(13);
  EXPECT_NEAR(data.ServerTime(), 1003, 0.6);
}

TEST_F(DataManagerTest, AMatchStartsFromTheChosenModes) {
  auto quick = data.GetGameModeData("mode_quick");
  auto two = data.GetPlayerModeData(PlayerModeType::TwoPlayer);
  auto stake = data.GetFeeMultiplierData("fee_x3", PlayerModeType::TwoPlayer, "mode_quick");
  ASSERT_TRUE(quick && two && stake);
  EXPECT_TRUE(data.GetFeeMultiplierData(PlayerModeType::Teams, "mode_quick").IsAbsent());
  // Sets up a match and returns the winner's chest from the rules of the mode. `quick` is the
  // shared object of the configuration, so every call overwrites the chest of the one before.
  auto begin = [&](const std::shared_ptr<FeeMultiplierData>& multiplier) {
    data.SetUpGameStartData(EGameType::Multiplayer, 2, quick, two, multiplier, std::make_shared<MultiplayerMatchStartData>(false, ""));
    return quick->GameLogicSetup->winnerChest;
  };
  // Each match gets a chest of its own. What a match adds to it must not end up in the
  // configuration, where it would stay for the next match.
  auto first = begin(stake), second = begin(stake);
  EXPECT_NE(first, second);
  EXPECT_NE(first, stake->chest);
  EXPECT_TRUE(stake->chest->additionalRewards.empty());
  EXPECT_EQ(GameData::GetGamePrice(), 3 * GameData::CurrentRoom()->minEntryFee);
  EXPECT_EQ(quick->GameLogicSetup->gameboardRewardsData->id, "lagos_two_quick");
  EXPECT_TRUE(quick->GameLogicSetup->leaderboardObjectiveData);
  // Without a multiplier there is no chest, and the price is the plain entry fee instead of three
  // times as much.
  EXPECT_EQ(begin(nullptr), nullptr);
  EXPECT_EQ(GameData::GetGamePrice(), GameData::CurrentRoom()->minEntryFee);
  GameData::Reset();
  EXPECT_EQ(GameData::GetGamePrice(), 0);
}

TEST_F(DataManagerTest, AnotherDefaultModeTakesThePlaceOfTheFirst) {
  UserData& user = *data.userData;
  // The level matters: after the change "mode_quick" opens at level 2, so a player at level 1
  // can't keep it and gets the new default.
  user.level = 1;
  EXPECT_EQ(user.gameModeId, "mode_quick");
  data.SetDefaultGameMode("No such mode");
  data.SetDefaultGameMode("Classic");
  EXPECT_EQ(config.gameModesData.front()->id, "mode_classic");
  EXPECT_EQ(config.GetDefaultGameModeName(), "Classic");
  EXPECT_EQ(data.GetGameModeData("mode_quick")->unlockLevel, 2);
  EXPECT_EQ(user.gameModeId, "mode_classic");

  // In the first session the player mode waits for the end of the tutorial.
  data.isFirstFullSession = true;
  data.SetDefaultPlayerMode("4 Players");
  EXPECT_EQ(user.playerMode, PlayerModeType::TwoPlayer);
  data.ApplyDefaultPlayerMode();
  EXPECT_EQ(user.playerMode, PlayerModeType::FourPlayers);

  // The name of a mode that doesn't exist changes nothing, even if the present mode is locked now.
  data.GetPlayerModeData(PlayerModeType::FourPlayers)->unlockLevel = 99;
  data.SetDefaultPlayerMode("5 Players");
  data.ApplyDefaultPlayerMode();
  EXPECT_EQ(user.playerMode, PlayerModeType::FourPlayers);
}

TEST_F(DataManagerTest, VariantsOfTheSkippedTutorial) {
  auto flags = [&] { return std::pair(config.IsSkipTutorial, config.IsAutomaticDice); };
  data.SetSkipTutorial(2);
  EXPECT_EQ(flags(), std::pair(true, true));
  // Any number other than 4 would do. It shows that variant 3 sets the count itself, besides the
  // two flags it shares with variant 2.
  data.GetGameModeData("mode_zumvek")->GameLogicSetup->rocketSpotsCount = 9;
  data.SetSkipTutorial(3);
  EXPECT_EQ(flags(), std::pair(true, true));
  EXPECT_EQ(data.GetGameModeData("mode_zumvek")->GameLogicSetup->rocketSpotsCount, 4);
  data.SetSkipTutorial(1);
  EXPECT_EQ(flags(), std::pair(true, false));
  data.SetSkipTutorial(0);
  EXPECT_EQ(flags(), std::pair(false, false));
}

TEST_F(DataManagerTest, CollectiblesAreWonByShardsAndCities) {
  UserData& user = *data.userData;
  auto token = Entry("token_penguin");
  EXPECT_EQ(token->state, CollectionItemState::Unlocked);
  // This first claim must not make the token the player's own, which is why it can't be equipped
  // afterwards.
  token->Claim();
  token->SetEquippedState(true);
  EXPECT_FALSE(token->equipped);
  // With the price plus 3 in hand, claiming takes exactly the price and leaves 3.
  token->SetCount(token->collectionItemData->shardsAmountToAcquire + 3);
  token->Claim();
  EXPECT_EQ(token->state, CollectionItemState::Acquired);
  EXPECT_EQ(token->Count(), 3);
  EXPECT_EQ(config.tokenCollectionFeature->userCollectionItemDatas, user.userCollectionItems.At(CollectionItemType::Token));
  EXPECT_EQ(user.EquippedSkins.At(CollectionItemType::Dice)->id, "dice_classic");
  // The player has an entry for every item of the configuration, also for those not won yet.
  for (const auto& [type, entries] : user.userCollectionItems) EXPECT_EQ(entries->size(), config.collectionItemsData.At(type).size());

  auto emojis = config.collectionItemsData.At(CollectionItemType::Emoji);
  // Looks for an emoji that belongs to the second city instead of naming one, so the test doesn't
  // depend on a certain id.
  auto bound = std::ranges::find_if(emojis, [&](const auto& item) { return item->UnlockesAtRoom() == config.roomsData[1]; });
  ASSERT_NE(bound, emojis.end());
  EXPECT_EQ(Entry((*bound)->id)->state, CollectionItemState::Locked);
  user.unlockedRooms.push_back(config.roomsData[1]);
  // The states are worked out again by this call, from the list of unlocked cities.
  user.UpdateCollectionItemsUnlockState();
  EXPECT_EQ(Entry((*bound)->id)->state, CollectionItemState::Unlocked);
}

TEST_F(DataManagerTest, APlayerWithoutEquippedDiceStillPlays) {
  // An empty record: no items, nothing equipped and no city. The defaults of the configuration
  // must fill the gaps.
  UserDataModel bare;
  MakePlayer(bare);
  EXPECT_EQ(data.userData->EquippedSkins.At(CollectionItemType::Dice)->id, "dice_classic");
  EXPECT_EQ(data.userData->lastUnlockedRoom, config.roomsData.front());
}

TEST_F(DataManagerTest, TheNextCityNeedsEveryKey) {
  auto& keys = config.roomsData[1]->unlockKeys;
  auto& items = config.collectionItemsData.At(CollectionItemType::Key);
  // The second city now wants two keys of one kind and one of another. Three of the first kind are
  // more than enough, but they don't make up for the missing second kind.
  keys = {{items[0], 2}, {items[1], 1}};
  Entry(items[0]->id)->SetCount(3);
  EXPECT_FALSE(data.CheckRoomUnlockIsAvalible());
  Entry(items[1]->id)->SetCount(1);
  EXPECT_TRUE(data.CheckRoomUnlockIsAvalible());
  // After the last city there is no next one, so even enough keys open nothing. The first training
  // match answers yes all the same.
  data.userData->lastUnlockedRoom = config.roomsData.back();
  EXPECT_FALSE(data.CheckRoomUnlockIsAvalible());
  data.isFirstTrainingMatch = true;
  EXPECT_TRUE(data.CheckRoomUnlockIsAvalible());
}

TEST_F(DataManagerTest, TheCurrentCityIsTheStoredOne) {
  EXPECT_EQ(GameData::CurrentRoom(), config.roomsData.front());
  // CurrentRoom() returns a reference, so this assignment changes the current city itself, and
  // setting the rooms again must keep it.
  GameData::CurrentRoom() = config.roomsData[2];
  config.SetRoomsData(config.roomsData);
  EXPECT_EQ(GameData::CurrentRoom(), config.roomsData[2]);
  Preferences& preferences = PreferenceManager::Store();
  preferences.SetText("preference_room", config.roomsData[3]->id);
  config.SetRoomsData(config.roomsData);
  EXPECT_EQ(GameData::CurrentRoom(), config.roomsData[3]);
  // An id that no city has leads back to the first city.
  preferences.SetText("preference_room", "gone");
  config.SetRoomsData(config.roomsData);
  EXPECT_EQ(GameData::CurrentRoom(), config.roomsData.front());
}

TEST_F(DataManagerTest, BotsGetEasierAfterALongAbsence) {
  Preferences& preferences = PreferenceManager::Store();
  const BotDiceWeightModifierConfig& tuning = *config.botDiceWeightModifierConfig;
  UserData& user = *data.userData;
  data.SetServerTime(1'000'000'000);
  // Stores what the last session would have left behind and only then lets the player work out the
  // modifier, which depends on it. One hour away, for example, is stored as 1'000'000'000 - 3600 =
  // 999'996'400.
  auto after = [&](int matches, double hoursAway, float stored) {
    user.finishedMatchesCount = matches;
    preferences.SetFloat("bot_dice_weight_modifier", stored);
    preferences.SetText("last_app_start_time", std::to_string(1'000'000'000 - static_cast<int64_t>(hoursAway * 3600)));
    user.InitBotDiceWeightModifier();
    return user.botDiceWeightModifier;
  };
  // The number of finished matches decides the phase. Below `easy` the reduced value holds, even
  // after 1000 hours away. From `easy` up to `later` the easy limits hold, and from `later` on the
  // stored value stays as it is. In the last two phases, an absence beyond AwayResetHours leads to
  // the lower weight.
  int easy = tuning.ReducedValueMatchesCount, later = easy + tuning.EasyMatchesCount;
  EXPECT_EQ(after(0, 1000, 1), tuning.ReducedValue);
  EXPECT_EQ(after(easy, 1, 0), tuning.EasyMatchesMaxWeight);
  EXPECT_EQ(after(easy, tuning.AwayResetHours + 1, 1), tuning.EasyMatchesMinWeight);
  EXPECT_EQ(after(later, 1, 0.77F), 0.77F);
  EXPECT_EQ(after(later, tuning.AwayResetHours + 1, 0.77F), tuning.MinWeight);
}

TEST_F(DataManagerTest, ANewPlayerIsACopyOfTheTemplate) {
  auto made = data.CreateNewUser(*start);
  // 36 characters are the length of a UUID written with its hyphens.
  EXPECT_EQ(made->UserPublicId->size(), 36);
  EXPECT_EQ(PreferenceManager::GetUserPublicId(), made->UserPublicId);
  EXPECT_TRUE(std::regex_match(*made->PlayerName, std::regex("Passenger_\\d{3}")));
  EXPECT_EQ(made->Coins, start->Coins);
  // Compares pointers: the entries must be copies, because `start` belongs to the configuration
  // that all tests share.
  EXPECT_NE(made->UserDiceDataModels[0], start->UserDiceDataModels[0]);

  auto saved = DataManager::GetUserDataModel(*data.userData);
  EXPECT_EQ(saved->Level, data.userData->level);
  EXPECT_EQ(saved->UserDiceDataModels.size(), config.collectionItemsData.At(CollectionItemType::Dice).size());
  // The game counts by mode type, while the saved record counts by the name of the mode.
  data.userData->IncreasePlayedGameModesCount(GameModeType::Classic);
  EXPECT_EQ(DataManager::GetUserDataModel(*data.userData)->UserAnalyticsDataModel->FinishedGameModes->Get("Classic"), 1);
}

TEST_F(DataManagerTest, FeaturesOpenByLevel) {
  // A level below the first feature gives 1, and when no feature is left to come the answer is 0.
  // A feature that opens exactly at the given level counts as a previous one, so 4 gives 4.
  EXPECT_EQ(data.GetPrevFeatureDataUnlockLevel(0), 1);
  EXPECT_EQ(data.GetUpComingFeatureData(1)->unlockLevel, 2);
  EXPECT_EQ(data.GetUpcomingFeatureDataUnlockLevel(1000), 0);
  EXPECT_EQ(data.GetPrevFeatureDataUnlockLevel(4), 4);
  data.userData->level = 4;
  EXPECT_FALSE(data.IsLeaderBoardFeatureUnlocked());
  data.userData->level = 5;
  EXPECT_TRUE(data.IsLeaderBoardFeatureUnlocked());
}

TEST_F(DataManagerTest, TheShopSellsTheChestsOfTheLastCity) {
  config.UpdateChestsInShop();
  EXPECT_FALSE(config.shopChestsData.empty());
  // The cast isn't checked at run time, so the rooms must really be LudoRoomData. Only that type
  // has the rewards which are cleared here.
  auto city = std::static_pointer_cast<LudoRoomData>(config.roomsData.front());
  city->playerModeGameModeRewardsDatas.clear();
  // The list in the shop is built by this call, so it must run again after the rewards of the city
  // have changed.
  config.UpdateChestsInShop();
  EXPECT_TRUE(config.shopChestsData.IsAbsent());
  EXPECT_TRUE(config.GetRoomPossibleCollectionItems(city).IsAbsent());
}

}  // namespace
}  // namespace ludo
