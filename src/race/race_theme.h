#pragma once

#include <string>
#include <string_view>

#include "platform/base/math.h"
#include "platform/draw/sprite.h"

namespace ludo {

enum class ELeaderBoardType;

// The artwork of a leaderboard race. There are five themes, which take turns. The dialogs and the lobby's button take their pictures and
// colours from here.
struct RaceTheme {
  std::string_view name;  // the names of all its pictures begin with it
  std::string_view titleKey, collectKey;
  Color titleOutline, eventBg, gradient;

  static const RaceTheme& Of(ELeaderBoardType type);
  static const RaceTheme& Current();

  // The thing that players collect.
  SpritePtr Item() const { return Picture(""); }
  // The landscape at the head of the dialogs.
  SpritePtr Scenery() const { return Picture("_scenery"); }
  // The two parts of the title's ribbon: its left end, which is mirrored for the right end, and its middle.
  SpritePtr Ribbon() const { return Picture("_ribbon"); }
  SpritePtr RibbonMid() const { return Picture("_ribbon_mid"); }
  SpritePtr CloseIcon() const { return Picture("_close"); }

 private:
  SpritePtr Picture(std::string_view suffix) const;
};

}  // namespace ludo
