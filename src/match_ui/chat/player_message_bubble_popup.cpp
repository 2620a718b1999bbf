/*
 * Shows one chat message in a speech bubble and hides it after a while. Show picks the path by
 * message type: quick texts and emojis are looked up by id first, custom text is used as it is. A
 * path that succeeds fills one of the two bubbles, hides the other and starts the timer; one that
 * finds nothing reports it and hides. The mirroring for the panel's corner is done once and stays
 * for later messages.
 */
#include "match_ui/chat/player_message_bubble_popup.h"

#include <algorithm>
#include <utility>

#include "core/singletons/coroutine_runner.h"
#include "data/enums/chat.h"
#include "match_ui/chat/ready_made_messages.h"
#include "platform/base/unicode.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

PlayerMessageBubblePopup::MessageBubbleParameters PlayerMessageBubblePopup::ConstructParameters(
    Vec2 worldPosition, bool isWorldPosition, std::string message, ChatMessageType messageType, bool flipVertical, bool flipHorizontal,
    float messageVisibleTime, int maxCharactersInBubble, int instanceIndex) {
  MessageBubbleParameters parameters(worldPosition, isWorldPosition);
  parameters.InstanceIndex = instanceIndex;
  parameters.Message = std::move(message);
  parameters.MessageType = messageType;
  parameters.ShouldFlipVertically = flipVertical;
  parameters.ShouldFlipHorizontally = flipHorizontal;
  parameters.MessageVisibleTime = messageVisibleTime;
  parameters.MaxCharactersInBubble = maxCharactersInBubble;
  return parameters;
}

void PlayerMessageBubblePopup::OnCreate() {
  APopup::OnCreate();
  // Mirror multiplies the scales that it finds, so they have to start at 1.
  ResetBubble();
}

void PlayerMessageBubblePopup::SetParameters(const APopupParameters& parameters) {
  given = parameters.As<MessageBubbleParameters>();
  APopup::SetParameters(parameters);
}

void PlayerMessageBubblePopup::Show(Callback<void()> onHideCallback) {
  // Mirroring twice would undo itself: a scale of 1 becomes -1 and then 1 again. So the flip flags
  // count in the first call, and those of later parameters are ignored.
  if (std::exchange(isFirstTimeSettingUp, false)) {
    if (given.ShouldFlipVertically) FlipVertically();
    if (given.ShouldFlipHorizontally) FlipHorizontally();
  }
  // Comes before the switch because several branches end in Hide, which needs a shown popup with
  // its callback in place.
  APopup::Show(std::move(onHideCallback));
  switch (given.MessageType) {
    case ChatMessageType::QuickText:
      return ShowQuickText();
    case ChatMessageType::Emoji:
      return ShowMessage(FindEmoji(given.Message));
    case ChatMessageType::Custom:
      return ShowMessage(given.Message, given.MaxCharactersInBubble);
  }
  Hide();  // this version doesn't know the type of the message
}

void PlayerMessageBubblePopup::ShowQuickText() {
  const auto quickText = FindQuickText(given.Message);
  if (!quickText) return ReportMissing("Error - No Quick text was found with id: " + given.Message);
  ShowMessage(quickText->textValue, given.MaxCharactersInBubble);
}

void PlayerMessageBubblePopup::ShowMessage(const std::string& textMessage, int maxCharactersLimit) {
  // The limit counts UTF-16 units, not bytes. A negative limit becomes 0 before the cast, which
  // would otherwise turn it into a huge number. With a limit of 5, "Good luck" becomes "Good ...";
  // the dots aren't counted.
  const std::string_view shown = CutToUtf16(textMessage, static_cast<size_t>(std::max(maxCharactersLimit, 0)));
  messageText->SetText(shown.size() < textMessage.size() ? std::string(shown) + "..." : textMessage);
  // The bubble is as large as its text; its tail stays where it is.
  constexpr float maxWidth = 400;
  constexpr Vec2 margins{80, 66}, smallest{150, 116};
  // Text that would be 520 wide is wrapped at 400 and gets a bubble of 480. Text 30 wide would
  // need 110, so the smallest width of 150 applies. The height is measured with one unit to spare,
  // so that a line that just fits doesn't wrap. The text must be set before this.
  const float width = std::min(messageText->PreferredSize().x, maxWidth);
  const Vec2 text{width, messageText->PreferredSize(width + 1).y};
  messageBubbleRect->Rect().SetSize({std::max(smallest.x, text.x + margins.x), std::max(smallest.y, text.y + margins.y)});
  // Both bubbles share one place, so switching one on always goes with switching the other off.
  messageBubbleRect->SetActive(true);
  emojiBubbleRect->SetActive(false);
  StartShowTimer();
}

void PlayerMessageBubblePopup::ShowMessage(const std::shared_ptr<CollectionItemData>& emojiItem) {
  if (!emojiItem) return ReportMissing("Error - No Emoji was found with id: " + given.Message);
  Util::ShowPicture(*emojiImage, emojiItem->ImageUrl, emojiItem->IsEmbedded);
  messageBubbleRect->SetActive(false);
  emojiBubbleRect->SetActive(true);
  StartShowTimer();
}

void PlayerMessageBubblePopup::HideMessage() {
  StopAllRoutines();
  Hide();
}

void PlayerMessageBubblePopup::StartShowTimer() {
  SoundManager::Instance()->Play(SoundManager::ChatSentSoundID, false);
  SceneCoroutineRunner& runner = *SceneCoroutineRunner::Instance();
  // Without this, the timer of the previous message would hide the new one too early. With 3
  // seconds per message and a second message after 2, the bubble closes at 5 seconds, not at 3.
  // Messages that can't be found don't get here, so they make no sound.
  runner.StopRoutine(hideTimer);
  hideTimer = runner.StartRoutine(HideAfterTime(given.MessageVisibleTime));
}

Routine PlayerMessageBubblePopup::HideAfterTime(float seconds) {
  co_yield Seconds(seconds);
  // The timer belongs to the scene's runner, so the popup may be destroyed during the wait.
  if (!IsDestroyed()) Hide();
}

void PlayerMessageBubblePopup::ReportMissing(const std::string& text) {
  // The flag is never cleared, so a different missing id later on stays unreported too. Hiding
  // happens each time.
  if (!std::exchange(hasReported, true)) ErrorReportingService::Notify(text);
  Hide();
}

void PlayerMessageBubblePopup::ResetBubble() {
  for (SceneObject* part : {messageBubbleRect.Get(), emojiBubbleRect.Get(), &messageTextBubbleImage->Object(),
                            &messageEmojiBubbleImage->Object(), messageTextRect.Get(), messageImageRect.Get()})
    part->SetLocalScale(1);
  textUpArrow->SetActive(false);
  emojiUpArrow->SetActive(false);
  textDownArrow->SetActive(true);
  emojiDownArrow->SetActive(true);
  messageContainerRect->Rect().SetAnchors({0, 0}, {0, 0});
}

// Mirrors the bubbles around the tips of their tails. Their contents are mirrored back, so that they stay readable.
void PlayerMessageBubblePopup::Mirror(Vec2 way, std::initializer_list<SceneObject*> contents) {
  // Both bubbles are mirrored, whichever is in use, because the next message may need the other
  // one.
  for (const auto& bubble : {messageBubbleRect, emojiBubbleRect}) {
    bubble->SetLocalScale(bubble->LocalScale() * way);
    // The offset changes sign with the scale. Flipped horizontally, (-62, 34) becomes (62, 34) and
    // the bubble extends to the left, with its tail still over the same point.
    bubble->Rect().SetAnchoredPosition(bubble->Rect().AnchoredPosition() * way);
  }
  for (SceneObject* content : contents) content->SetLocalScale(content->LocalScale() * way);
}

// The pictures stay mirrored here, so the tail moves to the other side. Only the places of the
// text and the emoji are turned back.
void PlayerMessageBubblePopup::FlipHorizontally() { Mirror({-1, 1}, {messageTextRect.Get(), messageImageRect.Get()}); }

void PlayerMessageBubblePopup::FlipVertically() {
  // Here the pictures themselves are turned back, and their contents with them. The arrows inside
  // keep their directions too, so the lower one has to be swapped for the upper one.
  Mirror({1, -1}, {&messageTextBubbleImage->Object(), &messageEmojiBubbleImage->Object()});
  textUpArrow->SetActive(true);
  emojiUpArrow->SetActive(true);
  textDownArrow->SetActive(false);
  emojiDownArrow->SetActive(false);
}

}  // namespace ludo
