#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/object/build.h"

namespace ludo {

// An effect that can be created by its id.
struct EffectData {
  std::string Id;
  Template<SceneObject> Effect;
  float EffectDuration = 0;  // seconds after which the effect is removed; 0 or less: never
};

// Creates the effects of the board: what is seen when tokens collide or are shielded.
class EffectsManager : public AManager<EffectsManager> {
 public:
  static constexpr std::string_view TokenCollision = "token_collision", ShieldEffect = "shield_effect";

  // None for an unknown id, or one without a template.
  const EffectData* GetEffectByID(std::string_view id) const;
  // Creates an effect below a parent; none for an unknown id.
  SceneObject* CreateEffect(std::string_view id, SceneObject& parent) const;
  // Creates an effect at a place of the world, turned by this many degrees.
  SceneObject* CreateEffect(std::string_view id, Vec2 position, float rotation = 0) const;

  void OnInstanceCreated() override;

 private:
  std::vector<EffectData> effectsArray;
};

}  // namespace ludo
