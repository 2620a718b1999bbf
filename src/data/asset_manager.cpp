/*
 * Fills the tables of icons and avatars from the packaged sprites when the instance is created,
 * and finds avatars by file name afterwards. Icons are kept by enum member, avatars by the last
 * part of their id. A lookup by file name cuts the given path down to that same key.
 */
#include "data/asset_manager.h"

#include "data/enums/items.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

void AssetManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  SpriteLibrary& library = SpriteLibrary::Packaged();
  auto icon = [&](std::string_view name) { return library.Get("icons/" + std::string(name)); };

  // `None` has an entry of its own with no picture, so it is a known key like the others.
  rewardIcons = {{RewardType::Coin, icon("coin")}, {RewardType::Gem, icon("gem")},
                 {RewardType::Exp, icon("exp")},   {RewardType::Collection, icon("collection")},
                 {RewardType::None, nullptr},      {RewardType::EventCurrency, icon("event_currency")}};
  bagRewardIcons = {{RewardType::Coin, icon("coin_bag")}, {RewardType::Gem, icon("gem_bag")},
                    {RewardType::Exp, icon("exp_bag")},   {RewardType::Collection, icon("collection_bag")},
                    {RewardType::None, nullptr},          {RewardType::EventCurrency, icon("event_currency_bag")}};
  objectiveIcons = {{EObjectiveType::LeaderBoardReward, icon("event_currency")}, {EObjectiveType::None, nullptr}};
  collectionItemIcons = {{CollectionItemType::Key, icon("key")},
                         {CollectionItemType::Dice, icon("dice")},
                         {CollectionItemType::Token, icon("token")},
                         {CollectionItemType::Emoji, icon("emoji")}};
  icons = {{EUnexpectedProblemType::NoInternet, icon("no_internet")}, {EUnexpectedProblemType::UnexpectedError, icon("unexpected_error")}};
  // The key is what follows the last slash. An id without a slash stays whole, because `npos + 1`
  // is 0.
  for (const std::string& id : library.List("avatars")) spriteAssets.Add(id.substr(id.rfind('/') + 1), library.Get(id));
}

SpritePtr AssetManager::GetSpriteByFilename(std::string_view url) const {
  // The folders go first, so that a dot in a folder's name can't be taken for the extension's:
  // "a.b/cat.png" becomes "cat.png" and then "cat". Only the last dot counts, and a name without
  // one is kept whole.
  std::string_view file = url.substr(url.rfind('/') + 1);
  return GetSpriteById(std::string(file.substr(0, file.rfind('.'))));
}

}  // namespace ludo
