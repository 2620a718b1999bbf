#pragma once

#include <memory>

namespace ludo {

struct ConfigData;
struct ConfigDataModel;

// Fills the tables of the game's world from a configuration model: collectibles, chests, stakes, board rewards, modes, cities and levels.
// Their records look each other up in the current configuration, so `config` must be that one. This doesn't choose a current city;
// SetRoomsData does.
void FillWorld(ConfigData& config, const ConfigDataModel& model);
// Fills the tables that come after the world: shop, features, colours, the general settings, bots, regions, social rewards and races.
void FillSettings(ConfigData& config, const ConfigDataModel& model);
// Changes a configuration that came from outside, so that this version can play with it. An entry of an unknown kind, such as a new game
// mode, is left out with all that belongs to it. If a section that the game needs is missing or empty, it is taken from the configuration
// that came with the app.
void MakePlayable(ConfigDataModel& model);

}  // namespace ludo
