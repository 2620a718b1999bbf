#pragma once

#include <memory>
#include <vector>

#include "data/records/a_data.h"

namespace ludo {

enum class BoardTileActionType;
enum class DiceType;
enum class EObjectiveType;
enum class ERollType;
enum class ETokenHolderType : uint8_t;
enum class RewardType;

// An array of records as the room holds it: shared, compared by identity, its elements may be null.
template <class T>
using RecordArray = std::shared_ptr<std::vector<std::shared_ptr<T>>>;

// A place on the board.
struct BaseTileData : AData {
  LUDO_RECORD(BaseTileData)
  BaseTileData() = default;
  BaseTileData(int positionId, ETokenHolderType tileType) : PositionId(positionId), TileType(tileType) {}

  int PositionId = 0;  // counted within the places of its type
  ETokenHolderType TileType{};

  bool IsSamePlace(const BaseTileData& other) const { return PositionId == other.PositionId && TileType == other.TileType; }
};

// A tile of the logical board as the rules see it.
struct TileData : BaseTileData {
  LUDO_RECORD(TileData)
  TileData() = default;
  TileData(int positionId, ETokenHolderType tileType, bool isSafe) : BaseTileData(positionId, tileType), IsSafe(isSafe) {}

  bool IsSafe = false;  // a token here can't be captured
};

// Where one token stands.
struct TokenData : BaseTileData {
  LUDO_RECORD(TokenData)
  TokenData() = default;
  TokenData(int id, int playerSlotIndex, int positionId, ETokenHolderType tileType)
      : BaseTileData(positionId, tileType), Id(id), PlayerSlotIndex(playerSlotIndex) {}

  int Id = 0;  // within its seat
  int PlayerSlotIndex = 0;
};

// A functional tile lying on a place of the board.
struct DynamicTileData : BaseTileData {
  LUDO_RECORD(DynamicTileData)
  DynamicTileData() = default;
  DynamicTileData(int positionId, ETokenHolderType tileType, BoardTileActionType type, int value)
      : BaseTileData(positionId, tileType), Type(type), Value(value) {}

  BoardTileActionType Type{};
  int Value = 0;  // of a rocket: how many steps it carries a token
};

struct BoardRewardData : DynamicTileData {
  LUDO_RECORD(BoardRewardData)
  BoardRewardData() = default;
  BoardRewardData(int positionId, ETokenHolderType tileType, BoardTileActionType type, int value, ludo::RewardType rewardType)
      : DynamicTileData(positionId, tileType, type, value), RewardType(rewardType) {}

  ludo::RewardType RewardType{};
};

struct LeaderboardRewardTileData : DynamicTileData {
  LUDO_RECORD(LeaderboardRewardTileData)
  LeaderboardRewardTileData() = default;
  LeaderboardRewardTileData(int positionId, ETokenHolderType tileType, BoardTileActionType type, int value, EObjectiveType objectiveType)
      : DynamicTileData(positionId, tileType, type, value), ObjectiveType(objectiveType) {}

  EObjectiveType ObjectiveType{};
};

// One roll that a seat is owed.
struct DiceData : AData {
  LUDO_RECORD(DiceData)
  DiceData() = default;
  DiceData(DiceType type, ERollType rollType) : Type(type), RollType(rollType) {}

  DiceType Type{};
  ERollType RollType{};
};

// One rolled die. `Type` does not travel: every reader, the writer included, gets Default.
struct DiceResultData : DiceData {
  LUDO_RECORD(DiceResultData)
  DiceResultData() = default;
  DiceResultData(DiceType type, int value, ERollType rollType) : DiceData(type, rollType), Value(static_cast<uint8_t>(value)) {}

  uint8_t Value = 0;
};

// The current turn. The lists are never absent.
struct TurnHolderPlayerData : AData {
  LUDO_RECORD(TurnHolderPlayerData)
  TurnHolderPlayerData() : TurnHolderPlayerData(0) {}
  explicit TurnHolderPlayerData(int playerSlotIndex) : PlayerSlotIndex(playerSlotIndex) {}

  int PlayerSlotIndex;
  std::vector<std::shared_ptr<DiceData>> DiceRolls;          // still owed in this turn
  std::vector<std::shared_ptr<DiceResultData>> UnusedDices;  // rolled, not yet spent on a move
  std::vector<std::shared_ptr<DiceResultData>> LastRolledDice;
  bool TurnEnded = false;
  int SixDiceCount = 0;  // in a row
  bool IsLastThrowUnspent() const;
  // Since when the seat has been asked for its present decision, in milliseconds of the server's time.
  int64_t AskedAt = 0;
};

// A seat's identity and equipment, fixed once the seat is taken.
struct PlayerStaticData : AData {
  LUDO_RECORD(PlayerStaticData)
  PlayerStaticData() = default;
  PlayerStaticData(MaybeText id, int actorNumber, int slotIndex, MaybeText playerName, MaybeText avatarUrl, bool avatarEmbedded,
                   MaybeText equippedDiceId, MaybeText equippedTokenId, MaybeText multiplierId, bool isBot, float botDiceWeightModifier,
                   int botPersonality);

  MaybeText Id;         // public id; of a bot its actor number
  int ActorNumber = 0;  // bots have negative ones
  int SlotIndex = 0;
  MaybeText PlayerName;
  MaybeText AvatarUrl;
  bool IsAvatarEmbedded = false;
  MaybeText EquippedTokenId;
  MaybeText EquippedDiceId;
  MaybeText MultiplierId;
  bool IsBot = false;
  int BotPersonality = 0;  // -1 for a human

  // The stored modifier, or 1 when it is not positive.
  float GetBotDiceWeightModifier() const { return BotDiceWeightModifier > 0 ? BotDiceWeightModifier : 1; }

 private:
  float BotDiceWeightModifier = 0;
};

// A seat's changing state.
struct PlayerDynamicData : AData {
  LUDO_RECORD(PlayerDynamicData)
  PlayerDynamicData() = default;
  PlayerDynamicData(int slotIndex, int goldenDiceCount, int rerollPrice, bool verified)
      : SlotIndex(slotIndex), GoldenDiceCount(goldenDiceCount), RerollPrice(rerollPrice), Verified(verified) {}

  int SlotIndex = 0;
  int GoldenDiceCount = 0;
  int Place = -1;           // from 1; -1 while the seat still plays
  bool IsHomeOpen = false;  // tokens may enter the home
  int RerollPrice = 0;
  bool Verified = false;  // the seat's own device takes part in this match
  bool RubberBandingActive = false;
  int CaptureCount = 0;
};

// A reward that a seat picked up during the match.
struct PlayerClaimedData : AData {
  LUDO_RECORD(PlayerClaimedData)
  PlayerClaimedData() = default;
  PlayerClaimedData(int playerSlotIndex, RewardType typeId, int value) : PlayerSlotIndex(playerSlotIndex), TypeId(typeId), Value(value) {}

  int PlayerSlotIndex = 0;
  RewardType TypeId{};
  int Value = 0;
};

// A reward that came in the reward bag of a functional tile.
struct PlayerClaimedBagData : PlayerClaimedData {
  LUDO_RECORD(PlayerClaimedBagData)
  PlayerClaimedBagData() = default;
  PlayerClaimedBagData(int playerSlotIndex, RewardType typeId, int value, RewardType bagType)
      : PlayerClaimedData(playerSlotIndex, typeId, value), BagType(bagType) {}

  RewardType BagType{};
};

// A move chosen for a bot or as a hint; never published.
struct TokenMoveData : AData {
  LUDO_RECORD(TokenMoveData)
  TokenMoveData() = default;
  TokenMoveData(std::shared_ptr<TokenData> token, int value, std::shared_ptr<TileData> tile, int type, std::shared_ptr<TileData> actualTile)
      : Token(std::move(token)), Value(value), Tile(std::move(tile)), Type(type), ActualTile(std::move(actualTile)) {}

  std::shared_ptr<TokenData> Token;
  int Value = 0;  // of the die that the move spends
  std::shared_ptr<TileData> Tile;
  int Type = 0;                          // an EHintType, or -1
  std::shared_ptr<TileData> ActualTile;  // where all the dice together lead, when `Tile` is only a stop
};

struct TokenMoveDistanceData : TokenMoveData {
  LUDO_RECORD(TokenMoveDistanceData)
  TokenMoveDistanceData() = default;
  TokenMoveDistanceData(std::shared_ptr<TokenData> token, int value, std::shared_ptr<TileData> tile,
                        std::shared_ptr<TileData> actualTargetTile, int distanceFromHome)
      : TokenMoveData(std::move(token), value, std::move(tile), -1, std::move(actualTargetTile)), DistanceFromHome(distanceFromHome) {}

  int DistanceFromHome = 0;  // steps left after the move
};

}  // namespace ludo
