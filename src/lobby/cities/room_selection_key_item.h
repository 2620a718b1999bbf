#pragma once

#include <memory>

#include "platform/object/scene_object.h"

namespace ludo {

class Image;
class Label;
struct CollectionItemData;

// One kind of key on the sign of the next city: how many the player has of how many it costs.
class RoomSelectionKeyItem : public Component {
 public:
  static constexpr Vec2 Size{250, 84};
  static RoomSelectionKeyItem& Build(SceneObject& parent);

  void InitKey(std::shared_ptr<CollectionItemData> key, int needed);
  // With `highlight`, the count turns green when the player has exactly enough keys, and yellow when they have more.
  void SetCounts(bool highlight);

 private:
  Ref<Image> icon;
  Ref<Label> keyCount;
  std::shared_ptr<CollectionItemData> keyData;
  int maxCount = 0;
};

}  // namespace ludo
