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

  // Binds the log-in to the calling player. If another player has it already, answers with that player, whom the device may open instead.
  HttpResponse Sync(const Call& call);
  // Takes the log-in from the player who has it, and binds it to the calling player.
  HttpResponse Overwrite(const Call& call);
  // The players to whom these log-ins of friends are bound. Empty if the calling player has no log-in at the same provider.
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
