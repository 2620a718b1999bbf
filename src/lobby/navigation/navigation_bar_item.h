#pragma once

#include "data/records/features.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class ShopCategory;

// One button of the navigation bar: grey while its feature is locked or not ready, wider and named while its view is shown.
class NavigationBarItem : public Component {
 public:
  const std::shared_ptr<ludo::FeatureData>& FeatureData() const { return featureData; }
  bool IsItemReady() const { return isItemReady; }

  virtual void Initialize(std::shared_ptr<ludo::FeatureData> feature, Callback<void(NavigationBarItem&)> onClick);
  void UpdateFeatureState();
  void UpdateNewItemNotification();
  void Select() { SetSelected(true); }
  void Deselect() { SetSelected(false); }
  void OnClick() { onClickHandler(*this); }
  // Tells the player why the tap has no effect.
  void SayNotReady() const;

 protected:
  bool isItemReady = false;

 private:
  friend class NavigationBar;
  // Builds the button's widgets, and returns the one that holds the icon.
  SceneObject& BuildLook(const ludo::FeatureData& feature);
  void SetSelected(bool selected);

  Ref<Image> background, iconImage;
  SpritePtr selectedSprite, deSelectedSprite;
  float selectedMinWidth = 110;  // the selected button gets this width first; all buttons share the rest
  bool showNotificationIcon = true;
  Ref<SceneObject> notificationIcon, lockIcon;
  Ref<Label> itemText;
  Ref<LayoutElement> layoutElement;
  Ref<Animator> animator;

  std::shared_ptr<ludo::FeatureData> featureData;
  Callback<void(NavigationBarItem&)> onClickHandler;
  bool isSelected = false;
  Tween widening;
};

// The shop's button, which is ready once the store is.
class ShopBarItem : public NavigationBarItem {
 public:
  void Initialize(std::shared_ptr<ludo::FeatureData> feature, Callback<void(NavigationBarItem&)> onClick) override;
  void SetReady();
  // Opens the shop at one of its sections, or tells the player that the shop is not ready.
  void OpenShop(ShopCategory category);
};

// The button of the collections. Keys that have no other target fly to the `GetRewardEffect` of the same object.
class InventoryBarItem : public NavigationBarItem {};

}  // namespace ludo
