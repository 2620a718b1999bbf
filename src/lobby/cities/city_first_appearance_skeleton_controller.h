#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/animation/skeleton.h"

namespace ludo {

class Animator;
class Graphic;
class Label;

// Gives a new player the first city: its picture pops up, the first key flies into it, and the island builds itself up while its name
// appears on a ribbon. Part of the lobby screen, which starts it when the tutorial says so.
class CityFirstAppearanceSkeletonController : public Component {
 public:
  // Widgets of the lobby screen: the plain panel with the city's name, and the label that says which city is shown.
  Ref<SceneObject> roomNamePanel;
  Ref<Label> roomNameText, cityName;

  // Fills its parent, which is also the carousel's; it belongs in front of the carousel.
  static CityFirstAppearanceSkeletonController& Build(SceneObject& parent);

  SceneObject& RedRibbonName() const { return *redRibbonName; }
  void SetCitySkeleton(Skeleton& skeleton) { citySkeleton = skeleton; }
  // Puts everything away, ready to begin.
  void Initialize();
  // Calls back twice: three seconds after the city begins to rise, and when it stands.
  void StartAppearanceAnimation(Callback<void()> onAppearanceAnimationCompleteHandler);
  void ShowCityName();

 private:
  Ref<Skeleton> citySkeleton;
  Ref<SceneObject> redRibbonName;
};

}  // namespace ludo
