/*
 * Holds the fixed table of race artwork and turns a race type into one of its rows, from whose
 * `name` the paths of the sprites are then built.
 */
#include "race/race_theme.h"

#include "data/records/leaderboard.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

const RaceTheme& RaceTheme::Of(ELeaderBoardType type) {
  // The order of the rows matters, because the numeric value of the type is the index.
  static constexpr RaceTheme themes[] = {
      {"tropical_adventure", "unlockLeaderBoard", "collectCocktails", Color::Hex(0x7A1238), Color::Hex(0x14B3A6), Color::Hex(0x0A5F7A)},
      {"drone_race", "!!RACE_DRONES", "!!COLLECT_DRONES", Color::Hex(0x6B2A08), Color::Hex(0x6A4BE0), Color::Hex(0x271A72)},
      {"dive_champions", "!!RACE_DIVE", "!!COLLECT_MASKS", Color::Hex(0x6B3F00), Color::Hex(0x1C84E0), Color::Hex(0x0B2C7A)},
      {"across_sahara", "!!RACE_SAHARA", "!!COLLECT_CAMELS", Color::Hex(0x0A4048), Color::Hex(0xEE9433), Color::Hex(0x9C3F1E)},
      {"up_up_and_away", "!!RACE_BALLOONS", "!!COLLECT_BALLOONS", Color::Hex(0x5E0F22), Color::Hex(0x56AEF5), Color::Hex(0x4A4FC4)}};
  // The remainder wraps higher values around: with five rows, type 7 gives row 2,
  // `dive_champions`.
  return themes[static_cast<size_t>(type) % std::size(themes)];
}

const RaceTheme& RaceTheme::Current() { return Of(LeaderBoardData::GetELeaderBoardType()); }

// For `drone_race`, the suffix "_ribbon" gives "race/drone_race_ribbon".
SpritePtr RaceTheme::Picture(std::string_view suffix) const { return PackagedSprite("race/" + std::string(name) + std::string(suffix)); }

}  // namespace ludo
