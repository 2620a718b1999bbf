#pragma once

namespace ludo {

// The way on for whoever can't even pay the lowest stake of the present city: the dearest unlocked city that still has them. There they can
// win the coins to return, so nobody is sent to the shop while there is one.
class CheaperCity {
 public:
  // Makes it the present city. False when there is none, or no need.
  static bool MoveTo();
  // Names it and its price, once a screen shows it.
  static void Announce();
};

}  // namespace ludo
