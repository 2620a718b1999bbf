/*
 * Builds a scene's tutorial registry with its overlay, and finds targets and icons by key.
 * Registered objects lie in two maps, one for the board and one for the interface, each with a
 * list of objects per key. An unknown key is no error: the lookups then return an empty target or
 * a null picture.
 */
#include "tutorial/tutorial_config.h"

#include "core/theme/theme.h"
#include "platform/draw/sprite_library.h"
#include "platform/ui/canvas.h"

namespace ludo {

TutorialConfig& TutorialConfig::Build(SceneObject& parent, SceneObject& controls) {
  SceneObject& object = theme::Fill(parent, "Tutorial");
  SceneObject& overlay = theme::Fill(object, "Overlay");
  Image& shade = theme::Paint(overlay, theme::Dim.WithAlpha(0.6F));
  // The shade only darkens; keeping taps from the controls is the task of the canvas group below.
  shade.takesTaps = false;
  theme::Animate(overlay, "tutorial/overlay");
  overlay.SetActive(false);
  return object.Add<TutorialConfig>([&](TutorialConfig& config) {
    config.uiCanvasGroup = controls.Add<CanvasGroup>();
    config.tutorialOverlayPanel = overlay;
    for (const std::string& id : SpriteLibrary::Packaged().List("hints")) config.images[id] = PackagedSprite(id);
    // These pictures aren't taken from the "hints" list, so they are named singly. The id is both
    // the picture's name and its key.
    for (const char* id : {"collection/key_blue", "icons/coin", "ui/trophy", "avatars/grandpa"}) config.images[id] = PackagedSprite(id);
  });
}

void TutorialConfig::BringToFront(SceneObject& object) {
  object.Add<Canvas>([](Canvas& front) {
    front.overrideSorting = true;
    front.sortingLayer = SortingLayer::Highlight_UI;
  });
  object.Add<TapReceiver>();
}

TutorialTarget TutorialConfig::FindTarget(const std::string& key, TutorialTarget::Among among) const {
  const bool isWorldObject = actionableWorldObjects.contains(key);
  const SceneObjectMap& targets = isWorldObject ? actionableWorldObjects : actionableUIObjects;
  // Destroyed objects stay in the list and are passed over. If the list holds a destroyed, a
  // hidden and a shown object, All finds the second and Shown the third.
  if (auto found = targets.find(key); found != targets.end())
    for (const Ref<SceneObject>& object : found->second)
      if (object && (among == TutorialTarget::Among::All || object->IsActive())) return {object.Get(), isWorldObject};
  return {};
}

SpritePtr TutorialConfig::FindImage(const std::string& key) const {
  auto found = images.find(key);
  return found == images.end() ? nullptr : found->second;
}

void TutorialConfig::HideInMatchUI() {
  for (const Ref<SceneObject>& element : uiElementsToHideDuringTutorial) element->SetActive(false);
}

}  // namespace ludo
