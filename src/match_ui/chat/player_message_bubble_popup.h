#pragma once

#include "core/ui/popup.h"
#include "data/records/collection_items.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class ChatMessageType;

// The speech bubble beside a player panel, with a text or an emoji. Each panel has its own bubble, which is mirrored once to suit the
// panel's corner. It hides itself after its time; a new message begins that time anew.
class PlayerMessageBubblePopup : public APopup {
 public:
  struct MessageBubbleParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    std::string Message;  // the text itself, an emoji's id or a quick text's key
    ChatMessageType MessageType{};
    bool ShouldFlipVertically = false, ShouldFlipHorizontally = false;
    float MessageVisibleTime = 0;  // seconds
    int MaxCharactersInBubble = 0;
  };
  static MessageBubbleParameters ConstructParameters(Vec2 worldPosition, bool isWorldPosition, std::string message,
                                                     ChatMessageType messageType, bool flipVertical, bool flipHorizontal,
                                                     float messageVisibleTime, int maxCharactersInBubble, int instanceIndex);
  static PlayerMessageBubblePopup& Build(SceneObject& parent);

  Ref<SceneObject> messageContainerRect, messageBubbleRect, emojiBubbleRect, messageTextRect, messageImageRect;
  Ref<Image> messageTextBubbleImage, messageEmojiBubbleImage;
  Ref<SceneObject> textUpArrow, textDownArrow, emojiUpArrow, emojiDownArrow;
  Ref<Label> messageText;
  Ref<Image> emojiImage;

  void OnCreate() override;
  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void ShowMessage(const std::string& textMessage, int maxCharactersLimit);
  void ShowMessage(const std::shared_ptr<CollectionItemData>& emojiItem);
  void RepositionMessage(Vec2 position, bool isWorldPosition) { SetPosition(position, isWorldPosition); }
  void HideMessage();

 private:
  void ResetBubble();
  void Mirror(Vec2 way, std::initializer_list<SceneObject*> contents);
  void FlipHorizontally();
  void FlipVertically();
  void ShowQuickText();
  void StartShowTimer();
  Routine HideAfterTime(float seconds);
  // Reports a message that can't be shown because the configuration doesn't contain it. Any device can send such messages, so only the
  // first one of each seat is reported.
  void ReportMissing(const std::string& text);

  MessageBubbleParameters given;
  bool isFirstTimeSettingUp = true, hasReported = false;
  RoutineHandle hideTimer;
};

}  // namespace ludo
