/*
 * Lays out the board as numbered tiles and answers path questions by index arithmetic. Init fills
 * one tile list per type, repeats the track so that a stretch across its end stays contiguous, and
 * joins lap, finish line and home into one way for each slot. Queries turn a place into an index
 * with IndexOnWayHome or PathIndex and read the tile or stretch there. The lists and ways share
 * the same TileData objects. Init has to run before the questions, and running it again
 * invalidates earlier spans.
 */
#include "engine/rules/token_path_determination_rule.h"

#include <algorithm>

#include "data/enums/match.h"

namespace ludo {
namespace {

using TilePtr = std::shared_ptr<TileData>;

constexpr int diceOutOfYard = 6, pathScoreBase = 5;
constexpr int trackRounds = 3;  // enough for a way around the board from any tile of any part

constexpr size_t Index(ETokenHolderType type) { return static_cast<size_t>(type); }

}  // namespace

void TokenPathDeterminationRule::Init(std::vector<Seat*> matchPlayers, int partsCount, int tokenSlotsCount, int legTileCount,
                                      const SafeSpotsRule& safeSpotsRule) {
  players = std::move(matchPlayers);
  playerMaxCount = partsCount;
  // The order follows the values of ETokenHolderType, which serve as indices. With a leg of 6
  // tiles and 4 slots, a part has 13 track tiles, 5 finish tiles, 1 home and 4 yard places; four
  // parts make a track of 52.
  tilesPerPart = {2 * legTileCount + 1, legTileCount - 1, 1, tokenSlotsCount};

  for (size_t type = 0; type < tiles.size(); type++) {
    tiles[type].clear();
    for (int id = 0; id < playerMaxCount * tilesPerPart[type]; id++)
      tiles[type].push_back(std::make_shared<TileData>(id, static_cast<ETokenHolderType>(type), false));
  }
  auto& track = tiles[Index(ETokenHolderType::Normal)];
  for (int safeSpot : safeSpotsRule.GetSafeSpots(legTileCount))
    for (int part = 0; part < playerMaxCount; part++) track[static_cast<size_t>(part * tilesPerPart[0] + safeSpot)]->IsSafe = true;
  track.reserve(track.size() * trackRounds);
  // The repeats point to the same tiles, so IsSafe shows in every round. The length is taken
  // before the loop because track.size() grows in it.
  for (size_t i = 0, length = track.size(); i < length * (trackRounds - 1); i++) track.push_back(track[i]);

  // This needs the repeated track: with four parts of 13, the lap of part 3 runs from 39 to 90,
  // past the 52 tiles of one round. Each way then has 52 + 5 + 1 = 58 tiles.
  waysHome.clear();
  for (int part = 0; part < playerMaxCount; part++) {
    auto& way = waysHome.emplace_back();
    for (TileSpan stretch :
         {Track(part, 0, TrackLength()), PartTiles(part, ETokenHolderType::Finish), PartTiles(part, ETokenHolderType::Home)})
      way.insert(way.end(), stretch.begin(), stretch.end());
  }
}

// --- places ---

const TilePtr& TokenPathDeterminationRule::GetTileDataByPosition(int positionId, ETokenHolderType tileType, int partIndexOffset) const {
  if (Index(tileType) >= tiles.size()) return none;
  const int perPart = tilesPerPart[Index(tileType)], count = playerMaxCount * perPart;
  // A board without parts also ends here, before the divisions below. The count covers one round
  // of the track, so the repeats have no numbers of their own.
  if (positionId < 0 || positionId >= count) return none;
  // Brings negative offsets into range: -1 with 4 parts becomes 3, so track place 0 leads to tile
  // 39.
  const int turn = (partIndexOffset % playerMaxCount + playerMaxCount) % playerMaxCount;
  return tiles[Index(tileType)][static_cast<size_t>((positionId + turn * perPart) % count)];
}

TileSpan TokenPathDeterminationRule::Track(int partIndex, int skipped, int count) const {
  if (!IsPart(partIndex)) return {};
  // subspan checks no bounds, so the part's offset, skipped and count together must stay within
  // the three rounds.
  return TileSpan(tiles[Index(ETokenHolderType::Normal)])
      .subspan(static_cast<size_t>(partIndex * tilesPerPart[0] + skipped), static_cast<size_t>(count));
}

TileSpan TokenPathDeterminationRule::PartTiles(int partIndex, ETokenHolderType type) const {
  if (!IsPart(partIndex)) return {};
  const auto count = static_cast<size_t>(tilesPerPart[Index(type)]);
  return TileSpan(tiles[Index(type)]).subspan(static_cast<size_t>(partIndex) * count, count);
}

// Numbers run around the whole board, while indices start at the seat's own connection tile. For
// seat 1 on 13-tile parts, place 13 has index 0 and place 10 has 10 - 13 + 52 = 49.
int TokenPathDeterminationRule::IndexOnWayHome(int playerSlotIndex, int positionId, ETokenHolderType type) const {
  if (!IsPart(playerSlotIndex) || positionId < 0) return -1;
  const int track = TrackLength();
  switch (type) {
    case ETokenHolderType::Normal: {
      if (positionId >= track) return -1;
      const int index = positionId - playerSlotIndex * tilesPerPart[0];
      return index < 0 ? index + track : index;
    }
    case ETokenHolderType::Finish: {
      // The finish line follows the lap: with 5 finish tiles per part, seat 1 and place 7 give 52
      // + 2 = 54. Another seat's finish tile gives -1.
      const int index = positionId - playerSlotIndex * tilesPerPart[1];
      return index >= 0 && index < tilesPerPart[1] ? track + index : -1;
    }
    case ETokenHolderType::Home:
      return positionId == playerSlotIndex ? track + tilesPerPart[1] : -1;
    default:
      return -1;
  }
}

int TokenPathDeterminationRule::PathIndex(int playerSlotIndex, int positionId, ETokenHolderType type) const {
  const int index = IndexOnWayHome(playerSlotIndex, positionId, type);
  // GetPlayerPath is virtual, so finish and home places drop out here while the home is blocked.
  // The cast to int keeps -1 from being compared as a huge unsigned number.
  return index < static_cast<int>(GetPlayerPath(playerSlotIndex).size()) ? index : -1;
}

// --- throws ---

const TilePtr& TokenPathDeterminationRule::GetResultTile(int playerSlotIndex, int positionId, ETokenHolderType tileType,
                                                         int diceValue) const {
  if (tileType == ETokenHolderType::Yard) return diceValue == diceOutOfYard ? GetPlayerStartTile(playerSlotIndex) : none;
  const int index = IndexOnWayHome(playerSlotIndex, positionId, tileType);
  if (index < 0 || diceValue < 0) return none;
  const auto& way = waysHome[static_cast<size_t>(playerSlotIndex)];
  const int left = static_cast<int>(way.size()) - 1 - index;
  // Comparing with the steps left avoids adding a huge die to the index. On a way of 58, index 55
  // leaves 2 steps: a 1 ends at 56, a 5 at the home.
  return diceValue < left ? way[static_cast<size_t>(index + diceValue)] : way.back();
}

bool TokenPathDeterminationRule::CanBeMoved(const TokenData& token) const {
  return token.TileType == ETokenHolderType::Normal || token.TileType == ETokenHolderType::Finish;
}

bool TokenPathDeterminationRule::CheckMoveBy(int playerSlotIndex, const TokenData& token, int tilesCount) const {
  if (!IsPart(playerSlotIndex)) return false;
  const int length = static_cast<int>(waysHome[static_cast<size_t>(playerSlotIndex)].size());
  // The home is at length - 1, so from index 55 of 58, 2 steps pass and 3 don't. Whether the token
  // can leave its place at all is a separate test, which CheckCanMoveBy adds.
  return tilesCount < length - IndexOnWayHome(playerSlotIndex, token.PositionId, token.TileType);
}

TileSpan TokenPathDeterminationRule::GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                                                 ETokenHolderType resultTileType) const {
  // The yard counts as index 0, so the path out of it begins with the start tile at index 1.
  const int from = type == ETokenHolderType::Yard && IsPart(playerSlotIndex) ? 0 : IndexOnWayHome(playerSlotIndex, positionId, type);
  const int to = IndexOnWayHome(playerSlotIndex, resultTilePositionId, resultTileType);
  if (from < 0 || to < 0) return {};
  const auto& way = waysHome[static_cast<size_t>(playerSlotIndex)];
  // A destination behind the token can't be reached. The result is then the rest of the way, up to the home.
  const size_t count = to >= from ? static_cast<size_t>(to - from) : way.size() - static_cast<size_t>(from) - 1;
  return TileSpan(way).subspan(static_cast<size_t>(from) + 1, count);
}

TileSpan TokenPathDeterminationRule::GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int diceValue) const {
  // Both steps call virtual methods, so a blocked home is respected here without an override.
  const TilePtr& result = GetResultTile(playerSlotIndex, positionId, type, diceValue);
  return result ? GetMovePath(playerSlotIndex, positionId, type, result->PositionId, result->TileType) : TileSpan();
}

// --- a seat's way ---

TileSpan TokenPathDeterminationRule::GetPlayerPath(int playerSlotIndex) const {
  return IsPart(playerSlotIndex) ? TileSpan(waysHome[static_cast<size_t>(playerSlotIndex)]) : TileSpan();
}

int TokenPathDeterminationRule::GetDistanceFromHome(int playerSlotIndex, int positionId, ETokenHolderType type) const {
  const int index = PathIndex(playerSlotIndex, positionId, type);
  // While the home is blocked this counts to the end of the lap: from the start tile 50 steps on
  // 52 tiles, against 56 on the open way of 58.
  return index < 0 ? -1 : static_cast<int>(GetPlayerPath(playerSlotIndex).size()) - 1 - index;
}

std::vector<int> TokenPathDeterminationRule::GetTokensPathScores(int playerSlotIndex,
                                                                 const std::vector<std::shared_ptr<TokenData>>& tokens) const {
  std::vector<int> scores;
  for (const auto& token : tokens) {
    const int index = PathIndex(playerSlotIndex, token->PositionId, token->TileType);
    // Even the connection tile, at index 0, scores 5, so 0 marks only tokens off the way.
    scores.push_back(index < 0 ? 0 : index + pathScoreBase);
  }
  return scores;
}

const TilePtr& TokenPathDeterminationRule::GetPlayerStartTile(int playerSlotIndex) const {
  // Read from waysHome, not GetPlayerPath, because the start tile is the same whether the home is
  // open or blocked.
  return IsPart(playerSlotIndex) ? waysHome[static_cast<size_t>(playerSlotIndex)][1] : none;
}

const TilePtr& TokenPathDeterminationRule::GetPlayerConnectionTile(int playerSlotIndex) const {
  return IsPart(playerSlotIndex) ? waysHome[static_cast<size_t>(playerSlotIndex)][0] : none;
}

const TilePtr& TokenPathDeterminationRule::GetPlayerHomeTile(int playerSlotIndex) const {
  return GetTileDataByPosition(playerSlotIndex, ETokenHolderType::Home);
}

TileSpan TokenPathDeterminationRule::GetPlayerFinishTiles(int playerSlotIndex) const {
  return PartTiles(playerSlotIndex, ETokenHolderType::Finish);
}

std::vector<TilePtr> TokenPathDeterminationRule::GetPlayerSafeTiles(int playerSlotIndex) const {
  std::vector<TilePtr> safeTiles;
  for (const TilePtr& tile : GetPlayerPath(playerSlotIndex))
    if (tile->IsSafe) safeTiles.push_back(tile);
  return safeTiles;
}

// --- the track and the yards ---

TileSpan TokenPathDeterminationRule::GetPlayerPartNormalTiles(int playerSlotIndex) const {
  // For the last of four 13-tile parts this ends on the repeat of tile 0, the connection tile of
  // part 0.
  return Track(playerSlotIndex, 1, tilesPerPart[0]);
}
TileSpan TokenPathDeterminationRule::GetBoardPartNormalTiles(int partIndex) const { return PartTiles(partIndex, ETokenHolderType::Normal); }
TileSpan TokenPathDeterminationRule::GetAllNormalTiles() const { return Track(0, 0, TrackLength()); }

TileSpan TokenPathDeterminationRule::GetPlayerTokenSlots(int playerSlotIndex) const {
  return PartTiles(playerSlotIndex, ETokenHolderType::Yard);
}

// Yard numbers run across all seats: with 4 slots each, seat 1 has 4 to 7. The busy numbers must
// be of this kind, not 0 to 3.
std::vector<TilePtr> TokenPathDeterminationRule::GetAllFreeYardSlots(int playerSlotIndex, const std::vector<int>& busySlots) const {
  std::vector<TilePtr> freeSlots;
  for (const TilePtr& slot : GetPlayerTokenSlots(playerSlotIndex))
    if (std::find(busySlots.begin(), busySlots.end(), slot->PositionId) == busySlots.end()) freeSlots.push_back(slot);
  return freeSlots;
}

TilePtr TokenPathDeterminationRule::GetFirstFreeYardSlot(int playerSlotIndex, const std::vector<int>& busySlots) const {
  const auto freeSlots = GetAllFreeYardSlots(playerSlotIndex, busySlots);
  // A full yard and a slot that the board lacks both give null.
  return freeSlots.empty() ? none : freeSlots.front();
}

}  // namespace ludo
