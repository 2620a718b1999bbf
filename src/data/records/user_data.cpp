#include "data/records/user_data.h"

#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/describe.h"
#include "services/analytics/analytic_events.h"

namespace ludo {

// The built-in player has little of all this; loading makes the real one anew.
LUDO_FIELDS(UserData, Data) {
  return {FIELD(playerName),     FIELD(userAvatarUrl), FIELD(isAvatarEmbedded), FIELD(exp),           FIELD(coins),
          FIELD(gems),           FIELD(level),         FIELD(lastUnlockedRoom), FIELD(unlockedRooms), FIELD(userDiceDatas),
          FIELD(userTokenDatas), FIELD(userKeyDatas),  FIELD(userEmojiDatas)};
}

bool UserData::HasRewardsFromLastGame() const {
  return lastExp > 0 || lastCoins > 0 || lastGems > 0 || lastEventCurrency > 0 || !lastCollectionKeyItems.empty();
}

std::shared_ptr<Data> UserData::Clone() const {
  auto copy = std::static_pointer_cast<UserData>(Data::Clone());
  for (CollectionList* list : {&copy->userDiceDatas, &copy->userTokenDatas, &copy->userKeyDatas, &copy->userEmojiDatas})
    for (auto& entry : *list) entry = std::static_pointer_cast<UserCollectionItemData>(entry->Clone());
  return copy;
}

void UserData::UpdateEmbeddedReferences() {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (!config) return;
  for (CollectionList* list : {&userDiceDatas, &userTokenDatas, &userKeyDatas, &userEmojiDatas})
    for (auto& entry : *list)
      if (entry->collectionItemData && config->collectionItemsData.Contains(entry->collectionItemData->type))
        entry->collectionItemData = FindConfiguredItem(entry->collectionItemData->type, entry->collectionItemData->id);
  for (auto& room : unlockedRooms) room = FindById(config->roomsData, room->id);
  std::erase(unlockedRooms, nullptr);
  if (lastUnlockedRoom) lastUnlockedRoom = FindById(config->roomsData, lastUnlockedRoom->id);
}

void UserData::Init(const UserDataModel& model) {
  UserId = Text(model.Id);
  userPublicId = Text(model.UserPublicId);
  playerName = Text(model.PlayerName);
  userAvatarUrl = Text(model.UserAvatarUrl);
  isAvatarEmbedded = model.IsAvatarEmbedded;
  coins = model.Coins;
  gems = model.Gems;
  level = model.Level;
  exp = model.Exp;
  UserAnalyticsDataModel none;
  const UserAnalyticsDataModel& analytics = model.UserAnalyticsDataModel ? *model.UserAnalyticsDataModel : none;
  totalMatchesCount = analytics.TotalMatches;
  totalMatchesWithFriendsCount = analytics.TotalMatchesWithFriends;
  totalMatchesWithBotsCount = analytics.TotalMatchesWithBots;
  GoldAccumulated = analytics.GoldAccumulated;
  GemsAccumulated = analytics.GemsAccumulated;
  FinishedGameModes = analytics.FinishedGameModes.Get();
  forcedAdBreak = model.ForcedAdBreak;
  DailyGiftRemainingTime = static_cast<float>(model.DailyGiftRemainingTime);
  lastUncompleteRoomId = Text(model.LastUncompleteRoomId);
  unfinishedMatch = Text(model.UnfinishedMatch);
  referralCode = model.UserReferralCode ? Text(model.UserReferralCode->ReferralCode) : "";
  InGameTime = PreferenceManager::GetInGameTime();
  matchMakingVersion = model.MatchMakingVersion;

  // During the first matches the device knows better than the backend which match is open.
  std::shared_ptr<ConfigData> config = CurrentConfig();
  int firstMatches = config && config->botDiceWeightModifierConfig ? config->botDiceWeightModifierConfig->ReducedValueMatchesCount : 0;
  if (PreferenceManager::GetPlayedMatchesCount() >= firstMatches)
    CacheService::SaveLastUncompleteRoomId(lastUncompleteRoomId, unfinishedMatch);

  InitUlockedRooms(model);
  if (model.FriendGift) {
    friendGiftData = std::make_shared<FriendGiftData>();
    friendGiftData->Init(model.FriendGift);
    if (DataManager* manager = DataManager::Instance()) manager->InitSendFriendGiftData(friendGiftData);
  }
  std::vector<std::string> roomIds;
  for (const auto& room : unlockedRooms) roomIds.push_back(room->id);
  CacheService::SaveUnlockedRooms(roomIds);
  InitDataOffline();
  userDataInited = true;
}

void UserData::InitUlockedRooms(const UserDataModel& model) {
  if (!model.UnlockedRooms.IsAbsent()) {
    unlockedRooms.clear();
    for (const std::string& roomId : model.UnlockedRooms)
      if (auto room = FindConfigured(&ConfigData::roomsData, roomId)) unlockedRooms.push_back(room);
  }
  std::string lastRoomId = Text(model.LastUnlockedRoom);
  if (!lastRoomId.empty()) {
    lastUnlockedRoom = FindConfigured(&ConfigData::roomsData, lastRoomId);
    return;
  }
  std::shared_ptr<ConfigData> config = CurrentConfig();
  lastUnlockedRoom = config && !config->roomsData.empty() ? config->roomsData.front() : nullptr;
  if (lastUnlockedRoom && !IsRoomUlocked(*lastUnlockedRoom)) unlockedRooms.push_back(lastUnlockedRoom);
}

// The device decides about balances, experience and level: what it has may not have reached the backend yet.
void UserData::InitDataOffline() {
  std::shared_ptr<UserDataModel> cached = CacheService::GetUserDataModel(false);
  if (!cached) return;
  if (playerName.empty()) playerName = Text(cached->PlayerName);
  if (userAvatarUrl.empty()) userAvatarUrl = Text(cached->UserAvatarUrl);
  coins = cached->Coins;
  gems = cached->Gems;
  exp = cached->Exp;
  level = cached->Level;
  lastUncompleteRoomId = Text(cached->LastUncompleteRoomId);
  unfinishedMatch = Text(cached->UnfinishedMatch);
}

void UserData::InitDailyGiftItem() {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (config && config->shopFeatureData) config->shopFeatureData->Init(config->dailyGiftsData);
}

void UserData::InitDefaultPlayerMode() {
  if (auto stored = PreferenceManager::GetPlayerMode()) {
    playerMode = *stored;
    return;
  }
  std::shared_ptr<ConfigData> config = CurrentConfig();
  auto isDefault = [](const PlayerModeData& mode) { return mode.playerModeGroup == PlayerModeGroup::Default && mode.isDefault; };
  if (auto mode = config ? FindFirst(config->playerModesData, isDefault) : nullptr) playerMode = mode->playerModeType;
}

void UserData::InitDefaultGameMode() {
  gameModeId = PreferenceManager::GetGameMode();
  if (!gameModeId.empty()) return;
  std::shared_ptr<ConfigData> config = CurrentConfig();
  auto mode = config ? FindFirst(config->gameModesData, [](const GameModeData& one) { return one.IsDefault; }) : nullptr;
  if (mode) gameModeId = mode->id;
}

void UserData::InitDefaultStaticBotsCount() {
  staticBotsCount = PreferenceManager::GetStaticBotsCount();
  if (staticBotsCount < 2) staticBotsCount = 1;
}

void UserData::InitPlayedMatchesCount() { finishedMatchesCount = PreferenceManager::GetPlayedMatchesCount(); }
void UserData::InitPlayedMatchesWithFriendsCount() {
  finishedMatchesWithFriendsCount = PreferenceManager::GetPlayedMatchesWithFriendsCount();
}
void UserData::InitPlayedMatchesWithBotsCount() { finishedMatchesWithBotsCount = PreferenceManager::GetPlayedMatchesWithBotsCount(); }

void UserData::InitFriendGift(const std::shared_ptr<FriendGiftDataModel>& model) {
  if (!friendGiftData) friendGiftData = std::make_shared<FriendGiftData>();
  friendGiftData->Init(model);
}

void UserData::InitLeaderBoardData(const RecordList<LeaderBoardDataModel>& models) {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  for (const auto& model : models) {
    if (!model) continue;
    auto race = std::make_shared<LeaderBoardData>(model);
    if (race->idLeaderBoard.empty()) continue;
    if (FindFirst(leaderBoardDatas, [&](const LeaderBoardData& other) { return other.idLeaderBoard == race->idLeaderBoard; })) continue;
    for (const auto& definition : config ? config->leaderBoardConfigs : DataList<LeaderBoardConfig>()) {
      if (definition->id != race->name) continue;
      race->LeaderBoardConfig = std::make_shared<LeaderBoardConfig>();
      race->LeaderBoardConfig->SetLeaderBoardProperties(*definition);
    }
    leaderBoardDatas.push_back(race);
  }
}

void UserData::InitBotDiceWeightModifier() {
  DataManager* manager = DataManager::Instance();
  TutorialManager* tutorial = TutorialManager::Instance();
  if (!manager || !tutorial || !manager->configData || !manager->configData->botDiceWeightModifierConfig) return;
  const BotDiceWeightModifierConfig& tuning = *manager->configData->botDiceWeightModifierConfig;
  if (tutorial->ShouldPlayTrainingMatches()) {
    botDiceWeightModifier = tuning.ReducedValue;
  } else {
    bool isEasy = manager->ShouldPlayEasyMatches();
    float stored = PreferenceManager::GetBotDiceWeightModifier();
    botDiceWeightModifier = stored > 0 ? stored : isEasy ? tuning.EasyMatchesMaxWeight : tuning.DefaultValue;
    double lastStart = PreferenceManager::GetLastAppStartTime();
    double away = lastStart > 0 ? manager->ServerTime() - lastStart : 0;
    double limit = static_cast<double>(tuning.AwayResetHours) * 3600;
    if (limit > 0 && away > limit)
      manager->ChangeBotDiceWeightModifier(isEasy ? tuning.EasyMatchesMinWeight : tuning.MinWeight,
                                           AnalyticEvents::ParametersValue::HandicapAwayResetException);
  }
  PreferenceManager::SetBotDiceWeightModifier(botDiceWeightModifier);
}

void UserData::InitUserAvatar() { PreloadImage(userAvatarUrl, isAvatarEmbedded); }

void UserData::UpdateInfo(const std::string& newName, const std::string& imageUrl) {
  playerName = newName;
  userAvatarUrl = imageUrl;
}

void UserData::SetLastUncompletRoomId(const std::string& roomId) {
  lastUncompleteRoomId = roomId;
  unfinishedMatch = roomId.empty() ? "" : DataManager::DescribeMatch();
  if (!UserId.empty()) RequestManager::SetLastUncompleteRoomId(UserId, roomId).RunWithoutAwait();
  CacheService::SaveLastUncompleteRoomId(roomId, unfinishedMatch);
}

void UserData::SetGameMode(const std::string& modeId) {
  gameModeId = modeId;
  PreferenceManager::SetGameMode(modeId);
}

void UserData::SetPlayerMode(PlayerModeType type) {
  playerMode = type;
  PreferenceManager::SetPlayerMode(type);
}

void UserData::SetStaticBotsCount(int count) {
  staticBotsCount = count;
  PreferenceManager::SetStaticBotsCount(count);
}

void UserData::SetPlaySetupWithMultiplier(EGameType type, int playersCount, PlayerModeType mode, const std::string& modeId,
                                          const std::string& multiplierId, const std::string& roomName, bool isJoining) {
  feeMultiplierId = multiplierId;
  SetPlaySetup(type, playersCount, mode, modeId, roomName, isJoining);
}

void UserData::SetPlaySetup(EGameType type, int playersCount, PlayerModeType mode, const std::string& modeId, const std::string& roomName,
                            bool isJoining) {
  playerMode = mode;
  gameType = type;
  gameModeId = modeId;
  multiplayerMatchRoomName = roomName;
  multiplayerMatchPlayersCount = playersCount;
  multiplayerMatchIsJoining = isJoining;
  PreferenceManager::SetLastPlaySetup(type, playersCount, isJoining, roomName, gameModeId, feeMultiplierId, mode);
  if (DataManager* manager = DataManager::Instance()) manager->SaveUserData();
}

void UserData::IncreasePlayedMatchesCount() { PreferenceManager::SetPlayedMatchesCount(++finishedMatchesCount); }
void UserData::IncreasePlayedMatchesWithFriendsCount() {
  PreferenceManager::SetPlayedMatchesWithFriendsCount(++finishedMatchesWithFriendsCount);
}
void UserData::IncreasePlayedMatchesWithBotsCount() { PreferenceManager::SetPlayedMatchesWithBotsCount(++finishedMatchesWithBotsCount); }

bool UserData::IsRoomUlocked(const RoomData& room) const {
  return FindFirst(unlockedRooms, [&](const RoomData& unlocked) { return unlocked.roomName == room.roomName; }) != nullptr;
}

int UserData::GetUserRewards(RewardType type) const {
  return type == RewardType::Coin ? coins : type == RewardType::Gem ? gems : type == RewardType::Exp ? exp : 0;
}

DataList<RewardData> UserData::GetUserRewardsFromLastGame() const {
  DataList<RewardData> rewards;
  auto add = [&](auto&& what, int value) {
    if (value <= 0) return;
    rewards.push_back(std::make_shared<RewardData>());
    rewards.back()->Init(what, value);
  };
  add(RewardType::Exp, lastExp);
  add(RewardType::Coin, lastCoins);
  add(RewardType::Gem, lastGems);
  DataManager* manager = DataManager::Instance();
  if (manager && manager->HasValidStartedLeaderBoard()) add(RewardType::EventCurrency, lastEventCurrency);
  for (const auto& [keyId, count] : lastCollectionKeyItems)
    if (auto key = FindConfiguredItem(CollectionItemType::Key, keyId)) add(key, count);
  return rewards;
}

void UserData::ClearLastRoomRewards() {
  lastExp = lastCoins = lastGems = lastEventCurrency = 0;
  lastCollectionKeyItems.clear();
}

}  // namespace ludo
