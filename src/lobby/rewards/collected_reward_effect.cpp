/*
 * Colours the three particle systems of a reward's trail. Build loads the effect, finds its
 * systems and fills two colour tables, one by reward type and one by rarity. The two Init
 * overloads search their own table and hand a match to Apply, so a new kind of reward needs just a
 * new table entry.
 */
#include "lobby/rewards/collected_reward_effect.h"

#include <algorithm>

#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "platform/object/scene_object.h"

namespace ludo {

CollectedRewardEffect& CollectedRewardEffect::Build(SceneObject& parent) {
  const auto colors = [](RewardType type, uint32_t start, uint32_t end, uint32_t glow) {
    return BoardRewardItemEffectColorData{type, Color::Hex(start), Color::Hex(end), Color::Hex(glow)};
  };
  SceneObject& trail = BuildEffect(parent, "lobby/reward_trail");
  return trail.Add<CollectedRewardEffect>([&](CollectedRewardEffect& effect) {
    // The lookups by name are used without a check, so the effect must contain children called
    // "glow", "stars" and "dots".
    effect.trailGlow = trail.Find("glow")->Get<ParticleSystem>();
    effect.trailStars = trail.Find("stars")->Get<ParticleSystem>();
    effect.trailDot = trail.Find("dots")->Get<ParticleSystem>();
    // Collection is left out, since its colours depend on the rarity. Calling Init with that type
    // finds nothing and changes no colour.
    effect.colorsMap = {colors(RewardType::Coin, 0xFFF3B0, 0xFFB81C, 0xFF9A1C), colors(RewardType::Gem, 0xD8FBFF, 0x34D3EA, 0x1CA8E8),
                        colors(RewardType::Exp, 0xFFFFFF, 0x7DB8FF, 0x4A6CFF)};
    // The search goes by the rarity alone; the type is the same in all five entries and isn't
    // compared.
    effect.keyColorsMap = {{colors(RewardType::Collection, 0xFFFFFF, 0xBFD4F2, 0x7FA2D8), Rarity::Common},
                           {colors(RewardType::Collection, 0xE4FFD8, 0x5CDB6A, 0x2BB24C), Rarity::Uncommon},
                           {colors(RewardType::Collection, 0xDCEEFF, 0x58A4FF, 0x2D7DF6), Rarity::Rare},
                           {colors(RewardType::Collection, 0xF6DEFF, 0xC07CFF, 0x8B4EF2), Rarity::Epic},
                           {colors(RewardType::Collection, 0xFFF3B0, 0xFF9A3C, 0xFF6A1C), Rarity::Legendary}};
  });
}

void CollectedRewardEffect::Init(RewardType rewardType) {
  const auto found = std::ranges::find(colorsMap, rewardType, &BoardRewardItemEffectColorData::RewardType);
  // Without a match, a trail that has been used before keeps the colours of its last reward.
  if (found != colorsMap.end()) Apply(*found);
}

void CollectedRewardEffect::Init(Rarity rarity) {
  const auto found = std::ranges::find(keyColorsMap, rarity, &KeyRewardEffectColorData::Rarity);
  if (found != keyColorsMap.end()) Apply(*found);
}

void CollectedRewardEffect::Stop() {
  for (const auto& system : {trailGlow, trailStars, trailDot}) system->Stop();
}

// Gives each system one colour: the glow takes the glow colour, the stars the start colour and the
// dots the end colour.
void CollectedRewardEffect::Apply(const BoardRewardItemEffectColorData& colors) {
  trailGlow->SetStartColor(colors.GlowColor);
  trailStars->SetStartColor(colors.StartColor);
  trailDot->SetStartColor(colors.EndColor);
}

}  // namespace ludo
