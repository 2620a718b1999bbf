/*
 * Passes a tap on the picture to the callback from Init, together with the item, and swaps two
 * outlines to show selection.
 */
#include "accounts/dialogs/avatar_info_item.h"

namespace ludo {

void AvatarInfoItem::OnCreate() {
  button->onClick.Add({this, [this] { onClick(*this); }});
}

void AvatarInfoItem::Init(int index, Callback<void(AvatarInfoItem&)> onTap) {
  avatarIndex = index;
  onClick = std::move(onTap);
}

void AvatarInfoItem::SetSelected(bool selected) {
  outlineCircleSelected->Object().SetActive(selected);
  outlineCircle->Object().SetActive(!selected);
}

}  // namespace ludo
