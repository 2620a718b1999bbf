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

nlohmann::ordered_json ReadPart(const fs::path& file) {
  try {
    return JsonValue::Parse(ReadFile(file).value_or("")).Json();
  } catch (const DataError& error) {
    throw DataError(file.string() + ": " + error.what());
  }
}

void Join(nlohmann::ordered_json& document, const nlohmann::ordered_json& part) {
  if (!part.is_object()) throw DataError("a configuration file must be an object");
  for (auto& [key, value] : part.items()) {
    auto& place = document[key];
    if (place.is_array() && value.is_array())
      place.insert(place.end(), value.begin(), value.end());
    else if (place.is_null())
      place = value;
    else
      throw DataError("\"" + key + "\" stands in an earlier file too");
  }
}

}  // namespace

std::shared_ptr<ConfigDataModel> ReadConfigDocument(const Resources& resources) {
  std::vector<fs::path> files;
  fs::path folder = resources.Root() / "config" / "game";
  if (fs::exists(folder))
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
      if (entry.path().extension() == ".json") files.push_back(entry.path());
  std::ranges::sort(files);
  nlohmann::ordered_json document = nlohmann::ordered_json::object();
  const nlohmann::ordered_json cityTemplate = ReadPart(resources.Root() / "config" / "city_template.json");
  for (const fs::path& file : files) {
    const nlohmann::ordered_json part = ReadPart(file);
    try {
      Join(document, part.contains("city") ? MakeCity(cityTemplate, part["city"]) : part);
    } catch (const std::exception& error) {
      throw DataError(file.string() + ": " + error.what());
    }
  }
  return ReadRecord<ConfigDataModel>(JsonValue(std::move(document)));
}

}  // namespace ludo
