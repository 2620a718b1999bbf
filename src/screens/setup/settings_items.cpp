#include "screens/setup/settings_items.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace ludo {

void SettingsItem::InitType(SettingItemType settingType) { checkMark->Object().SetActive(settingType == SettingItemType::checkbox); }

void ModeSettingItem::InitType(SettingItemType settingType) {
  SettingsItem::InitType(settingType);
  const bool isList = settingType == SettingItemType::dropdown;
  numberInput->Object().SetActive(settingType == SettingItemType::input);
  dropdown->Object().SetActive(isList);
  shortNameText->Object().SetActive(isList);
  nameText->Object().SetActive(!isList);
}

void ModeSettingItem::InitName(const std::string& settingName) {
  Object().SetName(settingName);
  nameText->SetText(settingName);
  shortNameText->SetText(settingName);
}

void ModeSettingItem::InitRange(int min, int max) {
  minValue = min;
  maxValue = max;
}

std::optional<int> ModeSettingItem::TypedNumber() const {
  const std::string& text = numberInput->Text();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

int ModeSettingItem::GetValue() const {
  const std::optional<int> number = TypedNumber();
  if (!number) throw std::invalid_argument(nameText->Text() + " isn't a whole number");
  return *number;
}

void ModeSettingItem::OnUpdate() {
  if (!numberInput->IsActive()) return;
  if (const std::optional<int> number = TypedNumber()) numberInput->SetText(std::to_string(std::clamp(*number, minValue, maxValue)));
}

void PlayerSettingsItem::InitName(int playersCount) {
  index = playersCount;
  InitName("Player " + std::to_string(index));
}

void PlayerSettingsItem::InitName(const std::string& type) {
  Object().SetName(type);
  nameText->SetText(type);
}

void PlayerSettingsItem::InitGroup(ToggleGroup& group) {
  checkMark->SetOnSilently(!group.ActiveToggle());
  checkMark->SetGroup(&group);
}

}  // namespace ludo
