#pragma once

#include "match/board/board_settings.h"
#include "platform/object/component.h"

namespace ludo {

// Base class of the board in a match scene. The game's own board is `LudoBoard`.
class Board : public Component {
 public:
  BoardSettingsPtr boardSettings, tutorialShortBoardSettings;

  // The settings for the match that is about to start. The tutorial and some rules use the short board.
  BoardSettingsPtr BoardSettings() const;
  // The width, which is also the height, of the board in world units.
  virtual float BoardSize() const = 0;
};

}  // namespace ludo
