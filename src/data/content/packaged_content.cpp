/*
 * Reads the JSON files that come with the app and turns them into records. The files below
 * config/game are joined key by key into one document, from which ConfigDataModel is read;
 * config/builtin.json is read by itself as BuiltInContent. A missing file, damaged JSON or a clash
 * between files ends in a DataError that names the file.
 */
#include "data/content/packaged_content.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "data/models/config_models.h"
#include "platform/base/errors.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {

namespace {

JsonValue ReadDocument(const Resources& resources, const std::string& path) {
  std::optional<std::string> text = resources.ReadText(path);
  if (!text) throw DataError("The content file " + path + " is missing");
  try {
    return JsonValue::Parse(*text);
  } catch (const DataError& error) {
    // Puts the path in front of the parser's message, because Parse gets only the text and can't
    // tell which of the many files is damaged.
    throw DataError(path + ": " + error.what());
  }
}

// All files below the folder, in the order of their paths.
std::vector<std::string> FilesBelow(const Resources& resources, const std::string& folder) {
  std::vector<std::string> files;
  std::error_code error;
  // With the error code, a missing folder doesn't throw here: the list stays empty, and
  // ReadGameDocument then reports that the content is missing.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(resources.Root() / folder, error))
    if (entry.path().extension() == ".json") files.push_back(entry.path().lexically_relative(resources.Root()).generic_string());
  // A directory is walked in no fixed order. Sorting makes the joined arrays come out in the same
  // order everywhere.
  std::ranges::sort(files);
  return files;
}

}  // namespace

JsonValue ReadGameDocument(const Resources& resources) {
  nlohmann::ordered_json document = nlohmann::ordered_json::object();
  for (const std::string& file : FilesBelow(resources, "config/game")) {
    const JsonValue part = ReadDocument(resources, file);
    for (const auto& [key, value] : part.Json().items()) {
      // A key that is new starts as null and takes the first value. Arrays from later files are
      // appended: [1] and then [2, 3] give [1, 2, 3]. Other values can't be joined, so a second
      // one is an error.
      nlohmann::ordered_json& place = document[key];
      if (place.is_null())
        place = value;
      else if (place.is_array() && value.is_array())
        place.insert(place.end(), value.begin(), value.end());
      else
        throw DataError(file + ": another file has \"" + key + "\" already");
    }
  }
  if (document.empty()) throw DataError("The game's content is missing");
  return JsonValue(std::move(document));
}

std::shared_ptr<ConfigDataModel> ReadGameContent(const Resources& resources) {
  return ReadRecord<ConfigDataModel>(ReadGameDocument(resources));
}

std::shared_ptr<BuiltInContent> ReadBuiltInContent(const Resources& resources) {
  return ReadRecord<BuiltInContent>(ReadDocument(resources, "config/builtin.json"));
}

LUDO_FIELDS(BuiltInContent, Record) {
  return {FIELD(playerColorAssets),
          FIELD(simpleColors),
          FIELD(avatarUrls),
          FIELD(noAvatar),
          FIELD(defaultAvatarForBot),
          FIELD(currencyColorMap),
          FIELD(citiesSkeletalAnimationsMap),
          FIELD(citiesLockedImagesMap),
          FIELD(chestSkeletalSkinMap),
          FIELD(defaultChestSkinName),
          FIELD(navigationBarFeatures),
          FIELD(playerProfileViewFeatures),
          FIELD(navigationBarFeature),
          FIELD(playerProfileFeature),
          FIELD(diceCollectionFeature),
          FIELD(tokenCollectionFeature),
          FIELD(keyCollectionFeature),
          FIELD(emojiCollectionFeature),
          FIELD(shopFeatureData),
          FIELD(leaderBoardUnlockData),
          FIELD(smartAnswerPossibilityPercentage),
          FIELD(minPlayFastTurnDepletionPercentage),
          FIELD(maxPlayFastTurnDepletionPercentage),
          FIELD(phrasesForMirrorAnswer),
          FIELD(leaderboardVariant),
          FIELD(hasBotPersonality),
          FIELD(isBannerOnTop),
          FIELD(useSimpleBoard),
          FIELD(hasPreDeployedTokens),
          FIELD(preDeployedTokenBigShift)};
}

}  // namespace ludo
