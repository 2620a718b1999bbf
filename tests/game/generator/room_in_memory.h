/*
 * Answers five room interfaces from one set of public members, so that code under test reads the
 * board and writes its results back through the same object. Lists go out as copies that share
 * their elements, while the update methods replace a whole member at once. `turnHolder` and
 * `states` begin empty, so a fixture has to fill them before anything asks for the turn or a seat.
 */
#pragma once

#include "engine/providers.h"
#include "engine/rules/token_path_determination_rule.h"

namespace ludo {

// A scoped enum has int as its underlying type unless told otherwise, so these declarations are
// enough to pass and return the enums by value below.
enum class PlayerModeType;
enum class RewardType;

// The room of a match without other devices. Tokens, functional tiles, seats and the turn are plain members that a test can set, and the
// real rules for paths answer questions about the board. Fixtures add whatever else their matches need.
class RoomInMemory : public IPlayerStateProvider,
                     public IGameInfoProvider,
                     public IRoomState,
                     public IRoomActionsHandler,
                     public ITileInfoProvider {
 public:
  bool isTutorial = false;
  std::shared_ptr<TurnHolderPlayerData> turnHolder;
  std::vector<std::shared_ptr<TokenData>> tokens;
  std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles;
  std::vector<std::shared_ptr<PlayerDynamicData>> states;
  // Indexed by the number of a BoardTileActionType: laying two Rocket tiles takes `remaining[1]`
  // from 9 to 7 in steps_test.cpp. All seven counts begin at zero.
  std::vector<int> remaining = std::vector<int>(7);
  int64_t nextStep = 0;
  std::shared_ptr<TokenPathDeterminationRule> paths = std::make_shared<TokenPathDeterminationRule>();

  // IPlayerStateProvider
  int GetPlayerInHomeTokensCount(int slot) override { return static_cast<int>(GetPlayerTokensInHome(slot).size()); }
  bool GetPlayerIsVerifiedStatus(int) override { return true; }
  // A slot without a state throws std::out_of_range. A negative slot does too, because the cast
  // turns it into a huge index.
  std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int slot) override { return states.at(static_cast<size_t>(slot)); }
  std::shared_ptr<TokenData> GetPlayerToken(int slot, int tokenId) override;
  std::shared_ptr<TokenData> GetPlayerTokenInTile(int slot, int positionId, ETokenHolderType type) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int slot) override;
  void LogPlayersRubberBanding() override {}
  // IGameInfoProvider
  bool GameIsStarted() override { return true; }
  float GetMissedDecisionTime() override { return 0; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override { return noRewards; }
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool) override { return nullptr; }
  bool IsSimpleBoard() override { return false; }
  bool IsTutorialMatch() override { return isTutorial; }
  bool IsPlayWithFriendsMatch() override { return false; }
  bool ShowLeaderBoardRewards() override { return false; }
  // IRoomState
  std::shared_ptr<TurnHolderPlayerData> GetTurnHolder() override { return turnHolder; }
  // The enumerators are unknown here, so the braces return the value zero without naming one.
  PlayerModeType GetPlayerMode() override { return {}; }
  std::vector<std::shared_ptr<TokenData>> GetTokensInTile(int positionId, ETokenHolderType type) override;
  const std::vector<int>& GetRemainingDynamicTiles() override { return remaining; }
  // The vector is a copy but the tokens are shared, so a change to a token of the result changes
  // the board.
  std::vector<std::shared_ptr<TokenData>> GetAllTokens() override { return tokens; }
  std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() override;
  std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() override { return dynamicTiles; }
  std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType type) override;
  int GetBotsCount() override { return 0; }
  int GetPrizedPlaceCount() override { return 1; }
  // IRoomActionsHandler
  int64_t GenerateNextStepId() override { return nextStep++; }
  // Everything happens before the call returns: the roll, then the doubled price, then `onBought`,
  // which therefore sees the new price. A price of 10 becomes 20, then 40. If `roll` throws, the
  // price stays and `onBought` isn't called.
  void BuyReroll(int slot, const Callback<void()>& roll, Callback<void()> onBought) override {
    roll();
    GetPlayerDynamic(slot)->RerollPrice *= 2;
    onBought();
  }
  void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> tiles) override { dynamicTiles = std::move(tiles); }
  void UpdateRemainingDynamicTiles(std::vector<int> counts) override { remaining = std::move(counts); }
  void AddPlayerReward(int, RewardType, int, std::optional<RewardType>) override {}
  // ITileInfoProvider
  PlayableTiles GetAvailableTilesToPlay() override;
  std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType type, int offset) override;
  std::shared_ptr<TileData> GetResultTile(int slot, const TileData& tile, int die) override;
  std::vector<std::shared_ptr<TileData>> GetMovePath(int slot, int id, ETokenHolderType type, int resultId,
                                                     ETokenHolderType resultType) override;
  std::shared_ptr<TileData> GetConnectionTile(int slot) override { return paths->GetPlayerConnectionTile(slot); }

 private:
  template <class Condition>
  std::vector<std::shared_ptr<TokenData>> TokensWhere(Condition condition);

  // GetPrizedPlaceRewards returns a reference, so the empty map must live as long as the room.
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> noRewards;
};

}  // namespace ludo
