#pragma once

#include <optional>
#include <string>

#include "accounts/login_sdks.h"

namespace ludo {

// Stands in for an outside log-in service, with accounts of our own backend. LoginSheet asks the player for a name and a phrase. The phrase
// is never stored. The session that the log-in opens is stored until the log-out. All players with an account of the same provider count as
// friends.
class StandInLogin {
 public:
  enum class Outcome { SignedIn, WrongPhrase, TooManyTries, BadInput, NoConnection };
  static constexpr int LongestName = 24, ShortestPhrase = 6, LongestPhrase = 128;

  // `provider` is the backend's name for the provider, `title` the name that the player sees.
  StandInLogin(std::string provider, std::string title) : provider(std::move(provider)), title(std::move(title)) {}

  const std::string& Title() const { return title; }
  std::optional<AccessToken> Session() const;
  // Shows the log-in sheet. Returns false when the player closes it, and throws in a scene without the sheet.
  Task<bool> AskPlayer() const;
  // Signs the player in. Creates a new account when the name is still free.
  Task<Outcome> SignIn(std::string name, std::string phrase) const;
  void SignOut() const;
  // Sends a request to one of the backend's endpoints for signed-in players.
  Task<FacebookSdk::GraphAnswer> Read(std::string_view path) const;

 private:
  std::string SessionKey() const { return "stand_in_session_" + provider; }

  std::string provider, title;
};

}  // namespace ludo
