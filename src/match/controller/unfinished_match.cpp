/*
 * Manages the player's record of one unfinished match: a room name and a text about what is played
 * there. Offer asks whether to go back to a match in a network room, and Prepare restores the
 * recorded match or reports that it can't. SetAside moves a network match from the record to the
 * preferences, which frees the record for a match on this device. Forget, also reached through
 * Drop, clears the record or puts the match set aside back into it.
 */
#include "match/controller/unfinished_match.h"

#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "match/controller/match_connection.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/object/scenes.h"
#include "services/localisation/localization_service.h"
#include "services/localisation/localize.h"

namespace ludo {
namespace {

// The player's id, the room's name and what is played there, in a line each.
constexpr const char* SetAsideKey = "match_set_aside";

bool IsOnThisDevice(const std::string& roomName) { return roomName == MatchConnection::OfflineRoomName; }

// Two empty strings clear the record. The backend gets only the room name, and its answer isn't
// awaited, so the change in memory and cache doesn't depend on it.
void SetRecord(const std::string& roomName, const std::string& match) {
  UserData& user = *DataManager::Instance()->userData;
  user.lastUncompleteRoomId = roomName;
  user.unfinishedMatch = match;
  if (!user.UserId.empty()) RequestManager::SetLastUncompleteRoomId(user.UserId, roomName).RunWithoutAwait();
  CacheService::SaveLastUncompleteRoomId(roomName, match);
}

}  // namespace

// A stored state that can't be read counts as none, so Prepare refuses the match instead of
// passing the exception on.
bool UnfinishedMatch::HasStoredTable(EGameType gameType) {
  try {
    return (gameType == EGameType::Tutorial ? PreferenceManager::GetTutorialMatchState() : PreferenceManager::GetLastMatchState())
        .has_value();
  } catch (const std::exception& error) {
    Log::Warning(std::string("The stored match can't be read: ") + error.what());
    return false;
  }
}

bool UnfinishedMatch::Prepare() {
  DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  // This comes first, because the game type read below must be that of the restored match.
  if (!data.RestoreMatch(user.unfinishedMatch, user.lastUncompleteRoomId)) return false;
  return !IsOnThisDevice(user.lastUncompleteRoomId) || HasStoredTable(GameData::Match().gameType);
}

bool UnfinishedMatch::Offer(Callback<void(std::string)> leaveFor) {
  const UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame() || IsOnThisDevice(user.lastUncompleteRoomId)) return false;
  const bool staysHere = !leaveFor;
  const auto later = [=] {
    DialogManager::Instance()->Hide<InfoDialog>();
    if (!staysHere) leaveFor("MainScreen");
  };
  // The record is checked only at the click. If it can't be restored, it is dropped and the player
  // goes on as with `later`.
  const auto goBack = [=] {
    if (!Prepare()) {
      Drop();
      return later();
    }
    DialogManager::Instance()->Hide<InfoDialog>();
    staysHere ? Scenes::Load("Ludo") : leaveFor("Ludo");
  };
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(
      "", Localize::GetText("!!MATCH_WAITS"), LocalizationService::Continue, goBack, Localize::GetText("!!LATER"), later, staysHere));
  return true;
}

void UnfinishedMatch::SetAside() {
  const UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame() || IsOnThisDevice(user.lastUncompleteRoomId)) return;
  Preferences& store = PreferenceManager::Store();
  // Must be stored before SetRecord empties the record that `user` refers to.
  store.SetText(SetAsideKey, user.UserPublicId() + "\n" + user.lastUncompleteRoomId + "\n" + user.unfinishedMatch);
  SetRecord("", "");
}

void UnfinishedMatch::Forget(bool wasOnThisDevice) {
  PreferenceManager::SetLastMatchState(std::nullopt);
  const UserData& user = *DataManager::Instance()->userData;
  if (wasOnThisDevice && user.HasUncompleteGame() && !IsOnThisDevice(user.lastUncompleteRoomId)) return;  // the other one is back already
  Preferences& store = PreferenceManager::Store();
  const std::string aside = wasOnThisDevice ? store.GetText(SetAsideKey) : "", owner = user.UserPublicId() + "\n";
  if (!aside.empty()) store.SetText(SetAsideKey, "");
  // Example: for player 7 the owner part has 2 characters. If the lines are 7, r1 and x, the next
  // line break is at 4, so the room is the 2 characters from 2, "r1", and the rest from 5 is "x".
  const size_t name = owner.size(), end = aside.find('\n', name);
  if (aside.starts_with(owner) && end != std::string::npos)
    SetRecord(aside.substr(name, end - name), aside.substr(end + 1));
  else if (user.HasUncompleteGame())
    SetRecord("", "");
}

void UnfinishedMatch::Drop() {
  const UserData& user = *DataManager::Instance()->userData;
  if (user.HasUncompleteGame()) PreferenceManager::SetTutorialMatchState(std::nullopt);
  // Having no record counts as a match on this device, so that one set aside can still come back.
  Forget(!user.HasUncompleteGame() || IsOnThisDevice(user.lastUncompleteRoomId));
}

}  // namespace ludo
