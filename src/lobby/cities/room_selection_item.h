#pragma once

#include <memory>
#include <vector>

#include "platform/animation/skeleton.h"
#include "platform/object/build.h"

namespace ludo {

class Animator;
class Button;
class CanvasGroup;
class GridLayoutGroup;
class Image;
class Label;
class LobbyMainViewCitySkeletonController;
class LockSkeletonController;
class ParticleSystem;
class RoomSelectionKeyItem;
class Slider;
struct RoomData;

// One city of the carousel: an animated island when it is unlocked, otherwise a still picture under a lock. In focus, an unlocked city
// shows its fee and its keys, and the next city to unlock shows the keys that the player still needs. The carousel sets the opacity;
// RoomUnlockToolTip animates the parts when the city is unlocked.
class RoomSelectionItem : public Component {
 public:
  static RoomSelectionItem& Build(SceneObject& parent);
  // Shows a city on the skeleton if it has one, else on the image, and hides the other.
  static void InitRoomImage(const ludo::RoomData& room, Image& image, Skeleton& animationGraphic, const std::string& animationName);

  void Init(std::shared_ptr<ludo::RoomData> room, Callback<void(RoomSelectionItem&)> onClick);
  const std::shared_ptr<ludo::RoomData>& RoomData() const { return roomData; }
  bool IsNextToUnlock() const;
  // Updates the signs with what the player has now.
  void RefreshPanels();
  void ShowPanels(bool show);

  // Starts or stops the animation of the island.
  void ToogleSkeletonAnimation(bool isActive);
  // Shows the island itself, darkened, instead of the picture of a locked city.
  void SetVisibleLocked();
  void SetRaycastActive(bool active);
  void Clicked() { onClick(*this); }

  // Remembers the opacity and shows it. At the very first launch the cell stays invisible, so that it can be faded in later.
  void SetAlphaValueAndFade(float newAlpha);
  void FadeCity(float shownAlpha);
  void FadeCityToInitialAlpha(float fraction);
  void FadeLock(float lockAlpha);
  void TintLockedCity(float amount);
  // `value` is 1 for the city in focus, and 0 for cities that are at least one city away. Signs are only shown near the focus, where they
  // are large enough to read.
  void SetNearness(float value) { nearness = value; }

  // --- for the presentation of an unlock ---
  SceneObject& LockedContainer() const { return *lockedContainer; }
  SceneObject& LockedImage() const;
  // The object that shows the unlocked city: its skeleton, or its still picture.
  SceneObject& LockedCity() const;
  Skeleton& CitySkeleton() const;
  LobbyMainViewCitySkeletonController& CitySkeletonController() const { return *citySkeletonController; }
  Animator& CitySkeletonAnimator() const { return *citySkeletonAnimator; }
  ludo::LockSkeletonController& LockSkeletonController() const { return *lockSkeletonController; }
  SceneObject& LockExplosion() const { return *lockExplosion; }
  ParticleSystem& FXLockParticle() const { return *fXLockParticle; }

  void OnCreate() override;

 private:
  void BuildCity(SceneObject& object);
  void BuildLock(SceneObject& object);
  void BuildUnlockedPanel(SceneObject& parent);
  void BuildProgressPanel(SceneObject& parent);

  bool IsUnlocked() const;
  void FillUnlockedPanel();
  void FillProgressPanel();
  void SetKeyItemsCellSize(int count, int preferred, int minimum);

  Ref<Button> itemButton;
  Ref<Image> tapArea, roomIcon, lockedCityImage;
  Ref<LobbyMainViewCitySkeletonController> citySkeletonController;
  Ref<Animator> citySkeletonAnimator;
  Color skeletonLockedColor, selectedLockedColor;
  std::vector<Ref<Skeleton>> skeletonFadeElements;
  std::vector<Ref<Image>> imageFadeElements;

  Ref<SceneObject> lockedContainer, lockExplosion;
  Ref<CanvasGroup> lockGroup;
  Ref<ludo::LockSkeletonController> lockSkeletonController;
  Ref<ParticleSystem> fXLockParticle;

  Ref<CanvasGroup> panels;
  Ref<SceneObject> unlockedContainer, possibleKeyItemGrid;
  Ref<Label> avaliableFee, feeAmount, possibleRewards;

  Ref<SceneObject> nextRoomProgressContainer, keysContainerTransform, progressNotification;
  Ref<GridLayoutGroup> keyLayoutGroup;
  Template<RoomSelectionKeyItem> keyItemTemplate;
  int keyPreferedCountInRow = 3, keyMinCountInRow = 2;
  Ref<Slider> roomUnlockProgressBar;
  Ref<Label> roomUnlockProgressBarText, keysCaption;
  Ref<Image> progressGoalIcon;

  std::shared_ptr<ludo::RoomData> roomData;
  Callback<void(RoomSelectionItem&)> onClick;
  float alpha = 1, nearness = 0;
  bool isFirstTimeShow = true;
  std::vector<Ref<RoomSelectionKeyItem>> roomSelectionKeyItems;
  std::vector<Ref<SceneObject>> possibleKeyItems;
};

}  // namespace ludo
