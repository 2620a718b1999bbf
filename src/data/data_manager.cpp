/*
 * Fills the manager with copies of the built-in configuration and player, keeps the server's
 * clock, and answers lookups by id, type or level. The lookups search configData's lists in their
 * order; those for stakes and board rewards start from GameData's current room, and the terms of a
 * race come from userData first. OnInstanceCreated must have filled configData before a lookup
 * reads it. Filtered lists are new lists, but the records in them are shared with the
 * configuration.
 */
#include "data/data_manager.h"

#include "data/embedded_data_manager.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "platform/loop/time.h"

namespace ludo {

void DataManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  InitEmbeddedData();
}

void DataManager::InitEmbeddedData() {
  EmbeddedDataManager* embedded = EmbeddedDataManager::Instance();
  // Without built-in data both pointers stay as they are, which is null in a new manager.
  if (!embedded || !embedded->ConfigData()) return;
  // Keep this order. Records of the configuration look each other up in the current configuration, and the player's records need the
  // complete configuration.
  configData = std::dynamic_pointer_cast<ConfigData>(embedded->ConfigData()->Clone());
  configData->UpdateEmbeddedReferences();
  userData = std::dynamic_pointer_cast<UserData>(embedded->UserData()->Clone());
  userData->UpdateEmbeddedReferences();
}

// Zero means that no server time has been set yet. Callers then get 0 instead of the bare running
// time.
double DataManager::ServerTime() const { return serverTimeAtStart == 0 ? 0 : serverTimeAtStart + Time::UnscaledNow(); }

// Stores a difference, not the time itself: if 1000 is given while UnscaledNow is 40, 960 is kept,
// and when UnscaledNow is 55, ServerTime gives 1015. Setting the time again replaces the old
// difference.
void DataManager::SetServerTime(double time) { serverTimeAtStart = time - Time::UnscaledNow(); }

std::shared_ptr<CollectionItemData> DataManager::GetCollectionItemDataById(const std::string& id) const { return FindConfiguredItem(id); }

std::shared_ptr<GameModeData> DataManager::GetGameModeData(const std::string& gameModeId) const {
  return FindById(configData->gameModesData, gameModeId);
}

std::shared_ptr<PlayerModeData> DataManager::GetPlayerModeData(PlayerModeType type) const {
  return FindFirst(configData->playerModesData, [&](const PlayerModeData& mode) { return mode.playerModeType == type; });
}

DataList<PlayerModeData> DataManager::GetPlayerModesByGroup(PlayerModeGroup group) const {
  // This is a copy of the list, so erasing from it leaves the configuration alone.
  DataList<PlayerModeData> modes = configData->playerModesData;
  std::erase_if(modes, [&](const auto& mode) { return mode->playerModeGroup != group; });
  return modes;
}

// Goes from the current room to the entry of the player mode, and from there to the setup of the
// game mode. If the room is no city, or one of these steps finds nothing, the later ones are
// skipped and the result is an absent list.
RecordList<FeeMultiplierData> DataManager::GetFeeMultiplierData(PlayerModeType playerModeType, const std::string& gameModeId) const {
  auto city = std::dynamic_pointer_cast<LudoRoomData>(GameData::CurrentRoom());
  auto rewards = city ? FindFirst(city->playerModeGameModeRewardsDatas,
                                  [&](const PlayerModeGameModeRewardsData& entry) {
                                    return entry.playerModeData && entry.playerModeData->playerModeType == playerModeType;
                                  })
                      : nullptr;
  auto gameMode = rewards ? GetGameModeData(gameModeId) : nullptr;
  auto setup = gameMode ? rewards->gameModeConfigsDictionary.Get(gameMode) : nullptr;
  if (!setup) return {};
  return setup->FeeMultipliers;
}

std::shared_ptr<FeeMultiplierData> DataManager::GetFeeMultiplierData(const std::string& feeMultiplierId, PlayerModeType playerModeType,
                                                                     const std::string& gameModeId) const {
  return FindById(GetFeeMultiplierData(playerModeType, gameModeId), feeMultiplierId);
}

std::shared_ptr<RubberBandingConfig> DataManager::GetRubberBandingConfig(PlayerModeType playerModeType,
                                                                         const std::string& gameModeId) const {
  auto playerMode = GetPlayerModeData(playerModeType);
  return playerMode ? GetRubberBandingConfig(playerMode->id, gameModeId) : nullptr;
}

std::shared_ptr<RubberBandingConfig> DataManager::GetRubberBandingConfig(const std::string& playerModeId,
                                                                         const std::string& gameModeId) const {
  return FindFirst(configData->rubberBandingConfigs, [&](const RubberBandingConfig& config) {
    return config.playerModeId == playerModeId && config.gameModeId == gameModeId;
  });
}

std::shared_ptr<CollectionItemData> DataManager::GetTokenPenguin() const {
  return FindFirst(configData->collectionItemsData.Get(CollectionItemType::Token),
                   [](const CollectionItemData& item) { return item.itemName == EarlyMatchBonusTokenName; });
}

std::shared_ptr<GameboardRewardsData> DataManager::GetGameBoardRewardsData(const std::shared_ptr<GameModeData>& gameModeData,
                                                                           const std::shared_ptr<PlayerModeData>& playerModeData) const {
  auto city = std::dynamic_pointer_cast<LudoRoomData>(GameData::CurrentRoom());
  if (!city) return nullptr;
  // Compares the records by pointer, not by type as GetFeeMultiplierData does, so the caller must
  // pass the very records that the city's entries hold.
  for (const auto& entry : city->playerModeGameModeRewardsDatas)
    if (entry->playerModeData == playerModeData) return entry->gameModeConfigsDictionary.Get(gameModeData);
  return nullptr;
}

// A race that the player has joined keeps its own terms, even if the configuration has changed.
std::shared_ptr<LeaderboardObjectiveData> DataManager::GetLeaderboardObjectiveData(EObjectiveType objectiveType) const {
  const auto isWanted = [&](const LeaderBoardConfig& config) { return config.objectiveType == objectiveType; };
  // A race whose prize has been claimed no longer binds the player, so the terms come from the
  // configuration again.
  const auto joined = FindFirst(userData->leaderBoardDatas, [&](const LeaderBoardData& race) {
    return race.IsUserJoinLeaderBoard && !race.IsClaimedReward && race.LeaderBoardConfig && isWanted(*race.LeaderBoardConfig);
  });
  const auto terms = joined ? joined->LeaderBoardConfig : FindFirst(configData->leaderBoardConfigs, isWanted);
  return terms ? terms->leaderboardObjectiveData : nullptr;
}

std::shared_ptr<FeatureData> DataManager::GetUpComingFeatureData(int userLevel) const {
  std::shared_ptr<FeatureData> next;
  // Keeps the lowest level above the player's. With features at 7, 5 and 9 and a player at level
  // 4, it takes 7 and then 5. Of two features at the same level the earlier one stays, because the
  // comparison is strict.
  for (const auto& feature : configData->FeaturesData())
    if (feature->visibleUnlock && feature->unlockLevel > userLevel && (!next || feature->unlockLevel < next->unlockLevel)) next = feature;
  return next;
}

int DataManager::GetUpcomingFeatureDataUnlockLevel(int userLevel) const {
  auto feature = GetUpComingFeatureData(userLevel);
  return feature ? feature->unlockLevel : 0;
}

DataList<FeatureData> DataManager::GetCurrentFeaturesData(int userLevel, bool visibleOnly) const {
  DataList<FeatureData> features = configData->FeaturesData();
  std::erase_if(features,
                [&](const auto& feature) { return feature->unlockLevel != userLevel || (visibleOnly && !feature->visibleUnlock); });
  return features;
}

std::shared_ptr<FeatureData> DataManager::GetCurrentVisibleFeatureData(int userLevel) const {
  auto features = GetCurrentFeaturesData(userLevel, true);
  // Several features may open at one level. The first in the configuration's order stands for
  // them.
  return features.empty() ? nullptr : features.front();
}

int DataManager::GetPrevFeatureDataUnlockLevel(int userLevel) const {
  int level = 0;
  // A feature that opens at the player's own level counts as well: with features at 3 and 5, level
  // 5 gives 5, level 4 gives 3 and level 2 gives 1.
  for (const auto& feature : configData->FeaturesData())
    if (feature->visibleUnlock && feature->unlockLevel <= userLevel) level = std::max(level, feature->unlockLevel);
  return level > 0 ? level : 1;
}

UserProfile& DataManager::Profile() const { return *userData; }

// As long as there is no player, a feature counts as locked.
bool DataManager::IsFeatureUnlocked(const FeatureData& feature) const { return userData && userData->level >= feature.unlockLevel; }

}  // namespace ludo
