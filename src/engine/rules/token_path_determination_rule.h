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

// Tiles of the logical board in the order of a way. They stay where they are as long as the path rule of their match lives, so nothing is
// copied; make a vector of them to keep them longer.
using TileSpan = std::span<const std::shared_ptr<TileData>>;

// The logical board of a match: numbers every place on which a token can stand and knows for each seat the way from its start tile around
// the board, through its finish line, home. Everything is laid out once at the start, so that bots can ask by the million. Slots, numbers,
// kinds and dice may come from other players' devices: a place that the board lacks has no tile, no way and no index.
struct TokenPathDeterminationRule : Rule {
  // `players` are the seats of the match; the safe tiles are those of `safeSpotsRule` in every board part.
  void Init(std::vector<Seat*> players, int playerMaxCount, int tokenSlotsCount, int legTileCount, const SafeSpotsRule& safeSpotsRule);

  // The place with this number among those of its type, the board turned on by `partIndexOffset` parts; the rules ask without a turn.
  const std::shared_ptr<TileData>& GetTileDataByPosition(int positionId, ETokenHolderType tileType, int partIndexOffset = 0) const;

  // --- throws ---
  // Where a token ends; beyond the end of the way that is the home. Out of the yard leads only a 6.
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
  // The tiles passed, without the one it leaves, the destination last.
  virtual TileSpan GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                               ETokenHolderType resultTileType) const;
  TileSpan GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int diceValue) const;

  // --- a seat's way ---
  // From its connection tile, over its start tile, to its home.
  virtual TileSpan GetPlayerPath(int playerSlotIndex) const;
  // Steps to the end of the way; -1 for a token that is not on it.
  int GetDistanceFromHome(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // For each token how far it has come, plus 5; 0 off the way.
  std::vector<int> GetTokensPathScores(int playerSlotIndex, const std::vector<std::shared_ptr<TokenData>>& tokens) const;
  const std::shared_ptr<TileData>& GetPlayerStartTile(int playerSlotIndex) const;
  // The tile before it, which a way with a finish line never enters again.
  const std::shared_ptr<TileData>& GetPlayerConnectionTile(int playerSlotIndex) const;
  const std::shared_ptr<TileData>& GetPlayerHomeTile(int playerSlotIndex) const;
  TileSpan GetPlayerFinishTiles(int playerSlotIndex) const;
  std::vector<std::shared_ptr<TileData>> GetPlayerSafeTiles(int playerSlotIndex) const;

  // --- the track ---
  // From the seat's start tile to the connection tile of the next part.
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
  // Where a place lies on the seat's way with an open home; -1 when it does not.
  int IndexOnWayHome(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // The same on the way that the seat has now.
  int PathIndex(int playerSlotIndex, int positionId, ETokenHolderType type) const;
  // The track from the seat's connection tile on, `count` tiles after the first `skipped`; it goes round and round.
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
