#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/storage/database.h"
#include "server/backend/call.h"

namespace ludo {
class BackendContent;
}  // namespace ludo

namespace ludo::backend {

// The long part of signing in. It needs nothing of the backend, so another thread can carry it out beforehand.
struct PhraseCheck {
  std::string phrase;
  std::string known;         // the hash on record; empty for a new log-in
  bool isOfRegular = false;  // whether the log-in is a regular's
  // Fills in the members below.
  void CarryOut();
  bool isRight = false;
  std::string hash;  // for a new log-in
};

// Stands in for the log-in providers. An account is a name and a phrase, and the first to sign in under a name makes it. Signing in gives a
// token that is good on that device until it signs out or in again. All players with an account at the same provider are friends there.
class Logins {
 public:
  // A list of friends holds those with whom the player has exchanged something, and then those who signed in last.
  static constexpr int MaxFriends = 200;
  // An account can be signed in on so many devices. A further one takes the place of the device that signed in first.
  static constexpr int MaxDevices = 16;

  Logins(Database& database, const BackendContent& content) : database(database), content(content) {}

  HttpResponse SignIn(const Call& call);
  // The check that `SignIn` needs. Refuses the call where `SignIn` would refuse it even before the check.
  PhraseCheck PhraseToCheck(const Call& call);
  HttpResponse SignOut(const Call& call);
  HttpResponse Owner(const Call& call);
  HttpResponse Friends(const Call& call);

  struct Login {
    std::string socialId, provider, name;
    std::string player;  // the id of the player to whom it is bound, or empty
  };
  // The account that the call's token proves. Refuses the call when there is none.
  Login Proven(const Call& call);
  static std::string CheckedProvider(const MaybeText& provider);

 private:
  struct Misses {
    int count = 0;
    int64_t last = 0;
  };

  struct Entry {
    std::string provider, name, phrase;
  };
  static Entry EntryOf(const Call& call);
  std::optional<Database::Row> Find(const Entry& entry);
  void ForgetUnbound();
  void CheckTries(const Call& call, const std::string& socialId) const;
  // The check that the call brings along, if it is of this phrase and hash. Otherwise carries out a new one.
  static PhraseCheck Checked(const Call& call, const std::string& phrase, const std::string& known);
  HttpResponse GiveToken(const Call& call, const std::string& socialId, const std::string& name, bool isNew);
  // An account as the game gets it: id, name and picture. `device` is the device that is about to bind the account to its player; empty for
  // others.
  nlohmann::json Profile(const std::string& socialId, const std::string& name, const std::string& device = "") const;

  Database& database;
  const BackendContent& content;
  // Wrong phrases, by log-in and address. If they were counted by log-in alone, a stranger could lock the owner out.
  std::map<std::pair<std::string, std::string>, Misses> misses;
};

}  // namespace ludo::backend
