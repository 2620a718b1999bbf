#pragma once

#include "net/chat/network_chat_message.h"
#include "platform/object/build.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"

namespace ludo {

class IShownSeat;

// One line of the chat's history: an author's name, or one message in its bubble. The user's own lines are flipped to the right.
class ChatMessageItem : public Component {
 public:
  static ChatMessageItem& Build(SceneObject& parent);

  // Call one of these two to fill the line: with an author's name, or with a message.
  void ShowPlayerName(const std::string& name, Color playerColor, bool flipped);
  void Init(bool flipped, const std::string& text, ChatMessageType messageType, bool first, bool last);
  // Only the last message of a group has a tail.
  void ChangeState(bool first, bool last);
  bool IsFirst() const { return isFirst; }
  bool IsLast() const { return isLast; }

  void OnCreate() override { UpdateLastArrow(false, false); }

 private:
  void BuildName();
  void BuildBubble();
  void UpdateLastArrow(bool isFlipped, bool isEmoji);
  void FlipHorizontally() { messageLayoutGroup->SetChildAlignment(TextAnchor::UpperRight); }

  Ref<HorizontalLayoutGroup> messageLayoutGroup;
  Ref<VerticalLayoutGroup> containerLayoutGroup;
  Ref<Label> playerName, message;
  Ref<Image> playerColorDot, playerColorDotRight, background, emoji;
  Ref<SceneObject> emojiContainer;
  Ref<SceneObject> lastMessageNormalArrow, lastMessageFlippedArrow, lastMessageEmojiNormalArrow, lastMessageEmojiFlippedArrow;
  SpritePtr ownerBackgroundSprite, opponentBackgroundSprite;
  float namePaddingBottom = -30, namePaddingHorizontal = 20, textMessagePaddingTop = 30, textMessagePaddingBottom = 30;

  bool isFirst = false, isLast = false;
  Ref<SceneObject> lastMessageArrow;
};

// What one author has said in a row: their avatar beside their name and messages.
class PlayerMessageGroup : public Component {
 public:
  static PlayerMessageGroup& Build(SceneObject& parent);

  void InitPlayer(IShownSeat& player, bool isFlipped);
  void AddNewMessage(const NetworkChatMessage& message);
  void RemoveOldestMessage();
  bool HasMessages() const { return chatMessageItems.size() > 1; }
  // Doesn't change when the seat is cleared or another player takes it.
  const std::string& AuthorId() const { return authorId; }

 private:
  ChatMessageItem& AddLine();

  Ref<HorizontalLayoutGroup> messageGroupLayoutGroup;
  Ref<Image> avatarFrame, playerAvatar;
  Ref<SceneObject> chatMessageItemsParent;
  Template<ChatMessageItem> chatMessageItemTemplate;

  std::string authorId, authorName;
  Color playerColor;
  bool flipped = false;
  std::vector<Ref<ChatMessageItem>> chatMessageItems;  // the name first
};

}  // namespace ludo
