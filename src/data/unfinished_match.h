#pragma once

#include <string>

#include "platform/base/callback.h"

namespace ludo {

enum class EGameType;

// The match that the player's record names because it was not played to its end. As long as its room lives, the player can go back to it,
// and do everything else meanwhile.
class UnfinishedMatch {
 public:
  // The room name of every match that is played on this device alone.
  static constexpr const char* OfflineRoomName = "offline_room";

  // Prepares the match scene to go on with the unfinished match. A match that was played on another device alone can't go on here. If
  // another match was set aside for it, that one is prepared instead. Returns false when no match can go on.
  static bool Prepare();
  // Call this when the player returns to the lobby because the way back into the match has failed. From then on `Offer` also lets them give
  // the match up.
  static void ReturnFailed();
  // When a match against people waits, asks the player whether to go back to it, and returns true. Call it before the player begins another
  // match against people. If the player can't stay in the present scene, as after a match, pass `leaveFor`: it gets the name of the scene
  // that the player chooses.
  static bool Offer(Callback<void(std::string)> leaveFor = nullptr);
  // Whether this device has stored the table of a match of this type that is played on this device alone.
  static bool HasStoredTable(EGameType gameType);
  // Call it before a match on this device alone. The player's record has room for one unfinished match, so an online match is set aside,
  // and the table of an earlier local match is deleted. The end of the local match brings the online match back. When the player goes on
  // with a local match, this does nothing.
  static void MakeWay();
  // Saves the running match in the player's record. Call it after a change of something that is stored only there, such as what the player
  // has paid.
  static void KeepOwnFacts();
  // Removes a match that is over from the player's record. If another match was set aside for it, that one takes its place.
  static void Forget(bool wasOnThisDevice);
  // Ends a match that can't go on here, and gives the player back what it has cost.
  static void GiveBack();
  // Call it for each gain that the player gets from another device. If the gain is the prize of an unfinished match, that match is over and
  // is forgotten.
  static void ForgetPaid(const std::string& gain);
  // Forgets matches to which the player can't go back. Called before the lobby is shown.
  static void Drop();
};

}  // namespace ludo
