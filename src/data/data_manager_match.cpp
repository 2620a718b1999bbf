#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

void DataManager::SetUpGameStartData(EGameType gameType, int playersCount, const std::shared_ptr<GameModeData>& gameModeData,
                                     const std::shared_ptr<PlayerModeData>& playerModeData,
                                     const std::shared_ptr<FeeMultiplierData>& feeMultiplierData,
                                     std::shared_ptr<AMatchStartData> matchStartData) {
  std::shared_ptr<LudoGameLogicSetup> setup = gameModeData->GameLogicSetup;
  setup->gameboardRewardsData = GetGameBoardRewardsData(gameModeData, playerModeData);
  setup->leaderboardObjectiveData = GetLeaderboardObjectiveData(EObjectiveType::LeaderBoardReward);
  setup->winnerChest = feeMultiplierData && feeMultiplierData->chest ? feeMultiplierData->chest->Duplicate() : nullptr;
  if (setup->winnerChest) setup->winnerChest->InitCollectionItemsRewards(setup->winnerChest->possibleCollectionItems);

  GameData::RewardData() = std::make_shared<GameRewardData>();
  GameData::RewardData()->Init({}, feeMultiplierData ? feeMultiplierData->multiplierCoef : 1);
  auto start = std::make_shared<LudoGameStartData>();
  start->Init(gameType, setup, playersCount, std::move(matchStartData));
  GameData::GameStartData() = start;
}

void DataManager::InitUserData() {
  if (std::exchange(userDataInited, true)) return;
  UserData& user = *userData;
  user.gameType = PreferenceManager::GetGameType();
  user.staticBotsCount = PreferenceManager::GetStaticBotsCount();
  user.multiplayerMatchPlayersCount = PreferenceManager::GetMultiplayerMatchPlayersCount();
  user.multiplayerMatchIsJoining = PreferenceManager::GetMultiplayerMatchIsJoining();
  auto takeStored = [](std::string& value, std::string stored) {
    if (!stored.empty()) value = std::move(stored);
  };
  takeStored(user.multiplayerMatchRoomName, PreferenceManager::GetMultiplayerMatchRoomName());
  takeStored(user.gameModeId, PreferenceManager::GetGameMode());
  takeStored(user.feeMultiplierId, PreferenceManager::GetFeeMultiplier());
  user.playerMode = PreferenceManager::GetPlayerMode().value_or(user.playerMode);
}

bool DataManager::ShouldPlayEasyMatches() const {
  const auto& tuning = configData->botDiceWeightModifierConfig;
  return tuning && userData->finishedMatchesCount < tuning->ReducedValueMatchesCount + tuning->EasyMatchesCount;
}

namespace {

// Makes `target` the default of its section, in the place and at the level of the one before. False when there is nothing to change.
template <class T>
bool SwitchDefault(DataList<T>& modes, const std::shared_ptr<T>& target, bool T::*isDefault, int T::*order) {
  auto current = FindFirst(modes, [&](const T& mode) { return mode.*isDefault; });
  if (!current || current == target) return false;
  for (const auto& mode : modes) (*mode).*isDefault = false;
  (*target).*isDefault = true;
  current->unlockLevel = std::exchange(target->unlockLevel, 0);
  std::swap((*current).*order, (*target).*order);
  std::ranges::stable_sort(modes, {}, [&](const auto& mode) { return (*mode).*order; });
  return true;
}

}  // namespace

void DataManager::ApplyDefaultPlayerMode() {
  std::string name = std::exchange(notAppliedDefaultPlayerMode, "");
  if (name.empty()) return;
  DataList<PlayerModeData>& modes = configData->playerModesData;
  auto target = FindFirst(modes, [&](const PlayerModeData& mode) { return mode.displayName == name; });
  if (!target) return;
  if (SwitchDefault(modes, target, &PlayerModeData::isDefault, &PlayerModeData::order)) userData->InitDefaultPlayerMode();
  // The player's own mode may have moved out of reach.
  auto own = GetPlayerModeData(userData->playerMode);
  if (!own || own->unlockLevel <= userData->level) return;
  if (auto standard = FindFirst(modes, [](const PlayerModeData& mode) { return mode.isDefault; }))
    userData->SetPlayerMode(standard->playerModeType);
}

void DataManager::SetDefaultGameMode(const std::string& gameMode) {
  DataList<GameModeData>& modes = configData->gameModesData;
  auto target = FindFirst(modes, [&](const GameModeData& mode) { return mode.featureName == gameMode; });
  if (!target) return;
  if (SwitchDefault(modes, target, &GameModeData::IsDefault, &GameModeData::Order)) userData->InitDefaultGameMode();
  auto own = userData->gameModeId.empty() ? nullptr : GetGameModeData(userData->gameModeId);
  if (own && own->unlockLevel > userData->level) ResetGameModeToDefault();
}

void DataManager::ResetGameModeToDefault() {
  if (auto mode = FindFirst(configData->gameModesData, [](const GameModeData& one) { return one.IsDefault; }))
    userData->SetGameMode(mode->id);
}

void DataManager::SetDefaultPlayerMode(const std::string& playerMode) {
  notAppliedDefaultPlayerMode = playerMode;
  if (!isFirstFullSession) ApplyDefaultPlayerMode();
}

}  // namespace ludo
