/*
 * Declares a picture that can be tapped and selected, and that leaves it to its owner what a tap
 * does.
 */
#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"

namespace ludo {

// One picture in the grid of the user info dialog.
class AvatarInfoItem : public Component {
 public:
  static AvatarInfoItem& Build(SceneObject& parent);

  // Call this before the item can be tapped. The button's handler uses the callback stored at that
  // moment, so a later call replaces the earlier one.
  void Init(int index, Callback<void(AvatarInfoItem&)> onTap);
  void SetAvatarSprite(SpritePtr sprite) { avatarImage->SetSprite(std::move(sprite)); }
  void SetSelected(bool selected);
  int AvatarIndex() const { return avatarIndex; }
  Image& AvatarImage() const { return *avatarImage; }

  void OnCreate() override;

 private:
  Ref<Image> outlineCircle, outlineCircleSelected, avatarImage;
  Ref<Button> button;
  int avatarIndex = 0;
  Callback<void(AvatarInfoItem&)> onClick;
};

}  // namespace ludo
