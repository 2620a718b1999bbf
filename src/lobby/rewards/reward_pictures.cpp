/*
 * Sets the reward's own icon first, so a collectible shows something while its picture is loading.
 */
#include "lobby/rewards/reward_pictures.h"

#include "services/util/util.h"

namespace ludo {

void ShowRewardIcon(Image& image, const RewardData& reward) {
  image.SetSprite(reward.icon);
  if (const auto& item = reward.collectionItem) Util::ShowPicture(image, item->ImageUrl, item->IsEmbedded);
}

}  // namespace ludo
