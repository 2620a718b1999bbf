#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "race/race_theme.h"

namespace ludo {

// The frame of both race dialogs: a panel in the colours of the theme, with its landscape at the top and its name on a ribbon.
struct RaceFrame {
  static constexpr float SceneryHeight = 340;

  Ref<SceneObject> container, panel;
  Ref<Image> eventBg, gradient, scenery, bannerImg, eventRibbonLeft, eventRibbonRight, eventRibbonMid, closeIcon;
  Ref<Label> title;
  Ref<Button> closeButton;

  static RaceFrame Build(SceneObject& dialog, float height);
  void Dress(const RaceTheme& look) const;
};

}  // namespace ludo
