#pragma once

#include <memory>
#include <vector>

#include "platform/object/scene_object.h"

namespace ludo {

class BoardTile;
struct DynamicTileData;

// What lies on the functional tiles of a board: rewards, dice, rockets and objectives of the race, each on a tile of its own colour until a
// token takes it or the next match begins.
class BoardItems {
 public:
  // Lays the published item on its tile, unless the tile already has one. In a match that doesn't count for the race, the race's items are
  // not shown.
  void Lay(std::shared_ptr<DynamicTileData> data, BoardTile& tile, bool showsRace);
  // Takes it off again; nothing happens when the tile is gone.
  void Remove(BoardTile* tile);
  void RemoveAll();

  std::vector<Ref<BoardTile>> Tiles;  // that carry an item now
};

}  // namespace ludo
