#include "screens/setup/settings_items.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "platform/base/unicode.h"
#include "platform/draw/sprite_library.h"
#include "services/localisation/localize.h"

namespace ludo {

std::string SettingsItem::TextOf(std::string name, std::string_view ending) {
  std::ranges::replace(name, ' ', '_');
  return Localize::GetText("!!" + ToUpper(name) + std::string(ending));
}

void SettingsItem::SetTexts() {
  nameText->SetText(TextOf(name));
  hintText->SetText(TextOf(name, "_HINT"));
}

void SettingsItem::InitType(SettingItemType settingType) { checkMark->Object().SetActive(settingType == SettingItemType::checkbox); }

void ModeSettingItem::InitType(SettingItemType settingType) {
  SettingsItem::InitType(settingType);
  const bool isList = settingType == SettingItemType::dropdown;
  numberArea->SetActive(settingType == SettingItemType::input);
  dropdown->Object().SetActive(isList);
  shortNameText->Object().SetActive(isList);
  nameText->Object().SetActive(!isList);
  if (!isList) return;
  RectTransform& hint = hintText->Object().Rect();
  hint.SetOffsets(hint.OffsetMin(), {shortNameText->Object().Rect().OffsetMax().x, hint.OffsetMax().y});
}

void ModeSettingItem::InitName(const std::string& settingName) {
  Object().SetName(settingName);
  name = settingName;
}

void ModeSettingItem::SetTexts() {
  SettingsItem::SetTexts();
  shortNameText->SetText(nameText->Text());
  if (!applies) hintText->SetText(Localize::GetText("!!NOT_VERSUS_AI"));
  std::vector<std::string> texts;
  for (const std::string& option : options) texts.push_back(TextOf(option));
  dropdown->SetOptions(std::move(texts));
}

void ModeSettingItem::InitPicture(std::string_view sprite) { picture->SetSprite(PackagedSprite(sprite)); }

void ModeSettingItem::InitRange(int min, int max) {
  minValue = min;
  maxValue = max;
}

void ModeSettingItem::SetApplies(bool doesApply) {
  if (applies == doesApply) return;
  applies = doesApply;
  SetTexts();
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
  if (!number && applies) throw std::invalid_argument(Localize::Format("!!NO_WHOLE_NUMBER", {nameText->Text()}));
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

void PlayerSettingsItem::SetTexts() {
  if (index == 0) return SettingsItem::SetTexts();
  nameText->SetText(Localize::Format("!!PLAYER_COUNT", {std::to_string(index)}));
  hintText->SetText(Localize::Format("!!YOU_AND_OTHERS", {std::to_string(index - 1)}));
}

void PlayerSettingsItem::InitName(const std::string& type) {
  Object().SetName(type);
  name = type;
}

void PlayerSettingsItem::InitGroup(ToggleGroup& group) {
  checkMark->SetOnSilently(!group.ActiveToggle());
  checkMark->SetGroup(&group);
}

}  // namespace ludo
