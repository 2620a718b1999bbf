#pragma once

#include "match/board/board_settings.h"
#include "platform/object/component.h"

namespace ludo {

// Base of the board of a match scene, as far as matches of any kind know it.
class Board : public Component {
 public:
  BoardSettingsPtr boardSettings, tutorialShortBoardSettings;

  // The settings for the match that is about to start: a tutorial has a shorter board.
  BoardSettingsPtr BoardSettings() const;
  // Its width and height in the world.
  virtual float BoardSize() const = 0;
};

}  // namespace ludo
