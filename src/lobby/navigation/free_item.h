#pragma once

#include "lobby/navigation/navigation_bar_item.h"

namespace ludo {

// The bubble over the shop's button that appears a few times while the daily gift is ready. A tap on it leads to the gift.
class FreeItem : public Component {
 public:
  static FreeItem& Build(ShopBarItem& shopBarItem);

  // Starts a series of appearances. In the first series, the bubble appears at once.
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
