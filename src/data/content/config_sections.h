#pragma once

#include <memory>

namespace ludo {

struct ConfigData;
struct ConfigDataModel;

// Fills the tables of the game's world from a configuration model: collectibles, chests, stakes, board rewards, modes, cities and levels.
// They refer to each other, so their order is fixed, and `config` must be the current configuration. The current city is not touched: a
// caller who wants it chosen calls SetRoomsData afterwards.
void FillWorld(ConfigData& config, const ConfigDataModel& model);
// Fills the tables that come after the world: shop, features, colours, the general settings, bots, regions, social rewards and races.
void FillSettings(ConfigData& config, const ConfigDataModel& model);
// Gives a model what it lacks of the sections that the game can't do without, from the configuration that came with the app.
void AddMissingSections(ConfigDataModel& model);

}  // namespace ludo
