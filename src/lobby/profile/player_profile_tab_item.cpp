/*
 * Ties a toggle to a feature and animates its size. A change of the toggle arrives in
 * ToggleValueChanged, which starts the scaling and, for a tab switched on, calls onItemSelect.
 */
#include "lobby/profile/player_profile_tab_item.h"

#include <algorithm>

#include "platform/loop/time.h"
#include "services/util/util.h"

namespace ludo {

void PlayerProfileTabItem::Init(std::shared_ptr<FeatureData> feature, ToggleGroup& group, bool selected,
                                Callback<void(PlayerProfileTabItem&)> onSelect) {
  data = std::move(feature);
  tabName->SetText(data->featureName);
  Util::ShowPicture(*tabIcon, data->featureImageUrl, data->isIconEmbedded);
  tabToggle->SetGroup(&group);
  onItemSelect = std::move(onSelect);
  // Switching on can call onItemSelect at once, so the callback and data are stored before this.
  if (selected) tabToggle->SetOn(true);
  // Stops any growth begun by the line above and jumps to the final size.
  SetState(false);
  background->color = data->featureColor.WithAlpha(background->color.a);
}

void PlayerProfileTabItem::SetState(bool withTransition) {
  StopRoutine(scaleRoutine);
  const float target = tabToggle->IsOn() ? ToggleSelectedScale : ToggleNormalScale;
  if (withTransition)
    scaleRoutine = StartRoutine(ScaleTo(target));
  else
    tabToggle->Object().SetLocalScale(target);
}

Routine PlayerProfileTabItem::ScaleTo(float target) {
  for (float scale = tabToggle->Object().LocalScale().x; scale != target;) {
    co_yield NextFrame();
    const float step = ToggleScaleChangeSpeed * Time::Delta();
    // Clamping lands exactly on the target, so the loop ends. From 0.9 towards 1 with steps of
    // 0.06, the scale goes to 0.96 and then 1.
    scale = std::clamp(target, scale - step, scale + step);
    tabToggle->Object().SetLocalScale(scale);
  }
}

void PlayerProfileTabItem::ToggleValueChanged(bool isOn) {
  SetState(true);
  if (isOn) onItemSelect(*this);
}

}  // namespace ludo
