#pragma once

#include <string>
#include <string_view>

#include "platform/base/callback.h"
#include "platform/device/input.h"
#include "platform/ui/label.h"
#include "platform/ui/selectable.h"

namespace ludo {

// One line of text for the player to type. A tap begins the edit; a press anywhere else, the enter key, or hiding the field ends it. Only
// one field is edited at a time, and while one is, the on-screen keyboard counts as visible.
class InputField : public Selectable, public DragTarget {
 public:
  InputField();

  // Raised once for each real change of the text, typed or set by `SetText`.
  Event<const std::string&> onValueChanged;
  // Raised with the text when an edit ends, before the press that ended it reaches any widget.
  Event<const std::string&> onEndEdit;

  // Shows the text. A text that is longer than the label scrolls. The label is an object below this one.
  Ref<Label> label;
  // Shown while the text is empty. Optional.
  Ref<Label> placeholder;
  // The most UTF-16 units that the text may have, typed or set by code; 0 is no limit.
  int characterLimit = 0;
  // Shows stars in place of the text, which can't be copied.
  bool isSecret = false;
  // Decides which typed or pasted characters the field takes. If it refuses a digit of another script, the same digit as 0 to 9 is tried.
  // Without this callback, the field takes every visible character.
  Callback<bool(char32_t)> accepts;
  Color caretColor = Color::Hex(0x22305E);
  Color selectionColor = Color::Hex(0x2D7DF6, 0.35F);

  const std::string& Text() const { return text; }
  void SetText(std::string_view newText);
  void SetTextSilently(std::string_view newText);

  // Begins the edit as a tap does. Nothing happens while the field is hidden or can't be used.
  void Activate();
  void EndEdit();
  bool IsEditing() const { return editing; }
  // The field that is being edited, or none.
  static InputField* Edited();

  // Selects the text between two byte positions. If they are equal, nothing is selected.
  void SelectText(size_t from, size_t to);

  // For `accepts` of fields that take only digits.
  static bool IsDigit(char32_t character) { return character >= '0' && character <= '9'; }

  void OnCreate() override;
  void OnDisable() override;
  bool HandlesDrag(Vec2 direction) const override;
  void OnPress(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void BeginDraw(DrawContext& context) override;
  void EndDraw(DrawContext& context) override;

 protected:
  friend class Interface;

  void Tapped(const PointerEvent& event) override;
  void OnDeselect() override { EndEdit(); }

 private:
  // Takes over what was typed in this frame.
  void HandleKeys();
  void HandleKey(Key key);
  // Puts a text in place of the selection.
  void Insert(std::string_view typed);
  bool Change(std::string_view newText);
  void Tell();
  void Show();
  void MoveCaret(size_t to);
  size_t SelectionBegin() const { return std::min(caret, anchor); }
  size_t SelectionEnd() const { return std::max(caret, anchor); }
  size_t IndexAt(const PointerEvent& event);
  void ScrollText();

  std::string text;
  size_t caret = 0, anchor = 0;  // the selection lies between them
  bool editing = false;
  double caretMovedAt = 0;
};

}  // namespace ludo
