#pragma once

#include "support/game_stage.h"

// The taps with which a player handles accounts and friends, and other players who exist only on the backend.
namespace ludo::account_steps {

inline constexpr const char* Phrase = "six little dice";

// Goes from the lobby or the open settings to the log-in sheet of "Facebook" or "Google".
void OpenSheet(GameStage& game, const std::string& provider);
// Fills the sheet in, as soon as it is there, and sends it.
void FillSheet(GameStage& game, const std::string& name, const std::string& phrase = Phrase);
// Binds an account that has no profile yet, and goes back to the lobby.
void LogIn(GameStage& game, const std::string& provider, const std::string& name);
// Chooses "Current" or "Remote" in the open ProfileConflictDialog, and confirms it twice.
void Choose(GameStage& game, const std::string& card);
// Logs in to an account that has a profile, takes over that profile, and waits for the first screen of the restarted game.
void Restore(GameStage& game, const std::string& name, const std::string& provider = "Google");
// Leaves the account, and waits for the first screen of the new guest.
void LogOut(GameStage& game, const std::string& provider);
void WaitForRestart(GameStage& game);
// Whether this device believes that a log-in leads to its player.
bool IsBound(const std::string& provider = "Google");
// The shortest way for a new guest to a lobby whose settings can be opened.
void DeclineTutorial(GameStage& game);
void OpenFriends(GameStage& game, const std::string& tab = "FriendsTab");
// The path of a widget in a person's row of the friends screen.
std::string InRowOf(const std::string& userId, const std::string& widget);

// A player on another device, which has the player's name and runs no game.
struct Somebody {
  Somebody(TestBackend& backend, std::string name, int level);
  // Gives the player this record.
  Somebody(TestBackend& backend, UserDataModel player);

  void Bind(const std::string& provider);
  void SendGiftTo(const std::string& userId);
  void FollowInvitation(const std::string& referralCode);

  TestBackend& backend;
  std::string name, id;
};

}  // namespace ludo::account_steps
