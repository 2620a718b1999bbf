#pragma once

#include "data/enums.h"
#include "data/match_enums.h"
#include "platform/animation/animator.h"
#include "platform/base/callback.h"

namespace ludo {

// The colours in which something bursts and arrives.
struct ItemColors {
  Color start, end, glow;
};
ItemColors ColorsOf(RewardType type);
ItemColors ColorsOf(BoardBonusType type);
// The picture of a reward that is won on the board.
SpritePtr RewardBag(RewardType type);

// The way of something won on the board to the panel of the seat that won it, over everything else on the screen.
struct ItemFlight {
  SpritePtr icon;
  ItemColors colors;
  Vec2 from;                     // in the world
  Ref<SceneObject> target;       // of the interface
  Ref<Animator> targetAnimator;  // bounces when it arrives
  bool isOnlyRising = false;     // it rises a little and is gone: somebody else won it
  bool isTurningAway = false;    // it first moves away from its target
  int value = 0;                 // shown on arrival, first alone and then times the multiplier; none when 0
  int multiplier = 1;
  Callback<void()> delivered;  // when it has arrived, with or without a screen; an effect without a target left arrives too
};

// Lets it burst and fly. The effect removes itself.
void Launch(ItemFlight flight);

}  // namespace ludo
