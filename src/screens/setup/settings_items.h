#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/toggle.h"
#include "screens/setup/custom_rules.h"

namespace ludo {

// A card of the rules sandbox: a picture, a name and an explanation. It shines while it is selected.
class SettingsItem : public Component {
 public:
  // Makes the card answer to taps, unless it has buttons of its own.
  virtual void InitType(SettingItemType settingType);
  virtual void SetTexts();
  bool Checked() const { return checkMark->IsOn(); }

 protected:
  SettingsItem() = default;
  // The text for a fixed English name: that of the key "!!TWO_DICE" for "Two Dice".
  static std::string TextOf(std::string name, std::string_view ending = "");
  void BuildCard(SceneObject& card, std::string_view sprite, float pictureSize);

  std::string name;
  Ref<Toggle> checkMark;
  Ref<Animator> picture;  // hops when the card is selected
  Ref<Label> nameText, hintText;
};

// One of several cards to choose from: a number of players, a kind of match, or a value of a rule.
class PlayerSettingsItem : public SettingsItem {
 public:
  // Without a picture, the card is only as high as its name needs.
  static PlayerSettingsItem& Build(SceneObject& parent, std::string_view picture = "");

  void InitName(int playersCount);
  void InitName(const std::string& type);
  // Makes the card explain this value of this rule.
  void InitRule(std::string_view rule) { ruleName = rule; }
  void SetTexts() override;
  // The first card of a group starts selected.
  void InitGroup(ToggleGroup& group);
  void Check() { checkMark->SetOnSilently(true); }
  int Index() const { return index; }

 private:
  int index = 0;  // the number of players; 0 for all other cards
  std::string ruleName;
};

// The card of one rule, which is on or off, a number within a range, or a choice between a few values.
class ModeSettingItem : public SettingsItem {
 public:
  static constexpr Vec2 Size{452, 350}, ChoiceSize{928, 460};
  static ModeSettingItem& Build(SceneObject& parent, const CustomRule& rule);

  Ref<Image> panel;  // behind the values of a choice

  void InitType(SettingItemType settingType) override;
  virtual void InitName(const std::string& settingName);
  void SetTexts() override;
  void InitRange(int min, int max);
  void InitOptions(const std::vector<CustomRuleOption>& values);
  // Throws when what was typed is no whole number.
  int GetValue() const;
  // The English name of the selected option, whatever the game's language.
  std::string GetSelectedValue() const;
  // The value for CustomRule::set. A number that the player hasn't typed yet counts as the lowest.
  int Chosen() const;

  // Keeps the number within its range. While the player edits it, the whole number stays selected, so that a typed digit replaces it.
  void OnUpdate() override;

 private:
  void BuildNumber(SceneObject& card);
  void BuildOptions(SceneObject& card);
  std::optional<int> TypedNumber() const;
  void Step(int by);

  SettingItemType type{};
  Ref<SceneObject> numberArea;
  Ref<Button> lessButton, moreButton;
  Ref<InputField> numberInput;
  Ref<ToggleGroup> optionsGroup;  // on the object that lays the options out
  int minValue = 0, maxValue = 0;
  std::vector<Ref<PlayerSettingsItem>> options;
  std::vector<std::string> optionNames;
};

}  // namespace ludo
