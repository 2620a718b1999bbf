#pragma once

#include "support/sensible_player.h"

namespace ludo {

// A sensible player who stays for years. This player copes with any state in which the game was left, goes on playing without a network,
// and takes an account from phone to phone. Matches can be decided early, because it would take too long to play them all out.
class LongtimePlayer : public SensiblePlayer {
 public:
  using SensiblePlayer::SensiblePlayer;

  // Goes from the launch to the lobby, or to the unfinished match.
  bool Arrive();
  // Plays the unfinished match to its result, or is told that it is over.
  bool FinishOldMatch();
  // From the lobby: starts a match against a bot on this device. False when the player hasn't come so far yet.
  bool StartMatchWithBot();
  // Plays the match that is offered for so many seconds at least, and ends it.
  bool PlayBriefly(double seconds, bool wins);
  // Decides the running match: the player gets the first place, or the last.
  void EndMatch(bool wins);

  // Goes from the set-up to a new room for friends and returns its code; empty if the player can't open one yet.
  std::string OpenRoom();
  void EnterRoom(const std::string& code);
  // Takes one step at most, so that others can play too. True when the result is shown.
  bool PlayOn();

  // Logs the player in to a new account.
  void LogIn(const std::string& account);
  // Logs in to an account that has a player, and takes over that player.
  void Restore(const std::string& account);

 private:
  bool IsOver() const { return game.IsShown("GameFinishDialog/Container"); }
};

}  // namespace ludo
