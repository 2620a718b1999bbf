#pragma once

#include <vector>

#include "platform/animation/animator.h"
#include "platform/scene/particles.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

// How the chest looks for one stake.
struct BoardChestIconMultiplierColorData {
  int Multiplier = 1;
  SpritePtr Image;
  Color DotGlowColor, TrailsColor, SubStarsStartColor, SubStarsEndColor;
  Color CircleGlowPmaColor, CircleGlowAlphaColor, CircleGlowAddColor;  // the chest's light in three layers: glow, tint, bright middle
  Vec2 ShadowScale{1, 1};
};

// The chest that the match is played for, in the centre of the board. The match controller shows it and says when it shines.
class BoardChestIconShow : public Component {
 public:
  // Builds the chest, still hidden.
  static BoardChestIconShow& Build(SceneObject& parent);

  float accentDelay = 1.2F;  // seconds from the start of the match until the chest shines
  Ref<SpriteRenderer> icon;
  Ref<SceneObject> iconSwadow;
  Ref<Animator> animator;
  Ref<ParticleSystem> trailsBack, subStarsBack, trailsFront, subStarsFront, circleGlowPma, circleGlowAlpha, circleGlowAdd;
  std::vector<Ref<SceneObject>> effects;
  std::vector<BoardChestIconMultiplierColorData> colorsMap;

  // Puts the chest at `position`, in the look of the stake with this multiplier. If that stake has no look of its own, the chest keeps its
  // present look.
  void Init(Vec2 position, int multiplierCoef);
  // Lets the chest shine, or lie still.
  void PlayAnimation(bool isAnimationPlaying);
};

}  // namespace ludo
