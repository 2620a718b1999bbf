/*
 * Registers objects with TutorialConfig under their keys and lifts the highlighted ones above the
 * overlay. Creation and SetKey both lead to AddActionableObject, which skips an empty key, so a
 * component can be created first and named later. Interface targets are lifted by a
 * UIDynamicCanvas on each image, while board targets have the sorting layers of their parts
 * changed in place and later restored.
 */
#include "tutorial/actionable_object.h"

#include "tutorial/tutorial_config.h"
#include "tutorial/ui_dynamic_canvas.h"

namespace ludo {

void AActionableObject::SetKey(std::string newKey) {
  key = std::move(newKey);
  AddActionableObject();
}

void UIActionableObject::AddActionableObject() {
  if (!key.empty()) TutorialConfig::Instance()->AddActionableUIObject(key, Object());
}

void WorldActionableObject::AddActionableObject() {
  if (!key.empty()) TutorialConfig::Instance()->AddActionableWorldObject(key, Object());
}

void UIHighlightActionableObject::AddActionableObject() {
  if (!key.empty()) TutorialConfig::Instance()->AddActionableUIObject(key, Object());
}

void UIHighlightActionableObject::Highlight(const HighlightLayersMap& /*highlightLayersMap*/, bool allowClick) {
  int order = defaultSortingOrder;
  for (const Ref<SceneObject>& image : images) {
    // The canvas is reused if an earlier highlight has already added it. With a default order of 0
    // the images get 1, 2, 3 and so on.
    UIDynamicCanvas& lift = image->GetOrAdd<UIDynamicCanvas>();
    lift.Initialize(SortingLayer::Highlight_UI, ++order, allowClick);
    lift.Highlight();
  }
}

void UIHighlightActionableObject::Reset() {
  for (const Ref<SceneObject>& image : images)
    if (auto* lift = image ? image->Get<UIDynamicCanvas>() : nullptr) lift->Reset();
}

void WorldHighlightActionableObject::AddTo(SceneObject& object, const std::string& key) {
  auto& target = object.GetOrAdd<WorldHighlightActionableObject>();
  // Setting the same key again would register the object twice and, during a highlight, save the
  // lifted layers as the parts' own.
  if (target.key == key) return;
  target.SetSpriteRenderers(object.GetAllInChildren<SpriteRenderer>());
  target.SetParticleSystemRenderer(object.GetAllInChildren<ParticleSystem>());
  target.SetSortingGroups(object.GetAllInChildren<SortingGroup>());
  target.SetKey(key);
}

// Hands out both layers by reference, so that one walk serves to save, lift and restore them.
template <class Visit>
void WorldHighlightActionableObject::ForEachPart(Visit visit) {
  for (auto& part : spriteRenderers)
    if (part.drawn) visit(part.drawn->layer, part.ownLayer);
  for (auto& part : particleSystems)
    if (part.drawn) visit(part.drawn->settings.layer, part.ownLayer);
  for (auto& part : sortingGroups)
    if (part.drawn) visit(part.drawn->layer, part.ownLayer);
}

void WorldHighlightActionableObject::AddActionableObject() {
  if (key.empty()) return;
  TutorialConfig::Instance()->AddActionableWorldObject(key, Object());
  // The layers are saved at registration and not in Highlight, so a second Highlight before Reset
  // can't overwrite them with lifted ones.
  ForEachPart([](SortingLayer& layer, SortingLayer& ownLayer) { ownLayer = layer; });
}

void WorldHighlightActionableObject::Highlight(const HighlightLayersMap& highlightLayersMap, bool /*allowClick*/) {
  ForEachPart([&](SortingLayer& layer, SortingLayer&) {
    auto lifted = highlightLayersMap.find(layer);
    layer = lifted == highlightLayersMap.end() ? SortingLayer::Highlight_Default : lifted->second;
  });
}

void WorldHighlightActionableObject::Reset() {
  ForEachPart([](SortingLayer& layer, SortingLayer& ownLayer) { layer = ownLayer; });
}

}  // namespace ludo
