#pragma once

#include <optional>
#include <string>

#include "accounts/login_sdks.h"

namespace ludo {

// Plays an outside log-in service with accounts of our own backend: a name and a phrase, asked for by LoginSheet. The phrase is never kept;
// the session that it opens is, until the log-out. All players with an account of the same provider count as friends.
class StandInLogin {
 public:
  enum class Outcome { SignedIn, WrongPhrase, TooManyTries, BadInput, NoConnection };
  static constexpr int LongestName = 24, ShortestPhrase = 6, LongestPhrase = 128;

  // The provider as the backend calls it, and as the player does.
  StandInLogin(std::string provider, std::string title) : provider(std::move(provider)), title(std::move(title)) {}

  const std::string& Title() const { return title; }
  std::optional<AccessToken> Session() const;
  // Shows the sheet. False when the player closes it; fails in a scene that has none.
  Task<bool> AskPlayer() const;
  // A name that is still free makes a new account.
  Task<Outcome> SignIn(std::string name, std::string phrase) const;
  void SignOut() const;
  // The backend's answer at one of its endpoints for players who are signed in.
  Task<FacebookSdk::GraphAnswer> Read(std::string_view path) const;

 private:
  std::string SessionKey() const { return "stand_in_session_" + provider; }

  std::string provider, title;
};

}  // namespace ludo
