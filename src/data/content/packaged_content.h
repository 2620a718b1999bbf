#pragma once

#include <memory>

#include "data/enums.h"
#include "platform/record/json_value.h"
#include "platform/record/record.h"
#include "platform/storage/resources.h"

namespace ludo {

struct ConfigDataModel;

// The game's content as it comes with the app. It is written in many files, which together are one configuration document of the form that
// the backend sends; one more file holds what only the app knows. docs/content.md describes them. All of these throw DataError when a file
// is missing or damaged, or when two files have something to say about what only one can.

// The joined document, and the same as a model.
JsonValue ReadGameDocument(const Resources& resources = Resources::Packaged());
std::shared_ptr<ConfigDataModel> ReadGameContent(const Resources& resources = Resources::Packaged());

// What only the app knows. Pictures are named by their ids, colours by hex digits, features by the ids that they have in the game document.
struct BuiltInContent : Record {
  LUDO_RECORD(BuiltInContent)
  using Texts = OrderedMap<std::string, std::string>;
  std::vector<Texts> playerColorAssets, simpleColors;  // fields of the records of that name
  std::vector<std::string> avatarUrls;
  std::string noAvatar, defaultAvatarForBot;
  OrderedMap<RewardType, std::string> currencyColorMap;
  Texts citiesSkeletalAnimationsMap, citiesLockedImagesMap, chestSkeletalSkinMap;
  std::string defaultChestSkinName;
  std::vector<std::string> navigationBarFeatures, playerProfileViewFeatures;
  std::string navigationBarFeature, playerProfileFeature, diceCollectionFeature, tokenCollectionFeature, keyCollectionFeature,
      emojiCollectionFeature, shopFeatureData, leaderBoardUnlockData;
  float smartAnswerPossibilityPercentage = 0, minPlayFastTurnDepletionPercentage = 0, maxPlayFastTurnDepletionPercentage = 0;
  std::vector<std::string> phrasesForMirrorAnswer;
  std::string leaderboardVariant;
  bool hasBotPersonality = true, isBannerOnTop = true, useSimpleBoard = false, hasPreDeployedTokens = false,
       preDeployedTokenBigShift = false;
};
std::shared_ptr<BuiltInContent> ReadBuiltInContent(const Resources& resources = Resources::Packaged());

}  // namespace ludo
