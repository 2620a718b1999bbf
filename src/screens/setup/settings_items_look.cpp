/*
 * Builds the objects of the sandbox cards and stores references to them in the component that
 * drives each card. BuildCard makes the common part: a toggle with an off and an on look, an
 * optional picture, a name and a hint. Its callers then place the two texts, because their
 * positions depend on the kind of card. A choice between values skips BuildCard and gets a panel,
 * two lines of text and a row for its values, so its `checkMark` and `picture` stay unset.
 */
#include "screens/setup/settings_items.h"
#include "screens/setup/setup_look.h"

namespace ludo {

void SettingsItem::BuildCard(SceneObject& card, std::string_view sprite, float pictureSize) {
  theme::Shadow(card, {18, 18, 8, 26});
  SceneObject& check = theme::Fill(card, "Check");
  SceneObject& off = theme::Fill(check, "Off");
  theme::Backing(off, "ui/button_blue");
  SceneObject& on = setup_look::ActiveCard(check);
  if (!sprite.empty()) {
    SceneObject& stage = theme::Hang(theme::Box(check, "Stage"), {pictureSize, pictureSize}, {0, 18});
    picture = setup_look::Resting(theme::Icon(stage, "Picture", sprite, pictureSize).Object(), "setup/hop");
  }
  nameText = theme::OneLine(theme::Heading(check, "Name", "", pictureSize > 120 ? 40 : 37));
  hintText = theme::Shrinking(theme::Text(check, "Hint", "", 32));
  hintText->color = colors::White;
  hintText->SetOutline(3, theme::Outline);
  checkMark = check.Add<Toggle>([&](Toggle& toggle) {
    toggle.dimsWhenDisabled = false;
    toggle.onMark = on;
    toggle.offMark = off;
  });
}

// Makes a text as wide as its card, and places it `y` above the card's lower edge.
static void PlaceOnCard(const Ref<Label>& label, float height, float y) {
  // Both anchors lie on the card's lower edge, one at each corner, so the offsets leave a margin
  // of 24 on either side: on a card 452 wide the text is 404 wide.
  RectTransform& rect = label->Object().Rect();
  rect.SetAnchors({0, 0}, {1, 0});
  rect.SetOffsets({24, y}, {-24, y + height});
}

PlayerSettingsItem& PlayerSettingsItem::Build(SceneObject& parent, std::string_view picture) {
  const bool isNumber = picture.empty();
  const Vec2 size{293, isNumber ? 112.F : 284.F};
  SceneObject& card = theme::Box(parent, "Choice", size);
  return card.Add<PlayerSettingsItem>([&](PlayerSettingsItem& item) {
    item.BuildCard(card, picture, 120);
    // With a picture, the hint spans 12 to 90 and the name 92 to 152. On a number card the name
    // moves down to 30, into the hint's place, which is why the hint is hidden there.
    PlaceOnCard(item.nameText, 60, isNumber ? 30 : 92);
    PlaceOnCard(item.hintText, 78, 12);
    item.hintText->Object().SetActive(!isNumber);
  });
}

ModeSettingItem& ModeSettingItem::Build(SceneObject& parent, const CustomRule& rule) {
  const bool isChoice = rule.type == SettingItemType::dropdown;
  SceneObject& card = theme::Box(parent, "Rule", isChoice ? ChoiceSize : Size);
  return card.Add<ModeSettingItem>([&](ModeSettingItem& item) {
    if (isChoice) return item.BuildOptions(card);
    item.BuildCard(card, rule.picture, 150);
    TextStyle inTwoLines = item.nameText->Style();  // leaves room for a long name
    inTwoLines.wrap = inTwoLines.balance = true;
    inTwoLines.lineSpacing = 0.75F;
    item.nameText->SetStyle(inTwoLines);
    PlaceOnCard(item.nameText, 76, 94);
    PlaceOnCard(item.hintText, 82, 16);
    if (rule.type == SettingItemType::input) item.BuildNumber(card);
  });
}

// The buttons stand on both sides of the picture, and the number below it.
void ModeSettingItem::BuildNumber(SceneObject& card) {
  numberArea = theme::Hang(theme::Box(card, "Stepper"), {Size.x, 160}, {0, 18});
  // A button of 104 that stands 22 from each side leaves 452 - 2 * 126 = 200 in the middle for the
  // picture of 150.
  lessButton = theme::RoundButton(*numberArea, "Less", Tone::Purple, "minus", 104);
  lessButton->Object().Rect().Place({0, 0.5F}, {104, 104}, {22, 0});
  lessButton->onClick.Add({this, [this] { Step(-1); }});
  moreButton = theme::RoundButton(*numberArea, "More", Tone::Green, "plus", 104);
  moreButton->Object().Rect().Place({1, 0.5F}, {104, 104}, {-22, 0});
  moreButton->onClick.Add({this, [this] { Step(1); }});
  numberInput = theme::Field(*numberArea, "Number", "", {84, 64});
  numberInput->Object().Rect().Place({0.5F, 0}, {84, 64}, {52, -6});
  numberInput->characterLimit = 2;
  // Judges one character at a time, so a lone minus can be typed; GetValue throws for such a text.
  numberInput->accepts = [](char32_t character) { return InputField::IsDigit(character) || character == '-'; };
  numberInput->label->SetAnchor(TextAnchor::MiddleCenter);
  numberInput->label->Object().Rect().Stretch({8, 8, 4, 4});
  numberInput->SetTextSilently("0");
}

void ModeSettingItem::BuildOptions(SceneObject& card) {
  panel = setup_look::Panel(card, "ui/card_tint");
  nameText = theme::OneLine(theme::Heading(card, "Name", "", 46));
  theme::Hang(*nameText, {ChoiceSize.x - 60, 64}, {0, 16});
  hintText = theme::OneLine(theme::Text(card, "Hint", "", 32));
  hintText->color = colors::White;
  hintText->SetOutline(3, theme::Outline);
  theme::Hang(*hintText, {ChoiceSize.x - 60, 48}, {0, 80});
  HorizontalLayoutGroup& row = theme::Row(card, "Values", {}, 16);
  // The row sets the widths of the cards itself: three values share 880 less two gaps of 16, about
  // 282 each, whatever width they were built with.
  row.SetControlledSizes(Sides::Width);
  row.SetExpanded(Sides::Width);
  SceneObject& values = row.Object();
  values.Rect().SetAnchors({0, 0}, {1, 0});
  values.Rect().SetOffsets({24, 30}, {-24, 314});
  optionsGroup = values.Add<ToggleGroup>();
}

}  // namespace ludo
