#pragma once

#include "screens/collections/collection_parts.h"

namespace ludo {

// The cards of one rarity, under a ribbon with its name.
class CollectionRarityGrid : public Component {
 public:
  static CollectionRarityGrid& Build(SceneObject& parent);

  void Init(ludo::Rarity newRarity);
  ludo::Rarity Rarity() const { return rarity; }
  // The parent of the cards.
  SceneObject& Grid() const { return *grid; }

 private:
  Ref<Image> ribbon;
  Ref<Label> title;
  Ref<SceneObject> grid;
  ludo::Rarity rarity{};
};

}  // namespace ludo
