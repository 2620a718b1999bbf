#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_group.h"

namespace ludo {

class Camera;

// The bar under the board: a line to type in, between the buttons for the emoji picker and for the chat dialog. It holds no messages and
// sends nothing itself: it tells the chat manager about taps, the focus and texts to send. While the player types, the line takes the whole
// bar and nothing else on the screen takes taps.
class ChatBottomBar : public Component {
 public:
  // The height of the bar, which lies at the lower edge of its parent.
  static constexpr float Height = 104;

  // `area` is the part of the screen that the banner leaves free. While the keyboard is open, the bar stands above it.
  static ChatBottomBar& Build(SceneObject& area, Camera& camera);

  // Empties the bar and leaves it unusable until `MakeInteractable`. `focusChanged` is called only when the line gets the focus, not when
  // it loses it.
  void Init(int characterLimit, int notificationsLimit, Callback<void()> backFromInput, Callback<void(bool)> focusChanged,
            Callback<void(const std::string&)> sendMessageClicked);
  // With `normalState` false, the button shows a cross, because its next tap closes what it has opened.
  void InitEmojiButton(bool normalState, Callback<void()> emojiButtonClicked);
  void InitChatButton(bool normalState, Callback<void()> chatButtonClicked);
  // Keeps the line open after the chat dialog has closed because the player began to type.
  void InitChatInput();
  void ChangeVisibility(bool isActive);
  void MakeInteractable() { SetInteractable(true); }
  void MakeUninteractable();
  void UpdateNotificationsState(int unreadMessagesCount);

  // The middle of the emoji button, as a point of the screen.
  Vec2 GetEmojiButtonPosition() const;
  SceneObject& GetEmojiButtonTransform() const { return emojiButton->Object(); }
  bool IsFocused() const { return isFocused; }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void BuildButtons();
  void BuildWritingArea();

  void SetInteractable(bool interactable);
  void ShowOpenInput(bool isOpen);
  void OpenInput();
  void OnTextChanged(const std::string& text);
  void OnEndEdit(const std::string& text);
  void OnPress();
  void Send();
  void LeaveInput();
  void ClearInput();
  bool IsInputBlank() const;
  bool IsPressedInWritingArea() const;
  void UpdateSendState();
  void SetFocused(bool focused);
  void UpdateLook();

  Ref<SceneObject> uiBlocker, inputBackgroundFocused;
  Ref<HorizontalLayoutGroup> grid;
  float unFocusedPadding = 0, unFocusedPaddingTop = 0, focusedPadding = 0, focusedPaddingTop = 0;
  Ref<Button> emojiButton, chatButton, sendMessageButton;
  Ref<Image> emojiButtonImage, chatButtonImage, sendButtonImage;
  Color activeColor, deactiveColor;
  Ref<SceneObject> emojiNormalView, emojiCloseView, chatNormalView, chatCloseView;
  Ref<SceneObject> tomatoIndicator;  // the badge with the number of unread messages
  Ref<Label> notificationsCount;
  Ref<SceneObject> messageRect;  // holds the closed line and the open one, with the Send button
  Ref<Button> chatInputInactive;
  Ref<SceneObject> chatInputActive;
  Ref<InputField> messageInput;
  Ref<Label> sendMessageText, characterLimitText;

  Callback<void()> onEmojiButtonClicked, onChatButtonClicked, onBackFromInput;
  Callback<void(bool)> onInputFocusChanged;
  Callback<void(const std::string&)> onSendMessageClicked;
  int notificationsCountLimit = 0;
  std::string lastInputedText;
  bool isFocused = false, sendButtonIsActive = false;
};

}  // namespace ludo
