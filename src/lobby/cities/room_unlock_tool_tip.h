#pragma once

#include <memory>
#include <vector>

#include "platform/animation/animation_curve.h"
#include "platform/object/scene_object.h"
#include "platform/ui/image.h"

namespace ludo {

class Animator;
class Label;
class LobbyMainView;
class NavigationBar;
class RoomSelection;
class RoomSelectionItem;
class Slider;
struct RoomData;

// Presents the unlocking of a city when the key bar is full: a medal with the city pops out of the bar, the controls slide away, the
// carousel moves on, the medal bursts the lock, the city comes to life and gives its chest. This class only plays the animation. The lobby
// screen switches it on and off, and unlocks the city in a callback. Waits and animation events lead from one step to the next.
class RoomUnlockToolTip : public Component {
 public:
  // Builds the presentation into the view's overlay, switched off. The view must already have its carousel.
  static RoomUnlockToolTip& Build(LobbyMainView& view, NavigationBar& navigationBar);

  // Starts the presentation. The caller must unlock the city in `onRoomSelectionOpen`. `onUnlockAnimationComplete` is called before the
  // chest is shown, which the player has to tap.
  void Init(std::shared_ptr<RoomData> room, std::shared_ptr<RoomData> nextRoom, Callback<void()> onRoomSelectionOpen,
            Callback<void()> onUnlockAnimationComplete, Callback<void()> onFinish);
  // Lets the key bar bounce three times, each harder.
  void BounceProgressBar();
  // Slides the lobby's controls off the screen.
  void HidePanels() { StartRoutine(SlidePanelsOut()); }

 private:
  struct Panel {
    Ref<SceneObject> object;
    Vec2 way;
    Vec2 start;
  };

  void TakeLobbyParts(LobbyMainView& view, NavigationBar& navigationBar);
  void BuildRoomName();

  void After(float seconds, Callback<void()> step) { StartRoutine(WaitForSeconds(seconds, std::move(step))); }
  Routine SlidePanelsOut();

  // The steps, in their order.
  Routine FillBar();
  void ShowTooltip();
  void StartMove();
  void OpenCarousel();
  void CarouselArrived();
  void FlyTooltip();
  void HitLock();
  void LockOpened();
  void Explode();
  void ShowRoomName();
  Routine GiveChest();
  void Restore();

  // Seconds.
  float uIHidingMoveDuration = 1, progressDelay = 0.6F, eachBounceDelay = 0.2F, fadeDuration = 0.5F, shortFadeDuration = 0.2F;
  float delayScrolling = 0.4F, delayTooltipFly = 0, delayRoomName = 0.5F, delayChestShow = 1, delayChestFly = 1.2F;
  float delayBigExlposion = 0.4F, delayLockHide = 0.4F;
  float delayTooltipMove = 0.2F;  // also the speed of the carousel
  AnimationCurve uIHidingMoveCurve;

  // Parts of the lobby screen.
  Ref<LobbyMainView> lobbyMainView;
  Ref<RoomSelection> roomSelection;
  std::vector<Panel> panels;
  Ref<SceneObject> findButton, progressBar, progressBarText, progressBarIcon;
  Ref<Slider> progressBarSlider;
  Ref<Animator> progressBarBounce;

  Ref<SceneObject> progressIconTooltip, keysTooltops, roomName, chestTooltip;
  Ref<SceneObject> fXTooltipShow, fXRoomUnlokedExplosion, fXRoomUnlokedFireworks;
  Ref<Label> roomNameText;
  Ref<Image> roomNameTails, roomNameCloth;

  std::shared_ptr<RoomData> room, nextRoom;
  Ref<RoomSelectionItem> nextItem;
  Callback<void()> onRoomSelectionOpen, onUnlockAnimationComplete, onFinish;
};

}  // namespace ludo
