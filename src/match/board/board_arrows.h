#pragma once

namespace ludo {

class LudoBoard;
class LudoPlayer;
struct ArrowsRule;

// The arrows that show where the track turns and where it leads into the homes.
class BoardArrows {
 public:
  // Lays the arrows on a new board, if the game mode has arrows. Arrows into closed homes stay hidden.
  static void Lay(LudoBoard& board, const ArrowsRule& rule);
  // Shows the arrow into the player's home. Called when a capture has opened this home.
  static void ShowWayHome(const LudoPlayer& player, const ArrowsRule& rule);
};

}  // namespace ludo
