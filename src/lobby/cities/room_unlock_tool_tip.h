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

// Turns the full key bar into a new city: a medal with the city pops out of the bar, the controls make way, the carousel travels on, the
// medal bursts the lock, the city comes to life and gives its chest. It only shows this; the lobby screen, which switches it on and off,
// unlocks the city when it is told to. Steps follow each other through waits and the events of clips.
class RoomUnlockToolTip : public Component {
 public:
  // Into the view's overlay, once it has its carousel. Begins switched off.
  static RoomUnlockToolTip& Build(LobbyMainView& view, NavigationBar& navigationBar);

  // Begins. `onRoomSelectionOpen` is the moment to unlock the city, `onUnlockAnimationComplete` comes before the chest asks for taps.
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

  // Of the lobby screen.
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
