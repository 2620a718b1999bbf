#include "race/leader_board_manager.h"

#include <algorithm>
#include <ctime>

#include "core/managers/event_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/recurrence_rule.h"
#include "data/records/user_data.h"
#include "platform/base/guard.h"
#include "platform/base/guid.h"
#include "platform/base/log.h"
#include "race/race_opponents.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

namespace {

constexpr float NewLeaderBoardCheckSeconds = 10;

int64_t RaceClock() { return static_cast<int64_t>(DataManager::Instance()->ServerTime()); }

// When the race starts and ends, and whether it is open now. Empty for a race without schedule or definition.
Schedule::Window WindowOf(const std::shared_ptr<LeaderBoardData>& race, int64_t now) {
  return race && race->schedule && race->LeaderBoardConfig ? race->schedule->Occurs(now) : Schedule::Window{};
}

// Whether the race was made while the phone was set to a later date. Such a race starts further in the future than the one pause that lies
// between two races.
bool IsOfAnotherDate(const LeaderBoardData& race, int64_t now) {
  if (!race.schedule || !race.schedule->Recurrence()) return false;
  const int64_t start = race.schedule->StartTime();
  const auto next = race.schedule->Recurrence()->NextAfter(start);
  return next && start - now > *next - race.schedule->Occurs(start).end;
}

std::string DateText(int64_t seconds) {
  const auto time = static_cast<std::time_t>(seconds);
  std::tm date{};
  char text[32] = "";
  if (gmtime_r(&time, &date)) std::strftime(text, sizeof(text), "%Y/%m/%d %H:%M:%S", &date);
  return text;
}

}  // namespace

// --- where a race stands ---

DataList<LeaderBoardData>& LeaderBoardManager::ListLeaderBoardDatas() { return DataManager::Instance()->userData->leaderBoardDatas; }

bool LeaderBoardManager::IsLeaderBoardActive(const LeaderBoardData& data, int64_t currentTime) {
  return data.schedule && data.LeaderBoardConfig && data.schedule->Occurs(currentTime).isOpen;
}

bool LeaderBoardManager::IsLeaderBoardValid(const LeaderBoardData& data, int64_t currentTime) {
  if (!data.schedule || !data.LeaderBoardConfig || data.IsClaimedReward) return false;
  const int64_t end = data.schedule->Occurs(currentTime).end;
  return (currentTime < end || data.IsUserJoinLeaderBoard) && currentTime <= end + data.LeaderBoardConfig->timeWaitToClaimReward;
}

bool LeaderBoardManager::HasActiveLeaderBoard() const {
  return CurrentLeaderBoard && IsLeaderBoardActive(*CurrentLeaderBoard, RaceClock());
}

bool LeaderBoardManager::HasValidLeaderBoard() const { return CurrentLeaderBoard && IsLeaderBoardValid(*CurrentLeaderBoard, RaceClock()); }

float LeaderBoardManager::RemainingTimeLeaderBoard() const {
  if (!HasActiveLeaderBoard()) return 0;
  const int64_t now = RaceClock();
  return static_cast<float>(WindowOf(CurrentLeaderBoard, now).end - now);
}

float LeaderBoardManager::AutoClaimTime() const {
  if (!HasValidLeaderBoard()) return 0;
  const int64_t now = RaceClock();
  const Schedule::Window window = WindowOf(CurrentLeaderBoard, now);
  if (window.isOpen || now < window.start) return 0;
  return static_cast<float>(window.end + CurrentLeaderBoard->LeaderBoardConfig->timeWaitToClaimReward - now);
}

float LeaderBoardManager::PreDurationTime() const {
  if (!CurrentLeaderBoard || !CurrentLeaderBoard->schedule) return 0;
  const int64_t now = RaceClock(), left = WindowOf(CurrentLeaderBoard, now).start - now;
  return left > 0 && left <= CurrentLeaderBoard->schedule->PreDuration() ? static_cast<float>(left) : 0;
}

// --- choosing the race ---

void LeaderBoardManager::InitData(bool instant, int64_t offset) {
  if (GameData::IsOffline()) return;
  StartLeaderBoardTimer();
  if (!Util::IsInternetReachable()) return;

  const ConfigData& config = *DataManager::Instance()->configData;
  const auto isOfVariant = [&](const auto& definition) { return definition->variantName == config.leaderboardVariant; };
  const auto definition = std::ranges::find_if(config.leaderBoardConfigs, isOfVariant);
  if (definition != config.leaderBoardConfigs.end() && (*definition)->schedule) AddNextRace(**definition, instant, offset);
  const bool dropped = DropInvalidRaces(), chosen = ChooseCurrentRace();
  // Remember the times of the new race. Otherwise the next tick would take the change for the end of a race.
  oldRemainingTime = RemainingTimeLeaderBoard();
  oldAutoClaimTime = AutoClaimTime();
  if (dropped || chosen) DataManager::Instance()->SaveUserData();
}

void LeaderBoardManager::AddNextRace(LeaderBoardConfig& definition, bool instant, int64_t offset) {
  const int64_t now = RaceClock();
  // Drop races that were made while the phone had another date. But keep a race that the player has joined.
  std::erase_if(ListLeaderBoardDatas(), [&](const auto& race) { return !race->IsUserJoinLeaderBoard && IsOfAnotherDate(*race, now); });
  // If the phone's date was set back, a race that has already ended must not begin again.
  const int64_t untilLastEnd = DataManager::Instance()->userData->lastRaceEnd - now;
  bool isBlocked = untilLastEnd > 0 && untilLastEnd <= definition.schedule->Duration();
  for (const auto& race : ListLeaderBoardDatas()) {
    if (IsOfAnotherDate(*race, now)) continue;
    if (race->name != definition.id) {
      isBlocked |= IsLeaderBoardActive(*race, now);
      continue;
    }
    if (!race->IsUserJoinLeaderBoard || !race->LeaderBoardConfig) race->UpdateDataWithConfig(definition, definition.id);
    isBlocked |= !race->schedule || now < race->schedule->StartTime() || IsLeaderBoardActive(*race, now);
  }
  if (isBlocked) return;

  int64_t start = instant ? now : definition.schedule->StartTime();
  // Take the start from the definition's calendar. The definition's StartTime is the start of the last race, which may have begun off
  // schedule when the player reached the level that opens the races.
  if (!instant && definition.schedule->Recurrence()) {
    if (const Schedule::Window next = definition.schedule->NextReccurentOccurance(now); next.isOpen) start = next.start;
  }
  auto race = std::make_shared<LeaderBoardData>();
  race->UpdateDataWithConfig(definition, definition.id);
  // Each race gets its own copy of the schedule. With a shared one, the start of the next race would also move the start of this race.
  race->SetSchedule(std::make_shared<Schedule>(*definition.schedule));
  race->schedule->SetStartTime(start + offset);
  if (!IsLeaderBoardValid(*race, now)) return;
  definition.schedule->SetStartTime(start + offset);
  ListLeaderBoardDatas().push_back(race);
}

bool LeaderBoardManager::DropInvalidRaces() {
  DataList<LeaderBoardData> over;
  for (const auto& race : ListLeaderBoardDatas())
    if (!IsLeaderBoardValid(*race, RaceClock())) over.push_back(race);
  for (const auto& race : over) {
    ClaimRewardLeaderBoard(race);
    if (race->IsUserJoinLeaderBoard) DataManager::Instance()->userData->lastRaceEnd = WindowOf(race, RaceClock()).end;
    std::erase(ListLeaderBoardDatas(), race);
  }
  return !over.empty();
}

bool LeaderBoardManager::ChooseCurrentRace() {
  const DataList<LeaderBoardData>& races = ListLeaderBoardDatas();
  if (races.empty()) {
    Log::Warning("*** no lb found");
    return false;
  }
  // The race that the player has joined comes first, until its prize is claimed. There can be a second race when the configuration or the
  // phone's date has changed.
  CurrentLeaderBoard = *std::ranges::min_element(races, {}, [now = RaceClock()](const auto& race) {
    const int64_t start = race->schedule->StartTime();
    return std::pair(!race->IsUserJoinLeaderBoard || start > now, start);
  });
  const Schedule::Window window = WindowOf(CurrentLeaderBoard, RaceClock());
  Log::Info("*** found min valid lb: " + DateText(window.start) + "-" + DateText(window.end));
  const auto& objective = CurrentLeaderBoard->LeaderBoardConfig->leaderboardObjectiveData;
  CountObjectiveSpawned = objective ? objective->InitialSpawnCount : 0;
  CreatePlayerInLeaderBoard(0);
  return true;
}

// --- points and ranks ---

void LeaderBoardManager::CreatePlayerInLeaderBoard(int pointOfUser) {
  LeaderBoardData& race = *CurrentLeaderBoard;
  if (race.listPlayers.empty()) race.listPlayers = race_opponents::Create(*race.LeaderBoardConfig);
  if (!race.GetPlayerData()) {
    const UserData& user = *DataManager::Instance()->userData;
    auto row = std::make_shared<LeaderBoardPlayerData>();
    row->IsUser = true;
    row->PlayerName = user.playerName;
    row->AvatarUrl = user.userAvatarUrl;
    row->Point = pointOfUser;
    race.listPlayers.insert(race.listPlayers.begin(), row);
  }
  UpdateDeterminedBots(false);
}

void LeaderBoardManager::JoinLeaderBoard() {
  if (!CurrentLeaderBoard) return;
  CurrentLeaderBoard->IsUserJoinLeaderBoard = true;
  UpdateDeterminedBots(true);
}

void LeaderBoardManager::UpdateOwnerScore(int score, const std::string& name) {
  if (!IsPlayerRacing()) return;
  if (auto row = CurrentLeaderBoard->GetPlayerData()) row->Point += score;
  DataManager::Instance()->userData->List(name.empty() ? "points-" + NewGuid() : name, {{CurrentLeaderBoard->PointsName(), score}});
  SortingLeaderBoard();
}

void LeaderBoardManager::UpdateDeterminedBots(bool saveData) {
  race_opponents::Advance(*CurrentLeaderBoard, RaceClock());
  SortingLeaderBoard();
  EventManager::Instance()->FireEvent(EventType::UpdateLeaderBoard, nullptr, nullptr);
  if (saveData) DataManager::Instance()->SaveUserData();
}

void LeaderBoardManager::SortingLeaderBoard() {
  const int before = CurrentLeaderBoard->GetUserRankInLeaderBoard();
  CurrentLeaderBoard->RankPlayers();
  if (!CurrentLeaderBoard->GetPlayerData()) return;
  UserData& user = *DataManager::Instance()->userData;
  currentUserRank = CurrentLeaderBoard->GetUserRankInLeaderBoard();
  user.currentUserIndexLeaderBoard = currentUserRank - 1;
  user.oldUserIndexLeaderBoard = before - 1;
  user.playRankUpInLeaderBoard = currentUserRank < before;
}

// --- the clock ---

void LeaderBoardManager::StartLeaderBoardTimer() {
  if (leaderBoardUpdateTimer) return;
  leaderBoardUpdateTimer = std::make_unique<Timer>(1.0F, true, true, -1.0F);
  leaderBoardUpdateTimer->onTick.Add({this, [this](float time) {
                                        // An error would stop the timer, and then no race would go on until the app is started again.
                                        Guarded("The race", [&] { LeaderBoardTickHandler(time); });
                                      }});
}

void LeaderBoardManager::LeaderBoardTickHandler(float time) {
  if (CurrentLeaderBoard) {
    tickTime += time;
    if (tickTime >= static_cast<float>(CurrentLeaderBoard->LeaderBoardConfig->timeRefresh)) {
      tickTime = 0;
      UpdateDeterminedBots(true);
    }
    WatchTimes();
  }
  newLeaderBoardCheckTickTime += time;
  if (newLeaderBoardCheckTickTime <= NewLeaderBoardCheckSeconds) return;
  newLeaderBoardCheckTickTime = 0;
  if (!HasValidLeaderBoard()) InitData(false, 0);
}

void LeaderBoardManager::WatchTimes() {
  const float remaining = RemainingTimeLeaderBoard(), untilAutoClaim = AutoClaimTime();
  const bool remainingChanged = std::exchange(oldRemainingTime, remaining) != remaining;
  const bool autoClaimChanged = std::exchange(oldAutoClaimTime, untilAutoClaim) != untilAutoClaim;
  if (remainingChanged && remaining <= 0) {
    UpdateDeterminedBots(true);
    SendEventLBEnded();
  }
  if (autoClaimChanged && untilAutoClaim <= 0) AutoClaimLeaderBoard();
  if (remainingChanged || autoClaimChanged) onKnockoutRaceTimeChanged.RaiseGuarded("The race's time");
}

// --- the prize ---

void LeaderBoardManager::AutoClaimLeaderBoard() {
  ClaimRewardLeaderBoard(CurrentLeaderBoard);
  DataManager::Instance()->SaveUserData();
}

void LeaderBoardManager::ClaimRewardLeaderBoard(const std::shared_ptr<LeaderBoardData>& data) {
  if (CurrentLeaderBoard) LeaderBoardData::SetNextLeaderBoard();
  if (!data || data->IsClaimedReward || !data->IsUserJoinLeaderBoard || !data->LeaderBoardConfig) return;
  if (IsLeaderBoardValid(*data, RaceClock())) return;
  race_opponents::Advance(*data, RaceClock());
  data->RankPlayers();
  const DataList<RewardData> prize = data->LeaderBoardConfig->GetRewardUserByRank(data->GetUserRankInLeaderBoard());
  if (prize.empty()) return;
  // Set this before the prize is given, because giving it saves the player. The save must say that the prize has been paid.
  data->IsClaimedReward = true;
  DataManager::Instance()->GiveRewardsToUser(prize);
  DataManager::Instance()->ShowInLobby(prize);
}

// --- analytics ---

void LeaderBoardManager::SendEventLBEnded() const { SendRankEvent(AnalyticEvents::LeaderboardEventEnded); }

void LeaderBoardManager::SendEventLBClaimed() const { SendRankEvent(AnalyticEvents::LeaderboardEventClaimed); }

void LeaderBoardManager::SendRankEvent(std::string_view eventName) const {
  using Parameter = AnalyticEvents::ParametrType;
  const auto definition = CurrentLeaderBoard ? CurrentLeaderBoard->LeaderBoardConfig : nullptr;
  if (!definition || definition->displayName.empty()) return;
  AnalyticEvents::SendEvent(eventName, {{Parameter::LeaderBoardId, definition->displayName}, {Parameter::PlayerRank, currentUserRank}});
}

void LeaderBoardManager::SendEventLBClicked() const {
  using Parameter = AnalyticEvents::ParametrType;
  AnalyticEvents::SendEvent(AnalyticEvents::LeaderboardEventClicked,
                            {{Parameter::LeaderBoardId, CurrentLeaderBoard ? CurrentLeaderBoard->name : ""},
                             {Parameter::IsQuickLeaderBoardLive, DataManager::Instance()->HasActiveLeaderBoard()}});
}

}  // namespace ludo
