#pragma once

#include "data/records/collection_items.h"
#include "lobby/rewards/get_reward_effect.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One kind of key that the next city costs. Shows how many the player has and needs, or a check mark. Flying keys land on the
// `GetRewardEffect` of the same object.
class CityUnlockKeyItem : public Component, public IRewardText {
 public:
  static constexpr Vec2 Size{190, 210};
  static CityUnlockKeyItem& Build(SceneObject& parent);

  const std::string& KeyId() const { return keyData->id; }

  void InitKey(std::shared_ptr<CollectionItemData> key, int neededCount);
  // Shows what the player had before the last match, because the keys from that match have yet to fly in.
  void SetCounts();
  void SetValue(float rewardValue) override;

 private:
  Ref<Image> keyIcon;
  Ref<Label> keyText;
  Ref<SceneObject> largeBackground, shortBackground, checkmark;
  std::shared_ptr<CollectionItemData> keyData;
  int currentCount = 0, maxCount = 0;
};

}  // namespace ludo
