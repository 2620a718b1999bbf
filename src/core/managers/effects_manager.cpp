/*
 * Turns a packaged table into templates of effects, and builds an effect from its template when
 * one is asked for by id. The variant with a position goes through the one with a parent, so both
 * share the lookup and the timed removal.
 */
#include "core/managers/effects_manager.h"

#include <algorithm>

#include "core/managers/packaged_table.h"
#include "platform/scene/particles.h"

namespace ludo {

void EffectsManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  ReadPackagedTable("managers_data/effects_data", [&](const PackagedJson& json) {
    for (const PackagedJson& entry : json.at("effects")) {
      const std::string file = entry.at("effect");
      // Captures the file name by value, because the template is used long after this loop's
      // variable is gone.
      Template<SceneObject> effect([file](SceneObject& parent) -> SceneObject& { return BuildEffect(parent, file); });
      // An entry that throws ends the loading, but those added before it remain.
      effectsArray.push_back({entry.at("id"), effect, entry.at("duration")});
    }
  });
}

const EffectData* EffectsManager::GetEffectByID(std::string_view id) const {
  auto found = std::find_if(effectsArray.begin(), effectsArray.end(), [&](const EffectData& entry) { return entry.Id == id; });
  return found != effectsArray.end() && found->Effect ? &*found : nullptr;
}

SceneObject* EffectsManager::CreateEffect(std::string_view id, SceneObject& parent) const {
  const EffectData* data = GetEffectByID(id);
  if (!data) return nullptr;
  SceneObject& effect = data->Effect.Instantiate(parent);
  if (data->EffectDuration > 0) effect.DestroyAfter(data->EffectDuration);
  return &effect;
}

SceneObject* EffectsManager::CreateEffect(std::string_view id, Vec2 position, float rotation) const {
  SceneObject* effect = CreateEffect(id, Scenes::Root());
  if (!effect) return nullptr;
  effect->SetPosition(position);
  effect->SetLocalRotation(rotation);
  return effect;
}

}  // namespace ludo
