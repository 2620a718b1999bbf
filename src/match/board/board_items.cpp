/*
 * Lays items on tiles and takes them off again. `Lay` builds the item as a child of the tile,
 * records it in the tile and lists the tile in `Tiles`; `Remove` undoes these steps. `RemoveAll`
 * does so for each listed tile.
 */
#include "match/board/board_items.h"

#include "data/enums/race.h"
#include "data/enums/tiles.h"
#include "engine/state/match_records.h"
#include "match/board/board_item.h"
#include "match/board/board_tile.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {
namespace {

Color ColorOf(BoardTileActionType type) {
  switch (type) {
    case BoardTileActionType::Rocket:
      return Color::Hex(0xFFB3A1);
    case BoardTileActionType::GoldenDice:
      return Color::Hex(0xFFE08A);
    case BoardTileActionType::SilverDice:
      return Color::Hex(0xCBD8F2);
    case BoardTileActionType::RainbowDice:
      return Color::Hex(0xE3C4F7);
    case BoardTileActionType::BoardReward:
      return Color::Hex(0xF6C28A);
    default:
      return colors::White;  // the tile of a race's item stays white, because the item may be invisible
  }
}

// Returns null for a race item that must stay invisible. Otherwise it builds the item and calls
// the `Init` that fits its kind; golden and rainbow dice need none.
SceneObject* BuildItem(const DynamicTileData& data, SceneObject& parent, bool showsRace) {
  const auto* objective = dynamic_cast<const LeaderboardRewardTileData*>(&data);
  if (data.Type == BoardTileActionType::LeaderboardReward && !showsRace) return nullptr;
  SceneObject& object = BuildBoardItem(parent, data.Type);
  if (const auto* reward = dynamic_cast<const BoardRewardData*>(&data))
    object.Get<BoardRewardItem>()->Init(reward->RewardType);
  else if (data.Type == BoardTileActionType::LeaderboardReward)
    object.Get<LBGameBoardItem>()->Init(objective ? objective->ObjectiveType : EObjectiveType::None,
                                        PreferenceManager::GetLeaderBoardType());
  else if (data.Type == BoardTileActionType::Rocket)
    object.Get<BoardRewardItem>()->Init(BoardBonusType::Rocket);
  else if (data.Type == BoardTileActionType::SilverDice)
    object.Get<BoardRewardItem>()->Init(BoardBonusType::SilverDice);
  return &object;
}

}  // namespace

void BoardItems::Lay(std::shared_ptr<DynamicTileData> data, BoardTile& tile, bool showsRace) {
  // The first item wins: data for an occupied tile is dropped.
  if (tile.ActionType != BoardTileActionType::None) return;
  // May be null for a hidden race item. The tile is still marked and listed, so the item can be
  // taken without being seen.
  SceneObject* item = BuildItem(*data, tile.Object(), showsRace);
  // Copied first, because `data` is moved away in the call that also needs the type.
  const BoardTileActionType type = data->Type;
  tile.InitAction(type, std::move(data), ColorOf(type), item);
  Tiles.push_back(tile);
}

void BoardItems::Remove(BoardTile* tile) {
  if (!tile) return;
  // The reference is taken before `RemoveAction` clears the tile's action, as the object is
  // destroyed only at the end. It is empty for an invisible item.
  const Ref<SceneObject> item = tile->ActionObject;
  tile->RemoveAction();
  std::erase(Tiles, tile);
  if (item) item->Destroy();
}

void BoardItems::RemoveAll() {
  // `Tiles` is emptied first, because `Remove` erases from it and would otherwise change the list
  // during the loop. The index runs from the size down to 1, as an unsigned index never falls
  // below 0.
  const auto tiles = std::exchange(Tiles, {});
  for (size_t i = tiles.size(); i > 0; i--) Remove(tiles[i - 1].Get());
}

}  // namespace ludo
