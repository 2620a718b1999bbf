#include "screens/setup/settings_view.h"

#include <algorithm>

#include "screens/setup/setup_look.h"
#include "services/localisation/localize_text.h"

namespace ludo {

namespace {

constexpr Vec2 RuleRowSize{936, 94}, RuleListSize{320, 80};

Label& AddRowName(SceneObject& row, std::string name, float size, Edges margins) {
  Label& label = theme::OneLine(theme::Text(row, std::move(name), "", size), 24);
  label.SetAnchor(TextAnchor::MiddleLeft);
  label.Object().Add<LocalizeAlignment>();
  label.Object().Rect().Stretch(margins);
  return label;
}

// The line below a row's name.
Label& AddRowHint(SceneObject& row, float left, float right, Color color) {
  Label& hint = AddRowName(row, "Hint", 32, {left, right, 48, 2});
  hint.color = color;
  return hint;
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

// Returns the amount.
Label& AddFeePlate(SceneObject& parent) {
  SceneObject& plate = theme::Picture(parent, "EntryFee", "ui/toast", {360, 150}).Object();
  Label& caption = Localized(theme::Shrinking(theme::Text(plate, "Caption", "", 36)), "entryFee");
  caption.color = Color::Hex(0xD5DEFF);
  caption.Object().Rect().Place({0.5F, 1}, {320, 50}, {0, -10});
  SceneObject& price = theme::Row(plate, "Price", {}, 10).Object().Rect().Place({0.5F, 0}, {320, 76}, {0, 18}).Object();
  theme::Picture(price, "Coin", "icons/coin", {64, 64});
  Label& amount = theme::Heading(price, "Fee", "", 48);
  theme::FitWidth(amount.Object());
  return amount;
}

}  // namespace

ModeSettingItem& ModeSettingItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Rule", RuleRowSize);
  return row.Add<ModeSettingItem>([&](ModeSettingItem& item) {
    Image& inset = theme::Backing(row, "ui/panel_inset");
    inset.color = colors::White.WithAlpha(0.6F);
    inset.takesTaps = false;  // the rows are lower than a fingertip
    item.picture = theme::Icon(row, "Picture", "icons/dice");
    item.picture->Object().Rect().Place({0, 0.5F}, {76, 76}, {18, 0});
    item.nameText = AddRowName(row, "Name", 36, {112, 296, 2, 46});
    item.shortNameText = AddRowName(row, "ShortName", 36, {112, RuleListSize.x + 24, 2, 46});
    item.hintText = AddRowHint(row, 112, 296, theme::Ink.WithAlpha(0.85F));
    item.checkMark = AddCheckBox(row, {1, 0.5F}, {-18, 0});
    item.BuildNumber(row);
    item.dropdown = AddList(row);
  });
}

void ModeSettingItem::BuildNumber(SceneObject& row) {
  numberArea = theme::Row(row, "Stepper", {}, 6).Object().Rect().Place({1, 0.5F}, {276, 84}, {-12, 0}).Object();
  lessButton = theme::RoundButton(*numberArea, "Less", Tone::Blue, "minus", 84);
  lessButton->onClick.Add({this, [this] { Step(-1); }});
  numberInput = theme::Field(*numberArea, "Number", "", {96, 80});
  numberInput->characterLimit = 2;
  numberInput->accepts = [](char32_t character) { return InputField::IsDigit(character) || character == '-'; };
  numberInput->label->SetAnchor(TextAnchor::MiddleCenter);
  numberInput->label->Object().Rect().Stretch({12, 12, 8, 8});
  numberInput->SetTextSilently("0");
  moreButton = theme::RoundButton(*numberArea, "More", Tone::Blue, "plus", 84);
  moreButton->onClick.Add({this, [this] { Step(1); }});
}

PlayerSettingsItem& PlayerSettingsItem::Build(SceneObject& parent) {
  SceneObject& row = theme::Box(parent, "Choice", {312, RuleRowSize.y});
  return row.Add<PlayerSettingsItem>([&](PlayerSettingsItem& item) {
    item.nameText = AddRowName(row, "Name", 36, {98, 0, 2, 46});
    item.nameText->color = colors::White;
    item.hintText = AddRowHint(row, 98, 0, theme::Paper);
    item.checkMark = AddCheckBox(row, {0, 0.5F}, {12, 0});
  });
}

SettingsView& SettingsView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SettingsView");
  const setup_look::Page page = setup_look::Page::Build(object);
  Localized(page.title, "!!RULES_TITLE");
  return object.Add<SettingsView>([&](SettingsView& view) {
    view.viewContainer = page.container;
    view.background = page.background;
    view.closeButton = page.close;

    view.rulesParent = theme::Column(page.body, "Rules", {}).Object();
    setup_look::Panel(*view.rulesParent, "ui/panel");
    SceneObject& choices = theme::Column(page.body, "Choices", {992, 252}, 12).Object();
    SceneObject& counts = theme::Row(choices, "PlayerCounts", {992, 120}, 0).Object();
    view.passiveImages = {setup_look::Panel(counts, "ui/card_tint")};
    view.playersGroup = counts.Add<ToggleGroup>();
    SceneObject& kinds = theme::Row(choices, "MatchKinds", {992, 120}, 0).Object();
    view.activeImages = {setup_look::Panel(kinds, "ui/card_tint")};
    view.gameTypeGroup = kinds.Add<ToggleGroup>();

    SceneObject& entry = theme::Row(page.body, "Entry", {992, 164}, 32).Object();
    view.entryFeeText = AddFeePlate(entry);
    view.playButton = theme::TextButton(entry, "Play", Tone::Green, "", {600, 164});
    Localized(theme::Caption(*view.playButton), "play").SetFontSize(72);
    view.waitingPlayersPanel = theme::Backing(page.container, "ui/vignette").Object();
    Localized(theme::Heading(*view.waitingPlayersPanel, "Text"), "waitingForFriends");
  });
}

// On a tall screen the rules stand further apart.
void SettingsView::SpreadRules() {
  constexpr float count = 12, leastHeight = 1236, leastSpacing = 4, otherParts = 580;
  const float spare = rulesParent->Parent()->Rect().Size().y - leastHeight - otherParts;
  const float more = std::clamp(spare / 2 / count, 0.F, 16.F);
  rulesParent->Rect().SetSize({992, leastHeight + more * count});
  rulesParent->Get<VerticalLayoutGroup>()->SetSpacing(leastSpacing + more);
}

}  // namespace ludo
