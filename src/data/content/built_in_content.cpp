/*
 * Reads the packaged config/builtin.json into a BuiltInContent record. The field table at the end
 * tells the record system which members take part, and ReadBuiltInContent turns every failure to
 * get a record into one kind of error.
 */
#include "data/content/built_in_content.h"

#include "data/enums/rewards.h"
#include "platform/base/errors.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {

std::shared_ptr<BuiltInContent> ReadBuiltInContent(const Resources& resources) {
  std::optional<std::string> text = resources.ReadText("config/builtin.json");
  // A file that isn't there and a text that yields no record both leave a null pointer here, so
  // the one check below covers both, and callers never receive null.
  auto content = text ? ReadRecord<BuiltInContent>(*text) : nullptr;
  if (!content) throw DataError("config/builtin.json is missing");
  return content;
}

// A member that isn't listed here keeps the default from the struct. Picture() marks the texts
// that are ids of pictures, whether in a single string, a list or a map.
LUDO_FIELDS(BuiltInContent, Record) {
  return {FIELD(privacyPolicyURL),
          FIELD(termsOfServiceURL),
          FIELD(shortLinkBase),
          FIELD(playerColorAssets),
          FIELD(simpleColors),
          FIELD(avatarUrls).Picture(),
          FIELD(noAvatar).Picture(),
          FIELD(defaultAvatarForBot).Picture(),
          FIELD(accountPictureHosts),
          FIELD(currencyColorMap),
          FIELD(citiesSkeletalAnimationsMap),
          FIELD(citiesLockedImagesMap).Picture(),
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
