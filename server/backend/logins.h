#pragma once

#include <map>
#include <string>

#include "server/backend/call.h"
#include "server/backend/data_limit.h"

namespace ludo {
class BackendContent;
class Database;
}  // namespace ludo

namespace ludo::backend {

// Stands in for the log-in providers. An account is a name and a phrase, and the first to sign in under a name makes it. Signing in gives a
// token that is good on that device until it signs out or in again. Everybody with an account at a provider is a friend there.
class Logins {
 public:
  // A list of friends holds those who signed in last.
  static constexpr int MaxFriends = 200;

  Logins(Database& database, const BackendContent& content, const DataLimit& dataLimit)
      : database(database), content(content), dataLimit(dataLimit) {}

  HttpResponse SignIn(const Call& call);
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

  void CheckPhrase(const Call& call, const std::string& socialId, const std::string& hash, const std::string& phrase);
  HttpResponse GiveToken(const Call& call, const std::string& socialId, const std::string& name, bool isNew);
  nlohmann::json Profile(const std::string& socialId, const std::string& name) const;

  Database& database;
  const BackendContent& content;
  const DataLimit& dataLimit;
  // Wrong phrases, by log-in and address: counted by log-in alone, a stranger's would lock its owner out.
  std::map<std::pair<std::string, std::string>, Misses> misses;
};

}  // namespace ludo::backend
