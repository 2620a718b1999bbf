/*
 * Fills the player's record from a save, from this device's preferences and cache, and from the
 * configuration, and writes later choices back. Init has a fixed order: the plain facts come
 * first, then `unknown` is made for what can't be resolved, then game modes, gifts and cities are
 * read, and last the local cache may replace some facts. The InitDefault and InitPlayed methods
 * read preferences that the setters and the Increase methods write. Cities and items are records
 * of the current configuration, so UpdateEmbeddedReferences has to link them again when another
 * configuration takes its place.
 */
#include "data/records/user_data.h"

#include <set>

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/player_facts.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

LUDO_FIELDS(UserData, UserProfile) { return {FIELD(userDiceDatas), FIELD(userTokenDatas), FIELD(userKeyDatas), FIELD(userEmojiDatas)}; }

bool UserData::HasRewardsFromLastGame() const {
  return lastExp > 0 || lastCoins > 0 || lastGems > 0 || lastEventCurrency > 0 || !lastCollectionKeyItems.empty();
}

// The entries of the four item lists are cloned too. Otherwise a change to the count or state of
// an item in the copy would also show in the original.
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
  // A city that the configuration no longer has was looked up as null and must go, because other
  // code reads `room->id` without a check.
  std::erase(unlockedRooms, nullptr);
  if (lastUnlockedRoom) lastUnlockedRoom = FindById(config->roomsData, lastUnlockedRoom->id);
}

void UserData::Init(const UserDataModel& model) {
  // ForEachPlayerFact hands over members of different types: texts go through Text, and the rest,
  // such as numbers and enums, are cast to the type of the player's own member.
  const auto take = [](const auto& stored, auto& own) {
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(own)>, std::string>)
      own = Text(stored);
    else
      own = static_cast<std::remove_cvref_t<decltype(own)>>(stored);
  };
  // A save without analytics is read as one in which they have their default values.
  const UserAnalyticsDataModel none;
  const UserAnalyticsDataModel& analytics = model.UserAnalyticsDataModel ? *model.UserAnalyticsDataModel : none;
  ForEachPlayerFact(model, analytics, *this, take);
  // Must be made before the next steps, which put into it what the configuration or the enums
  // don't know. A new object also drops what an earlier Init left there.
  unknown = std::make_shared<UserDataModel>();
  unknown->Others = model.Others;
  KeepUnknownItems(model);
  InitFinishedGameModes(analytics);
  InitWhatTheBackendKnows(model);
  InGameTime = PreferenceManager::GetInGameTime();

  InitUlockedRooms(model);
  // The ids are taken from the resolved cities, so the cache also gets the first city that a new
  // player is given. Ids without a configured city are in `unknown` and not in this list.
  std::vector<std::string> roomIds;
  for (const auto& room : unlockedRooms) roomIds.push_back(room->id);
  CacheService::SaveUnlockedRooms(roomIds);
  // Comes after the facts of the save, because it may replace some of them with cached values.
  InitDataOffline();
  userDataInited = true;
}

// Finds a game mode by its name or its number.
static const EnumMember* FindGameMode(const std::string& name) {
  // Numbers are compared as text, so "2" finds the mode with the number 2, but "02" finds none.
  const auto modes = EnumMembers<GameModeType>();
  const auto mode =
      std::ranges::find_if(modes, [&](const EnumMember& one) { return one.name == name || std::to_string(one.number) == name; });
  return mode == modes.end() ? nullptr : &*mode;
}

void UserData::InitFinishedGameModes(const UserAnalyticsDataModel& model) {
  FinishedGameModes.clear();
  // Needs `unknown` to exist already. Counts whose mode isn't found are kept there under their
  // original text.
  unknown->UserAnalyticsDataModel = std::make_shared<UserAnalyticsDataModel>();
  for (const auto& [name, count] : model.FinishedGameModes) {
    if (const EnumMember* mode = FindGameMode(name))
      FinishedGameModes[static_cast<GameModeType>(mode->number)] = count;
    else
      unknown->UserAnalyticsDataModel->FinishedGameModes.Edit()[name] = count;
  }
}

// `lastUnlockedRoom` is the player's last city in the order of the configuration. A player without a city gets the first one.
void UserData::InitUlockedRooms(const UserDataModel& model) {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (!config) return;
  std::vector<std::string> ids = model.UnlockedRooms.Get();
  // The last city is added to the list, so it counts as unlocked even if the list lacks it. If the
  // list has it, `known` drops the second one.
  if (model.LastUnlockedRoom) ids.push_back(*model.LastUnlockedRoom);
  unlockedRooms.clear();
  std::set<std::string> known = {""};
  for (const std::string& id : ids) {
    if (!known.insert(id).second) continue;
    if (auto room = FindById(config->roomsData, id))
      unlockedRooms.push_back(room);
    else
      unknown->UnlockedRooms.push_back(id);
  }
  if (unlockedRooms.empty() && !config->roomsData.empty()) unlockedRooms.push_back(config->roomsData.front());
  lastUnlockedRoom = nullptr;
  // Goes through the cities in configured order, so the last match wins: with A, B, C configured
  // and C, A unlocked, the result is C. Comparing pointers works because both lists hold the
  // records of the same configuration.
  for (const auto& room : config->roomsData)
    if (std::ranges::count(unlockedRooms, room)) lastUnlockedRoom = room;
}

void UserData::InitWhatTheBackendKnows(const UserDataModel& model) {
  DataManager* manager = DataManager::Instance();
  referralCode = model.UserReferralCode ? Text(model.UserReferralCode->ReferralCode) : "";
  // NextDailyGift is a moment in server time, so the present time is taken off: 1000 at server
  // time 400 leaves 600 seconds. Without such a moment, the remaining time in the model is used.
  if (manager)
    SetDailyGiftRemainingTime(model.NextDailyGift > 0 ? static_cast<double>(model.NextDailyGift) - manager->ServerTime()
                                                      : model.DailyGiftRemainingTime);
  // A save without a friend gift leaves the present gift data as they are.
  if (!model.FriendGift) return;
  InitFriendGift(model.FriendGift);
  if (manager) manager->InitSendFriendGiftData(friendGiftData);
}

void UserData::KeepUnknownItems(const UserDataModel& model) {
  for (const auto items : UserDataModel::ItemLists)
    for (const auto& item : model.*items)
      if (item && !FindConfiguredItem(Text(item->CollectionItemDataId))) ((*unknown).*items).push_back(item);
}

// Names the gift by the number of the day in server time: 90000 seconds divided by 86400 gives
// "gift-1". Needs a DataManager.
std::string UserData::TodaysGift() {
  constexpr int64_t secondsOfDay = 24 * 3600;
  return "gift-" + std::to_string(static_cast<int64_t>(DataManager::Instance()->ServerTime()) / secondsOfDay);
}

double UserData::DailyGiftRemainingTime() const {
  DataManager* manager = DataManager::Instance();
  return manager ? std::max(0.0, nextDailyGift - manager->ServerTime()) : 0;
}

void UserData::SetDailyGiftRemainingTime(double seconds) {
  if (!DataManager::Instance()) return;
  // The cap comes before the lower limit in the next step: 30 hours become 24. When HasTodaysGift
  // is true and the day has 5 hours left, 2 hours become 5.
  seconds = std::min(seconds, 24.0 * 3600);  // never more than a day, even if the phone's clock was set back
  if (HasTodaysGift()) seconds = std::max(seconds, Util::GetRemainingTimeInSecondsTillEndOfDay());
  // Stores a moment, not a length, so DailyGiftRemainingTime shrinks by itself as the server time
  // goes on.
  nextDailyGift = DataManager::Instance()->ServerTime() + seconds;
}

// If this device has the newest save, its stored values count, because they may have changed since that save.
void UserData::InitDataOffline() {
  std::shared_ptr<UserDataModel> cached = CacheService::GetUserDataModel(false);
  // Equal numbers favour the cache: with save number 7, a cached 7 replaces the values below and a
  // cached 6 doesn't.
  if (!cached || cached->SaveNumber < saveNumber) return;
  // Name and picture just fill gaps. The values after them are replaced even by zero or an empty
  // text, so that coins already spent don't come back.
  if (playerName.empty()) playerName = Text(cached->PlayerName);
  if (userAvatarUrl.empty()) userAvatarUrl = Text(cached->UserAvatarUrl);
  coins = cached->Coins;
  gems = cached->Gems;
  exp = cached->Exp;
  level = cached->Level;
  lastUncompleteRoomId = Text(cached->LastUncompleteRoomId);
  unfinishedMatch = Text(cached->UnfinishedMatch);
  waitingMatch = Text(cached->WaitingMatch);
}

void UserData::InitDailyGiftItem() {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  if (config && config->shopFeatureData) config->shopFeatureData->Init(config->dailyGiftsData);
}

void UserData::InitDefaultPlayerMode() {
  // A mode that was stored on this device goes before the default of the configuration. If there
  // is neither, the present mode stays.
  if (auto stored = PreferenceManager::GetPlayerMode()) {
    playerMode = *stored;
    return;
  }
  const std::shared_ptr<ConfigData> config = CurrentConfig();
  if (const auto mode = config ? config->GetDefaultPlayerMode() : nullptr) playerMode = mode->playerModeType;
}

void UserData::InitDefaultGameMode() {
  gameModeId = PreferenceManager::GetGameMode();
  if (!gameModeId.empty()) return;
  const std::shared_ptr<ConfigData> config = CurrentConfig();
  if (const auto mode = config ? config->GetDefaultGameMode() : nullptr) gameModeId = mode->id;
}

void UserData::InitDefaultStaticBotsCount() {
  staticBotsCount = PreferenceManager::GetStaticBotsCount();
  // Stored numbers below 2, such as 0, become 1.
  if (staticBotsCount < 2) staticBotsCount = 1;
}

void UserData::InitPlayedMatchesCount() { finishedMatchesCount = PreferenceManager::GetPlayedMatchesCount(); }
void UserData::InitPlayedMatchesWithFriendsCount() {
  finishedMatchesWithFriendsCount = PreferenceManager::GetPlayedMatchesWithFriendsCount();
}
void UserData::InitPlayedMatchesWithBotsCount() { finishedMatchesWithBotsCount = PreferenceManager::GetPlayedMatchesWithBotsCount(); }

void UserData::InitFriendGift(const std::shared_ptr<FriendGiftDataModel>& model) {
  // An existing object is filled again and not replaced, so whoever shares the pointer sees the
  // new values.
  if (!friendGiftData) friendGiftData = std::make_shared<FriendGiftData>();
  friendGiftData->Init(model);
}

void UserData::InitLeaderBoardData(const RecordList<LeaderBoardDataModel>& models) {
  std::shared_ptr<ConfigData> config = CurrentConfig();
  for (const auto& model : models) {
    if (!model) continue;
    auto race = std::make_shared<LeaderBoardData>(model);
    if (race->idLeaderBoard.empty()) continue;
    // A race that is already in the list stays as it is. Races are added one by one, so a repeated
    // id within `models` is dropped too.
    if (FindFirst(leaderBoardDatas, [&](const LeaderBoardData& other) { return other.idLeaderBoard == race->idLeaderBoard; })) continue;
    // The lookup happens if the race has no configuration of its own and there is a global one.
    // The race's name serves as the id of the definition.
    if (auto definition = race->LeaderBoardConfig || !config ? nullptr : FindById(config->leaderBoardConfigs, race->name)) {
      // The race gets an object of its own, filled from the definition, and doesn't share the
      // configured one.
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
    // During training matches the reduced value applies whatever was stored, and the check for a
    // long absence is skipped.
    botDiceWeightModifier = tuning.ReducedValue;
  } else {
    bool isEasy = manager->ShouldPlayEasyMatches();
    float stored = PreferenceManager::GetBotDiceWeightModifier();
    // A stored weight of zero or less counts as none. Then the default depends on whether the
    // player should get easy matches.
    botDiceWeightModifier = stored > 0 ? stored : isEasy ? tuning.EasyMatchesMaxWeight : tuning.DefaultValue;
    double lastStart = PreferenceManager::GetLastAppStartTime();
    // Without a recorded start the absence is 0, so a first start can't set off the reset below.
    double away = lastStart > 0 ? manager->ServerTime() - lastStart : 0;
    double limit = static_cast<double>(tuning.AwayResetHours) * 3600;
    // With AwayResetHours at 48 the limit is 172800 seconds, so an absence of 200000 seconds sets
    // it off. A limit of zero or less turns the reset off.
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

void UserData::SetForcedAdBreakTime(int64_t time, int64_t now) {
  forcedAdBreak = time;
  forcedAdBreakSince = now;
}

void UserData::CorrectForcedAdBreak() {
  const auto now = static_cast<int64_t>(DataManager::Instance()->ServerTime());
  // A start that lies in the future means that the clock went back. Both times are moved by the
  // same amount, so the length stays: a break at 1000 counted from 900 becomes 600 counted from
  // 500 when the time is 500.
  if (forcedAdBreakSince > now) SetForcedAdBreakTime(forcedAdBreak - forcedAdBreakSince + now, now);
}

void UserData::SetLastUncompletRoomId(const std::string& roomId) {
  // An empty room id means that no match is unfinished, so no match is described and the stored
  // description is cleared.
  SetUnfinishedMatch(roomId, roomId.empty() ? "" : WriteJson(DataManager::DescribeMatch()));
}

void UserData::SetUnfinishedMatch(const std::string& roomId, const std::string& match) {
  lastUncompleteRoomId = roomId;
  unfinishedMatch = match;
  // Only the start of a match is sent here. Its end is sent with the save that contains the prize. Otherwise another device could find
  // neither the match nor the prize.
  if (!roomId.empty()) RequestManager::SetLastUncompleteRoomId(UserId, roomId).RunWithoutAwait();
  // Unlike the request above, the cache gets both the start and the end of a match.
  CacheService::SaveLastUncompleteRoomId(roomId, match);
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
  // Must be set before SetPlaySetup, which writes feeMultiplierId to the preferences with the
  // rest. Calling SetPlaySetup directly keeps the earlier multiplier.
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
  // The values go to the preferences first, and then the user data are saved if there is a
  // manager.
  PreferenceManager::SetLastPlaySetup(type, playersCount, isJoining, roomName, gameModeId, feeMultiplierId, mode);
  if (DataManager* manager = DataManager::Instance()) manager->SaveUserData();
}

// The count goes up before it is passed on, so the preferences get the new number.
void UserData::IncreasePlayedMatchesCount() { PreferenceManager::SetPlayedMatchesCount(++finishedMatchesCount); }
void UserData::IncreasePlayedMatchesWithFriendsCount() {
  PreferenceManager::SetPlayedMatchesWithFriendsCount(++finishedMatchesWithFriendsCount);
}
void UserData::IncreasePlayedMatchesWithBotsCount() { PreferenceManager::SetPlayedMatchesWithBotsCount(++finishedMatchesWithBotsCount); }

int UserData::GetUserRewards(RewardType type) const {
  // Reward types other than coins, gems and experience give 0.
  return type == RewardType::Coin ? coins : type == RewardType::Gem ? gems : type == RewardType::Exp ? exp : 0;
}

DataList<RewardData> UserData::GetUserRewardsFromLastGame() const {
  DataList<RewardData> rewards;
  // `what` is either a reward type or a configured key, and each picks its own Init of RewardData.
  // Amounts of zero or less make no entry.
  auto add = [&](auto&& what, int value) {
    if (value <= 0) return;
    rewards.push_back(std::make_shared<RewardData>());
    rewards.back()->Init(what, value);
  };
  add(RewardType::Exp, lastExp);
  add(RewardType::Coin, lastCoins);
  add(RewardType::Gem, lastGems);
  DataManager* manager = DataManager::Instance();
  // Event currency is shown as a reward just while a valid race has been started.
  if (manager && manager->HasValidStartedLeaderBoard()) add(RewardType::EventCurrency, lastEventCurrency);
  for (const auto& [keyId, count] : lastCollectionKeyItems)
    if (auto key = FindConfiguredItem(CollectionItemType::Key, keyId)) add(key, count);
  return rewards;
}

void UserData::ClearLastRoomRewards() {
  // After this, HasRewardsFromLastGame returns false until a new amount or key is set.
  lastExp = lastCoins = lastGems = lastEventCurrency = 0;
  lastCollectionKeyItems.clear();
}

}  // namespace ludo
