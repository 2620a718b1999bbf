#pragma once

#include "lobby/navigation/navigation_bar_item.h"

namespace ludo {

// The bubble over the shop's button that comes up a few times while the daily gift waits, and leads to it.
class FreeItem : public Component {
 public:
  static FreeItem& Build(ShopBarItem& shopBarItem);

  // Begins a series of appearances. The first of all comes without a wait.
  void Init();
  void UpdateFreeItemState();
  void HideFreeItem();
  void ItemClick();

 private:
  Routine Appear();

  int appearingCount = 3;
  float freeItemAppearTime = 6, freeItemDisappearTime = 4;  // seconds hidden, seconds shown
  Ref<SceneObject> container;
  Ref<Label> freeText;
  Ref<ShopBarItem> shopBarItem;

  int appearCount = 0;  // left in this series
  RoutineHandle freeItemRoutine;
};

}  // namespace ludo
