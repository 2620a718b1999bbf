/*
 * Shows one kind of key as a picture with a count such as 3/5. InitKey has to run before
 * SetCounts, which reads the key and the needed number stored there and asks the user data anew
 * for the owned count.
 */
#include "lobby/cities/room_selection_key_item.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/user_data.h"
#include "services/util/util.h"

namespace ludo {

RoomSelectionKeyItem& RoomSelectionKeyItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "Key", Size);
  Image& icon = theme::Icon(object, "Icon", "icons/key");
  icon.Object().Rect().Stretch().SetAnchors({0.04F, 0}, {0.4F, 1});
  Label& count = theme::Shrinking(theme::Heading(object, "Count", "", 44));
  count.SetAnchor(TextAnchor::MiddleLeft);
  count.Object().Rect().Stretch().SetAnchors({0.42F, 0}, {1, 1});
  return object.Add<RoomSelectionKeyItem>([&](RoomSelectionKeyItem& item) {
    item.icon = icon;
    item.keyCount = count;
  });
}

void RoomSelectionKeyItem::InitKey(std::shared_ptr<CollectionItemData> key, int needed) {
  keyData = std::move(key);
  maxCount = needed;
  Util::ShowPicture(*icon, keyData->ImageUrl, keyData->IsEmbedded);
}

void RoomSelectionKeyItem::SetCounts(bool highlight) {
  const int count = DataManager::Instance()->userData->GetUserCollectionKeyItemsCount(*keyData);
  keyCount->SetText(std::to_string(count) + "/" + std::to_string(maxCount));
  // With 5 keys needed, 4 stay white, 5 turn green and 7 turn yellow. A needed count of 0 stays
  // white whatever the player owns.
  const bool isEnough = highlight && maxCount != 0 && count >= maxCount;
  keyCount->color = !isEnough ? colors::White : Color::Hex(count == maxCount ? 0x00FF00 : 0xFFEB04);
}

}  // namespace ludo
