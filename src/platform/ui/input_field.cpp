/*
 * Edits one text as bytes: `caret` and `anchor` are byte positions in it, and the selection lies
 * between them. A tap or `Activate` begins the edit; while it runs, `Interface` calls `HandleKeys`
 * once a frame, and most keys end in `MoveCaret` or `Insert`. A new text goes through `Change`,
 * which applies the limit and puts both positions at the end, so callers place the caret after it
 * and raise the event last. Drawing happens in two steps: `BeginDraw` settles the scroll of the
 * label, and `EndDraw` lays selection and caret over it.
 */
#include "platform/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "platform/base/app_static.h"
#include "platform/base/unicode.h"
#include "platform/device/device.h"
#include "platform/device/screen_keyboard.h"
#include "platform/loop/time.h"
#include "platform/text/character_kinds.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

// Set by `Activate` and emptied by `EndEdit`. `Interface` asks for it to know which field gets the
// keys.
static AppStatic<Ref<InputField>> edited;

InputField::InputField() { pressedScale = 1; }

InputField* InputField::Edited() { return edited->Get(); }

void InputField::OnCreate() {
  if (label) label->isCut = true;
  Show();
}

void InputField::OnDisable() {
  Selectable::OnDisable();
  EndEdit();
}

// --- the text ---

void InputField::SetText(std::string_view newText) {
  if (Change(newText)) Tell();
}

void InputField::SetTextSilently(std::string_view newText) { Change(newText); }

bool InputField::Change(std::string_view newText) {
  // Cut before the comparison, so that only a real difference counts. With a limit of 3 and the
  // text "abc", setting "abcd" changes nothing and raises no event.
  if (characterLimit > 0) newText = CutToUtf16(newText, static_cast<size_t>(characterLimit));
  if (text == newText) return false;
  text = std::string(newText);
  // The old positions may lie beyond a shorter text. This also refreshes label and placeholder.
  MoveCaret(text.size());
  return true;
}

void InputField::Tell() {
  std::string now = text;  // a copy, because a listener may set another text
  onValueChanged.RaiseGuarded([this] { return Object().Name(); }, now);
}

void InputField::Show() {
  if (placeholder) placeholder->SetEnabled(text.empty());
  if (label) label->SetText(isSecret ? std::string(text.size(), '*') : text);  // one star for each byte, because the caret counts bytes
}

// Scrolls a text that is longer than its label. An edit keeps the caret in sight, otherwise the beginning of the text shows.
void InputField::ScrollText() {
  float width = label->Object().Rect().Size().x, length = label->PreferredSize().x;
  float point = label->Layout().CaretAt(editing ? caret : 0).bottom.x;
  // The old scroll is kept as long as the caret stays in sight. With a width of 100 and the caret
  // at 250, a scroll of 0 becomes 150; if the caret then goes back to 200, the range is 100 to 200
  // and the scroll stays 150.
  label->scroll = length > width ? std::clamp(label->scroll, point - width, point) : 0;
}

// --- editing ---

void InputField::Activate() {
  if (editing || !IsActive() || !IsInteractable()) return;
  // Comes first, because it ends the edit of another field, and that empties `edited` and hides
  // the keyboard. Done later, it would undo the lines below.
  Interface::Select(this);
  if (editing) return;  // a listener of the selection has already begun the edit
  editing = true;
  *edited = this;
  ScreenKeyboard::SetVisible(true);
  MoveCaret(text.size());
}

void InputField::EndEdit() {
  if (!editing) return;
  // Cleared before anything else, so that a second call from a listener returns at once, and
  // `ScrollText` goes back to the beginning of the text.
  editing = false;
  *edited = nullptr;
  ScreenKeyboard::SetVisible(false);
  MoveCaret(0);
  std::string now = text;
  onEndEdit.RaiseGuarded([this] { return Object().Name(); }, now);
}

void InputField::SelectText(size_t from, size_t to) {
  MoveCaret(std::min(to, text.size()));
  // Set after `MoveCaret`, which puts both ends in one place. `from` may be greater than `to`; the
  // caret goes to `to`.
  anchor = std::min(from, text.size());
}

void InputField::MoveCaret(size_t to) {
  caret = anchor = to;
  // Restarts the blinking, so the caret shows right after it has moved.
  caretMovedAt = Time::UnscaledNow();
  Show();
}

void InputField::HandleKeys() {
  // Typed letters go in before the keys, so an Enter in the same frame ends the edit with them
  // included. That key or a listener can end the edit midway, and the keys after it are then
  // dropped.
  if (!Input::TypedText().empty()) Insert(Input::TypedText());
  for (Key key : std::vector(Input::Keys()))
    if (editing) HandleKey(key);
}

void InputField::HandleKey(Key key) {
  bool hasSelection = caret != anchor;
  size_t next = caret;
  // `next` is the position behind the character at the caret, which can be several bytes long. At
  // the end of the text it equals the caret, so Delete has nothing to remove there.
  if (next < text.size()) NextCharacter(text, next);
  switch (key) {
    case Key::Enter:
    case Key::Escape:
      // Deselecting the field ends the edit, and lets the next tap select the field again.
      return Interface::Select(nullptr);
    case Key::Backspace:
      // Selects the character before the caret, and inserting nothing then removes it.
      if (!hasSelection) anchor = PreviousIndex(text, caret);
      return Insert("");
    case Key::Delete:
      if (!hasSelection) anchor = next;
      return Insert("");
    case Key::Left:
      // With a selection, the arrow only goes to the edge of it, not one character further.
      return MoveCaret(hasSelection ? SelectionBegin() : PreviousIndex(text, caret));
    case Key::Right:
      return MoveCaret(hasSelection ? SelectionEnd() : next);
    case Key::Home:
      return MoveCaret(0);
    case Key::End:
      return MoveCaret(text.size());
    case Key::SelectAll:
      return SelectText(0, text.size());
    case Key::Copy:
    case Key::Cut:
      if (hasSelection && !isSecret)
        Device::SetClipboardText(std::string_view(text).substr(SelectionBegin(), SelectionEnd() - SelectionBegin()));
      // The selection is removed even if a secret text was kept from the clipboard.
      return key == Key::Cut ? Insert("") : void();
    case Key::Paste:
      return Insert(Device::ClipboardText());
    case Key::Tab:
      return;
  }
}

void InputField::Insert(std::string_view typed) {
  // For "abcd" with the selection from 1 to 3, these are "a" and "d". Typing X gives "aXd" with
  // the caret at 2.
  std::string before = text.substr(0, SelectionBegin()), after = text.substr(SelectionEnd());
  std::string allowed;
  for (size_t at = 0; at < typed.size();) {
    char32_t character = NextCharacter(typed, at);
    if (accepts && !accepts(character)) character = PlainDigit(character);
    // Leaves out control characters and the replacement character of broken text. A pasted "a",
    // line break, "b" arrives as "ab", which keeps the text on one line.
    bool isVisible = character >= 0x20 && character != 0x7F && character != 0xFFFD;
    if (isVisible && (!accepts || accepts(character))) AppendCharacter(allowed, character);
  }
  if (allowed.empty() && !typed.empty()) return;  // refused letters must not delete the selection
  if (characterLimit > 0) {
    size_t taken = Utf16Length(before) + Utf16Length(after), limit = static_cast<size_t>(characterLimit);
    // With a limit of 10 and 8 units around the selection, only the first 2 units of a paste fit.
    // The comparison keeps the unsigned difference from wrapping when no room is left.
    allowed = std::string(CutToUtf16(allowed, limit > taken ? limit - taken : 0));
  }
  size_t newCaret = before.size() + allowed.size();
  bool changed = Change(before + allowed + after);
  // Also needed when nothing has changed: typing "b" over a selected "b" must still end the
  // selection. Listeners are told only after this, because they may set another text or end the
  // edit.
  MoveCaret(std::min(newCaret, text.size()));
  if (changed) Tell();
}

// --- fingers ---

size_t InputField::IndexAt(const PointerEvent& event) {
  if (!label || isSecret) return text.size();
  ScrollText();
  std::optional<Vec2> point = label->Object().Rect().ScreenToLocal(event.position);
  if (!point) return text.size();
  // Turns the point into the coordinates of the laid out text. With a scroll of 150, a finger 20
  // units from the left edge points at 170.
  return label->Layout().IndexAt(*point - label->Object().Rect().Local().Min() + Vec2{label->scroll, 0});
}

void InputField::OnPress(const PointerEvent& event) {
  Selectable::OnPress(event);
  if (editing) MoveCaret(IndexAt(event));
}

void InputField::Tapped(const PointerEvent& event) {
  if (editing) return;
  // Found before the edit begins. `Activate` puts the caret at the end, and a long text would then
  // scroll away under the finger.
  size_t index = IndexAt(event);
  Activate();
  if (editing) MoveCaret(index);
}

// While no edit runs, drags are left to the objects around the field. `Interface` asks again with
// x and y swapped if nothing takes the drag at first, so an upright one can still end up here.
bool InputField::HandlesDrag(Vec2 direction) const { return editing && std::abs(direction.x) >= std::abs(direction.y); }

void InputField::OnDrag(const PointerEvent& event) {
  if (!editing) return;
  size_t from = anchor;
  MoveCaret(IndexAt(event));
  // The selection keeps its fixed end where the press put it, while the caret follows the finger.
  anchor = from;
}

void InputField::BeginDraw(DrawContext& context) {
  Selectable::BeginDraw(context);
  if (label) ScrollText();
}

void InputField::EndDraw(DrawContext& context) {
  if (!editing || !label) return;
  TextLayout& layout = label->Layout();
  Affine toScreen = context.ToScreen(label->Object());
  Rect area = label->Object().Rect().Local();
  // Where the origin of the laid out text lies in the label, moved left by the scroll. The boxes
  // are cut to `area`, because a scrolled selection can reach beyond it.
  Vec2 corner = area.Min() - Vec2{label->scroll, 0};
  for (Rect box : layout.SelectionBoxes(SelectionBegin(), SelectionEnd()))
    context.list.Solid(toScreen, Rect{box.x + corner.x, box.y + corner.y, box.width, box.height}.Intersect(area),
                       context.Tinted(selectionColor));
  constexpr double blink = 1.06;
  // The caret shows for the first 0.53 seconds of each 1.06, counted from its last move.
  if (std::fmod(Time::UnscaledNow() - caretMovedAt, blink) >= blink / 2) return;
  TextLayout::Caret line = layout.CaretAt(caret);
  Vec2 bottom = corner + line.bottom;
  context.list.Solid(toScreen, {bottom.x - 2, bottom.y, 4, line.height}, context.Tinted(caretColor));
}

}  // namespace ludo
