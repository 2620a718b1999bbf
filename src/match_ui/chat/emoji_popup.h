#pragma once

#include "core/ui/popup.h"
#include "data/records/bots.h"
#include "data/records/collection_items.h"
#include "data/records/user_collection_item.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/scroll_view.h"

namespace ludo {

enum class ChatMessageType;

// One emoji of the picker.
class EmojiItem : public Component {
 public:
  static EmojiItem& Build(SceneObject& parent);
  void Init(std::shared_ptr<UserCollectionItemData> data, Callback<void(const UserCollectionItemData&)> onItemSelect);
  void OnSelect() { onSelect(*emojiData); }
  void OnCreate() override { emojiButton->onClick.Add({this, &EmojiItem::OnSelect}); }

 private:
  Ref<Image> icon;
  Ref<SceneObject> lock;
  Ref<Button> emojiButton;
  std::shared_ptr<UserCollectionItemData> emojiData;
  Callback<void(const UserCollectionItemData&)> onSelect;
};

// One ready-made phrase of the picker.
class QuickTextItem : public Component {
 public:
  static QuickTextItem& Build(SceneObject& parent);
  void Init(const std::string& quickText, std::string id, Callback<void(const std::string&)> onItemSelect);
  void OnSelect() { onSelect(quickTextId); }
  void OnCreate() override { quickTextButton->onClick.Add({this, &QuickTextItem::OnSelect}); }

 private:
  Ref<Label> text;
  Ref<Button> quickTextButton;
  std::string quickTextId;
  Callback<void(const std::string&)> onSelect;
};

// A sheet over the lower part of the board: quick texts, the user's emojis, and those still locked. A tap on a quick text or on an emoji of
// the user passes its id to `OnSendMessage` and closes the sheet.
class EmojiPopUp : public APopup {
 public:
  using Sender = Callback<void(const std::string& id, ChatMessageType type)>;
  struct EmojPopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    Sender OnSendMessage;
    DataList<ChatQuickTextData> QuickTextsDatas;
    DataList<UserCollectionItemData> EmojiDatas;
  };
  static EmojPopupParameters ConstructParameters(Vec2 position, bool isWorldPosition, SceneObject& unhideableTransform,
                                                 DataList<ChatQuickTextData> quickTextsDatas, DataList<UserCollectionItemData> emojiDatas,
                                                 Sender onSendMessage);
  static EmojiPopUp& Build(SceneObject& parent);

  // Makes all quick texts and emojis of the sheet anew.
  void Init(const DataList<UserCollectionItemData>& emojiDatas);

  void OnStart() override;
  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  // Places the sheet above the player's own panel. So the panel stays visible and shows when their turn comes and how much time is left.
  void StandAboveOwnSeat();
  void OnEmojiSelect(const UserCollectionItemData& data);
  void OnLockedEmojiSelect(const UserCollectionItemData&) {}
  void OnTextSelect(const std::string& quickTextId);

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> sheet, itemsGrid, quickTextsGrid, unlockedEmojisGrid, lockedEmojisGrid;
  Ref<Label> lockedContainerTitle;
  Template<EmojiItem> emojiItemTemplate;
  Template<QuickTextItem> quickTextItemTemplate;

  EmojPopupParameters given;
  std::vector<Ref<EmojiItem>> unlockedEmojiItems, lockedEmojiItems;
  std::vector<Ref<QuickTextItem>> quickTextItems;
};

}  // namespace ludo
