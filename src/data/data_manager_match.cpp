/*
 * Starts, describes and resumes matches, and switches the default modes they are played in. A new
 * match enters through the SetUpGameStartData that takes configuration records. A stored one goes
 * from RestoreMatch to the overload that takes a MatchStartModel, which may use the first overload
 * and then puts the stored rules and facts back. Both end in SetUpMatch, which leaves the result
 * in GameData, not in DataManager. DescribeMatch writes the model that the restoring path reads,
 * so the two sides must stay in step. The current city must be settled before stakes and start
 * data are made.
 */
#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/log.h"
#include "platform/record/record_json.h"

namespace ludo {

// CurrentRoom hands out a reference, so the assignment changes GameData itself although this
// method is const. Without a current room or a last unlocked one, nothing changes.
void DataManager::LeaveLockedCity() const {
  auto& city = GameData::CurrentRoom();
  if (city && userData->lastUnlockedRoom && !userData->IsRoomUlocked(*city)) city = userData->lastUnlockedRoom;
}

namespace {

// Every start of a match goes through this function, which fills GameData for the match scene.
void SetUpMatch(EGameType gameType, int playersCount, std::shared_ptr<LudoGameLogicSetup> rules, std::shared_ptr<GameModeData> gameMode,
                PlayerModeType playerMode, std::shared_ptr<FeeMultiplierData> stake, std::shared_ptr<AMatchStartData> matchStartData) {
  GameData::RewardData() = std::make_shared<GameRewardData>();
  // Without a stake the coefficient is 1. The stake has to be read here, before it is moved into
  // the start data below.
  GameData::RewardData()->Init({}, stake ? stake->multiplierCoef : 1);
  auto start = std::make_shared<LudoGameStartData>();
  start->Init(gameType, std::move(rules), playersCount, std::move(matchStartData));
  start->gameMode = std::move(gameMode);
  start->playerMode = playerMode;
  start->feeMultiplier = std::move(stake);
  // The city comes from GameData, so callers must have replaced a locked one by now.
  start->city = GameData::CurrentRoom();
  GameData::GameStartData() = start;
}

// The stake of a match that goes on. The match gives the prize for which it was begun, even if the configuration has changed since.
std::shared_ptr<FeeMultiplierData> PromisedStake(const MatchStartModel& match, const RecordList<FeeMultiplierData>& offered) {
  const auto same = FindById(offered, match.FeeMultiplierId);
  if (match.FeeMultiplierId.empty() || offered.empty()) return nullptr;
  // This is a copy, so that the coefficient and places set below don't reach the configuration. If
  // the match's stake is no longer offered, the first offered one stands in for it, under the id
  // of the match.
  const auto stake = std::make_shared<FeeMultiplierData>(same ? *same : *offered[0]);
  stake->id = match.FeeMultiplierId;
  // Without stored prizes, the coefficient and places of the configuration stay.
  if (match.Prizes.empty()) return stake;
  stake->multiplierCoef = match.FeeCoefficient;
  // The places are kept aside before the list is emptied, because their colors are still needed.
  // With two configured places and three stored prizes, the third has index 2 and becomes white.
  const std::vector<std::shared_ptr<PrizedPlaceRewardData>> looks = stake->prizedPlaceRewardsData.Get();
  stake->prizedPlaceRewardsData = {};
  for (const auto& given : match.Prizes) {
    // A null entry still makes a place without a chest. Skipping it would move all later prizes up
    // one rank.
    const GainModel prize = given ? *given : GainModel();
    const size_t index = stake->prizedPlaceRewardsData.size();
    const auto place = std::make_shared<PrizedPlaceRewardData>(index < looks.size() ? looks[index]->Color : colors::White);
    const auto named = FindById(DataManager::Instance()->configData->chests, prize.Name);
    // stake->chest is still the configured chest here, because it is replaced only after the loop.
    const auto look = named ? named : stake->chest;
    if (look && !prize.Name.empty()) {
      // The chest is duplicated before its rewards are set, since the original belongs to the
      // configuration.
      place->Chest = look->Duplicate();
      place->Chest->fixedRewards = RewardData::OfAmounts(prize.What);
    }
    stake->prizedPlaceRewardsData.push_back(place);
  }
  // Index 0 exists, because Prizes isn't empty here and each entry has added a place.
  // DescribePrizes takes the first prize from stake.chest, so the two must agree.
  stake->chest = stake->prizedPlaceRewardsData[0]->Chest;
  return stake;
}

// The facts about a match that only the player's record holds, not the match's room or the configuration. For each of them, `copy` gets its
// place in the stored model and its place in the start data of the game.
template <class Model, class Start, class Copy>
void ForEachOwnMatchFact(Model& model, Start& start, const Copy& copy) {
  // The stored place comes first and the start data second in both directions; the caller's lambda
  // decides which one is written. A fact added here is therefore both saved and restored.
  copy(model.RerollPrice, start.rerollPrice);
  copy(model.PaidCoins, start.paidCoins);
  copy(model.PaidGems, start.paidGems);
  copy(model.TableId, start.tableId);
  copy(model.MutedPlayers, start.mutedPlayers);
  copy(model.MostCoinsOnBoard, start.mostCoinsOnBoard);
  copy(model.MostExpOnBoard, start.mostExpOnBoard);
  copy(model.MostGemsOnBoard, start.mostGemsOnBoard);
}

// Must run after SetUpMatch, which makes new start data without these facts. The result is always
// true, so that callers can return it as their own success.
bool TakeOwnFacts(const MatchStartModel& match) {
  auto& start = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData());
  ForEachOwnMatchFact(match, start, [](const auto& stored, auto& own) { own = stored; });
  return true;
}

}  // namespace

void DataManager::SetUpGameStartData(EGameType gameType, int playersCount, const std::shared_ptr<GameModeData>& gameModeData,
                                     const std::shared_ptr<PlayerModeData>& playerModeData,
                                     const std::shared_ptr<FeeMultiplierData>& feeMultiplierData,
                                     std::shared_ptr<AMatchStartData> matchStartData) {
  LeaveLockedCity();
  // The rules object is shared with the game mode, not copied. What is written to it here stays
  // there until the next match in this mode overwrites it.
  std::shared_ptr<LudoGameLogicSetup> setup = gameModeData->GameLogicSetup;
  setup->gameboardRewardsData = GetGameBoardRewardsData(gameModeData, playerModeData);
  // Matches among friends and against chosen bots don't count for the race.
  const bool isOfRace = gameType != EGameType::MultiplayerWithFriends && gameType != EGameType::VersusAI;
  // Null matters too: it removes the objective that an earlier match may have left in the shared
  // rules.
  setup->leaderboardObjectiveData = isOfRace ? GetLeaderboardObjectiveData(EObjectiveType::LeaderBoardReward) : nullptr;
  // The winner's chest is a duplicate, because the next line fills in its collection rewards and
  // the stake's own chest must not change.
  setup->winnerChest = feeMultiplierData && feeMultiplierData->chest ? feeMultiplierData->chest->Duplicate() : nullptr;
  if (setup->winnerChest) setup->winnerChest->InitCollectionItemsRewards(setup->winnerChest->possibleCollectionItems);
  SetUpMatch(gameType, playersCount, setup, gameModeData, playerModeData ? playerModeData->playerModeType : PlayerModeType(),
             feeMultiplierData, std::move(matchStartData));
}

// Rebuilds a stored match. All checks that return false come before the first change to GameData,
// so a refused description leaves the current room and start data as they were.
bool DataManager::SetUpGameStartData(const MatchStartModel& match, std::shared_ptr<AMatchStartData> matchStartData) {
  constexpr int mostPlayers = 4;
  if (!IsEnumMember<EGameType>(match.GameType) || !IsEnumMember<PlayerModeType>(match.PlayerMode)) return false;
  if (match.PlayersCount < 2 || match.PlayersCount > mostPlayers) return false;
  const auto gameType = static_cast<EGameType>(match.GameType);
  const auto playerMode = static_cast<PlayerModeType>(match.PlayerMode);
  const auto gameMode = GetGameModeData(match.GameModeId);
  const auto playerModeData = GetPlayerModeData(playerMode);
  auto rules = LudoGameLogicSetup::FromString(match.Rules);
  if (!rules) return false;

  // An unknown city keeps the current room.
  if (const auto city = FindById(configData->roomsData, match.CityId)) GameData::CurrentRoom() = city;
  LeaveLockedCity();  // before the stakes are read, because they depend on the city
  // A match of a game mode that this device doesn't know is played on the long board, as all matches against strangers are.
  if (!gameMode && !match.GameModeId.empty()) rules->legTilesCount = LudoGameLogicSetup::ClassicLegTilesCount;
  // A match with a stake keeps it, even if this configuration lacks the game mode, the player mode or the stake itself. The default mode
  // then says what the stake pays.
  const bool isStaked = !match.FeeMultiplierId.empty();
  const auto payingMode = gameMode || !isStaked ? gameMode : configData->GetDefaultGameMode();
  const auto payingPlayers = playerModeData || !isStaked ? playerModeData : configData->GetDefaultPlayerMode();
  // Reached when a match without a stake has an unknown game mode or player mode, or when a needed
  // default is absent. The match then runs on its stored rules alone, without a game mode or
  // stake.
  if (!payingMode || !payingPlayers) {
    SetUpMatch(gameType, match.PlayersCount, std::move(rules), nullptr, playerMode, nullptr, std::move(matchStartData));
    return TakeOwnFacts(match);
  }
  const auto stake = PromisedStake(match, GetFeeMultiplierData(payingPlayers->playerModeType, payingMode->id));
  // Besides making the start data, this call fills the paying mode's rules with board rewards,
  // race objective and winner's chest, which are taken over further down.
  SetUpGameStartData(gameType, match.PlayersCount, payingMode, payingPlayers, stake, std::move(matchStartData));
  auto& start = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData());
  // The paying player mode may be the default one. If the stored mode is Teams and the
  // configuration lacks it, the default sets the stake, but the match stays Teams.
  start.playerMode = playerMode;
  const LudoGameLogicSetup& own = *payingMode->GameLogicSetup;
  // With equal rules, the start data can keep the mode's own rules object. Otherwise the stored
  // rules replace it, so that a changed configuration doesn't alter a match in progress.
  if (gameMode && own.AllRules() == rules->AllRules()) return TakeOwnFacts(match);
  if (gameMode) rules->id = own.id;
  // These three come from the configuration and the stake, so they are carried over from the
  // mode's rules to the stored ones.
  rules->gameboardRewardsData = own.gameboardRewardsData;
  rules->leaderboardObjectiveData = own.leaderboardObjectiveData;
  rules->winnerChest = own.winnerChest;
  start.logicSetup = std::move(rules);
  // Null for an unknown mode: the default mode only lent its stake and must not pass for the mode
  // of the match.
  start.gameMode = gameMode;
  return TakeOwnFacts(match);
}

namespace {

void DescribePrizes(const FeeMultiplierData& stake, MatchStartModel& model) {
  model.FeeCoefficient = stake.multiplierCoef;
  for (size_t i = 0; i < stake.prizedPlaceRewardsData.size(); i++) {
    // An entry is added even for a place without a chest, so that the position in Prizes remains
    // the rank. PromisedStake reads an empty name as no chest.
    const auto prize = std::make_shared<GainModel>();
    if (const auto& chest = i == 0 ? stake.chest : stake.prizedPlaceRewardsData[i]->Chest) {
      prize->Name = chest->id;
      prize->What = RewardData::AmountsOf(chest->fixedRewards);
    }
    model.Prizes.push_back(prize);
  }
}

}  // namespace

// Takes everything from the current start data in GameData, so a match must have been set up
// before.
MatchStartModel DataManager::DescribeMatch() {
  const LudoGameStartData& match = GameData::Match();
  MatchStartModel model;
  model.GameType = static_cast<int>(match.gameType);
  model.PlayersCount = match.playersCount;
  model.PlayerMode = static_cast<int>(match.playerMode);
  model.GameModeId = match.GameModeId();
  model.Rules = match.Rules();
  model.FeeMultiplierId = match.FeeMultiplierId();
  model.CityId = match.city ? match.city->id : "";
  if (match.feeMultiplier) DescribePrizes(*match.feeMultiplier, model);
  ForEachOwnMatchFact(model, match, [](auto& stored, const auto& own) { stored = own; });
  const auto* setup = dynamic_cast<const LudoGameLogicSetup*>(match.logicSetup.get());
  if (setup && setup->gameboardRewardsData) {
    const GameboardRewardsData& board = *setup->gameboardRewardsData;
    // The higher value wins, so a restored match keeps its earlier maximum. With 50 stored and 30
    // on the board it stays 50; with 80 on the board it becomes 80.
    model.MostCoinsOnBoard = std::max(model.MostCoinsOnBoard, board.Most(RewardType::Coin));
    model.MostExpOnBoard = std::max(model.MostExpOnBoard, board.Most(RewardType::Exp));
    model.MostGemsOnBoard = std::max(model.MostGemsOnBoard, board.Most(RewardType::Gem));
  }
  if (const auto* online = dynamic_cast<const MultiplayerMatchStartData*>(match.matchStartData.get())) {
    model.Region = online->region;
    model.ServiceMemory = online->memory;
  }
  return model;
}

// Returns false for a description that can't be read as well as for one that SetUpGameStartData
// refuses. Only a DataError is caught here; other exceptions go on to the caller.
bool DataManager::RestoreMatch(const std::string& description, const std::string& roomName) {
  std::shared_ptr<MatchStartModel> model;
  try {
    model = ReadRecord<MatchStartModel>(std::string_view(description));
  } catch (const DataError& error) {
    Log::Warning(std::string("The unfinished match can't be read: ") + error.what());
  }
  if (!model) return false;
  auto start = std::make_shared<MultiplayerMatchStartData>(false, roomName);
  start->region = model->Region;
  start->memory = model->ServiceMemory;
  return SetUpGameStartData(*model, std::move(start));
}

void DataManager::InitUserData() {
  // The flag is set at once and only the first call loads, so later calls can't overwrite choices
  // made since.
  if (std::exchange(userDataInited, true)) return;
  UserData& user = *userData;
  user.gameType = PreferenceManager::GetGameType();
  user.staticBotsCount = PreferenceManager::GetStaticBotsCount();
  user.multiplayerMatchPlayersCount = PreferenceManager::GetMultiplayerMatchPlayersCount();
  user.multiplayerMatchIsJoining = PreferenceManager::GetMultiplayerMatchIsJoining();
  // An empty stored string counts as no choice and leaves the value that the user data already
  // has.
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
  // The two counts add up to one limit. With 3 reduced and 5 easy matches, the answer is true up
  // to 7 finished matches and false from 8 on.
  return tuning && userData->finishedMatchesCount < tuning->ReducedValueMatchesCount + tuning->EasyMatchesCount;
}

namespace {

// Makes `target` the default mode of its section. `target` takes the order and the unlock level of the former default. Returns false when
// there is nothing to change.
template <class T>
bool SwitchDefault(DataList<T>& modes, const std::shared_ptr<T>& target, bool T::*isDefault, int T::*order) {
  auto current = FindFirst(modes, [&](const T& mode) { return mode.*isDefault; });
  if (!current || current == target) return false;
  for (const auto& mode : modes) (*mode).*isDefault = false;
  (*target).*isDefault = true;
  // The target ends at level 0, open to everyone, and the former default gets the target's old
  // level. A target with level 5 and order 3 and a default with order 1 end as level 0, order 1
  // and level 5, order 3.
  current->unlockLevel = std::exchange(target->unlockLevel, 0);
  std::swap((*current).*order, (*target).*order);
  // The list must follow the swapped orders; modes of equal order keep their places.
  std::ranges::stable_sort(modes, {}, [&](const auto& mode) { return (*mode).*order; });
  return true;
}

}  // namespace

void DataManager::ApplyDefaultPlayerMode() {
  // The name is cleared before it is looked up, so it is tried once, even if no mode matches it.
  std::string name = std::exchange(notAppliedDefaultPlayerMode, "");
  if (name.empty()) return;
  DataList<PlayerModeData>& modes = configData->playerModesData;
  auto target = FindFirst(modes, [&](const PlayerModeData& mode) { return mode.displayName == name; });
  if (!target) return;
  if (SwitchDefault(modes, target, &PlayerModeData::isDefault, &PlayerModeData::order)) userData->InitDefaultPlayerMode();
  // The mode that the player has chosen may now need a higher level.
  auto own = GetPlayerModeData(userData->playerMode);
  if (!own || own->unlockLevel <= userData->level) return;
  if (auto standard = FindFirst(modes, [](const PlayerModeData& mode) { return mode.isDefault; }))
    userData->SetPlayerMode(standard->playerModeType);
}

// Unlike the player mode, this takes effect at once, also in the first full session. The mode is
// found by its featureName, while player modes are found by displayName.
void DataManager::SetDefaultGameMode(const std::string& gameMode) {
  DataList<GameModeData>& modes = configData->gameModesData;
  auto target = FindFirst(modes, [&](const GameModeData& mode) { return mode.featureName == gameMode; });
  if (!target) return;
  if (SwitchDefault(modes, target, &GameModeData::IsDefault, &GameModeData::Order)) userData->InitDefaultGameMode();
  auto own = userData->gameModeId.empty() ? nullptr : GetGameModeData(userData->gameModeId);
  // The switch may have given the player's chosen mode a higher unlock level than the player has
  // reached.
  if (own && own->unlockLevel > userData->level) ResetGameModeToDefault();
}

void DataManager::ResetGameModeToDefault() {
  // Without a default mode, the player's choice stays.
  if (const auto mode = configData->GetDefaultGameMode()) userData->SetGameMode(mode->id);
}

void DataManager::SetDefaultPlayerMode(const std::string& playerMode) {
  // In the first full session the name only waits here until ApplyDefaultPlayerMode is called. A
  // later name replaces one that is still waiting.
  notAppliedDefaultPlayerMode = playerMode;
  if (!isFirstFullSession) ApplyDefaultPlayerMode();
}

}  // namespace ludo
