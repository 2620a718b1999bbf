#pragma once

#include "match/items/item_records.h"
#include "platform/scene/particles.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class ELeaderBoardType;
enum class RewardType;

// The label beside an avatar that says what an item has brought: first its plain value, then the value multiplied by the seat's stake, in
// the colours of that stake. It removes itself.
class ItemReceived : public Component {
 public:
  float lifetime = 1.9F, textChangeDelay = 0.6F;
  Ref<Label> text;
  Ref<Image> icon, iconAdditive;
  Color defaultTextColor, defaultOutlineColor;
  Ref<ParticleSystem> bigRays, circleFlash, backDotGlow;
  // Sorted from the lowest multiplier to the highest. A multiplier that is not listed takes the colours of the next lower one.
  std::vector<BoardRewardItemMultiplierColorData> colorsMap;

 protected:
  void Place(Vec2 localPosition);
  void SetIcon(const SpritePtr& sprite);
  void ShowValue(int receivedReward, int multiplierCoef);

 private:
  void ShowText(int64_t value, Color color, Color outlineColor);

  BoardRewardItemMultiplierColorData currentColorData;
};

// The label for coins, gems or experience.
class BoardRewardItemReceived : public ItemReceived {
 public:
  // If an error occurs, it is logged, and the label stays as it is.
  void Init(Vec2 localPosition, int receivedReward, int multiplierCoef, RewardType rewardType);
};

// The label for the race's items.
class LBGameBoardItemReceived : public ItemReceived {
 public:
  // Shows the item of the present race.
  void Init(Vec2 localPosition, int receivedReward, int multiplierCoef);
  void UpdateLeaderBoardType(ELeaderBoardType type);
};

// The picture of a reward on its tile and on its way to the seat. It never shows a bag, because bags look like tokens.
SpritePtr PictureOnBoard(RewardType type);

}  // namespace ludo
