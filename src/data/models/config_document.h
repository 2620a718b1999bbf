#pragma once

#include <memory>

#include "data/models/config_models.h"
#include "platform/storage/resources.h"

namespace ludo {

// The configuration that comes with the program: all files below config/game, in the order of their paths, joined into one document. Lists
// of the same name are appended; any other top-level member may stand in one file only. A city's file only holds its own values, see
// city_template.h. The server's answer, the shipped database and the built-in configuration are made from this document. Throws DataError
// when a file is damaged.
std::shared_ptr<ConfigDataModel> ReadConfigDocument(const Resources& resources = Resources::Packaged());

// The files from which the configuration is read.
std::vector<std::filesystem::path> ConfigFiles(const Resources& resources);

}  // namespace ludo
