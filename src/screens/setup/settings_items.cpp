/*
 * Gives the rows of a settings list their names, texts and values. The names are internal keys:
 * SetTexts turns them into localised texts, so it can run again without a new set-up.
 * ModeSettingItem handles a check box, a typed number or a group of options, and Chosen reduces
 * all three to one integer. InitName has to run before InitOptions, which passes the name on to
 * the options.
 */
#include "screens/setup/settings_items.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "core/localisation/localize.h"
#include "platform/base/unicode.h"

namespace ludo {

std::string SettingsItem::TextOf(std::string name, std::string_view ending) {
  // Builds the key from the name: "Safe cell" with "_HINT" becomes "!!SAFE_CELL_HINT".
  std::ranges::replace(name, ' ', '_');
  return Localize::GetText("!!" + ToUpper(name) + std::string(ending));
}

void SettingsItem::SetTexts() {
  nameText->SetText(TextOf(name));
  hintText->SetText(TextOf(name, "_HINT"));
}

void SettingsItem::InitType(SettingItemType settingType) {
  if (!checkMark) return;
  // For other types the mark only displays a state, so it takes no taps.
  if (settingType != SettingItemType::checkbox) return checkMark->SetInteractable(false);
  checkMark->onValueChanged.Add({this, [this](bool isOn) {
                                   if (isOn && picture) picture->Replay();
                                 }});
}

void PlayerSettingsItem::InitName(int playersCount) {
  index = playersCount;
  InitName("Player " + std::to_string(index));
}

void PlayerSettingsItem::InitName(const std::string& type) {
  Object().SetName(type);
  name = type;
}

void PlayerSettingsItem::SetTexts() {
  // An index above 0 marks a row for a number of players, which needs no hint.
  if (index > 0) return nameText->SetText(Localize::Format("!!PLAYER_COUNT", {std::to_string(index)}));
  SettingsItem::SetTexts();
  if (!ruleName.empty()) hintText->SetText(TextOf(ruleName + " " + name));
}

void PlayerSettingsItem::InitGroup(ToggleGroup& group) {
  // The first option finds no active toggle and is switched on. The later ones stay off.
  checkMark->SetOnSilently(!group.ActiveToggle());
  checkMark->SetGroup(&group);
}

void ModeSettingItem::InitType(SettingItemType settingType) {
  SettingsItem::InitType(settingType);
  type = settingType;
}

void ModeSettingItem::InitName(const std::string& settingName) {
  Object().SetName(settingName);
  name = settingName;
}

void ModeSettingItem::SetTexts() {
  SettingsItem::SetTexts();
  for (const auto& option : options) option->SetTexts();
}

void ModeSettingItem::InitRange(int min, int max) {
  // std::clamp needs min to be no greater than max.
  minValue = min;
  maxValue = max;
}

void ModeSettingItem::InitOptions(const std::vector<CustomRuleOption>& values) {
  for (const auto& [value, sprite] : values) {
    PlayerSettingsItem& option = *options.emplace_back(PlayerSettingsItem::Build(optionsGroup->Object(), sprite));
    option.InitType(SettingItemType::checkbox);
    option.InitName(std::string(value));
    option.InitRule(name);
    option.InitGroup(*optionsGroup);
    optionNames.emplace_back(value);
  }
}

std::optional<int> ModeSettingItem::TypedNumber() const {
  const std::string& text = numberInput->Text();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number: "12a", an empty field and a number too large for int all give
  // none.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

int ModeSettingItem::GetValue() const {
  const std::optional<int> number = TypedNumber();
  if (!number) throw std::invalid_argument(Localize::Format("!!NO_WHOLE_NUMBER", {nameText->Text()}));
  return *number;
}

// If no option is checked, Chosen returns the number of options and at() throws.
std::string ModeSettingItem::GetSelectedValue() const { return optionNames.at(static_cast<size_t>(Chosen())); }

int ModeSettingItem::Chosen() const {
  if (type == SettingItemType::checkbox) return Checked();
  // With a range of 1 to 6, a typed 9 counts as 6 and unreadable text as 1. GetValue throws for
  // such text instead.
  if (type == SettingItemType::input) return std::clamp(TypedNumber().value_or(minValue), minValue, maxValue);
  return static_cast<int>(std::ranges::find_if(options, [](const auto& option) { return option->Checked(); }) - options.begin());
}

void ModeSettingItem::OnUpdate() {
  if (type != SettingItemType::input) return;
  const std::optional<int> number = TypedNumber();
  lessButton->SetInteractable(!number || *number > minValue);
  moreButton->SetInteractable(!number || *number < maxValue);
  checkMark->SetOnSilently(Chosen() > minValue);
  // Unreadable text is left alone, so that the player can empty the field.
  if (!number) return;
  // Step(0) writes the number back within its limits.
  if (*number != Chosen()) Step(0);
  if (numberInput->IsEditing()) numberInput->SelectText(0, numberInput->Text().size());
}

void ModeSettingItem::Step(int by) {
  // Unreadable text counts as the minimum before the step is added.
  numberInput->SetText(std::to_string(std::clamp(TypedNumber().value_or(minValue) + by, minValue, maxValue)));
  if (by > 0) picture->Replay();
}

}  // namespace ludo
