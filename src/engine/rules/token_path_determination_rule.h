#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/rules/match_rules.h"
#include "engine/state/match_records.h"

namespace ludo {

class Seat;
enum class ETokenHolderType : uint8_t;

// Tiles of the logical board, in the order in which a token passes them. The span points into the path rule of the match, and is valid as
// long as that exists. Make a vector of it to keep the tiles longer.
using TileSpan = std::span<const std::shared_ptr<TileData>>;

// The logical board of a match. It numbers every place on which a token can stand, and knows each seat's way from its start tile around the
// board and through its finish line to its home. All this is laid out once at the start, because bots ask millions of questions. Slots,
// numbers, kinds and dice may come from other players' devices: for a place that the board lacks, the answer is null, empty or -1.
struct TokenPathDeterminationRule : Rule {
  // `players` are the seats of the match; the safe tiles are those of `safeSpotsRule` in every board part.
  void Init(std::vector<Seat*> players, int playerMaxCount, int tokenSlotsCount, int legTileCount, const SafeSpotsRule& safeSpotsRule);

  // The place with this number among those of its type. `partIndexOffset` turns the board by this many parts, as the display does; the
  // rules don't.
  const std::shared_ptr<TileData>& GetTileDataByPosition(int positionId, ETokenHolderType tileType, int partIndexOffset = 0) const;

  // --- throws ---
  // The tile on which a token ends. A die that leads too far ends at the home. Only a 6 leads out of the yard.
  virtual const std::shared_ptr<TileData>& GetResultTile(int playerSlotIndex, int positionId, ETokenHolderType tileType,
                                                         int diceValue) const;
  const std::shared_ptr<TileData>& GetResultTile(int playerSlotIndex, const BaseTileData& tile, int diceValue) const {
    return GetResultTile(playerSlotIndex, tile.PositionId, tile.TileType, diceValue);
  }
  // A token in the yard or at home can't move on.
  bool CanBeMoved(const TokenData& token) const;
  // Whether the way is long enough: a throw may end exactly at home, not beyond.
  virtual bool CheckMoveBy(int playerSlotIndex, const TokenData& token, int tilesCount) const;
  bool CheckCanMoveBy(int playerSlotIndex, const TokenData& token, int tilesCount) const {
    return CanBeMoved(token) && CheckMoveBy(playerSlotIndex, token, tilesCount);
  }
  // The tiles that a token passes: not the one that it leaves, and the destination last.
  virtual TileSpan GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                               ETokenHolderType resultTileType) const;
  TileSpan GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int diceValue) const;

  // --- a seat's way ---
  // All tiles from the seat's connection tile, over its start tile, to its home.
  virtual TileSpan GetPlayerPath(int playerSlotIndex) const;
  // Steps to the end of the way; -1 for a token that is not on it.
  int GetDistanceFromHome(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // For each token how far it has come, plus 5; 0 for a token that is not on the way.
  std::vector<int> GetTokensPathScores(int playerSlotIndex, const std::vector<std::shared_ptr<TokenData>>& tokens) const;
  const std::shared_ptr<TileData>& GetPlayerStartTile(int playerSlotIndex) const;
  // The tile before the start tile. A seat's tokens never enter it, unless their home is blocked.
  const std::shared_ptr<TileData>& GetPlayerConnectionTile(int playerSlotIndex) const;
  const std::shared_ptr<TileData>& GetPlayerHomeTile(int playerSlotIndex) const;
  TileSpan GetPlayerFinishTiles(int playerSlotIndex) const;
  std::vector<std::shared_ptr<TileData>> GetPlayerSafeTiles(int playerSlotIndex) const;

  // --- the track ---
  // The tiles from the seat's start tile to the connection tile of the next part.
  TileSpan GetPlayerPartNormalTiles(int playerSlotIndex) const;
  TileSpan GetBoardPartNormalTiles(int partIndex) const;
  TileSpan GetAllNormalTiles() const;

  // --- yards ---
  TileSpan GetPlayerTokenSlots(int playerSlotIndex) const;
  // `busySlots` are numbers of occupied yard places.
  std::shared_ptr<TileData> GetFirstFreeYardSlot(int playerSlotIndex, const std::vector<int>& busySlots) const;
  std::vector<std::shared_ptr<TileData>> GetAllFreeYardSlots(int playerSlotIndex, const std::vector<int>& busySlots) const;

 protected:
  inline static const std::shared_ptr<TileData> none;

  bool IsPart(int index) const { return index >= 0 && index < playerMaxCount; }
  // The index of a place on the way that the seat has when its home is open; -1 for a place that is not on that way.
  int IndexOnWayHome(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // The index of a place on the seat's present way, which leads only around the board while the home is blocked; else -1.
  int PathIndex(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // `count` tiles of the track, after skipping the first `skipped` from the seat's connection tile on. The track goes round and round.
  TileSpan Track(int partIndex, int skipped, int count) const;
  int TrackLength() const { return playerMaxCount * tilesPerPart[0]; }

  std::vector<Seat*> players;

 private:
  TileSpan PartTiles(int partIndex, ETokenHolderType type) const;

  int playerMaxCount = 0;
  std::array<int, 4> tilesPerPart{};                             // by type
  std::array<std::vector<std::shared_ptr<TileData>>, 4> tiles;   // by type, in the order of their numbers; the track three times over
  std::vector<std::vector<std::shared_ptr<TileData>>> waysHome;  // by slot
};

}  // namespace ludo
