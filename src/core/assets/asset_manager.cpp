/*
 * Fills two tables of reward pictures from the packaged sprites, one plain and one for bags, each
 * on its first request. Both have the same five reward types as keys, and later calls return the
 * same table without loading again.
 */
#include "core/assets/asset_manager.h"

#include "platform/draw/sprite_library.h"

namespace ludo {

namespace {

// An empty table means "not loaded yet", so nothing else may put an entry into it beforehand. The
// ending goes behind each picture's name: "_bag" turns "icons/coin" into "icons/coin_bag".
const AssetManager::Icons& FillOnce(AssetManager::Icons& icons, const std::string& ending) {
  if (!icons.empty()) return icons;
  SpriteLibrary& pictures = SpriteLibrary::Packaged();
  icons[RewardType::Coin] = pictures.Get("icons/coin" + ending);
  icons[RewardType::Gem] = pictures.Get("icons/gem" + ending);
  icons[RewardType::Exp] = pictures.Get("icons/exp" + ending);
  icons[RewardType::Collection] = pictures.Get("icons/collection" + ending);
  icons[RewardType::EventCurrency] = pictures.Get("icons/event_currency" + ending);
  return icons;
}

}  // namespace

const AssetManager::Icons& AssetManager::RewardIcons() { return FillOnce(rewardIcons, ""); }
const AssetManager::Icons& AssetManager::BagRewardIcons() { return FillOnce(bagRewardIcons, "_bag"); }

}  // namespace ludo
