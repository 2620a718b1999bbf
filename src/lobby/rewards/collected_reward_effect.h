#pragma once

#include <vector>

#include "match/items/item_records.h"
#include "platform/scene/particles.h"

namespace ludo {

enum class Rarity;
enum class RewardType;

struct KeyRewardEffectColorData : BoardRewardItemEffectColorData {
  ludo::Rarity Rarity{};
};

// The trail of a flying reward, in the colours of its kind or, for a collectible, of its rarity.
class CollectedRewardEffect : public Component {
 public:
  static CollectedRewardEffect& Build(SceneObject& parent);

  // A reward without colours of its own leaves the trail as it is.
  void Init(RewardType rewardType);
  void Init(Rarity rarity);
  // Stops the trail. The particles that are already out fade away.
  void Stop();

 private:
  void Apply(const BoardRewardItemEffectColorData& colors);

  Ref<ParticleSystem> trailGlow, trailStars, trailDot;
  std::vector<BoardRewardItemEffectColorData> colorsMap;
  std::vector<KeyRewardEffectColorData> keyColorsMap;
};

}  // namespace ludo
