#include "screens/setup/settings_view.h"
#include "screens/setup/setup_look.h"
#include "services/localisation/localize_text.h"

namespace ludo {

namespace {

constexpr Vec2 RuleRowSize{900, 88}, RuleListSize{340, 80};

Label& AddRowName(SceneObject& row, std::string name, float size, Edges margins) {
  Label& label = theme::Shrinking(theme::Text(row, std::move(name), "", size));
  label.SetAnchor(TextAnchor::MiddleLeft);
  label.Object().Rect().Stretch(margins);
  return label;
}

// The whole row takes the taps for its box.
Toggle& AddCheckBox(SceneObject& row, Vec2 at, Vec2 offset) {
  SceneObject& area = theme::Fill(row, "Check");
  area.Add<Image>();
  SceneObject& box = theme::Picture(area, "Box", "ui/checkbox").Object();
  box.Rect().Place(at, {72, 72}, offset);
  SceneObject& mark = theme::Picture(box, "Mark", "ui/check", {80, 80}).Object();
  mark.SetActive(false);
  Toggle& toggle = setup_look::Choice(area);
  toggle.onMark = mark;
  toggle.pressedScale = 1;
  return toggle;
}

Button& BuildListOption(SceneObject& parent) { return theme::TextButton(parent, "Option", Tone::White, "", {RuleListSize.x - 24, 96}); }

Dropdown& AddList(SceneObject& row) {
  SceneObject& object = theme::Box(row, "List");
  object.Rect().Place({1, 0.5F}, RuleListSize, {-12, 0});
  theme::Backing(object, "ui/input");
  theme::Picture(object, "Arrow", "ui/dropdown_arrow").Object().Rect().Place({1, 0.5F}, {64, 64}, {-14, 0});
  return object.Add<Dropdown>([&](Dropdown& dropdown) {
    dropdown.caption = AddRowName(object, "Caption", 36, {28, 76, 4, 4});
    SceneObject& options = theme::Box(object, "Options");
    options.Rect().Place({0.5F, 1}, {RuleListSize.x, 330}, {0, -RuleListSize.y});
    setup_look::Panel(options, "ui/tooltip_dark");
    options.SetActive(false);
    dropdown.list = options;
    dropdown.items = theme::Column(options, "Items", {RuleListSize.x, 330}, 4).Object();
    dropdown.itemTemplate = Template<Button>(&BuildListOption);
  });
}

}  // namespace

ModeSettingItem& ModeSettingItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Rule", RuleRowSize);
  return row.Add<ModeSettingItem>([&](ModeSettingItem& item) {
    theme::Backing(row, "ui/panel_inset").color = colors::White.WithAlpha(0.6F);
    item.nameText = AddRowName(row, "Name", 38, {30, 170, 4, 4});
    item.shortNameText = AddRowName(row, "ShortName", 38, {30, RuleListSize.x + 30, 4, 4});
    item.checkMark = AddCheckBox(row, {1, 0.5F}, {-41, 0});
    item.numberInput = theme::Field(row, "Number");
    item.numberInput->Object().Rect().Place({1, 0.5F}, {130, 80}, {-12, 0});
    item.numberInput->label->SetAnchor(TextAnchor::MiddleCenter);
    item.numberInput->SetTextSilently("0");
    item.dropdown = AddList(row);
  });
}

PlayerSettingsItem& PlayerSettingsItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Choice", {304, 104});
  return row.Add<PlayerSettingsItem>([&](PlayerSettingsItem& item) {
    item.nameText = AddRowName(row, "Name", 36, {98, 0, 4, 4});
    item.nameText->color = colors::White;
    item.checkMark = AddCheckBox(row, {0, 0.5F}, {12, 0});
  });
}

SettingsView& SettingsView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SettingsView");
  const setup_look::Page page = setup_look::Page::Build(object);
  page.title.SetText("Sandbox");
  return object.Add<SettingsView>([&](SettingsView& view) {
    view.viewContainer = page.container;
    view.background = page.background;
    view.closeButton = page.close;

    view.rulesParent = theme::Column(page.body, "Rules", {992, 1200}, 6).Object();
    setup_look::Panel(*view.rulesParent, "ui/panel");
    SceneObject& choices = theme::Column(page.body, "Choices", {992, 264}, 12).Object();
    SceneObject& counts = theme::Row(choices, "PlayerCounts", {992, 126}, 6).Object();
    view.passiveImages = {setup_look::Panel(counts, "ui/card_tint")};
    view.playersGroup = counts.Add<ToggleGroup>();
    SceneObject& kinds = theme::Row(choices, "MatchKinds", {992, 126}, 6).Object();
    view.activeImages = {setup_look::Panel(kinds, "ui/card_tint")};
    view.gameTypeGroup = kinds.Add<ToggleGroup>();

    view.playButton = theme::TextButton(page.body, "Play", Tone::Green, "", {560, 150});
    Localized(theme::Caption(*view.playButton), "play").SetFontSize(66);
    view.waitingPlayersPanel = theme::Backing(page.container, "ui/vignette").Object();
    Localized(theme::Heading(*view.waitingPlayersPanel, "Text"), "waitingForFriends");
  });
}

}  // namespace ludo
