#pragma once

#include <memory>

#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"
#include "data/records/leaderboard.h"

namespace ludo {

// Runs the leaderboard race, all of it on the device and by the server's clock. Makes the player's next race from its definition, fills it
// with simulated opponents, ranks the player among them, and pays the prize if the player hasn't claimed it in time. The races are part of
// the player's record and saved with it, so a restart of the app doesn't lose them.
class LeaderBoardManager : public AManager<LeaderBoardManager> {
 public:
  // The race that the player sees and plays. Null until one has been chosen. A race that is over stays here until the next one is chosen.
  std::shared_ptr<LeaderBoardData> CurrentLeaderBoard;
  // Raised each second while a race runs or its prize waits to be claimed, and once more when that time is over.
  Event<> onKnockoutRaceTimeChanged;
  // The time, by `Time::UnscaledNow()`, before which the lobby doesn't invite the player again. Each match builds a new lobby, which must
  // know that the player has closed the invitation.
  double invitationsRestUntil = 0;

  // Counts of the current match: rerolls, items of the race that the player collected, and items that were laid on the board.
  int CountReroll = 0, CollectedObjectivePerGame = 0, CountObjectiveSpawned = 0;
  void ResetCountForEvent() { CountReroll = CollectedObjectivePerGame = CountObjectiveSpawned = 0; }

  // Pays and removes races that are over, makes the next race when none runs or waits, and chooses the current one. An `instant` race
  // begins now instead of by its schedule. `offset` delays the start, in seconds.
  void InitData(bool instant, int64_t offset);
  // All races of the player.
  static DataList<LeaderBoardData>& ListLeaderBoardDatas();

  // Whether a race runs now.
  bool HasActiveLeaderBoard() const;
  // Whether there is a race for which the player can wait, in which they can play, or whose prize they can claim.
  bool HasValidLeaderBoard() const;
  // Seconds until the running race ends; 0 when none runs.
  float RemainingTimeLeaderBoard() const;
  // Seconds until the game claims the prize of an ended race for the player; 0 when no prize waits.
  float AutoClaimTime() const;
  // Seconds until an announced race starts; 0 when none is announced.
  float PreDurationTime() const;

  // Lets the player join the race. From then on their points count.
  void JoinLeaderBoard();
  // The player's points; 0 outside a race.
  int GetUserScore() const { return CurrentLeaderBoard ? CurrentLeaderBoard->GetUserPointsInLeaderBoard() : 0; }
  // Whether points count: the player has joined, and the race runs.
  bool IsPlayerRacing() const { return HasActiveLeaderBoard() && CurrentLeaderBoard->IsUserJoinLeaderBoard; }
  // Adds points if the player is racing. The player's next save contains them. If another device of the player could add the same points,
  // give them a `name`, so that they count only once.
  void UpdateOwnerScore(int score, const std::string& name = "");
  // Moves on to the next artwork. If the player joined the race but didn't claim its prize in time, also pays the prize.
  void ClaimRewardLeaderBoard(const std::shared_ptr<LeaderBoardData>& data);

  void SendEventLBClicked() const;
  void SendEventLBClaimed() const;

 private:
  static bool IsLeaderBoardActive(const LeaderBoardData& data, int64_t currentTime);
  static bool IsLeaderBoardValid(const LeaderBoardData& data, int64_t currentTime);
  static void AddNextRace(LeaderBoardConfig& definition, bool instant, int64_t offset);
  // Both return whether they changed something that must be saved.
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
  float tickTime = 0, newLeaderBoardCheckTickTime = 0;  // seconds since the opponents last moved, and since the last look for a new race
  float oldRemainingTime = 0, oldAutoClaimTime = 0;     // the values at the last tick
  int currentUserRank = 0;
};

}  // namespace ludo
