#pragma once

#include "support/game_stage.h"

// What a player does about accounts and friends, finger by finger, and other people who exist only on the backend.
namespace ludo::account_steps {

inline constexpr const char* Phrase = "six little dice";

// From the lobby or the open settings to the sheet of "Facebook" or "Google".
void OpenSheet(GameStage& game, const std::string& provider);
// Fills the sheet in, as soon as it is there, and sends it.
void FillSheet(GameStage& game, const std::string& name, const std::string& phrase = Phrase);
// Binds an account that has no profile yet, and goes back to the lobby.
void LogIn(GameStage& game, const std::string& provider, const std::string& name);
// Of the open conflict: "Current" or "Remote", confirmed twice.
void Choose(GameStage& game, const std::string& card);
// Logs in to an account that has a profile, takes that, and waits for the first screen of the new start.
void Restore(GameStage& game, const std::string& name, const std::string& provider = "Google");
// Leaves the account, and waits for the first screen of the new guest.
void LogOut(GameStage& game, const std::string& provider);
void WaitForRestart(GameStage& game);
// Whether this device believes that a log-in leads to its player.
bool IsBound(const std::string& provider = "Google");
// The shortest way of a new guest to settings that can be opened.
void DeclineTutorial(GameStage& game);
void OpenFriends(GameStage& game, const std::string& tab = "FriendsTab");
// The path of a widget in a person's row of the friends screen.
std::string InRowOf(const std::string& userId, const std::string& widget);

// A player on a device of the same name, where no game runs.
struct Somebody {
  Somebody(TestBackend& backend, std::string name, int level);
  // With all that this player has.
  Somebody(TestBackend& backend, UserDataModel player);

  void Bind(const std::string& provider);
  void SendGiftTo(const std::string& userId);
  void FollowInvitation(const std::string& referralCode);

  TestBackend& backend;
  std::string name, id;
};

}  // namespace ludo::account_steps
