#pragma once

#include <memory>

namespace ludo {

struct ConfigData;
struct ConfigDataModel;

// Fills the tables of the game's world from a configuration model: collectibles, chests, stakes, board rewards, modes, cities and levels.
// They refer to each other, so their order is fixed, and `config` must be the current configuration. The current city is not touched: a
// caller who wants it chosen calls SetRoomsData afterwards.
void FillWorld(ConfigData& config, const ConfigDataModel& model);
// Fills what matches are tuned with: bots, dice, first matches, default skins, regions and limits. Comes after the world.
void FillMatches(ConfigData& config, const ConfigDataModel& model);

}  // namespace ludo
