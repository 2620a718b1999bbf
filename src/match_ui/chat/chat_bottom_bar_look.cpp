/*
 * Builds the objects of the chat bar and hands them to the fields that the bar's behaviour uses.
 * `Build` makes the two sheets for the focused state and a row, which `BuildWritingArea` and
 * `BuildButtons` then fill. The writing area holds a closed and an open line in the same place,
 * and the bar shows one of them at a time. A parent object that follows the keyboard carries the
 * whole bar.
 */
#include "core/localisation/localization_service.h"
#include "core/theme/theme.h"
#include "match_ui/chat/chat_bottom_bar.h"
#include "match_ui/hud/keyboard_safe_area.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

// The round buttons and the Send button are 4 units higher than this, which makes 88. That is what
// the bar's height of 104 leaves after the row's unfocused padding of 4 above and 12 below.
constexpr float ChatLineHeight = 84;

// A round button with two faces: its own symbol, and a cross for closing.
struct TwoFacedButton {
  Button& button;
  Image& backing;
  SceneObject &normal, &close;
};

TwoFacedButton BuildTwoFacedButton(SceneObject& row, std::string name, Tone tone, std::string_view glyph) {
  constexpr Vec2 size{ChatLineHeight + 4, ChatLineHeight + 4};
  Button& button = theme::RoundButton(row, std::move(name), tone, glyph, size.x);
  SceneObject& object = button.Object();
  theme::KeepSize(object, size);
  SceneObject& close = theme::Picture(object, "Cross", "ui/glyph_close", {44, 44}).Object();
  close.Rect().SetAnchoredPosition({0, 2});
  // The parts are found by the names that the theme gives them, and the results are used without a
  // check. Both faces are still active here; `InitEmojiButton` and `InitChatButton` choose between
  // them.
  return {button, *object.Find("Backing")->Get<Image>(), *object.Find("Glyph"), close};
}

// The sheet reaches far beyond its parent, because the parent may have been moved or shrunk.
SceneObject& BuildSheet(SceneObject& parent, std::string name, Color color, const Edges& margins) {
  // A sheet starts hidden, and the focus switches it on. Negative margins push its edges beyond
  // those of the parent.
  SceneObject& sheet = theme::Box(parent, std::move(name));
  sheet.Rect().Stretch(margins);
  theme::Paint(sheet, color);
  sheet.SetActive(false);
  return sheet;
}

}  // namespace

void ChatBottomBar::BuildButtons() {
  SceneObject& row = grid->Object();
  const TwoFacedButton emoji = BuildTwoFacedButton(row, "Emojis", Tone::Gold, "emoji");
  // The writing area is already in the row, so the emoji button is moved to the front. The chat
  // button stays at the end, which gives emojis, line, chat from left to right.
  emoji.button.Object().SetSiblingIndex(0);
  emojiButton = emoji.button;
  emojiButtonImage = emoji.backing;
  emojiNormalView = emoji.normal;
  emojiCloseView = emoji.close;

  const TwoFacedButton chat = BuildTwoFacedButton(row, "History", Tone::Blue, "chat");
  chatButton = chat.button;
  chatButtonImage = chat.backing;
  chatNormalView = chat.normal;
  chatCloseView = chat.close;

  // The badge grows with its number.
  HorizontalLayoutGroup& badge = theme::Row(chat.button.Object(), "Unread", {52, 52});
  badge.Object().Rect().Place({1, 1}, {52, 52}, {18, 10});
  // The padding of 17 on each side surrounds the number, so "99+" makes a wider badge than "5".
  badge.SetPadding({17, 17, 0, 4});
  badge.SetControlledSizes(Sides::Width);
  theme::FitWidth(badge.Object());
  // The backing must not take part in the row's layout, or it would get a place beside the number
  // instead of lying behind it.
  theme::KeepOutOfLayout(theme::Backing(badge.Object(), "ui/badge_wide").Object());
  notificationsCount = theme::Heading(badge.Object(), "Count", "", 28);
  tomatoIndicator = badge.Object();
  tomatoIndicator->SetActive(false);
}

void ChatBottomBar::BuildWritingArea() {
  messageRect = theme::Box(grid->Object(), "Writing");
  LayoutElement& place = messageRect->Add<LayoutElement>();
  // With no preferred width and a flexible share of 1, the area takes the width that the buttons
  // leave. It therefore fills the row when the focus hides them.
  place.SetPreferred({0, ChatLineHeight});
  place.SetFlexible({1, 0});

  SceneObject& closed = theme::Fill(*messageRect, "TapToChat");
  theme::Backing(closed, "ui/toast");
  Label& invitation = theme::Shrinking(theme::Text(closed, "Text", LocalizationService::TapToChat, 36));
  invitation.color = Color::Hex(0xC3CDF5);
  invitation.SetAnchor(TextAnchor::MiddleLeft);
  // The 90 units on the right keep the text clear of the pencil.
  invitation.Object().Rect().Stretch({40, 90, 4, 10});
  Image& pencil = theme::Picture(closed, "Pencil", "ui/glyph_pencil", {42, 42});
  pencil.Object().Rect().Place({1, 0.5F}, {42, 42}, {-32, 2});
  pencil.color = invitation.color;
  chatInputInactive = closed.Add<Button>([](Button& button) { button.pressedScale = 0.98F; });

  constexpr float sendWidth = 196, counterWidth = 108;
  chatInputActive = theme::Fill(*messageRect, "Open");
  chatInputActive->Add<Image>().color = colors::Clear;  // the gap before the Send button belongs to the writing area too
  messageInput = theme::Field(*chatInputActive, "ChatInput");
  // The field ends 208 units before the right edge: 196 for the Send button and a gap of 12.
  messageInput->Object().Rect().Stretch({0, sendWidth + 12, 0, 0});
  // The typed text and the placeholder get the same size and margins, so the text doesn't jump
  // when typing begins. The right margin of 128 leaves room for the counter. Each label keeps its
  // own colour.
  for (Label* text : {messageInput->label.Get(), messageInput->placeholder.Get()}) {
    TextStyle style = text->Style();
    style.size = 36;
    style.wrap = false;
    style.color = text->color;
    text->SetStyle(style);
    text->Object().Rect().Stretch({30, counterWidth + 20, 8, 8});
  }
  theme::Shrinking(*messageInput->placeholder);
  characterLimitText = theme::Text(messageInput->Object(), "Counter", "", 28);
  characterLimitText->color = theme::InkSoft;
  characterLimitText->SetAnchor(TextAnchor::MiddleRight);
  characterLimitText->Object().Rect().Place({1, 0.5F}, {counterWidth, 48}, {-24, 0});

  sendMessageButton = theme::TextButton(*chatInputActive, "Send", Tone::Green, "", {sendWidth, ChatLineHeight + 4});
  sendMessageButton->Object().Rect().Place({1, 0.5F}, {sendWidth, ChatLineHeight + 4});
  sendButtonImage = sendMessageButton->Object().Find("Backing")->Get<Image>();
  // The button is made without a text, and `Init` fills in its caption.
  sendMessageText = theme::Caption(*sendMessageButton);
  sendMessageText->Object().Rect().Stretch({14, 14, 6, 14});
}

ChatBottomBar& ChatBottomBar::Build(SceneObject& area, Camera& camera) {
  SceneObject& aboveKeyboard = theme::Fill(area, "AboveKeyboard");
  SceneObject& object = theme::Box(aboveKeyboard, "ChatBottomBar");
  object.Rect().Place({0.5F, 0}, {Canvas::ReferenceSize.x, Height});
  // `OnCreate` connects the buttons and the field, so they must all be set up in this function.
  return object.Add<ChatBottomBar>([&](ChatBottomBar& bar) {
    constexpr float far = -4000;
    bar.uiBlocker = BuildSheet(object, "Blocker", theme::Dim.WithAlpha(0.25F), {far, far, far, far});
    // The strip reaches only 12 units above the bar, but 4000 to the sides and below, so it also
    // covers what lies under a raised bar.
    bar.inputBackgroundFocused = BuildSheet(object, "Strip", theme::Outline, {far, far, -12, far});
    bar.unFocusedPadding = 32;
    bar.focusedPadding = 20;
    bar.unFocusedPaddingTop = 4;
    bar.deactiveColor = Color::Hex(0xB8BCCB);
    bar.grid = theme::Row(object, "Row", {}, 16);
    bar.grid->Object().Rect().Stretch();
    bar.grid->SetControlledSizes(Sides::Both);
    bar.grid->SetPadding({bar.unFocusedPadding, bar.unFocusedPadding, bar.unFocusedPaddingTop, 12});
    // The writing area must come first, because `BuildButtons` places its buttons around it.
    bar.BuildWritingArea();
    bar.BuildButtons();
    // The component sits on the parent and not on the bar. It needs the input field, so it is
    // added after the writing area.
    aboveKeyboard.Add<KeyboardSafeArea>([&](KeyboardSafeArea& keeper) {
      keeper.mainCamera = camera;
      keeper.inputField = bar.messageInput;
    });
  });
}

}  // namespace ludo
