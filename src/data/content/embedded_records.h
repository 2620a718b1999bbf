#pragma once

#include <memory>

#include "data/records/look_records.h"

namespace ludo {

struct BuiltInContent;
struct ConfigData;
struct ConfigDataModel;
struct UserData;

// The configuration that comes with the app, made from the packaged content. It has only what the app needs before loading. Packs, gifts,
// tuning and switches come with the loaded configuration.
std::shared_ptr<ConfigData> MakeEmbeddedConfig(const ConfigDataModel& model, const BuiltInContent& builtIn);
// The colours of the seats that come with the app, for the regular and for the plain board.
DataList<PlayerColorAssets> MakePlayerColorAssets(const BuiltInContent& builtIn);
DataList<SimpleColorPalette> MakeSimpleColors(const BuiltInContent& builtIn);
// The state in which a new player starts. Refers to the records of `config`.
std::shared_ptr<UserData> MakeEmbeddedUser(const ConfigDataModel& model, const std::shared_ptr<ConfigData>& config);

}  // namespace ludo
