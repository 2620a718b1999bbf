#pragma once

#include "core/theme/theme.h"
#include "data/records/features.h"

namespace ludo {

// The tab of one kind of collectibles. The selected tab is larger and shows its name. A mark shows that the tab has something to claim.
class CollectionsTabItem : public Component {
 public:
  static constexpr Vec2 Size{244, 168};
  static constexpr float ToggleNormalScale = 0.9F, ToggleSelectedScale = 1, ToggleScaleChangeSpeed = 1;
  using Handler = Callback<void(CollectionsTabItem&)>;

  static CollectionsTabItem& Build(SceneObject& parent);

  const std::shared_ptr<CollectionFeatureData>& Data() const { return data; }

  void OnCreate() override;
  void Init(std::shared_ptr<CollectionFeatureData> feature, ToggleGroup& group, Handler onSelect);
  // Chooses this tab if `selected`.
  void InitDefault(bool selected);
  void UpdateNewItemNotification();
  void SetState(bool withTransition);

 private:
  void ToggleValueChanged(bool isOn);
  Routine ScaleTo(float targetScale);

  Ref<Toggle> tabToggle;
  Ref<SceneObject> notificationIcon;
  Ref<Image> tabIcon;
  Ref<Label> tabName;

  std::shared_ptr<CollectionFeatureData> data;
  RoutineHandle scaleRoutine;
  Handler onItemSelect;
};

}  // namespace ludo
