#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "core/theme/dusk.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/recycling_list.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

// The game's look. Screens are built from these pieces, so that a change here changes them all. A helper with a `parent` adds a child to
// it, in the middle of it and in its usual size; place it with the rectangle's shorthands:
//   theme::TextButton(panel, "Start", Tone::Green, text).Object().Rect().Place({0.5F, 0}, {420, 132}, {0, 60});
namespace ludo::theme {

// --- colours ---
inline constexpr Color Ink = Color::Hex(0x22305E);      // text on light panels
inline constexpr Color InkSoft = Color::Hex(0x5B6790);  // less important text on light panels
inline constexpr Color Outline = Color::Hex(0x1A2352);  // around white letters
inline constexpr Color Paper = Color::Hex(0xFFF7E8);
inline constexpr Color Gold = Color::Hex(0xFFB81C);
inline constexpr Color Green = Color::Hex(0x35B84B);
inline constexpr Color Blue = Color::Hex(0x2D7DF6);
inline constexpr Color Red = Color::Hex(0xE5383B);
inline constexpr Color NightTop = Color::Hex(0x1B2A6B);  // the world behind everything
inline constexpr Color Dim{0.05F, 0.07F, 0.2F, 0.72F};   // over the screen behind a dialog

enum class Tone { Green, Gold, Blue, Red, Grey, White, Purple };

// --- plain pieces ---
// An empty rectangle.
SceneObject& Box(SceneObject& parent, std::string name, Vec2 size = {100, 100});
// An empty rectangle that fills its parent.
SceneObject& Fill(SceneObject& parent, std::string name);
// An empty rectangle that fills its parent, but keeps clear of the notches and rounded corners of the screen.
SceneObject& SafeFill(SceneObject& parent, std::string name = "Safe");
// Lets an object play the clips of a file under assets/clips.
Animator& Animate(SceneObject& object, std::string_view clips);
// A picture in its natural size, or in the given one. Sliced when it has borders. Lets taps through.
Image& Picture(SceneObject& parent, std::string name, std::string_view sprite, Vec2 size = {});
// A picture that is fitted into a square, whatever is shown in it later.
Image& Icon(SceneObject& parent, std::string name, std::string_view sprite, float size = 0);
// The round picture of a player, at first empty.
Image& Face(SceneObject& parent, std::string name, float size);
// The shadow of a panel, which reaches `reach` beyond its edges. Add it before the panel's backing.
Image& Shadow(SceneObject& panel, const Edges& reach = {36, 36, 20, 52});
// A picture that fills its parent and takes the taps that nothing on it wants, such as a panel's background.
Image& Backing(SceneObject& parent, std::string_view sprite);
// Darkens the screen behind a dialog's container, which then takes the taps beside the dialog. The container must have a parent of its own.
Dusk& Darken(SceneObject& container, std::string_view sprite = "ui/vignette");
// White letters with a dark outline, for titles, numbers and all that must stand out.
Label& Heading(SceneObject& parent, std::string name, std::string_view text = "", float size = 52);
// Running text in dark ink, wrapped. `size` is never below 28.
Label& Text(SceneObject& parent, std::string name, std::string_view text = "", float size = 38);

// --- changes of a piece ---
Image& Paint(SceneObject& object, Color color = colors::White);
// Lets an object be as wide, or as high, as its text or the children that it lays out.
void FitWidth(SceneObject& object);
void FitHeight(SceneObject& object);
// Makes layouts leave an object at this size. A negative side stays up to them.
void KeepSize(SceneObject& object, Vec2 size);
// Keeps an object, such as a backing, out of the layout of its parent.
void KeepOutOfLayout(SceneObject& object);
// Hangs a widget from the middle of its parent's upper edge; `offset.y` goes down.
template <class T>
T& Hang(T& widget, Vec2 size, Vec2 offset) {
  if constexpr (std::is_same_v<T, SceneObject>)
    widget.Rect().Place({0.5F, 1}, size, {offset.x, -offset.y});
  else
    Hang(widget.Object(), size, offset);
  return widget;
}
// Lets a label read colour tags.
Label& WithMarkup(Label& label);
// Lets a label shrink to no less than `minSize` before its text is cut, for texts that differ much in length between languages.
Label& Shrinking(Label& label, float minSize = 28);
// Like `Shrinking`, but also keeps the text in one line.
Label& OneLine(Label& label, float minSize = 28);

// --- widgets ---
Button& TextButton(SceneObject& parent, std::string name, Tone tone, std::string_view text = "", Vec2 size = {400, 128});
// A text button with a symbol in front of its text. Symbol and text stand in the middle together.
Button& SymbolButton(SceneObject& parent, std::string name, Tone tone, std::string_view glyph, Vec2 size = {400, 128});
// Builds the background, symbol and label of a symbol button, for a button that switches between several of these faces.
SceneObject& SymbolFace(SceneObject& button, Tone tone, std::string_view glyph);
// The label on a text button.
Label& Caption(const Button& button);
// Makes a text button usable, or grey and unusable. `tone` is its colour while it is usable.
void SetUsable(Button& button, Tone tone, bool isUsable);
// A round button with a white symbol: one of the ui/glyph_... pictures, named without that beginning.
Button& RoundButton(SceneObject& parent, std::string name, Tone tone, std::string_view glyph, float size = 104);
// The cross on a dialog's corner, and the arrow in a page's corner. The back key presses them too.
Button& CloseButton(SceneObject& parent);
Button& BackButton(SceneObject& page, std::string name);
// The name of a page, at the height of the page's back arrow.
Label& PageTitle(SceneObject& page, std::string_view text = "", float width = 700);
Toggle& Switch(SceneObject& parent, std::string name);
Slider& Progress(SceneObject& parent, std::string name, Tone tone = Tone::Green, Vec2 size = {480, 48});
InputField& Field(SceneObject& parent, std::string name, std::string_view placeholder = "", Vec2 size = {560, 104});
// A vertical scroll view with a column of children in `scroll.content`.
ScrollView& Scroll(SceneObject& parent, std::string name, Vec2 size, float spacing = 16);
// A list that fills its parent and keeps only the rows in sight.
RecyclingList& List(SceneObject& parent, std::string name);
// Rows and columns whose children keep their sizes and stand together in the middle.
HorizontalLayoutGroup& Row(SceneObject& parent, std::string name, Vec2 size, float spacing = 24);
VerticalLayoutGroup& Column(SceneObject& parent, std::string name, Vec2 size, float spacing = 24);

// --- whole frames ---
// What a dialog is built in: the dialog's own object stays active, `container` is what it switches on and off.
struct DialogFrame {
  SceneObject& container;
  SceneObject& panel;
  Label& title;
};
// A framed panel with a ribbon for the title, over the dimmed screen.
DialogFrame Dialog(SceneObject& dialog, Vec2 size, std::string_view title = "");

}  // namespace ludo::theme

namespace ludo {
using theme::Tone;
}
