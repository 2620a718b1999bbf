#pragma once

#include <string>
#include <vector>

#include "platform/animation/skeleton.h"

namespace ludo {

class Animator;
class Graphic;
class Label;
class LobbyMainView;

// Gives a new player the first city: its picture pops up, the first key flies into it, and the island builds itself up while its name
// appears on a ribbon. Part of the lobby screen, which starts the animation when the tutorial says so.
class CityFirstAppearanceSkeletonController : public Component {
 public:
  // Builds the animation into the view's overlay, with the ribbon in the place where the view shows the city's name.
  static CityFirstAppearanceSkeletonController& Build(LobbyMainView& view);

  // The skeleton of the first city's cell.
  void SetCitySkeleton(Skeleton& skeleton) { citySkeleton = skeleton; }
  // Hides everything, ready for the animation.
  void Initialize();
  // Calls back twice: three seconds after the city begins to rise, and when the animation has ended.
  void StartAppearanceAnimation(Callback<void()> onAppearanceAnimationCompleteHandler);
  void ShowCityName() { FadeName(true, 0); }

  void OnLateUpdate() override;

 private:
  // An event of the city's appearance, and the effects that it sets off.
  struct Cue {
    std::string eventName;
    std::vector<Ref<SceneObject>> effects;
  };

  Routine ShowIconAndKey();
  Routine ShowCity();
  void HandleEvent(const SkeletonEvent* event);
  void HandleComplete(std::string animation);
  void FadeName(bool fadesIn, float duration);
  Routine RunNameFade(bool fadesIn, float duration);
  void SetNameAlpha(float backgrounds, float texts);

  Ref<Skeleton> citySkeleton;
  Ref<SceneObject> firstKey, cityIcon;
  Ref<Animator> firstKeyAnimator, cityIconAnimator;
  Ref<SceneObject> roomNamePanel, redRibbonName;
  Ref<Label> ribbonRoomNameText, roomNameText;
  std::vector<Ref<Graphic>> roomNameBackgrounds, roomNameTexts;
  Ref<SceneObject> fXCityIconShow, fXCityIconExplosion;
  std::vector<Cue> cues;
  float showKeyWaitTime = 0.7F, keyFlyWaitTime = 0.9F, showCityWaitTime = 1.3F, fadeRoomNameDration = 0.4F;

  Callback<void()> onAppearanceAnimationComplete;
  RoutineHandle nameFade;
};

}  // namespace ludo
