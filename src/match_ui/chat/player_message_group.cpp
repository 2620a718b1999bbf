/*
 * Fills one author's run of chat lines and keeps the tail on its newest bubble. InitPlayer has to
 * run before the first AddNewMessage, since the name line is made from the name, colour and side
 * it stores. The name then stays at index 0, with the messages behind it from oldest to newest.
 * Each message is a line of its own, and a new one first takes the tail from the line before it.
 */
#include "match_ui/chat/player_message_group.h"

#include <utility>

#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/records/config_data.h"
#include "match_ui/chat/ready_made_messages.h"
#include "match_ui/player_info_provider.h"
#include "services/util/util.h"

namespace ludo {

void ChatMessageItem::ShowPlayerName(const std::string& name, Color playerColor, bool flipped) {
  playerName->SetText(Util::ShownName(name));
  playerName->Object().SetActive(true);
  Image& dot = flipped ? *playerColorDotRight : *playerColorDot;
  dot.color = playerColor;
  // The dot's holder, not the dot itself, is switched off when the line is built, so the parent
  // has to be switched on.
  dot.Object().Parent()->SetActive(true);
  containerLayoutGroup->Object().SetActive(false);
  messageLayoutGroup->SetPadding({flipped ? 0 : namePaddingHorizontal, flipped ? namePaddingHorizontal : 0, 0, namePaddingBottom});
  if (flipped) FlipHorizontally();
}

void ChatMessageItem::Init(bool flipped, const std::string& text, ChatMessageType messageType, bool first, bool last) {
  const bool isEmoji = messageType == ChatMessageType::Emoji;
  message->Object().SetActive(!isEmoji);
  emojiContainer->SetActive(isEmoji);
  background->SetSprite(flipped ? ownerBackgroundSprite : opponentBackgroundSprite);
  if (isEmoji) {
    // An id that the configuration lacks leaves the picture as it was built.
    if (const auto item = FindEmoji(text)) Util::ShowPicture(*emoji, item->ImageUrl, item->IsEmbedded);
  } else {
    // An unknown key falls back to the raw text of the message.
    const auto quickText = messageType == ChatMessageType::QuickText ? FindQuickText(text) : nullptr;
    message->SetText(quickText ? quickText->textValue : text);
    const Edges padding = containerLayoutGroup->Padding();
    // With the default values, a text bubble goes from 16 above and 22 below to 30 and 30. An
    // emoji bubble keeps the padding it was built with.
    containerLayoutGroup->SetPadding({padding.left, padding.right, textMessagePaddingTop, textMessagePaddingBottom});
  }
  // Has to come before ChangeState, which switches only the arrow chosen here.
  UpdateLastArrow(flipped, isEmoji);
  if (flipped) FlipHorizontally();
  ChangeState(first, last);
}

void ChatMessageItem::ChangeState(bool first, bool last) {
  isFirst = first;
  isLast = last;
  playerName->Object().SetActive(isFirst);
  lastMessageArrow->SetActive(isLast);
}

void ChatMessageItem::UpdateLastArrow(bool isFlipped, bool isEmoji) {
  if (isEmoji)
    lastMessageArrow = isFlipped ? lastMessageEmojiFlippedArrow : lastMessageEmojiNormalArrow;
  else
    lastMessageArrow = isFlipped ? lastMessageFlippedArrow : lastMessageNormalArrow;
}

void PlayerMessageGroup::InitPlayer(IShownSeat& player, bool isFlipped) {
  authorId = player.GetUserId();
  authorName = player.GetPlayerName();
  playerColor = player.GetPlayerColor();
  flipped = isFlipped;
  avatarFrame->SetSprite(player.GetColoredAvatarFrame());
  playerAvatar->SetSprite(DataManager::Instance()->configData->noAvatar);
  Util::ShowPicture(*playerAvatar, player.GetAvatarUrl(), player.GetIsAvatarEmbedded());
  if (!flipped) return;
  messageGroupLayoutGroup->SetReversed(true);
  Edges padding = messageGroupLayoutGroup->Padding();
  // The built 20 left and 100 right become 100 and 20. A second call on a flipped group would swap
  // them back.
  std::swap(padding.left, padding.right);
  messageGroupLayoutGroup->SetPadding(padding);
}

void PlayerMessageGroup::AddNewMessage(const NetworkChatMessage& message) {
  // Shows the seat's name, because the sender can put any name into the message.
  if (chatMessageItems.empty())
    AddLine().ShowPlayerName(authorName, playerColor, flipped);
  else
    chatMessageItems.back()->ChangeState(chatMessageItems.back()->IsFirst(), false);
  AddLine().Init(flipped, message.Text, message.Type, false, true);
}

// Index 0 is the name, so the oldest message is at index 1. Check HasMessages first, because at(1)
// throws when there is no message.
void PlayerMessageGroup::RemoveOldestMessage() {
  chatMessageItems.at(1)->Object().DestroyNow();
  chatMessageItems.erase(chatMessageItems.begin() + 1);
}

ChatMessageItem& PlayerMessageGroup::AddLine() {
  return *chatMessageItems.emplace_back(chatMessageItemTemplate.Instantiate(*chatMessageItemsParent));
}

}  // namespace ludo
