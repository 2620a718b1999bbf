#pragma once

#include "server/backend/call.h"
#include "server/backend/gifts.h"
#include "server/backend/players.h"

namespace ludo::backend {

// Who invited whom. The first invitation that a player follows is the one that counts, and it pays the inviter once, when the invited
// player has reached the configured level.
class Invitations {
 public:
  Invitations(Database& database, const BackendContent& content, Players& players, Gifts& gifts)
      : database(database), content(content), players(players), gifts(gifts) {}

  HttpResponse Submit(const Call& call);
  HttpResponse List(const Call& call);
  // Grants the rewards for all players whom the request names, or for none of them, because the game gives all of these rewards on any
  // success.
  HttpResponse Claim(const Call& call);

 private:
  Database& database;
  const BackendContent& content;
  Players& players;
  Gifts& gifts;
};

}  // namespace ludo::backend
