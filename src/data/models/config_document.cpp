/*
 * Joins the packaged JSON files into one document and reads it as a ConfigDataModel. Each file is
 * parsed, expanded by MakeCity if it describes a city, and then merged by Join.
 */
#include "data/models/config_document.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "data/models/city_template.h"
#include "platform/base/errors.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {
namespace fs = std::filesystem;
namespace {

JsonTree ReadPart(const fs::path& file) {
  try {
    return ParseJson(ReadFile(file).value_or(""));
  } catch (const DataError& error) {
    throw DataError(file.string() + ": " + error.what());
  }
}

void Join(JsonTree& document, JsonTree part) {
  if (!part.is_object()) throw DataError("a configuration file must be an object");
  for (auto& [key, value] : part.items()) {
    // A new key creates a null here, which the second branch fills. Lists grow instead: [1, 2] and
    // then [3] give [1, 2, 3].
    auto& place = document[key];
    if (place.is_array() && value.is_array())
      std::ranges::move(value, std::back_inserter(place));
    else if (place.is_null())
      place = std::move(value);
    else
      throw DataError("\"" + key + "\" stands in an earlier file too");
  }
}

}  // namespace

std::vector<fs::path> ConfigFiles(const Resources& resources) {
  std::vector<fs::path> files;
  fs::path folder = resources.Root() / "config" / "game";
  if (fs::exists(folder))
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
      if (entry.path().extension() == ".json") files.push_back(entry.path());
  // The file system lists entries in no fixed order; sorting keeps the joined lists the same on
  // each machine.
  std::ranges::sort(files);
  return files;
}

std::shared_ptr<ConfigDataModel> ReadConfigDocument(const Resources& resources) {
  JsonTree document = JsonTree::object();
  const JsonTree cityTemplate = ReadPart(resources.Root() / "config" / "city_template.json");
  for (const fs::path& file : ConfigFiles(resources)) {
    JsonTree part = ReadPart(file);
    try {
      // In a file with a "city" member, its other members are ignored.
      Join(document, part.contains("city") ? MakeCity(cityTemplate, part["city"]) : std::move(part));
    } catch (const std::exception& error) {
      // Filling a city can also throw errors of the JSON library or of std::stod, so all are
      // turned into DataError with the path.
      throw DataError(file.string() + ": " + error.what());
    }
  }
  return ReadRecord<ConfigDataModel>(JsonValue(std::move(document)));
}

}  // namespace ludo
