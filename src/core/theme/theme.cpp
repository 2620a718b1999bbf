/*
 * Builds the interface as small trees of scene objects. Nearly every piece starts from Box, which
 * adds a centred child; Picture, Heading and Text put one graphic on such a box, and the widgets
 * and Dialog are put together from these. The order of the calls matters, because a later sibling
 * is drawn in front of an earlier one. Names matter too: SetUsable finds the background again as
 * "Backing".
 */
#include "core/theme/theme.h"

#include <algorithm>

#include "core/theme/pop_in.h"
#include "core/ui/back_key.h"
#include "platform/draw/sprite_library.h"
#include "platform/ui/canvas.h"
#include "platform/ui/mask.h"

namespace ludo::theme {
namespace {

// As in the names of pictures. The list has the order of the enum.
std::string_view NameOf(Tone tone) {
  // A new tone needs its name at the same position here, and a picture for each kind of piece that
  // it is used with: Tone::Red has the index 3 and gives "red", so a text button looks for
  // "ui/button_red".
  constexpr std::string_view names[] = {"green", "gold", "blue", "red", "grey", "white", "purple"};
  return names[static_cast<size_t>(tone)];
}

// A sprite with borders is drawn sliced, so that its corners keep their shape when the rectangle
// is stretched. One without borders leaves the form of the image as it was.
void Show(Image& image, std::string_view sprite) {
  image.SetSprite(PackagedSprite(sprite));
  if (!(image.Sprite()->border == Edges{})) image.look.form = PictureForm::Sliced;
}

}  // namespace

SceneObject& Box(SceneObject& parent, std::string name, Vec2 size) {
  SceneObject& box = parent.AddChild(std::move(name));
  box.Rect().Place({0.5F, 0.5F}, size);
  return box;
}

SceneObject& Fill(SceneObject& parent, std::string name) {
  SceneObject& box = Box(parent, std::move(name));
  box.Rect().Stretch();
  return box;
}

SceneObject& SafeFill(SceneObject& parent, std::string name) {
  SceneObject& safe = Fill(parent, std::move(name));
  safe.Add<SafeArea>();
  return safe;
}

Animator& Animate(SceneObject& object, std::string_view clips) {
  return object.Add<Animator>([&](Animator& animator) { animator.SetController(clips); });
}

Image& Picture(SceneObject& parent, std::string name, std::string_view sprite, Vec2 size) {
  Image& image = Box(parent, std::move(name)).Add<Image>();
  Show(image, sprite);
  image.takesTaps = false;
  // The sprite must be set by now, because a size of zero stands for the sprite's own size. This
  // also holds for an Icon that is made with its default size of 0.
  image.Object().Rect().SetSize(size == Vec2{} ? image.Sprite()->size : size);
  return image;
}

Image& Icon(SceneObject& parent, std::string name, std::string_view sprite, float size) {
  Image& icon = Picture(parent, std::move(name), sprite, {size, size});
  icon.preserveAspect = true;
  return icon;
}

Image& Face(SceneObject& parent, std::string name, float size) {
  Image& face = Picture(parent, std::move(name), "ui/avatar_placeholder", {size, size});
  // A radius of half the side turns the square into a circle.
  face.cornerRadius = size / 2;
  return face;
}

Image& Shadow(SceneObject& panel, const Edges& reach) {
  Image& shadow = Picture(panel, "Shadow", "ui/shadow");
  // The insets are negative, so the shadow grows beyond the panel. With the default reach it is 72
  // units wider than the panel, and it sticks out further below (52) than above (20), as if the
  // light came from above.
  shadow.Object().Rect().Stretch({-reach.left, -reach.right, -reach.top, -reach.bottom});
  return shadow;
}

Image& Backing(SceneObject& parent, std::string_view sprite) {
  Image& image = Picture(parent, "Backing", sprite);
  image.takesTaps = true;
  image.Object().Rect().Stretch();
  return image;
}

// "Dim" lies inside the container, so it comes and goes with the dialog, while Dusk sits on the
// parent and can still fade when the container is off. Call this before adding the panel, as
// Dialog does; otherwise "Dim" would lie in front of the panel.
Dusk& Darken(SceneObject& container, std::string_view sprite) {
  Fill(container, "Dim").Add<Image>();
  return container.Parent()->Add<Dusk>([&](Dusk& dusk) {
    dusk.container = container;
    dusk.picture = PackagedSprite(sprite);
  });
}

// Outline and shadow grow with the letters: at size 50 the outline is 4.5 wide and the shadow
// falls 3 down. The text doesn't wrap, so callers with little room pass the label on to Shrinking.
Label& Heading(SceneObject& parent, std::string name, std::string_view text, float size) {
  Label& label = Box(parent, std::move(name), {600, size * 1.5F}).Add<Label>();
  label.SetStyle({.font = &Font::Heading(),
                  .size = size,
                  .wrap = false,
                  .outline = size * 0.09F,
                  .outlineColor = Outline,
                  .shadow = {0, -size * 0.06F},
                  .shadowColor = Outline.WithAlpha(0.6F)});
  label.SetText(text);
  return label;
}

Label& Text(SceneObject& parent, std::string name, std::string_view text, float size) {
  Label& label = Box(parent, std::move(name), {600, size * 1.5F}).Add<Label>();
  label.SetStyle({.font = &Font::Running(), .size = std::max(28.0F, size), .lineSpacing = 0.95F, .balance = true, .color = Ink});
  label.SetText(text);
  return label;
}

Image& Paint(SceneObject& object, Color color) {
  Image& image = object.Add<Image>();
  image.SetSprite(Image::Plain());
  image.color = color;
  return image;
}

void FitWidth(SceneObject& object) {
  object.Add<ContentSizeFitter>().SetFit(ContentSizeFitter::Fit::Preferred, ContentSizeFitter::Fit::Unconstrained);
}

void FitHeight(SceneObject& object) {
  object.Add<ContentSizeFitter>().SetFit(ContentSizeFitter::Fit::Unconstrained, ContentSizeFitter::Fit::Preferred);
}

// Minimum and preferred size are the same, so a layout that runs out of room has no range in which
// to squeeze the object.
void KeepSize(SceneObject& object, Vec2 size) {
  LayoutElement& element = object.Add<LayoutElement>();
  element.SetMin(size);
  element.SetPreferred(size);
}

void KeepOutOfLayout(SceneObject& object) { object.Add<LayoutElement>().SetIgnoreLayout(true); }

// The style is read, changed and set as a whole, so the label keeps its font, size and other
// settings.
Label& WithMarkup(Label& label) {
  TextStyle style = label.Style();
  style.markup = true;
  label.SetStyle(style);
  return label;
}

Label& Shrinking(Label& label, float minSize) {
  TextStyle style = label.Style();
  style.bestFit = true;
  // The size that the label has now becomes the upper limit, so set the wanted size before calling
  // this.
  style.maxSize = style.size;
  style.minSize = minSize;
  // The colour may have been changed on the label alone, so it is carried over before the style is
  // applied again.
  style.color = label.color;
  label.SetStyle(style);
  return label;
}

Label& OneLine(Label& label, float minSize) {
  TextStyle style = label.Style();
  style.wrap = false;
  label.SetStyle(style);
  return Shrinking(label, minSize);
}

Button& TextButton(SceneObject& parent, std::string name, Tone tone, std::string_view text, Vec2 size) {
  SceneObject& object = Box(parent, std::move(name), size);
  Backing(object, "ui/button_" + std::string(NameOf(tone)));
  // The letters take 0.4 of the button's height, but at most 52: a height of 128 gives 51.2, and
  // one of 132 would give 52.8 and is held at 52.
  Label& caption = Shrinking(Heading(object, "Caption", text, std::min(52.0F, size.y * 0.4F)));
  // White letters would be lost on a white button, so this tone gets dark ink, without outline and
  // shadow.
  if (tone == Tone::White) {
    caption.color = Ink;
    caption.SetOutline(0, Outline);
    caption.SetShadowColor(colors::Clear);
  }
  // The text stands a little above the middle, because the button's lower edge is thicker than its upper one.
  caption.Object().Rect().Stretch({28, 28, 8, 16});
  return object.Add<Button>();
}

SceneObject& SymbolFace(SceneObject& button, Tone tone, std::string_view glyph) {
  // The button must have its final size by now, because the parts are measured from its height
  // once. At 128 the symbol is 64 wide, the gap about 18 and the text size 51.2.
  const float height = button.Rect().Size().y;
  SceneObject& face = Backing(button, "ui/button_" + std::string(NameOf(tone))).Object();
  SceneObject& row = Row(face, "Words", {}, height * 0.14F).Object();
  row.Rect().Stretch({28, 28, 8, 16});
  Picture(row, "Glyph", "ui/glyph_" + std::string(glyph), Vec2{height, height} * 0.5F);
  SceneObject& caption = Shrinking(Heading(row, "Caption", "", std::min(52.0F, height * 0.4F))).Object();
  caption.Rect().SetSize({100, height * 0.6F});
  // The caption becomes as wide as its text. With a fixed width, the row would centre the symbol
  // together with empty space.
  FitWidth(caption);
  return face;
}

Button& SymbolButton(SceneObject& parent, std::string name, Tone tone, std::string_view glyph, Vec2 size) {
  SceneObject& object = Box(parent, std::move(name), size);
  SymbolFace(object, tone, glyph);
  return object.Add<Button>();
}

// Needs a button with a child "Backing" that has an image, and with a label, as TextButton and
// SymbolButton make them. A round button has no label, so it can't be passed here.
void SetUsable(Button& button, Tone tone, bool isUsable) {
  button.SetInteractable(isUsable);
  // The grey picture already shows that the button is off, so the button's own dimming is switched
  // off.
  button.dimsWhenDisabled = false;
  button.Object().Find("Backing")->Get<Image>()->SetSprite(
      PackagedSprite("ui/button_" + std::string(NameOf(isUsable ? tone : Tone::Grey))));
  Caption(button).SetOutlineColor(isUsable ? Outline : InkSoft);
}

Label& Caption(const Button& button) { return *button.Object().GetInChildren<Label>(); }

Button& RoundButton(SceneObject& parent, std::string name, Tone tone, std::string_view glyph, float size) {
  SceneObject& object = Box(parent, std::move(name), {size, size});
  Backing(object, "ui/round_button_" + std::string(NameOf(tone)));
  Image& symbol = Icon(object, "Glyph", "ui/glyph_" + std::string(glyph), size * 0.56F);
  // The symbol is raised by a fiftieth of the size, about 2 units at 104, and so stands a little
  // above the middle.
  symbol.Object().Rect().SetAnchoredPosition({0, size * 0.02F});
  return object.Add<Button>();
}

Button& CloseButton(SceneObject& parent) {
  SceneObject& object = Box(parent, "Close", {96, 96});
  Backing(object, "ui/close");
  // The positive offset moves the cross 20 units beyond the upper right corner. The arrow of
  // BackButton is moved inwards from its corner instead.
  object.Rect().Place({1, 1}, {96, 96}, {20, 20});
  object.Add<BackKey>();
  return object.Add<Button>();
}

Button& BackButton(SceneObject& page, std::string name) {
  Button& button = RoundButton(page, std::move(name), Tone::Blue, "arrow_left", 96);
  button.Object().Rect().Place({0, 1}, {96, 96}, {32, -41});
  button.Object().Add<BackKey>();
  return button;
}

Label& PageTitle(SceneObject& page, std::string_view text, float width) {
  // A long title shrinks from 72 down to 34 to fit the width, further than the 28 units that
  // Shrinking allows by default would suggest for a smaller heading.
  Label& title = Shrinking(Heading(page, "Title", text, 72), 34);
  title.Object().Rect().Place({0.5F, 1}, {width, 120}, {0, -26});
  return title;
}

// Both states are built in full, one on the other, and handed to the toggle as its marks. The knob
// lies 6 units from the left end when off and 6 from the right end when on. All sizes come from
// the sprites, so new pictures need no new numbers here.
Toggle& Switch(SceneObject& parent, std::string name) {
  Vec2 size = PackagedSprite("ui/toggle_on")->size;
  SceneObject& object = Box(parent, std::move(name), size);
  SceneObject& off = Box(object, "Off", size);
  Backing(off, "ui/toggle_off");
  Vec2 knob = PackagedSprite("ui/toggle_knob")->size;
  Picture(off, "Knob", "ui/toggle_knob").Object().Rect().Place({0, 0.5F}, knob, {6, 2});
  SceneObject& on = Box(object, "On", size);
  Backing(on, "ui/toggle_on");
  Picture(on, "Knob", "ui/toggle_knob").Object().Rect().Place({1, 0.5F}, knob, {-6, 2});
  return object.Add<Toggle>([&](Toggle& toggle) {
    toggle.onMark = on;
    toggle.offMark = off;
  });
}

Slider& Progress(SceneObject& parent, std::string name, Tone tone, Vec2 size) {
  SceneObject& object = Box(parent, std::move(name), size);
  // Backing turns taps on; a progress bar lets them through to what lies behind it.
  Backing(object, "ui/progress_track").takesTaps = false;
  // Only gold and green are passed on as they are. Every other tone falls back to blue, so
  // Tone::Red shows "ui/progress_fill_blue".
  std::string_view color = tone == Tone::Gold || tone == Tone::Green ? NameOf(tone) : "blue";
  Image& fill = Picture(object, "Fill", "ui/progress_fill_" + std::string(color));
  fill.Object().Rect().Stretch({5, 5, 5, 5});
  return object.Add<Slider>([&](Slider& slider) { slider.fill = fill.Object(); });
}

InputField& Field(SceneObject& parent, std::string name, std::string_view placeholder, Vec2 size) {
  SceneObject& object = Box(parent, std::move(name), size);
  Backing(object, "ui/input");
  // Placeholder and typed text come from the same function and so share one rectangle: the first
  // typed letter stands where the hint began.
  auto text = [&](std::string part, Color color) -> Label& {
    Label& label = Text(object, std::move(part), "", 40);
    label.color = color;
    label.SetAnchor(TextAnchor::MiddleLeft);
    label.Object().Rect().Stretch({32, 32, 8, 8});
    return label;
  };
  Label& hint = text("Placeholder", InkSoft.WithAlpha(0.7F));
  hint.SetText(placeholder);
  Label& typed = text("Text", Ink);
  TextStyle oneLine = typed.Style();  // a longer text scrolls along with the caret
  oneLine.wrap = false;
  oneLine.color = Ink;
  typed.SetStyle(oneLine);
  return object.Add<InputField>([&](InputField& field) {
    field.placeholder = hint;
    field.label = typed;
  });
}

static ScrollView& EmptyScroll(SceneObject& parent, std::string name, Vec2 size) {
  SceneObject& object = Box(parent, std::move(name), size);
  Image& catcher = object.Add<Image>();  // the gaps between the rows can be dragged too
  catcher.color = colors::Clear;
  SceneObject& viewport = Box(object, "Viewport");
  viewport.Rect().Stretch();
  viewport.Add<Mask>();
  SceneObject& content = Box(viewport, "Content");
  // The content hangs from the upper edge of the viewport, at its full width and with its pivot at
  // the top. So it grows downwards, and its first row stays in place when the height changes.
  content.Rect().SetAnchors({0, 1}, {1, 1});
  content.Rect().SetPivot({0.5F, 1});
  content.Rect().SetSizeDelta({0, 0});
  content.Rect().SetAnchoredPosition({0, 0});
  return object.Add<ScrollView>([&](ScrollView& view) {
    view.viewport = viewport;
    view.content = content;
  });
}

ScrollView& Scroll(SceneObject& parent, std::string name, Vec2 size, float spacing) {
  ScrollView& view = EmptyScroll(parent, std::move(name), size);
  VerticalLayoutGroup& column = view.content->Add<VerticalLayoutGroup>();
  column.SetSpacing(spacing);
  column.SetChildAlignment(TextAnchor::UpperCenter);
  // The column adds up the height of its children, and the fitter gives it to the content. Without
  // the fitter the content would keep its height of 0.
  FitHeight(*view.content);
  return view;
}

// Unlike Scroll, this adds no column and no fitter: only the rows in sight exist, so the full
// height can't be measured from the children.
RecyclingList& List(SceneObject& parent, std::string name) {
  SceneObject& object = EmptyScroll(parent, std::move(name), {}).Object();
  object.Rect().Stretch();
  return object.Add<RecyclingList>();
}

HorizontalLayoutGroup& Row(SceneObject& parent, std::string name, Vec2 size, float spacing) {
  HorizontalLayoutGroup& row = Box(parent, std::move(name), size).Add<HorizontalLayoutGroup>();
  row.SetSpacing(spacing);
  row.SetChildAlignment(TextAnchor::MiddleCenter);
  return row;
}

VerticalLayoutGroup& Column(SceneObject& parent, std::string name, Vec2 size, float spacing) {
  VerticalLayoutGroup& column = Box(parent, std::move(name), size).Add<VerticalLayoutGroup>();
  column.SetSpacing(spacing);
  column.SetChildAlignment(TextAnchor::MiddleCenter);
  return column;
}

// The darkness comes first, then the panel with its shadow, backing and ribbon, so that each lies
// in front of the one before. PopIn sits on the panel alone, so the darkness doesn't spring along,
// and it plays each time the container is switched on.
DialogFrame Dialog(SceneObject& dialog, Vec2 size, std::string_view title) {
  dialog.Rect().Stretch();
  SceneObject& container = Fill(dialog, "Container");
  Darken(container);
  SceneObject& panel = Box(container, "Panel", size);
  panel.Add<PopIn>();
  Shadow(panel);
  Backing(panel, "ui/panel_framed");
  Image& ribbon = Picture(panel, "Ribbon", "ui/panel_title");
  // The ribbon takes 0.78 of the panel's width, 624 of 800 for example, but keeps the height of
  // its sprite. It is moved up by 44, so it sticks out over the panel's upper edge.
  ribbon.Object().Rect().Place({0.5F, 1}, {size.x * 0.78F, ribbon.Sprite()->size.y}, {0, 44});
  Label& heading = Shrinking(Heading(ribbon.Object(), "Title", title, 54), 34);
  // The lower inset is 18 larger than the upper one, which lifts the title 9 units above the
  // ribbon's middle.
  heading.Object().Rect().Stretch({92, 92, 4, 22});
  return {container, panel, heading};
}

}  // namespace ludo::theme
