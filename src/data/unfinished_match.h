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

  // Prepares the match scene to go on with the match. Returns false when too little of it is stored. A match that was played on another
  // device alone can't go on here: then the match that waits behind it is prepared instead.
  static bool Prepare();
  // The player has left for the lobby because the way back has failed. From then on they may also give the match up.
  static void ReturnFailed();
  // When a match against people waits, asks the player whether to go back to it, and returns true. Call it before every other such match.
  // If the player can't stay in the present scene, as after a match, pass `leaveFor`: it gets the name of the scene that the player
  // chooses.
  static bool Offer(Callback<void(std::string)> leaveFor = nullptr);
  // Whether the device holds the table of a match of this type, which is played on it alone.
  static bool HasStoredTable(EGameType gameType);
  // Call it before a match on this device alone. The player's record has room for one unfinished match, so an online match is set aside,
  // and the table of an earlier local match is deleted. The end of the local match brings the online match back. When the player goes on
  // with a local match, this does nothing.
  static void MakeWay();
  // Saves the player's record after a change of facts about the running match that only this record holds.
  static void KeepOwnFacts();
  // Removes a match that is over from the player's record. If another match was set aside for it, that one takes its place.
  static void Forget(bool wasOnThisDevice);
  // The match can't go on here. The player gets back what it has cost.
  static void GiveBack();
  // Call it for everything that the player gets from another device. If it is the prize of an unfinished match, that match is over and is
  // forgotten.
  static void ForgetPaid(const std::string& gain);
  // Forgets matches to which the player can't go back. Called before the lobby is shown.
  static void Drop();
};

}  // namespace ludo
