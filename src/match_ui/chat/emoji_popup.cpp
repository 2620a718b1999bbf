/*
 * Fills the emoji picker and reports what the user picks. SetParameters keeps a copy of the
 * request and places the sheet; Show then builds the items from that copy, so it has to come
 * second. A tap travels from the item's button through the item's callback to the popup, which
 * passes the id and its type to the sender and hides. Locked emojis end in a handler that does
 * nothing.
 */
#include "match_ui/chat/emoji_popup.h"

#include "core/localisation/localization_service.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "match_ui/hud/game_view_controller.h"
#include "services/util/util.h"

namespace ludo {

void EmojiItem::Init(std::shared_ptr<UserCollectionItemData> data, Callback<void(const UserCollectionItemData&)> onItemSelect) {
  emojiData = std::move(data);
  onSelect = std::move(onItemSelect);
  const CollectionItemData& emoji = *emojiData->collectionItemData;
  Object().SetName(emoji.id);
  Util::ShowPicture(*icon, emoji.ImageUrl, emoji.IsEmbedded);
  // Locked and Unlocked aren't treated as opposites. An emoji in any other state can be tapped,
  // yet it is faded and wears the lock like a locked one.
  emojiButton->SetInteractable(emojiData->state != CollectionItemState::Locked);
  const bool isUnlocked = emojiData->state == CollectionItemState::Unlocked;
  icon->color.a = isUnlocked ? 1 : 0.45F;
  lock->SetActive(!isUnlocked);
}

void QuickTextItem::Init(const std::string& quickText, std::string id, Callback<void(const std::string&)> onItemSelect) {
  text->SetText(quickText);
  quickTextId = std::move(id);
  onSelect = std::move(onItemSelect);
}

EmojiPopUp::EmojPopupParameters EmojiPopUp::ConstructParameters(Vec2 position, bool isWorldPosition, SceneObject& unhideableTransform,
                                                                DataList<ChatQuickTextData> quickTextsDatas,
                                                                DataList<UserCollectionItemData> emojiDatas, Sender onSendMessage) {
  EmojPopupParameters parameters(position, isWorldPosition, unhideableTransform);
  parameters.QuickTextsDatas = std::move(quickTextsDatas);
  parameters.EmojiDatas = std::move(emojiDatas);
  parameters.OnSendMessage = std::move(onSendMessage);
  return parameters;
}

void EmojiPopUp::OnStart() {
  hideOnOutsideTap = true;
  lockedContainerTitle->SetText(LocalizationService::LockedEmotes);
}

void EmojiPopUp::SetParameters(const APopupParameters& parameters) {
  // The copy lets Show and later taps use the request after the caller's object is gone.
  given = parameters.As<EmojPopupParameters>();
  APopup::SetParameters(parameters);
  // Has to follow the base call, because it reads the container's position.
  StandAboveOwnSeat();
}

void EmojiPopUp::StandAboveOwnSeat() {
  SceneObject &seat = *GameViewController::Instance()->PlayerPanels().front()->playerPanelContainer, &area = *popupContainer->Parent();
  // Goes through world space, since the seat and the popup have different parents. If the seat's
  // top is at -600 in the area and the container at -780, the sheet gets y = 180 and its lower
  // edge meets the seat's top. The first player panel must exist.
  const float top = area.ToLocal(seat.ToWorld({0, seat.Rect().Local().Top()})).y;
  RectTransform& place = sheet->Rect();
  place.SetAnchoredPosition({place.AnchoredPosition().x, top - popupContainer->LocalPosition().y});
}

void EmojiPopUp::Show(Callback<void()> onHideCallback) {
  APopup::Show(std::move(onHideCallback));
  Init(given.EmojiDatas);
  // The new items have no places until a layout pass. Without one here, the scroll position would
  // be set against the old height of the content.
  Layout::RebuildNow(*itemsGrid);
  scrollRect->SetVerticalPosition(1);
}

void EmojiPopUp::Init(const DataList<UserCollectionItemData>& emojiDatas) {
  Util::RemoveObjectsAndClearList(quickTextItems);
  // Quick texts come from the stored parameters, whereas the emojis come from the argument. The
  // key is also what gets sent, so the receiver can look up the phrase by itself.
  for (const auto& quickText : given.QuickTextsDatas) {
    QuickTextItem& item = quickTextItemTemplate.Instantiate(*quickTextsGrid);
    item.Init(LocalizationService::GetChatQuickText(quickText->textKey, quickText->textValue), quickText->textKey,
              {this, &EmojiPopUp::OnTextSelect});
    quickTextItems.push_back(item);
  }

  Util::RemoveObjectsAndClearList(unlockedEmojiItems);
  Util::RemoveObjectsAndClearList(lockedEmojiItems);
  for (const auto& emoji : emojiDatas) {
    const bool isUnlocked = emoji->state == CollectionItemState::Unlocked;
    EmojiItem& item = emojiItemTemplate.Instantiate(isUnlocked ? *unlockedEmojisGrid : *lockedEmojisGrid);
    item.Init(emoji, {this, isUnlocked ? &EmojiPopUp::OnEmojiSelect : &EmojiPopUp::OnLockedEmojiSelect});
    (isUnlocked ? unlockedEmojiItems : lockedEmojiItems).push_back(item);
  }
  // The title and the grid vanish together, so no heading stands over an empty section.
  lockedEmojisGrid->SetActive(!lockedEmojiItems.empty());
  lockedContainerTitle->Object().SetActive(!lockedEmojiItems.empty());
}

void EmojiPopUp::OnEmojiSelect(const UserCollectionItemData& data) {
  // One sender serves both kinds of item; the type tells it how to read the id.
  given.OnSendMessage(data.collectionItemData->id, ChatMessageType::Emoji);
  Hide();
}

void EmojiPopUp::OnTextSelect(const std::string& quickTextId) {
  given.OnSendMessage(quickTextId, ChatMessageType::QuickText);
  Hide();
}

}  // namespace ludo
