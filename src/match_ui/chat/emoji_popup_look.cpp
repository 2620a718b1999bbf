/*
 * Builds the emoji picker and its two kinds of item. The sheet holds one scrolling column: a row
 * with the unlocked emojis beside the quick texts, then the title and grid of the locked ones. The
 * grids start empty, and the popup later fills them through its two templates. Items get no size
 * of their own here, because the cell of their grid decides it.
 */
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "match_ui/chat/emoji_popup.h"

namespace ludo {
namespace {

SceneObject& BuildPickerGrid(SceneObject& parent, std::string name, int columns, Vec2 cell, Vec2 spacing) {
  GridLayoutGroup& grid = theme::Box(parent, std::move(name)).Add<GridLayoutGroup>();
  // The number of columns is fixed, so more items add rows and make the column longer, not wider.
  grid.SetColumns(columns);
  grid.SetCellSize(cell);
  grid.SetSpacing(spacing);
  return grid.Object();
}

}  // namespace

EmojiItem& EmojiItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "EmojiItem");
  return object.Add<EmojiItem>([&](EmojiItem& item) {
    item.icon = theme::Backing(object, "ui/emoji");
    item.icon->preserveAspect = true;
    item.lock = theme::Picture(object, "Lock", "ui/lock").Object();
    item.lock->Get<Image>()->preserveAspect = true;
    item.lock->Rect().Place({1, 0}, {48, 48});
    item.emojiButton = object.Add<Button>([](Button& button) {
      button.pressedScale = 0.85F;
      // EmojiItem::Init already fades the icon to 0.45 unless the emoji is unlocked. Dimming by
      // the button would come on top of that.
      button.dimsWhenDisabled = false;
      button.soundsByItself = true;
    });
  });
}

QuickTextItem& QuickTextItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "QuickTextItem");
  return object.Add<QuickTextItem>([&](QuickTextItem& item) {
    theme::Backing(object, "ui/button_white");
    item.text = theme::Shrinking(theme::Text(object, "Text", "", 32));
    // The style is read, changed and set again, so the line spacing changes and the rest of the
    // theme's text style stays.
    TextStyle style = item.text->Style();
    style.lineSpacing = 0.72F;
    item.text->SetStyle(style);
    // Of a cell 82 high, 2 + 12 are kept free, which leaves 68 for the phrase. The tight line
    // spacing helps a phrase of two lines to fit.
    item.text->Object().Rect().Stretch({12, 12, 2, 12});
    item.quickTextButton = object.Add<Button>([](Button& button) { button.soundsByItself = true; });
  });
}

EmojiPopUp& EmojiPopUp::Build(SceneObject& parent) {
  constexpr Vec2 size{1032, 664};
  constexpr float besideButton = 52;  // from the button's middle to the sheet's left edge
  SceneObject& object = theme::Fill(parent, "EmojiPopUp");
  // The container is a single point without size. The sheet's offsets are therefore distances from
  // that point, and StandAboveOwnSeat can compute the height by a plain subtraction.
  SceneObject& container = theme::Box(object, "Container", {0, 0});
  container.Add<PopIn>();
  SceneObject& sheet = theme::Box(container, "Sheet");
  sheet.Rect().Place({0, 0}, size, {-besideButton, 0});
  theme::Shadow(sheet, {30, 30, 24, 36});
  theme::Backing(sheet, "ui/speech");

  ScrollView& scroll = theme::Scroll(sheet, "Scroll", {}, 20);
  scroll.Object().Rect().Stretch({30, 30, 10, 14});
  VerticalLayoutGroup& sections = *scroll.content->Get<VerticalLayoutGroup>();
  sections.SetControlledSizes(Sides::Both);
  sections.SetPadding({0, 0, 22, 22});

  return object.Add<EmojiPopUp>([&](EmojiPopUp& popup) {
    popup.popupContainer = container;
    popup.sheet = sheet;
    // OnStart turns on closing by a tap outside, so the sheet must be named as a part where taps
    // don't close the popup.
    popup.unhideableTransforms = {sheet};
    popup.scrollRect = scroll;
    popup.itemsGrid = scroll.content;
    // Emojis and quick texts stand side by side, so that the sheet is low enough to leave half of the board visible.
    HorizontalLayoutGroup& open = theme::Row(*scroll.content, "Open", {}, 24);
    open.SetControlledSizes(Sides::Both);
    // Aligned at the top, the shorter of the two grids starts level with the taller one.
    open.SetChildAlignment(TextAnchor::UpperCenter);
    popup.unlockedEmojisGrid = BuildPickerGrid(open.Object(), "Unlocked", 4, {112, 112}, {12, 12});
    popup.quickTextsGrid = BuildPickerGrid(open.Object(), "QuickTexts", 2, {228, 82}, {10, 6});
    popup.lockedContainerTitle = theme::Text(*scroll.content, "LockedTitle", "", 34);
    popup.lockedContainerTitle->color = theme::InkSoft;
    // Seven cells of 112 with six gaps of 24 take 928, which fits the 972 that the scroll view has
    // between its side insets.
    popup.lockedEmojisGrid = BuildPickerGrid(*scroll.content, "Locked", 7, {112, 112}, {24, 12});
    popup.emojiItemTemplate = {&EmojiItem::Build};
    popup.quickTextItemTemplate = {&QuickTextItem::Build};
  });
}

}  // namespace ludo
