#pragma once

#include <gtest/gtest.h>

#include "data/data_manager.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/functional_tile_kinds.h"
#include "platform/loop/engine.h"

namespace ludo {

// Four seats at a board of 52 track tiles, with the real rules and the generator on top of a room that lives in memory. As in a real room,
// publishing puts new records in the place of the old ones. Tokens are placed by how far they have come on their seat's way: 0 is the
// yard, 1 the start tile, 52 to 56 the finish column, 57 the home.
class MatchTable : public testing::Test,
                   public IPlayersProvider,
                   public IPlayerStateProvider,
                   public IGameInfoProvider,
                   public IRoomState,
                   public IRoomActionsHandler,
                   public ITileInfoProvider {
 public:
  MatchTable();

  // Chooses the rules anew; called with the settings below changed.
  void Begin();
  // An empty board, every token in its yard.
  void Clear();
  void Put(int slot, int tokenId, int steps);
  // On a tile that another seat reaches after so many steps.
  void PutOnWayOf(int way, int steps, int slot, int tokenId);
  void PutTile(int slot, int steps, BoardTileActionType type, int value = 0);
  std::shared_ptr<TileData> Tile(int slot, int steps) const;
  int StepsOf(int slot, int tokenId);
  // The turn passes to this seat, which is owed `rolls` and has `dice` to play.
  void Turn(int slot, const std::vector<int>& dice = {}, const std::vector<DiceType>& rolls = {});
  Steps Move(int tokenId, int die);
  // "move 0 to 12, capture 1/0, use Rocket, add SilverDice, throw 6 6, end"; a token's way is counted for its own seat.
  std::string Text(const Steps& steps);
  // The owed rolls and the unspent dice: "After6 AfterHome | 6 3".
  std::string Owed();

  Engine engine{std::make_shared<VirtualClock>()};
  DataManager& data = *DataManager::Instance();
  ConfigData& config = *data.configData;
  std::shared_ptr<LudoGameLogicSetup> setup = std::make_shared<LudoGameLogicSetup>();
  std::shared_ptr<RubberBandingConfig> deactivation = std::make_shared<RubberBandingConfig>();
  bool isTraining = false, isTutorial = false;

  // The room.
  std::shared_ptr<TurnHolderPlayerData> turnHolder;
  std::vector<std::shared_ptr<TokenData>> tokens;
  std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles;
  std::vector<std::shared_ptr<PlayerStaticData>> seats;
  std::vector<std::shared_ptr<PlayerDynamicData>> states;
  std::vector<int> remaining = std::vector<int>(7);
  int round = 10;
  int64_t nextStep = 0;

  std::shared_ptr<TokenPathDeterminationRule> paths;
  std::shared_ptr<DiceInitializationRule> diceRule;
  std::shared_ptr<TurnPlayRule> turnRule;
  GameStepGenerator generator;

  // IPlayersProvider
  LudoPlayer* GetPlayerBySlotIndex(int) override { return nullptr; }
  std::vector<LudoPlayer*> GetPlayers() override { return {}; }
  std::vector<LudoPlayer*> GetOwnedPlayers() override { return {}; }
  // IPlayerStateProvider
  int GetPlayerInHomeTokensCount(int slot) override { return static_cast<int>(GetPlayerTokensInHome(slot).size()); }
  bool GetPlayerIsLeftStatus(int) override { return false; }
  bool GetPlayerIsVerifiedStatus(int) override { return true; }
  bool GetPlayerIsActiveStatus(int) override { return true; }
  bool GetTurnIsActive(int) override { return true; }
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int slot) override { return seats.at(static_cast<size_t>(slot)); }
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
  bool IsGameStepPlaying() override { return false; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override { return noRewards; }
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool) override { return nullptr; }
  bool IsSimpleBoard() override { return false; }
  bool IsTutorialMatch() override { return isTutorial; }
  bool IsTrainingMatch() override { return isTraining; }
  bool IsPlayWithBotsMatch() override { return false; }
  bool IsPlayWithFriendsMatch() override { return false; }
  bool ShowLeaderBoardRewards() override { return false; }
  std::string GetRoomConnectionType() override { return "local"; }
  // IRoomState
  std::shared_ptr<TurnHolderPlayerData> GetTurnHolder() override { return turnHolder; }
  int GetGameRound() override { return round; }
  PlayerModeType GetPlayerMode() override { return {}; }
  std::vector<int> GetActivePlayersSlotsIndices() override;
  std::vector<std::shared_ptr<TokenData>> GetTokensInTile(int positionId, ETokenHolderType type) override;
  const std::vector<int>& GetRemainingDynamicTiles() override { return remaining; }
  std::vector<std::shared_ptr<TokenData>> GetAllTokens() override { return tokens; }
  std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() override;
  std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() override { return dynamicTiles; }
  std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType type) override;
  int GetBotsCount() override { return 0; }
  int GetPrizedPlaceCount() override { return 1; }
  bool IsRubberBandingEnabled() override;
  int GetGameCaptureCount() override;
  // IRoomActionsHandler
  int64_t GenerateNextStepId() override { return nextStep++; }
  void UpdateTurnHolder() override;
  void UpdateTokens() override;
  void UpdatePlayerDynamic() override;
  void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> tiles) override { dynamicTiles = std::move(tiles); }
  void UpdateRemainingDynamicTiles(std::vector<int> counts) override { remaining = std::move(counts); }
  void AddPlayerReward(int, RewardType, int, std::optional<RewardType>) override {}
  // ITileInfoProvider
  PlayableTiles GetAvailableTilesToPlay() override;
  std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType type, int offset) override;
  std::shared_ptr<TileData> GetResultTile(int slot, const TileData& tile, int die) override {
    return paths->GetResultTile(slot, tile, die);
  }
  std::vector<std::shared_ptr<TileData>> GetMovePath(int, int, ETokenHolderType, int, ETokenHolderType) override { return {}; }
  ELudoMoveType GetMoveType(int rolls, int dice) override { return turnRule->GetMoveType(rolls, dice); }
  std::shared_ptr<TileData> GetConnectionTile(int slot) override { return paths->GetPlayerConnectionTile(slot); }

 private:
  template <class Condition>
  std::vector<std::shared_ptr<TokenData>> TokensWhere(Condition condition);
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> noRewards;
};

}  // namespace ludo
