#pragma once

#include <memory>

namespace ludo {

struct ConfigData;
struct ConfigDataModel;

// Fills the tables of the game's world from a configuration model: collectibles, chests, stakes, board rewards, modes, cities and levels.
// They refer to each other, so their order is fixed, and `config` must be the current configuration. This doesn't choose a current city;
// SetRoomsData does.
void FillWorld(ConfigData& config, const ConfigDataModel& model);
// Fills the tables that come after the world: shop, features, colours, the general settings, bots, regions, social rewards and races.
void FillSettings(ConfigData& config, const ConfigDataModel& model);
// Makes a configuration from outside one that this version can play. An entry of a kind that it doesn't know, such as a new game mode, is
// left out with all that belongs to it. A section that the game can't do without and that is missing or empty is taken from the
// configuration that came with the app.
void MakePlayable(ConfigDataModel& model);

}  // namespace ludo
