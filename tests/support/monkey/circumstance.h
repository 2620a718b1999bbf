#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ludo {

class GameStage;
class Monkey;

// Something that players must be able to live with. A troop lives with a few of them, drawn by their chances, so that a fault has few
// suspects; `bench monkey 200 --only asleep,killed` gives everybody just those.
struct Circumstance {
  enum Kind {
    Company,   // who plays with whom; a troop has one at most
    Arrival,   // before a player's first launch
    Launch,    // before some launches of a player
    Mishap,    // now and then, to one player
    Crossing,  // to who waits in a room, within a moment of another's coming
    Fate,      // now and then, to all players together
  };

  std::string_view name;
  double chance;  // of a troop to live with it
  Kind kind;
  std::string_view about;
  void (*happen)(Monkey& player, GameStage& device) = nullptr;  // of `Company` the players themselves ask

  static const std::vector<Circumstance>& All();
  // By names with commas between them. Throws when there is none of a name.
  static std::vector<const Circumstance*> Named(std::string_view names);
};

}  // namespace ludo
