/*
 * Runs the typing line and the buttons of the chat bar. `OnUpdate` notices when the field begins
 * editing and passes presses to `OnPress`, which sends, keeps the focus or leaves the line.
 * `LeaveInput` is the way out of the focus, and `UpdateSendState` decides after a change of the
 * text whether it may be sent. `isFocused` and `sendButtonIsActive` steer these methods, and
 * `UpdateLook` brings the screen in line with the focus. `Init` must supply the callbacks before
 * the line can be used, because they are called without a check.
 */
#include "match_ui/chat/chat_bottom_bar.h"

#include "core/localisation/localization_service.h"
#include "core/util/string_extension.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/base/unicode.h"
#include "platform/device/input.h"
#include "platform/device/screen_keyboard.h"
#include "platform/scene/camera.h"
#include "platform/text/character_kinds.h"
#include "platform/ui/interface.h"

namespace ludo {

void ChatBottomBar::OnCreate() {
  // This takes a copy of the handler, because the handler replaces itself by another one while it runs.
  auto report = [](Callback<void()> handler) { handler(); };
  emojiButton->onClick.Add({this, [this, report] { report(onEmojiButtonClicked); }});
  chatButton->onClick.Add({this, [this, report] { report(onChatButtonClicked); }});
  sendMessageButton->onClick.Add({this, &ChatBottomBar::Send});
  chatInputInactive->onClick.Add({this, &ChatBottomBar::OpenInput});
  messageInput->onValueChanged.Add({this, &ChatBottomBar::OnTextChanged});
  messageInput->onEndEdit.Add({this, &ChatBottomBar::OnEndEdit});
  // The player can't type emojis, but chooses them in the picker.
  messageInput->accepts = [](char32_t character) { return character <= 0xFFFF && !IsMarkOrSymbol(character); };
  // There are no handlers yet, so the bar must stay unusable until the owner has set them.
  InitEmojiButton(true, nullptr);
  InitChatButton(true, nullptr);
  SetFocused(false);
  SetInteractable(false);
}

void ChatBottomBar::Init(int characterLimit, int notificationsLimit, Callback<void()> backFromInput, Callback<void(bool)> focusChanged,
                         Callback<void(const std::string&)> sendMessageClicked) {
  notificationsCountLimit = notificationsLimit;
  onBackFromInput = std::move(backFromInput);
  onInputFocusChanged = std::move(focusChanged);
  onSendMessageClicked = std::move(sendMessageClicked);
  // This may leave a focused line and so call `onBackFromInput`, which is why the callbacks are
  // set first.
  MakeUninteractable();
  // The limit must be set before `ClearInput`, which writes it into the counter, as in "0/100".
  messageInput->characterLimit = characterLimit;
  messageInput->placeholder->SetText(LocalizationService::TapToChat);
  sendMessageText->SetText(LocalizationService::Send);
  ClearInput();
  UpdateLook();
  UpdateNotificationsState(0);
}

void ChatBottomBar::InitEmojiButton(bool normalState, Callback<void()> emojiButtonClicked) {
  emojiNormalView->SetActive(normalState);
  emojiCloseView->SetActive(!normalState);
  onEmojiButtonClicked = std::move(emojiButtonClicked);
}

void ChatBottomBar::InitChatButton(bool normalState, Callback<void()> chatButtonClicked) {
  chatNormalView->SetActive(normalState);
  chatCloseView->SetActive(!normalState);
  // While the button shows its cross, the line is open for typing. Back in the normal state, the
  // closed line returns.
  ShowOpenInput(!normalState);
  onChatButtonClicked = std::move(chatButtonClicked);
}

void ChatBottomBar::InitChatInput() {
  chatNormalView->SetActive(false);
  chatCloseView->SetActive(false);
  ShowOpenInput(true);
}

void ChatBottomBar::ChangeVisibility(bool isActive) {
  // The focus must go while the bar is still active. `UpdateLook` does nothing on a hidden bar, so
  // the buttons of the top bar would stay off.
  if (!isActive) LeaveInput();
  Object().SetActive(isActive);
}

void ChatBottomBar::MakeUninteractable() {
  tomatoIndicator->SetActive(false);
  LeaveInput();
  SetInteractable(false);
}

void ChatBottomBar::SetInteractable(bool interactable) {
  for (Button* button : {emojiButton.Get(), chatButton.Get(), sendMessageButton.Get(), chatInputInactive.Get()})
    button->SetInteractable(interactable);
  messageInput->SetInteractable(interactable);
  for (const auto& image : {emojiButtonImage, chatButtonImage, sendButtonImage}) image->color = interactable ? activeColor : deactiveColor;
}

void ChatBottomBar::UpdateNotificationsState(int unreadMessagesCount) {
  tomatoIndicator->SetActive(unreadMessagesCount > 0);
  // With a limit of 99, 99 unread messages show as "99" and 120 as "99+".
  notificationsCount->SetText(std::to_string(std::min(unreadMessagesCount, notificationsCountLimit)) +
                              (unreadMessagesCount > notificationsCountLimit ? "+" : ""));
}

Vec2 ChatBottomBar::GetEmojiButtonPosition() const { return Camera::WorldToScreen(emojiButton->Object().Position()); }

// --- typing ---

void ChatBottomBar::OnUpdate() {
  // The field can begin editing by itself, so its state is polled here. `SetFocused` makes sure
  // that this runs once for each time the line gets the focus.
  if (messageInput->IsEditing() && !isFocused) {
    SetFocused(true);
    UpdateLook();
    onInputFocusChanged(true);
  }
  if (Input::WasPointerPressed()) OnPress();
}

bool ChatBottomBar::IsPressedInWritingArea() const {
  if (!Input::WasPointerPressed()) return false;
  // Ask which object is under the finger, not where the finger is, because a dialog may lie over the bar.
  for (const SceneObject* object = Interface::PointedObject(); object; object = object->Parent())
    if (object == messageRect.Get()) return true;
  return false;
}

// Sends as soon as the finger touches the button. The keyboard then closes and moves the button away, so a click would miss it.
void ChatBottomBar::OnPress() {
  if (!IsPressedInWritingArea()) {
    LeaveInput();
    return UpdateLook();
  }
  if (!isFocused) return;
  // The pointed object can't be null here, because `IsPressedInWritingArea` has just found it. A
  // press beside the button, or on it with a text that can't be sent, keeps the field in use.
  if (!sendButtonIsActive || Interface::PointedObject()->GetInParents<Button>() != sendMessageButton.Get()) return messageInput->Activate();
  // Sending empties the field, so `LeaveInput` then finds it blank and shows the closed line.
  Send();
  LeaveInput();
}

void ChatBottomBar::OnEndEdit(const std::string&) {
  if (isFocused && sendButtonIsActive && Input::WasPressed(Key::Enter)) Send();
  // The field ends editing on every press beside its text. Inside the writing area, `OnPress` decides instead.
  if (!IsPressedInWritingArea()) LeaveInput();
}

void ChatBottomBar::OnTextChanged(const std::string& text) {
  // A change that comes while the screen keyboard is hidden is undone by putting back the last
  // text taken over.
  if (!ScreenKeyboard::IsVisible()) return messageInput->SetTextSilently(lastInputedText);
  lastInputedText = text;
  UpdateSendState();
}

void ChatBottomBar::Send() {
  if (!sendButtonIsActive) return messageInput->Activate();
  // The text is copied before `ClearInput` empties the field. The callback comes last, when the
  // bar is already ready for the next message.
  const std::string text(StringExtension::Trim(messageInput->Text()));
  ClearInput();
  onSendMessageClicked(text);
}

void ChatBottomBar::OpenInput() {
  ShowOpenInput(true);
  messageInput->Activate();
}

void ChatBottomBar::LeaveInput() {
  if (!isFocused) return;
  // The focus is dropped before `EndEdit`. If that call leads to `OnEndEdit`, nothing is sent and
  // the nested `LeaveInput` returns at once.
  SetFocused(false);
  messageInput->EndEdit();
  onBackFromInput();
  // A draft stays in view: the line closes only if it holds nothing but blanks.
  if (IsInputBlank()) ShowOpenInput(false);
  UpdateLook();
}

void ChatBottomBar::ClearInput() {
  lastInputedText.clear();
  messageInput->SetTextSilently("");
  UpdateSendState();
}

bool ChatBottomBar::IsInputBlank() const { return StringExtension::Trim(messageInput->Text()).empty(); }

void ChatBottomBar::UpdateSendState() {
  // The length counts UTF-16 units, so a character above 0xFFFF counts as two. A limit of 0 or
  // less means no limit: the counter shows "5" instead of "5/100". Blanks count towards the
  // length, but a text of blanks alone can't be sent.
  const int length = static_cast<int>(Utf16Length(messageInput->Text())), limit = messageInput->characterLimit;
  characterLimitText->SetText(std::to_string(length) + (limit > 0 ? "/" + std::to_string(limit) : ""));
  sendButtonIsActive = !IsInputBlank() && (limit <= 0 || length <= limit);
}

// --- the look ---

void ChatBottomBar::ShowOpenInput(bool isOpen) {
  chatInputInactive->Object().SetActive(!isOpen);
  chatInputActive->SetActive(isOpen);
}

void ChatBottomBar::SetFocused(bool focused) {
  isFocused = focused;
  uiBlocker->SetActive(focused);
}

void ChatBottomBar::UpdateLook() {
  if (!Object().IsActive()) return;
  for (SceneObject* part : {&emojiButton->Object(), &chatButton->Object(), &messageInput->placeholder->Object()})
    part->SetActive(!isFocused);
  if (GameViewController* display = GameViewController::InstanceIfAny()) display->SetActiveTopBarButtons(!isFocused);
  inputBackgroundFocused->SetActive(isFocused);
  const float side = isFocused ? focusedPadding : unFocusedPadding;
  // Only the sides and the top change with the focus. The bottom padding stays as `Build` set it.
  grid->SetPadding({side, side, isFocused ? focusedPaddingTop : unFocusedPaddingTop, grid->Padding().bottom});
}

}  // namespace ludo
