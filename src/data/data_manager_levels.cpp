/*
 * Changes the player's balances, collection and level, and turns the player into the model that is
 * saved. Rewards go through GiveRewardsToUser, which raises the level as experience arrives and
 * saves at the end; Receive and ReceiveLate check the journal first, so that a name already listed
 * isn't paid again. CheckLevelUpdate queues the reached levels for the lobby, while unclaimedLevel
 * in the player's record lets a later run rebuild that queue. Journal entries must be written
 * before the save that follows, so that names and balances are stored together.
 */
#include <limits>

#include "core/localisation/format_text.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/player_facts.h"
#include "data/records/to_models.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "services/analytics/analytic_events.h"

namespace ludo {

namespace {

// Adds without overflow: the balance stops at the limits of its type.
void Add(int& balance, int amount) {
  // The sum is taken in 64 bits, where two ints can't overflow: 2147483000 plus 1000 ends at
  // 2147483647.
  int64_t sum = static_cast<int64_t>(balance) + amount;
  balance = static_cast<int>(std::clamp<int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

RecordList<UserCollectionItemModel> ModelsOf(const UserData& user, CollectionItemType type) {
  auto entries = user.userCollectionItems.Get(type);
  if (!entries) return {};
  auto models = RecordList<UserCollectionItemModel>::Empty();
  for (const auto& entry : *entries) models.push_back(ToModel(*entry));
  return models;
}

template <class List>
void Append(List& list, const List& others) {
  for (const auto& one : others) list.push_back(one);
}

// Adds what the player got from a newer version or configuration, and what this one doesn't know. Otherwise the player would lose it with
// this save.
void AddUnknown(UserDataModel& model, const UserDataModel& unknown) {
  Append(model.UnlockedRooms, unknown.UnlockedRooms);
  for (const auto items : UserDataModel::ItemLists) Append(model.*items, unknown.*items);
  for (const auto& [mode, count] : unknown.UserAnalyticsDataModel->FinishedGameModes)
    model.UserAnalyticsDataModel->FinishedGameModes.Edit()[mode] = count;
  model.Others = unknown.Others;
}

}  // namespace

// Coins, gems and experience are also noted as deltas, with the full amount of the reward even
// when the balance stops at its limit. Coins and gems raise their accumulated totals too.
void DataManager::GiveRewardsToUser(const DataList<RewardData>& rewards) {
  UserData& user = *userData;
  for (const auto& reward : rewards) {
    int amount = reward->rewardValue;
    switch (reward->rewardType) {
      case RewardType::Coin:
        Add(user.coins, amount);
        Add(user.GoldAccumulated, amount);
        CacheService::SaveUserResourcesDelta(user.UserId, amount, 0, 0);
        break;
      case RewardType::Gem:
        Add(user.gems, amount);
        Add(user.GemsAccumulated, amount);
        CacheService::SaveUserResourcesDelta(user.UserId, 0, amount, 0);
        break;
      case RewardType::Exp:
        Add(user.exp, amount);
        CacheService::SaveUserResourcesDelta(user.UserId, 0, 0, amount);
        // The level rises at once, so it is already the new one when the rewards further down the
        // list are given.
        CheckLevelUpdate();
        break;
      case RewardType::Collection: {
        if (!reward->unknownItemId.empty()) user.KeepUnknownItem(reward->unknownItemId, amount);
        auto entry = reward->collectionItem ? user.GetUserCollectionItem(*reward->collectionItem) : nullptr;
        if (!entry) break;
        int count = entry->Count();
        Add(count, amount);
        entry->SetCount(count);
        CacheService::SaveUserCollectionItemCount(entry->collectionItemData->id, count);
        break;
      }
      default:
        break;
    }
  }
  // Saves once after the loop, even for an empty list. ReceiveLate needs this to store journal
  // names that brought no rewards.
  CacheService::SaveUserResources(user);
  SaveUserData();
}

bool DataManager::Receive(const std::string& name, const DataList<RewardData>& rewards) {
  if (userData->journal.Has(name)) return false;
  // The name goes into the journal before the rewards are given, because GiveRewardsToUser saves
  // the player. The other way round, that save could hold the rewards without the name, and they
  // could come a second time.
  userData->List(name, RewardData::AmountsOf(rewards));
  GiveRewardsToUser(rewards);
  return true;
}

void DataManager::NoteCost(const std::string& what, RewardType type, int amount) {
  // A cost is listed as a negative gain: 5 gems become -5. This method starts no save itself, so
  // the note goes out with the next one.
  userData->List(LudoGameStartData::CostOf(GameData::Match().tableId, what), {{EnumName(type), -amount}});
}

void DataManager::ReceiveLate(const UserDataModel& known) {
  if (GameData::IsOffline()) return;  // an offline run doesn't save races, so points for a race would be lost
  const Gains late = userData->journal.MissingFrom(known.Late);
  // The missing gains as a journal of their own, so that a cost can be matched with a prize that
  // comes in the same batch.
  const Journal news{late};
  Amounts sum;
  bool isAnyListed = false;
  for (const auto& gain : late) {
    // What a match on another device has cost is only taken from the player together with the prize of that match.
    const std::string match = LudoGameStartData::PrizeOfCost(gain->Name);
    // There are three cases. A gain that is no cost, or a cost whose prize is news too, counts in
    // full. A cost whose prize this device already has is listed without amounts, so it is settled
    // and takes nothing. A cost without a prize isn't listed, so the next call looks at it again.
    const bool counts = match.empty() || news.Has(match);
    if (!counts && !userData->journal.Has(match)) continue;  // the match may still be going on there
    userData->List(gain->Name, counts ? gain->What : Amounts());
    isAnyListed = true;
    if (!counts) continue;
    // Gains and costs are summed before anything is given: a prize of 500 coins and a cost of 100
    // give 400.
    for (const auto& [what, amount] : gain->What) Add(sum[what], amount);
    UnfinishedMatch::ForgetPaid(gain->Name);
  }
  Amounts gained;
  for (const auto& [what, amount] : sum) {
    if (amount <= 0) continue;  // a lost or sold device must not take anything from the player
    // Race points go to the player's row in that race instead of a balance. They are dropped if
    // the race isn't found, has no such row, or its prize has been claimed.
    if (!what.starts_with(GainModel::Race)) {
      gained[what] = amount;
      continue;
    }
    const auto race = FindFirst(userData->leaderBoardDatas, [&](const LeaderBoardData& one) { return one.PointsName() == what; });
    const auto row = race && !race->IsClaimedReward ? race->GetPlayerData() : nullptr;
    if (!row) continue;
    Add(row->Point, amount);
    race->IsUserJoinLeaderBoard = true;
  }
  if (!isAnyListed) return;
  userData->SetDailyGiftRemainingTime(userData->DailyGiftRemainingTime());  // today's gift may be among the rewards
  const DataList<RewardData> rewards = RewardData::OfAmounts(gained);
  GiveRewardsToUser(rewards);
  ShowInLobby(rewards);
}

void DataManager::GiveBack(int coins, int gems, const std::string& tableId) {
  Add(userData->coins, coins);
  Add(userData->gems, gems);
  // Listed like a cost of the match, but with positive amounts and a new GUID, so several
  // repayments in one match don't share a name. Another device thus counts it only together with
  // the prize of the match. Unlike a reward, it leaves the accumulated totals alone.
  userData->List(LudoGameStartData::CostOf(tableId.empty() ? GameData::Match().tableId : tableId, NewGuid()),
                 {{EnumName(RewardType::Coin), coins}, {EnumName(RewardType::Gem), gems}});
  CacheService::SaveUserResourcesDelta(userData->UserId, coins, gems, 0);
  CacheService::SaveUserResources(*userData);
  SaveUserData();
}

std::shared_ptr<LevelUpData> DataManager::AddLevel() {
  // Needs a table with at least one level, which both callers check. The new level has the next
  // number and the last one's cost and chests, and it stays in the configuration.
  LevelUpData last = *configData->levelMap.back();
  configData->levelMap.push_back(std::make_shared<LevelUpData>(last.level + 1, last.exp, last.chests));
  return configData->levelMap.back();
}

DataList<LevelUpData> DataManager::GetUserLevelUpData() {
  DataList<LevelUpData> reached;
  // The experience needed to reach the level that the loop looks at; the exp of a level is the
  // cost of leaving it. With costs of 100, 200 and 300 for levels 1 to 3, a player at level 1 with
  // 350 experience reaches level 2 (needs 100) and level 3 (needs 300).
  int64_t sum = 0;
  for (const auto& step : configData->levelMap) {
    if (step->level > userData->level) {
      if (sum > userData->exp) return reached;
      reached.push_back(step);
    }
    sum += step->exp;
  }
  // After the end of the table, every further level costs as much experience as the last one. If the last one costs none, no level is
  // added, because this loop would never end.
  while (!configData->levelMap.empty() && configData->levelMap.back()->exp > 0 && sum <= userData->exp) {
    auto step = AddLevel();
    if (step->level > userData->level) reached.push_back(step);
    sum += step->exp;
  }
  return reached;
}

void DataManager::FillLevelUpData(int level) {
  while (!configData->levelMap.empty() && configData->levelMap.back()->level < level) AddLevel();
}

std::shared_ptr<LevelUpData> DataManager::GetLevelUpDataByLevel(int level) {
  FillLevelUpData(level);
  const DataList<LevelUpData>& levels = configData->levelMap;
  if (levels.empty()) return nullptr;
  if (level <= 0) return levels.front();
  auto step = FindFirst(levels, [&](const LevelUpData& one) { return one.level == level; });
  // If the table has a gap at this number, its last level is given.
  return step ? step : levels.back();
}

int DataManager::GetExpSumToReachLevel(int level) {
  FillLevelUpData(level);
  int sum = 0;
  for (const auto& step : configData->levelMap) {
    // Stops before the level's own cost, which is for leaving it: with costs of 100, 200 and 300,
    // reaching level 3 takes 300. This needs a table in ascending order.
    if (step->level >= level) break;
    Add(sum, step->exp);
  }
  return sum;
}

DataManager::LevelProgress DataManager::GetUserLevelProgress(int currentExp) {
  int done = std::max(0, currentExp - GetExpSumToReachLevel(userData->level));  // negative if the levels take more experience than before
  auto step = GetLevelUpDataByLevel(userData->level);
  int span = step ? step->exp : 0;
  // With costs of 100 and 200, a player at level 2 with 150 experience has 50 of 200, so 0.25. A
  // level that costs nothing shows as full, which also avoids a division by zero. Only the value
  // is limited to 1; the text may read 250/200.
  float value = span > 0 ? Clamp01(static_cast<float>(done) / static_cast<float>(span)) : 1;
  return {value, std::to_string(done) + "/" + std::to_string(span)};
}

void DataManager::CheckLevelUpdate() {
  DataList<LevelUpData> reached = GetUserLevelUpData();
  if (reached.empty()) return;
  // 0 means that no chests are waiting. An earlier waiting level is kept, because the levels from
  // it up to the current one are all still to be claimed: with 3 waiting, reaching 5 leaves it at
  // 3.
  if (userData->unclaimedLevel == 0) userData->unclaimedLevel = reached.front()->level;
  userData->level = reached.back()->level;
  configData->SetCurrentDailyGiftData();
  using Name = AnalyticEvents::ParametrType;
  using Value = AnalyticEvents::ParametersValue;
  for (const auto& step : reached) {
    int cost = GetLevelUpDataByLevel(step->PrevLevel())->exp;
    auto feature = GetCurrentVisibleFeatureData(step->level);
    AnalyticEvents::SendEvent(AnalyticEvents::LevelUp, {{Name::PreviousLevel, step->PrevLevel()},
                                                        {Name::LeftoverExperience, userData->exp - cost},
                                                        {Name::UnlockedFeature, feature ? feature->displayName : ""}});
    levelUps.push_back(step);
    AnalyticEvents::SendSpendEvent("Exp", "Exp", cost, userData->exp - cost, Value::LevelUp, "", "");
    // The rest of the loop body is for milestones alone. Whatever concerns each reached level must
    // stand above this line.
    if (!configData->MMPEventsData || !std::ranges::count(configData->MMPEventsData->LevelReachedListMMP, step->level)) continue;
    std::string milestone = FormatText(AnalyticEvents::ReachedLevel, {std::to_string(step->level)});
    AnalyticEvents::SendMilestone(milestone);
  }
  CacheService::SaveUserLevel(userData->level);
}

std::shared_ptr<LevelUpData> DataManager::TryDequeueLevelUpData() {
  if (levelUps.empty()) return nullptr;
  auto step = levelUps.front();
  levelUps.pop_front();
  return step;
}

void DataManager::SetLevelUpClaimed(int level) {
  // Chests must be claimed from the lowest level up, because claiming a level also marks those
  // below it as done. At level 6, claiming 4 leaves 5 waiting, and claiming 6 leaves 0.
  userData->unclaimedLevel = level < userData->level ? level + 1 : 0;
  SaveUserData();
}

void DataManager::RestoreUnclaimedLevelUps() {
  const int first = userData->unclaimedLevel;
  if (first == 0) return;
  // Levels queued in this run can lie in the range below as well, and would otherwise be shown
  // twice.
  levelUps.clear();
  for (int level = first; level <= userData->level; level++) levelUps.push_back(GetLevelUpDataByLevel(level));
}

DataList<FeatureData> DataManager::GetLevelupUnlockingFeatures() const {
  DataList<FeatureData> features;
  for (const auto& step : levelUps)
    for (const auto& feature : GetCurrentFeaturesData(step->level, false)) features.push_back(feature);
  return features;
}

// Adds to what is already stored, so rewards that come before the lobby has shown the last ones
// appear as one sum. In the first training match nothing is stored.
void DataManager::StoreRewardsToShowInLobby(const DataList<RewardData>& rewards) {
  if (isFirstTrainingMatch) return;
  for (const auto& reward : rewards) {
    switch (reward->rewardType) {
      case RewardType::Coin:
        Add(userData->lastCoins, reward->rewardValue);
        break;
      case RewardType::Gem:
        Add(userData->lastGems, reward->rewardValue);
        break;
      case RewardType::Exp:
        Add(userData->lastExp, reward->rewardValue);
        break;
      case RewardType::EventCurrency:
        Add(userData->lastEventCurrency, reward->rewardValue);
        break;
      case RewardType::Collection:
        if (reward->collectionItem && reward->collectionItem->type == CollectionItemType::Key)
          Add(userData->lastCollectionKeyItems[reward->collectionItem->id], reward->rewardValue);
        break;
      default:
        break;
    }
  }
}

void DataManager::ShowInLobby(const DataList<RewardData>& rewards) {
  // An open lobby shows the new balances at once, and looks for stored rewards only when it is shown again.
  if (!ViewManager::Instance()->IsShowing("LobbyMainView")) StoreRewardsToShowInLobby(rewards);
  onReceivedFromOutside.Raise();
}

// Starts the save and returns. The caller learns neither when it ends nor whether it worked.
void DataManager::SaveUserData() { RequestManager::SaveUserDataAsync().RunWithoutAwait(); }

void DataManager::SaveUserData(const std::shared_ptr<UserDataModel>& userDataModel) {
  RequestManager::SaveUserDataAsync(userDataModel).RunWithoutAwait();
}

std::shared_ptr<UserDataModel> DataManager::GetUserDataModel(const UserData& userData) {
  const auto give = [](auto& stored, const auto& own) { stored = static_cast<std::remove_cvref_t<decltype(stored)>>(own); };
  auto model = std::make_shared<UserDataModel>();
  model->UserAnalyticsDataModel = std::make_shared<UserAnalyticsDataModel>();
  // Copies the facts that need no more than a cast. The lines below fill in what needs more, such
  // as rooms, which are saved by their ids.
  ForEachPlayerFact(*model, *model->UserAnalyticsDataModel, userData, give);
  if (userData.UserId.empty()) model->Id = std::nullopt;
  model->UserPublicId = userData.UserPublicId();
  if (userData.lastUnlockedRoom) model->LastUnlockedRoom = userData.lastUnlockedRoom->id;
  model->UnlockedRooms = model->UnlockedRooms.Empty();
  for (const auto& room : userData.unlockedRooms) model->UnlockedRooms.push_back(room->id);
  UserAnalyticsDataModel& analytics = *model->UserAnalyticsDataModel;
  analytics.FinishedGameModes = analytics.FinishedGameModes.Empty();
  for (const auto& [mode, count] : userData.FinishedGameModes) analytics.FinishedGameModes.Edit()[EnumName(mode)] = count;
  model->QuickLeaderBoardDataModels = model->QuickLeaderBoardDataModels.Empty();
  for (const auto& race : userData.leaderBoardDatas) model->QuickLeaderBoardDataModels.push_back(ToModel(*race));
  model->UserKeyDataModels = ModelsOf(userData, CollectionItemType::Key);
  model->UserDiceDataModels = ModelsOf(userData, CollectionItemType::Dice);
  model->UserTokenDataModels = ModelsOf(userData, CollectionItemType::Token);
  model->UserEmojiDataModels = ModelsOf(userData, CollectionItemType::Emoji);
  model->DailyGiftRemainingTime = static_cast<int>(userData.DailyGiftRemainingTime());
  model->NextDailyGift = static_cast<int64_t>(userData.nextDailyGift);
  // Comes last because it appends to the lists filled above. Earlier, their fresh start would
  // throw the unknown entries away.
  if (userData.unknown) AddUnknown(*model, *userData.unknown);
  return model;
}

void DataManager::ChangeBotDiceWeightModifier(float newWeight, std::string_view changeType) {
  // The old weight is kept for the delta in the event: a change from 1 to 1.25 is sent as 0.25.
  float before = std::exchange(userData->botDiceWeightModifier, newWeight);
  PreferenceManager::SetBotDiceWeightModifier(newWeight);
  using Name = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(
      AnalyticEvents::HandicapChange,
      {{Name::Handicap, newWeight}, {Name::HandicapChangeType, changeType}, {Name::HandicapChangeDelta, newWeight - before}});
}

void DataManager::AddUserResourcesDelta(const UserResourcesDataModel& userResources) {
  Add(userData->coins, userResources.Coins);
  Add(userData->gems, userResources.Gems);
  Add(userData->exp, userResources.Exp);
  CacheService::SaveUserResources(*userData);
  SaveUserData();
  CacheService::ClearUserResourcesDelta();
}

}  // namespace ludo
