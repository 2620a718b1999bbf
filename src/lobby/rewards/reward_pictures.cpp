#include "lobby/rewards/reward_pictures.h"

#include "core/util/util.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

void ShowRewardIcon(Image& image, const RewardData& reward) {
  image.SetSprite(reward.icon);
  if (const auto& item = reward.collectionItem) Util::ShowPicture(image, item->ImageUrl, item->IsEmbedded);
}

SpritePtr LeaderBoardImage(ELeaderBoardType type) {
  static constexpr std::string_view pictures[] = {"race/tropical_adventure", "race/drone_race", "race/dive_champions", "race/across_sahara",
                                                  "race/up_up_and_away"};
  return SpriteLibrary::Packaged().Get(pictures[static_cast<size_t>(type) % std::size(pictures)]);
}

}  // namespace ludo
