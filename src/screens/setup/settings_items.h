#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/ui/button.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"

namespace ludo {

enum class SettingItemType { checkbox, input, dropdown };

// A row of the rules sandbox: a name, what it means, and a check mark. "Two Dice" is in the player's language what the texts have under
// "!!TWO_DICE", and the line below it stands under "!!TWO_DICE_HINT".
class SettingsItem : public Component {
 public:
  // Shows the widgets of this kind of row.
  virtual void InitType(SettingItemType settingType);
  virtual void SetTexts();
  bool Checked() const { return checkMark->IsOn(); }

 protected:
  SettingsItem() = default;
  static std::string TextOf(std::string name, std::string_view ending = "");

  std::string name;
  Ref<Toggle> checkMark;
  Ref<Label> nameText, hintText;
};

// The row of one rule, which is a check box, a number within a range, or a choice from a list.
class ModeSettingItem : public SettingsItem {
 public:
  static ModeSettingItem& Build(SceneObject& parent);

  void InitType(SettingItemType settingType) override;
  virtual void InitName(const std::string& settingName);
  void SetTexts() override;
  void InitPicture(std::string_view sprite);
  void InitRange(int min, int max);
  // Whether the chosen kind of match has this rule. Without, its number can't be changed, and the line below says so.
  void SetApplies(bool doesApply);
  void InitOptions(std::vector<std::string> texts) { options = std::move(texts); }
  // Throws when what was typed is no whole number, unless the rule doesn't apply: the player can't mend it then.
  int GetValue() const;
  // One of the options as they were given, whatever the language.
  std::string GetSelectedValue() const { return options.at(static_cast<size_t>(dropdown->Value())); }

  // Keeps a number within its range, and selected while it is edited, so that a digit replaces it.
  void OnUpdate() override;

 private:
  void BuildNumber(SceneObject& row);
  std::optional<int> TypedNumber() const;
  void Step(int by);

  Ref<Image> picture;
  Ref<SceneObject> numberArea;
  Ref<Button> lessButton, moreButton;
  Ref<InputField> numberInput;
  Ref<Dropdown> dropdown;
  Ref<Label> shortNameText;  // leaves room for the list
  int minValue = 0, maxValue = 0;
  bool applies = true;
  std::vector<std::string> options;
};

// One of several to choose from: a number of players, or a kind of match.
class PlayerSettingsItem : public SettingsItem {
 public:
  static PlayerSettingsItem& Build(SceneObject& parent);

  void InitName(int playersCount);
  void InitName(const std::string& type);
  void SetTexts() override;
  // The first of a group is the checked one.
  void InitGroup(ToggleGroup& group);
  void Check() { checkMark->SetOnSilently(true); }
  int Index() const { return index; }

 private:
  int index = 0;  // 0 for a kind of match
};

}  // namespace ludo
