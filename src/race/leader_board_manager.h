#pragma once

#include <memory>

#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"
#include "data/records/leaderboard.h"

namespace ludo {

// Runs the leaderboard race, all of it on the device and by the server's clock: makes the player's next race from its definition, fills it
// with simulated opponents, ranks the player among them, and pays the prize of a race that the player hasn't claimed in time. The races
// themselves belong to the player and are saved with them. After a restart of the app a new manager takes over.
class LeaderBoardManager : public AManager<LeaderBoardManager> {
 public:
  // The race that the player sees and plays. Null until one has been chosen. A race that is over stays here until the next one is chosen.
  std::shared_ptr<LeaderBoardData> CurrentLeaderBoard;
  // Raised each second while a race runs or waits to be claimed, and once when that ends.
  Event<> onKnockoutRaceTimeChanged;

  // Of the current match: rerolls, items of the race that the player collected, and those that were laid on the board.
  int CountReroll = 0, CollectedObjectivePerGame = 0, CountObjectiveSpawned = 0;
  void ResetCountForEvent() { CountReroll = CollectedObjectivePerGame = CountObjectiveSpawned = 0; }

  // Makes the next race when none runs or waits, settles those that are over, and chooses the current one. An `instant` race begins now
  // instead of by its schedule. `offset` delays the start, in seconds.
  void InitData(bool instant, int64_t offset);
  // All races of the player.
  static DataList<LeaderBoardData>& ListLeaderBoardDatas();

  // Whether a race runs now.
  bool HasActiveLeaderBoard() const;
  // Whether there is a race to wait for, to play in or to claim a reward from.
  bool HasValidLeaderBoard() const;
  // Seconds until the race that runs ends; else 0.
  float RemainingTimeLeaderBoard() const;
  // Seconds until the rewards of a race that has ended are claimed by themselves; 0 when none wait.
  float AutoClaimTime() const;
  // Seconds until the race starts, once it is announced; else 0.
  float PreDurationTime() const;

  // The player joins the race: from now on their points count.
  void JoinLeaderBoard();
  // The player's points; 0 outside a race.
  int GetUserScore() const { return CurrentLeaderBoard ? CurrentLeaderBoard->GetUserPointsInLeaderBoard() : 0; }
  // Whether points count: the player has joined, and the race runs.
  bool IsPlayerRacing() const { return HasActiveLeaderBoard() && CurrentLeaderBoard->IsUserJoinLeaderBoard; }
  // Adds points, if they count; the player's next save contains them. If another device of the player could add the same points, give them
  // a `name`, so that they count only once.
  void UpdateOwnerScore(int score, const std::string& name = "");
  // Moves on to the next artwork. If the player joined the race but didn't claim its prize in time, also pays the prize.
  void ClaimRewardLeaderBoard(const std::shared_ptr<LeaderBoardData>& data);

  void SendEventLBClicked() const;
  void SendEventLBClaimed() const;

 private:
  static bool IsLeaderBoardActive(const LeaderBoardData& data, int64_t currentTime);
  static bool IsLeaderBoardValid(const LeaderBoardData& data, int64_t currentTime);
  static void AddNextRace(LeaderBoardConfig& definition, bool instant, int64_t offset);
  // Both return whether there is something to save.
  bool DropInvalidRaces();
  bool ChooseCurrentRace();

  void CreatePlayerInLeaderBoard(int pointOfUser);
  void UpdateDeterminedBots(bool saveData);
  void SortingLeaderBoard();

  void StartLeaderBoardTimer();
  void LeaderBoardTickHandler(float time);
  void WatchTimes();
  void AutoClaimLeaderBoard();
  void SendEventLBEnded() const;
  void SendRankEvent(std::string_view eventName) const;

  std::unique_ptr<Timer> leaderBoardUpdateTimer;
  float tickTime = 0, newLeaderBoardCheckTickTime = 0;  // seconds since the opponents moved, and since the race was checked
  float oldRemainingTime = 0, oldAutoClaimTime = 0;     // as the last tick saw them
  int currentUserRank = 0;
};

}  // namespace ludo
