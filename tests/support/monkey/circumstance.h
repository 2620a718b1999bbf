#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ludo {

class GameStage;
class Monkey;

// A difficult situation with which the game must cope. Each troop gets a few of them by chance, so that it is easier to find the cause of a
// fault. `bench monkey 200 --only asleep,killed` gives all troops exactly these.
struct Circumstance {
  enum Kind {
    Company,   // who plays with whom; a troop has one at most
    Arrival,   // before a player's first launch
    Launch,    // before some launches of a player
    Mishap,    // now and then, to one player
    Crossing,  // to a player who waits in a room, just when another one enters
    Fate,      // now and then, to all players at once
  };

  std::string_view name;
  double chance;  // the probability that a troop gets it
  Kind kind;
  std::string_view about;
  void (*happen)(Monkey& player, GameStage& device) = nullptr;  // null for `Company`, which the players themselves check

  static const std::vector<Circumstance>& All();
  // Finds circumstances by their names, separated by commas. Throws when there is none with a name.
  static std::vector<const Circumstance*> Named(std::string_view names);
};

}  // namespace ludo
