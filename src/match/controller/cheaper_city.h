#pragma once

namespace ludo {

// For a player who can't even pay the lowest stake of the present city: the dearest unlocked city that they can pay. There they can win the
// coins to return. Only a player without such a city is sent to the shop.
class CheaperCity {
 public:
  // Makes it the present city. False when there is none, or no need.
  static bool MoveTo();
  // Names it and its price, once a screen shows it.
  static void Announce();
};

}  // namespace ludo
