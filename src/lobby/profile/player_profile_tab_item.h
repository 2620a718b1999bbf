#pragma once

#include "data/records/features.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/toggle.h"

namespace ludo {

// One tab of the profile view, in its feature's colour. It grows when it is chosen.
class PlayerProfileTabItem : public Component {
 public:
  static constexpr float ToggleNormalScale = 0.9F, ToggleSelectedScale = 1, ToggleScaleChangeSpeed = 1;  // the last in scale a second

  static PlayerProfileTabItem& Build(SceneObject& parent);

  const std::shared_ptr<FeatureData>& Data() const { return data; }

  void OnCreate() override { tabToggle->onValueChanged.Add({this, &PlayerProfileTabItem::ToggleValueChanged}); }
  // If the tab begins selected, `onSelect` is called before this returns.
  void Init(std::shared_ptr<FeatureData> feature, ToggleGroup& group, bool selected, Callback<void(PlayerProfileTabItem&)> onSelect);
  void SetState(bool withTransition);
  void ToggleValueChanged(bool isOn);

 private:
  Routine ScaleTo(float target);

  Ref<Toggle> tabToggle;
  Ref<Image> background, tabIcon;
  Ref<Label> tabName;
  std::shared_ptr<FeatureData> data;
  Callback<void(PlayerProfileTabItem&)> onItemSelect;
  RoutineHandle scaleRoutine;
};

}  // namespace ludo
