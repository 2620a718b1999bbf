#pragma once

#include <memory>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

class BoardTile;
struct DynamicTileData;

// What lies on the functional tiles of a board: rewards, dice, rockets and items of the race. Each stays until a token takes it or the next
// match begins.
class BoardItems {
 public:
  // Lays the item that `data` describes on its tile, unless the tile already has one. With `showsRace` false, items of the race stay
  // invisible.
  void Lay(std::shared_ptr<DynamicTileData> data, BoardTile& tile, bool showsRace);
  // Removes the item from its tile. Does nothing when `tile` is null.
  void Remove(BoardTile* tile);
  void RemoveAll();

  std::vector<Ref<BoardTile>> Tiles;  // the tiles that carry an item now
};

}  // namespace ludo
