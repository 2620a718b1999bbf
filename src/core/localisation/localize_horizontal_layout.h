#pragma once

#include "platform/ui/layout_group.h"

namespace ludo {

// Makes a row or grid follow the reading direction of the language: a row begins at the right, a grid stands at the other side. It works on
// the layout group of its object, or adds one.
class LocalizeHorizontalLayout : public Component {
 public:
  // While this is off, the order stays as it is.
  bool autoAlign = true;
  // On for a row, off for a grid.
  bool isHorizontal = true;

  void OnCreate() override;
  void OnEnable() override;

 private:
  void ApplyDirection();

  Ref<HorizontalLayoutGroup> row;
  Ref<GridLayoutGroup> grid;
  TextAnchor defaultAlignment = TextAnchor::MiddleCenter;
  bool isInitialized = false;
};

}  // namespace ludo
