#pragma once

#include "platform/object/scene_object.h"

// Each of these components passes the animation events of its object to the code that presents a new city. An event without an action does
// nothing.
namespace ludo {

class Image;
struct RoomData;

// Sits on the token that flies from the key bar to the lock of the next city.
class RoomUnlockRoomIconTooltipAnimationListener : public Component {
 public:
  Ref<Image> icon;

  void Init(const RoomData& nextRoomData, Callback<void()> roomIconTooltipShowed, Callback<void()> roomIconTooltipMoved,
            Callback<void()> roomIconTooltipCollided);
  // Sets the point in the world at which the flight ends. The animation decides how far along the way the token is.
  void AimAt(Vec2 target);
  void OnCreate() override;

 private:
  Callback<void()> showed, moved, collided;
  Vec2 from, to;
};

// Sits on the lock of a city. When the lock breaks, its still picture is replaced by the skeleton that bursts open.
class RoomUnlockLockedContainerAnimationListener : public Component {
 public:
  Ref<SceneObject> lockImage, lockSkeleton;

  void Init(Callback<void()> lockIsUnlocked) { unlocked = std::move(lockIsUnlocked); }
  void OnCreate() override;

 private:
  void LockIsUnlocked();

  Callback<void()> unlocked;
};

// Sits on the key bar.
class RoomUnlockProgressBarAnimationListener : public Component {
 public:
  Callback<void()> progressBarIsFilled;
  void OnCreate() override;
};

// Sits on the carousel.
class RoomUnlockRoomScrollingAnimationListener : public Component {
 public:
  Callback<void()> scrollFinished;
  void OnCreate() override;
};

// Sits on the key that opens the first city.
class FTUECityUnlockAnimationListener : public Component {
 public:
  void Init(Callback<void()> collided) { keyCollided = std::move(collided); }
  void OnCreate() override;

 private:
  Callback<void()> keyCollided;
};

}  // namespace ludo
