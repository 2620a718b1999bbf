#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/draw/sprite.h"
#include "platform/ui/canvas_group.h"

namespace ludo {

using SceneObjectMap = std::map<std::string, std::vector<Ref<SceneObject>>>;
using SpriteMap = std::map<std::string, SpritePtr>;

// The object for which a key of a tutorial script stands in the loaded scene.
struct TutorialTarget {
  enum class Among { All, Shown };

  SceneObject* object = nullptr;  // null: no object has this key
  bool isWorldObject = false;     // on the board, not in the interface
};

// What the tutorial knows of a scene: the objects that scripts name by keys, the controls that a step can keep from taking taps, and the
// overlay that darkens everything but the highlighted objects. Objects register themselves (see AActionableObject) and are never removed.
class TutorialConfig : public AMonoSingleton<TutorialConfig> {
 public:
  // Builds the scene's TutorialConfig as the last child of `parent`, so that its overlay darkens everything that was built before.
  // `controls` must hold all that a step can keep from taking taps, and gets a canvas group for that. Dialogs that must work during a step
  // stand outside `controls`.
  static TutorialConfig& Build(SceneObject& parent, SceneObject& controls);
  // Draws the object, such as a bubble or a hand, in front of the overlay and of all that is highlighted.
  static void BringToFront(SceneObject& object);

  Ref<CanvasGroup> uiCanvasGroup;
  std::vector<Ref<SceneObject>> uiElementsToHideDuringTutorial;
  SceneObjectMap actionableWorldObjects, actionableUIObjects;
  Ref<SceneObject> tutorialOverlayPanel;
  SpriteMap images;  // the icons for bubbles, by the keys that scripts use

  CanvasGroup* UICanvasGroup() const { return uiCanvasGroup.Get(); }
  const SceneObjectMap& ActionableWorldObjects() const { return actionableWorldObjects; }
  const SceneObjectMap& ActionableUIObjects() const { return actionableUIObjects; }
  SceneObject* TutorialOverlayPanel() const { return tutorialOverlayPanel.Get(); }
  const SpriteMap& Images() const { return images; }

  void AddActionableWorldObject(const std::string& key, SceneObject& object) { actionableWorldObjects[key].push_back(object); }
  void AddActionableUIObject(const std::string& key, SceneObject& object) { actionableUIObjects[key].push_back(object); }
  // The first object with this key that still exists. If the board has the key, the interface isn't searched.
  TutorialTarget FindTarget(const std::string& key, TutorialTarget::Among among = TutorialTarget::Among::All) const;
  // The picture with this key; none for an unknown key.
  SpritePtr FindImage(const std::string& key) const;
  void HideInMatchUI();
};

}  // namespace ludo
