#pragma once

#include "support/sensible_player.h"

namespace ludo {

// A sensible player who stays for years: finds the game in whatever state it was left, plays on without a network, and takes an account
// from phone to phone. Years would be long if each match were played out, so one can be decided early.
class LongtimePlayer : public SensiblePlayer {
 public:
  using SensiblePlayer::SensiblePlayer;

  // From the launch to the lobby, or to the match that was left.
  bool Arrive();
  // Plays that match to its result, or hears that it is over.
  bool FinishOldMatch();
  // From the lobby: starts a match against a bot on this device. False when the player hasn't come so far yet.
  bool StartMatchWithBot();
  // Plays the match that is offered for so many seconds at least, and ends it.
  bool PlayBriefly(double seconds, bool wins);
  // From now on the player is the first of the running match, or the last.
  void EndMatch(bool wins);

  // From the set-up to a room for friends, whose code it gives; empty when there is no way there yet.
  std::string OpenRoom();
  void EnterRoom(const std::string& code);
  // Takes one step at most, so that others can play too. True when the result is shown.
  bool PlayOn();

  // Binds the player to an account that has none.
  void LogIn(const std::string& account);
  // Takes the player that the account has.
  void Restore(const std::string& account);

 private:
  bool IsOver() const { return game.IsShown("GameFinishDialog/Container"); }
};

}  // namespace ludo
