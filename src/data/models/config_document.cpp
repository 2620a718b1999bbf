#include "data/models/config_document.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/base/errors.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {
namespace fs = std::filesystem;
namespace {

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
  for (const fs::path& file : files) {
    try {
      Join(document, JsonValue::Parse(ReadFile(file).value_or("")).Json());
    } catch (const DataError& error) {
      throw DataError(file.string() + ": " + error.what());
    }
  }
  return ReadRecord<ConfigDataModel>(JsonValue(std::move(document)));
}

}  // namespace ludo
