#pragma once

#include "platform/object/scene_object.h"

// Each of these hands the events of the clips on its object on to the code that presents a new city. An event without an action does
// nothing.
namespace ludo {

class Image;
struct RoomData;

// On the token that carries the next city from the key bar to its lock.
class RoomUnlockRoomIconTooltipAnimationListener : public Component {
 public:
  Ref<Image> icon;

  void Init(const RoomData& nextRoomData, Callback<void()> roomIconTooltipShowed, Callback<void()> roomIconTooltipMoved,
            Callback<void()> roomIconTooltipCollided);
  // Where its flight is to end, in the world. The clip says how far along it is.
  void AimAt(Vec2 target);
  void OnCreate() override;

 private:
  Callback<void()> showed, moved, collided;
  Vec2 from, to;
};

// On the lock of a city. Once that gives way, the skeleton that bursts takes the place of its picture.
class RoomUnlockLockedContainerAnimationListener : public Component {
 public:
  Ref<SceneObject> lockImage, lockSkeleton;

  void Init(Callback<void()> lockIsUnlocked) { unlocked = std::move(lockIsUnlocked); }
  void OnCreate() override;

 private:
  void LockIsUnlocked();

  Callback<void()> unlocked;
};

// On the key bar.
class RoomUnlockProgressBarAnimationListener : public Component {
 public:
  Callback<void()> progressBarIsFilled;
  void OnCreate() override;
};

// On the carousel.
class RoomUnlockRoomScrollingAnimationListener : public Component {
 public:
  Callback<void()> scrollFinished;
  void OnCreate() override;
};

// On the key that opens the first city.
class FTUECityUnlockAnimationListener : public Component {
 public:
  void Init(Callback<void()> collided) { keyCollided = std::move(collided); }
  void OnCreate() override;

 private:
  Callback<void()> keyCollided;
};

}  // namespace ludo
