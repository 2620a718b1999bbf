/*
 * Builds a tab of the collections and animates its selection. `Init` binds the tab to its feature,
 * its toggle group and a handler, and from then on the toggle leads: a change of its value reaches
 * `ToggleValueChanged`, which updates size and name and, for the tab that was turned on, calls the
 * handler. `SetState` reads the toggle rather than keeping a state of its own.
 */
#include "screens/collections/collections_tab_item.h"

#include "core/theme/theme.h"
#include "platform/loop/time.h"
#include "screens/collections/collection_parts.h"

namespace ludo {

CollectionsTabItem& CollectionsTabItem::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& tab = Box(parent, "Tab", Size);
  SceneObject& face = Box(tab, "Toggle", Size);
  return tab.Add<CollectionsTabItem>([&](CollectionsTabItem& item) {
    SceneObject &off = Backing(face, "ui/button_blue").Object(), &on = Backing(face, "ui/button_gold").Object();
    // A light disc behind the icon. Without it, the yellow keys and emojis could hardly be seen on the yellow selected tab.
    Image& light = Paint(Hang(Box(on, "Light"), {102, 102}, {0, 7}), Paper.WithAlpha(0.85F));
    // Half of 102, which turns the square into a circle.
    light.cornerRadius = 51;
    light.takesTaps = false;
    SceneObject& column = Column(face, "Contents", {}, -8).Object();
    column.Rect().Stretch({0, 0, 0, 14});
    item.tabIcon = Icon(column, "Icon", "icons/collection", 104);
    item.tabName = Shrinking(Heading(column, "Name", "", 36));
    item.tabName->Object().Rect().SetSize({Size.x - 32, 50});
    item.notificationIcon = collections::BuildNewMark(face);
    // `OnCreate` adds its listener to this toggle, so the reference has to be set by then.
    item.tabToggle = face.Add<Toggle>([&](Toggle& toggle) {
      toggle.onMark = on;
      toggle.offMark = off;
    });
  });
}

void CollectionsTabItem::OnCreate() { tabToggle->onValueChanged.Add({this, &CollectionsTabItem::ToggleValueChanged}); }

void CollectionsTabItem::Init(std::shared_ptr<CollectionFeatureData> feature, ToggleGroup& group, Handler onSelect) {
  data = std::move(feature);
  Object().SetName(data->featureName + "Tab");
  tabName->SetText(data->featureName);
  collections::ShowWhenLoaded(*tabIcon, data->featureImageUrl, false);
  tabToggle->SetGroup(&group);
  // Has to be set before `InitDefault`, since turning the toggle on calls the handler.
  onItemSelect = std::move(onSelect);
  UpdateNewItemNotification();
  // Without a transition, so that a new tab has its size at once instead of shrinking into it.
  SetState(false);
}

void CollectionsTabItem::InitDefault(bool selected) {
  if (selected) tabToggle->SetOn(true);
}

void CollectionsTabItem::UpdateNewItemNotification() { notificationIcon->SetActive(data->GetNewFeaturesCount() > 0); }

// Also runs for the tab that loses the selection. It has to shrink and hide its name, but must not
// report itself as selected.
void CollectionsTabItem::ToggleValueChanged(bool isOn) {
  SetState(true);
  if (isOn) onItemSelect(*this);
}

void CollectionsTabItem::SetState(bool withTransition) {
  // Two routines at once would pull the scale in opposite directions when the selection changes
  // quickly.
  StopRoutine(scaleRoutine);
  const float target = tabToggle->IsOn() ? ToggleSelectedScale : ToggleNormalScale;
  if (withTransition)
    scaleRoutine = StartRoutine(ScaleTo(target));
  else
    tabToggle->Object().SetLocalScale({target, target});
  tabName->Object().SetActive(tabToggle->IsOn());
}

Routine CollectionsTabItem::ScaleTo(float targetScale) {
  // Comparing floats for inequality works here because `min` and `max` return exactly
  // `targetScale` at the last step. At a speed of 1, going from 0.9 to 1 takes a tenth of a
  // second, whatever the frame rate.
  for (float scale = tabToggle->Object().LocalScale().x; scale != targetScale;) {
    co_yield NextFrame();
    const float step = Time::Delta() * ToggleScaleChangeSpeed;
    scale = scale < targetScale ? std::min(scale + step, targetScale) : std::max(scale - step, targetScale);
    tabToggle->Object().SetLocalScale({scale, scale});
  }
}

}  // namespace ludo
