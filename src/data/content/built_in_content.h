#pragma once

#include <memory>

#include "platform/record/record.h"
#include "platform/storage/resources.h"

namespace ludo {

enum class RewardType;

// The part of the packaged content that is in no configuration document, because only the app needs it. Pictures are named by their ids,
// colours by hex digits, features by the ids that they have in the configuration document.
struct BuiltInContent : Record {
  LUDO_RECORD(BuiltInContent)
  using Texts = OrderedMap<std::string, std::string>;
  std::string privacyPolicyURL, termsOfServiceURL, shortLinkBase;  // the publisher's pages, and what invitation links begin with
  std::vector<Texts> playerColorAssets, simpleColors;              // the values of PlayerColorAssets and SimpleColorPalette records
  std::vector<std::string> avatarUrls;
  std::string noAvatar, defaultAvatarForBot;
  std::vector<std::string> accountPictureHosts;  // where the log-in providers keep people's pictures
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
// Reads the content. Throws DataError when the file is missing or damaged.
std::shared_ptr<BuiltInContent> ReadBuiltInContent(const Resources& resources = Resources::Packaged());

}  // namespace ludo
