/*
 * Lays out the sandbox page once and fits it to the screen at every Show. Build creates the sketch
 * at the top, the foot with the fee and the start button, and the scrolling column between them.
 * The card rows and the grid are still empty then; SettingsView::InitAllSettings fills them.
 * FitScreen later replaces the fixed widths used here with ones that suit the screen, and has to
 * keep the sketch as wide as the cards.
 */
#include <algorithm>

#include "core/localisation/localize_text.h"
#include "screens/setup/settings_view.h"
#include "screens/setup/setup_look.h"

namespace ludo {

namespace {

// CardsWidth is two rule cards and the gap between them: 2 * 452 + 24 = 928, which is also the
// width of a choice card.
constexpr float CardsWidth = 928, CardSpacing = 24, FootHeight = 176;
constexpr float HiddenHeight = 14;  // how far the cards scroll under the sketch, just enough to fill its round corners

void AddFeePlate(SceneObject& parent) {
  SceneObject& plate = theme::Picture(parent, "EntryFee", "ui/toast", {300, 144}).Object();
  Label& caption = Localized(theme::Shrinking(theme::Text(plate, "Caption", "", 36)), "entryFee");
  caption.color = Color::Hex(0xD5DEFF);
  caption.Object().Rect().Place({0.5F, 1}, {270, 50}, {0, -10});
  SceneObject& price = theme::Row(plate, "Price", {}, 10).Object().Rect().Place({0.5F, 0}, {270, 76}, {0, 16}).Object();
  theme::Picture(price, "Coin", "icons/coin", {60, 60});
  theme::FitWidth(Localized(theme::Heading(price, "Fee", "", 46), "!!FREE").Object());
}

// The group sits on the row itself, because AddChoice builds its cards below the group's own
// object. Three cards share the row at (928 - 2 * 24) / 3, about 293 each.
ToggleGroup& AddChoices(SceneObject& parent, std::string name, float height) {
  HorizontalLayoutGroup& row = theme::Row(parent, std::move(name), {CardsWidth, height}, CardSpacing);
  row.SetControlledSizes(Sides::Width);
  row.SetExpanded(Sides::Width);
  return row.Object().Add<ToggleGroup>();
}

}  // namespace

SettingsView& SettingsView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SettingsView");
  const setup_look::Page page = setup_look::Page::Build(object);
  Localized(page.title, "!!RULES_TITLE");
  // SettingsView::OnCreate uses the buttons, the scroll view, the groups and `rulesParent`, so
  // they have to be set here.
  return object.Add<SettingsView>([&](SettingsView& view) {
    view.viewContainer = page.container;
    view.background = page.background;
    view.closeButton = page.close;

    // The sketch and the start button stay in place while the cards scroll between them.
    SceneObject& stage = theme::Fill(page.body, "Stage");
    theme::KeepOutOfLayout(stage);
    view.scroll = theme::Scroll(stage, "Cards", {}, CardSpacing);
    view.scroll->Object().Rect().Stretch({0, 0, BoardSketch::Height - HiddenHeight, FootHeight});
    SceneObject& cards = *view.scroll->content;
    VerticalLayoutGroup& column = *cards.Get<VerticalLayoutGroup>();
    column.SetControlledSizes(Sides::Width);
    column.SetExpanded(Sides::Width);
    view.gameTypeGroup = AddChoices(cards, "MatchKinds", 284);
    view.playersGroup = AddChoices(cards, "PlayerCounts", 112);
    // Starts without height, since the number of rows isn't known yet; FitHeight below lets it
    // grow with the grid.
    view.rulesParent = theme::Box(cards, "Rules", {CardsWidth, 0});
    GridLayoutGroup& grid = view.rulesParent->Add<GridLayoutGroup>();
    grid.SetCellSize(ModeSettingItem::Size);
    grid.SetSpacing({CardSpacing, CardSpacing});
    grid.SetChildAlignment(TextAnchor::UpperCenter);
    theme::FitHeight(*view.rulesParent);
    view.moreWithOthers = Localized(theme::Text(cards, "MoreWithOthers", "", 36), "!!TILES_WITH_OTHERS");
    view.moreWithOthers->color = colors::White;
    view.moreWithOthers->Object().Rect().SetSize({CardsWidth - 80, 110});

    view.sketch = theme::Hang(BoardSketch::Build(stage), {CardsWidth, BoardSketch::Height}, {0, 0});
    // InitAllSettings appends the panels of the choice cards to the passive list.
    view.passiveImages = {view.sketch->panel};
    view.activeImages = {view.sketch->light};

    // The bar reaches 120 below the stage, so that no gap shows under it, and 176 of its 296
    // remain above the edge. The image's parent is the box, and that is what gets placed.
    theme::Backing(theme::Box(stage, "Foot"), "lobby/bar").Object().Parent()->Rect().Place({0.5F, 0}, {3000, FootHeight + 120}, {0, -120});
    SceneObject& entry = theme::Row(stage, "Entry", {}, CardSpacing).Object();
    entry.Rect().Place({0.5F, 0}, {CardsWidth, 150});
    AddFeePlate(entry);
    view.playButton = theme::TextButton(entry, "Play", Tone::Green, "", {CardsWidth - 300 - CardSpacing, 150});
    Localized(theme::Caption(*view.playButton), "play").SetFontSize(72);
    view.waitingPlayersPanel = theme::Backing(page.container, "ui/vignette").Object();
    Localized(theme::Heading(*view.waitingPlayersPanel, "Text"), "waitingForFriends");
  });
}

// A tablet has room for a third column, of somewhat narrower cards.
void SettingsView::FitScreen() {
  constexpr float margin = 40, narrowest = 420;
  const float screen = scroll->Object().Rect().Size().x, room = screen - 2 * margin;
  // Three columns need 3 * 420 + 2 * 24 = 1308 of room, so a screen width of 1388 with both
  // margins.
  const int columns = room < 3 * narrowest + 2 * CardSpacing ? 2 : 3;
  const auto count = static_cast<float>(columns);
  // Cards never grow wider than 452. A screen of 1080 gives two columns, a width of 928 and sides
  // of 76; one of 1400 gives three columns, a width of 1320 and sides of 40.
  const float width = std::min(room, count * (ModeSettingItem::Size.x + CardSpacing) - CardSpacing), side = (screen - width) / 2;
  GridLayoutGroup& grid = *rulesParent->Get<GridLayoutGroup>();
  grid.SetColumns(columns);
  // With one more gap added, the width divides evenly into cells with a gap each: 1344 / 3 - 24 =
  // 424.
  grid.SetCellSize({(width + CardSpacing) / count - CardSpacing, ModeSettingItem::Size.y});
  // The upper padding makes up for the part hidden under the sketch, so the first row starts one
  // CardSpacing below it.
  scroll->content->Get<VerticalLayoutGroup>()->SetPadding({side, side, HiddenHeight + CardSpacing, 40});
  sketch->Object().Rect().SetSize({width, BoardSketch::Height});
}

}  // namespace ludo
