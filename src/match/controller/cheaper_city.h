#pragma once

namespace ludo {

// For a player who can't even pay the lowest stake of the present city: the dearest unlocked city that they can pay. There they can win the
// coins to return. Only a player without such a city is sent to the shop.
class CheaperCity {
 public:
  // Moves the player to the dearest unlocked city that they can pay. False when there is none, or when they can pay in the present city.
  static bool MoveTo();
  // Tells the player the name and the lowest stake of the present city. Called when the screen that shows the city is open.
  static void Announce();
};

}  // namespace ludo
