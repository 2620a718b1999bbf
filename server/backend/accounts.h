#pragma once

#include "server/backend/call.h"
#include "server/backend/logins.h"

namespace ludo::backend {

class Gifts;
class Players;
class Repeats;
struct Player;

// Binds log-ins to players: a log-in to one player, and a player to one log-in of each provider. The provider's token must prove the
// log-in.
class Accounts {
 public:
  Accounts(Database& database, Players& players, Logins& logins, Gifts& gifts, Repeats& repeats)
      : database(database), players(players), logins(logins), gifts(gifts), repeats(repeats) {}

  // Binds, or shows the player who has the log-in already and lets the device open that one instead.
  HttpResponse Sync(const Call& call);
  // Takes the log-in from that other player, who stays a guest.
  HttpResponse Overwrite(const Call& call);
  // The players behind a provider's friends, for a player who has a log-in there too.
  HttpResponse UsersBySocial(const Call& call);

 private:
  Logins::Login LoginToBind(const Call& call, const Player& player);
  std::string SocialIdOf(const Player& player, const std::string& provider);

  Database& database;
  Players& players;
  Logins& logins;
  Gifts& gifts;
  Repeats& repeats;
};

}  // namespace ludo::backend
