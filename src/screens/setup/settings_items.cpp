#include "screens/setup/settings_items.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "platform/draw/sprite_library.h"

namespace ludo {

void SettingsItem::InitType(SettingItemType settingType) { checkMark->Object().SetActive(settingType == SettingItemType::checkbox); }

void ModeSettingItem::InitType(SettingItemType settingType) {
  SettingsItem::InitType(settingType);
  const bool isList = settingType == SettingItemType::dropdown;
  numberArea->SetActive(settingType == SettingItemType::input);
  dropdown->Object().SetActive(isList);
  shortNameText->Object().SetActive(isList);
  nameText->Object().SetActive(!isList);
}

void ModeSettingItem::InitName(const std::string& settingName) {
  Object().SetName(settingName);
  nameText->SetText(settingName);
  shortNameText->SetText(settingName);
}

void ModeSettingItem::InitPicture(std::string_view sprite) { picture->SetSprite(PackagedSprite(sprite)); }

void ModeSettingItem::InitRange(int min, int max) {
  minValue = min;
  maxValue = max;
}

void ModeSettingItem::SetApplies(bool doesApply) {
  if (applies == doesApply) return;
  applies = doesApply;
  if (!applies) usualHint = hintText->Text();
  InitHint(applies ? usualHint : "Not with \"Versus AI\"");
  numberInput->SetInteractable(applies);
}

std::optional<int> ModeSettingItem::TypedNumber() const {
  const std::string& text = numberInput->Text();
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

int ModeSettingItem::GetValue() const {
  const std::optional<int> number = TypedNumber();
  if (!number && applies) throw std::invalid_argument(nameText->Text() + " isn't a whole number");
  return number.value_or(minValue);
}

void ModeSettingItem::OnUpdate() {
  if (!numberInput->IsActive()) return;
  const std::optional<int> number = TypedNumber();
  lessButton->SetInteractable(applies && (!number || *number > minValue));
  moreButton->SetInteractable(applies && (!number || *number < maxValue));
  if (!number) return;
  Step(0);
  if (numberInput->IsEditing()) numberInput->SelectText(0, numberInput->Text().size());
}

void ModeSettingItem::Step(int by) {
  numberInput->SetText(std::to_string(std::clamp(TypedNumber().value_or(minValue) + by, minValue, maxValue)));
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
