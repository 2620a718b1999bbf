#pragma once

#include <string>

#include "platform/base/callback.h"

namespace ludo {

enum class EGameType;

// The match that the player's record names because it was not played to its end. As long as its room lives, the player can go back to it,
// and do everything else meanwhile.
class UnfinishedMatch {
 public:
  // The room of a match that is played on this device alone.
  static constexpr const char* OfflineRoomName = "offline_room";

  // Prepares the match scene to go on with the match. False when too little of it is stored. If it was played on another device alone, the
  // match that waits behind it is taken instead.
  static bool Prepare();
  // The player has left for the lobby because the way back has failed. From then on they may also give the match up.
  static void ReturnFailed();
  // When a match against people waits, asks the player whether to go back to it, and returns true. Call it before every other such match.
  // Who can't stay where they are, as after a match, gets to the scene of their choice by `leaveFor`.
  static bool Offer(Callback<void(std::string)> leaveFor = nullptr);
  // Whether the device holds the table of a match of this type, which is played on it alone.
  static bool HasStoredTable(EGameType gameType);
  // Gives the record's place and an empty table to a match on this device alone, unless it is the one to go on with. Its end gives the
  // place back.
  static void MakeWay();
  // What only the record tells of the match that is played has changed.
  static void KeepOwnFacts();
  // A match is over; another one may have been set aside for it.
  static void Forget(bool wasOnThisDevice);
  // The match can't go on here. The player gets back what it has cost.
  static void GiveBack();
  // This has come to the player from another device. It may be the prize of the match.
  static void ForgetPaid(const std::string& gain);
  // Forgets matches to which the player can't go back. Called before the lobby is shown.
  static void Drop();
};

}  // namespace ludo
