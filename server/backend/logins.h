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
  bool isOfRegular = false;  // the player whose log-in it is
  // Fills in what follows.
  void CarryOut();
  bool isRight = false;
  std::string hash;  // for a new log-in
};

// Stands in for the log-in providers. An account is a name and a phrase, and the first to sign in under a name makes it. Signing in gives a
// token that is good on that device until it signs out or in again. Everybody with an account at a provider is a friend there.
class Logins {
 public:
  // A list of friends holds those with whom the player has exchanged something, and then those who signed in last.
  static constexpr int MaxFriends = 200;
  // On so many devices an account is signed in. A further one takes the place of the one that signed in first.
  static constexpr int MaxDevices = 16;

  Logins(Database& database, const BackendContent& content) : database(database), content(content) {}

  HttpResponse SignIn(const Call& call);
  // What `SignIn` will have to check. Refuses the call as it would, as far as that can be said before.
  PhraseCheck PhraseToCheck(const Call& call);
  HttpResponse SignOut(const Call& call);
  HttpResponse Owner(const Call& call);
  HttpResponse Friends(const Call& call);

  struct Login {
    std::string socialId, provider, name;
    std::string player;  // to whom it is bound; empty for nobody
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
  // By the call's own check, if it is of this phrase and hash.
  static PhraseCheck Checked(const Call& call, const std::string& phrase, const std::string& known);
  HttpResponse GiveToken(const Call& call, const std::string& socialId, const std::string& name, bool isNew);
  // `device` is where the account is about to be bound to a player; empty for others.
  nlohmann::json Profile(const std::string& socialId, const std::string& name, const std::string& device = "") const;

  Database& database;
  const BackendContent& content;
  // Wrong phrases, by log-in and address: counted by log-in alone, a stranger's would lock its owner out.
  std::map<std::pair<std::string, std::string>, Misses> misses;
};

}  // namespace ludo::backend
