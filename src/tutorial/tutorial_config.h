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

// What a key of a tutorial script stands for in the loaded scene.
struct TutorialTarget {
  enum class Among { All, Shown };

  SceneObject* object = nullptr;  // none: the key finds nothing
  bool isWorldObject = false;     // a thing of the board
};

// What the tutorial knows of a scene: the objects that scripts name by keys, the interface that it keeps from taking taps, and the
// overlay that darkens all but what a step highlights. Targets enter themselves (see AActionableObject) and are never taken out.
class TutorialConfig : public AMonoSingleton<TutorialConfig> {
 public:
  // Builds one as the last child of `parent`, whose overlay darkens what stands before it. `controls` gets a canvas group: it holds all
  // that a step keeps from taking taps. Dialogs that must work during a step stand outside it.
  static TutorialConfig& Build(SceneObject& parent, SceneObject& controls);
  // Lets a bubble or a hand stand in front of the overlay and of all that is highlighted.
  static void BringToFront(SceneObject& object);

  Ref<CanvasGroup> uiCanvasGroup;
  std::vector<Ref<SceneObject>> uiElementsToHideDuringTutorial;
  SceneObjectMap actionableWorldObjects, actionableUIObjects;
  Ref<SceneObject> tutorialOverlayPanel;
  SpriteMap images;  // the icons of bubbles

  CanvasGroup* UICanvasGroup() const { return uiCanvasGroup.Get(); }
  const SceneObjectMap& ActionableWorldObjects() const { return actionableWorldObjects; }
  const SceneObjectMap& ActionableUIObjects() const { return actionableUIObjects; }
  SceneObject* TutorialOverlayPanel() const { return tutorialOverlayPanel.Get(); }
  const SpriteMap& Images() const { return images; }

  void AddActionableWorldObject(const std::string& key, SceneObject& object) { actionableWorldObjects[key].push_back(object); }
  void AddActionableUIObject(const std::string& key, SceneObject& object) { actionableUIObjects[key].push_back(object); }
  // The first object of that key that still exists. A key of the board is never looked for in the interface.
  TutorialTarget FindTarget(const std::string& key, TutorialTarget::Among among = TutorialTarget::Among::All) const;
  // None for an unknown key.
  SpritePtr FindImage(const std::string& key) const;
  void HideInMatchUI();
};

}  // namespace ludo
