#pragma once

#include "data/data_manager.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/token_path_determination_rule.h"
#include "engine/seats/ludo_player.h"
#include "game/board/board_stage.h"
#include "lobby/tutorial/object_pointer.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/outside/analytics.h"

namespace ludo {

// A match around real seats: the real board, panels, rules and generator, with a room that lives in memory and applies and plays steps the
// moment they are generated. Seat 0 is the user's, the others are whatever a test makes of them.
class SeatStage : public BoardStage,
                  public IPlayersProvider,
                  public IPlayerStateProvider,
                  public IPlayerActionsHandler,
                  public IGameInfoProvider,
                  public IHostProvider,
                  public IChatProvider,
                  public IRoomState,
                  public IRoomActionsHandler,
                  public IStepHandler,
                  public ITileInfoProvider {
 public:
  explicit SeatStage(bool hasTwoDice = false, StageOptions options = {});

  LudoPlayer& Seat(int slot) { return *players.at(static_cast<size_t>(slot)); }
  void Fill(int slot, EPlayerType type);
  // Puts a token both on the board and into the room.
  void Place(int slot, int tokenId, ETokenHolderType type, int id);
  // The turn passes to this seat, which has rolled `dice` already, or is owed a roll.
  void BeginTurn(int slot, const std::vector<int>& dice = {});
  void AskForMove(int diceValue = 0) { Seat(turnHolder->PlayerSlotIndex).DoNextMove(diceValue, -1, false); }
  void TapToken(int slot, int tokenId);
  bool IsOffered(int slot, int tokenId);
  // "throw 6 5, move 0 by 6, capture 1/0, end".
  std::string Published();

  // What tests turn.
  bool isTutorial = false, isWithBots = false, goesOn = true;  // whether the match asks for the next move by itself
  std::vector<int> leftActors, awayActors;
  std::shared_ptr<LocalAnalytics> analytics = std::make_shared<LocalAnalytics>();
  std::vector<std::string> happened;  // what the seats told the match

  std::shared_ptr<LudoGameLogicSetup> setup = std::make_shared<LudoGameLogicSetup>();
  std::shared_ptr<TurnHolderPlayerData> turnHolder;
  std::vector<std::shared_ptr<TokenData>> tokens;
  std::vector<std::shared_ptr<PlayerDynamicData>> states;
  std::vector<std::shared_ptr<LudoPlayer>> players;
  std::shared_ptr<TokenPathDeterminationRule> paths = std::make_shared<TokenPathDeterminationRule>();
  std::shared_ptr<GameFinishRule> finishRule = std::make_shared<GameFinishRule>();
  TurnPlayEachRoll turnRule;
  GameStepGenerator generator;
  Steps published;

  // --- the match, as the seats know it ---
  LudoPlayer* GetPlayerBySlotIndex(int slot) override { return players.at(static_cast<size_t>(slot)).get(); }
  std::vector<LudoPlayer*> GetPlayers() override;
  std::vector<LudoPlayer*> GetOwnedPlayers() override { return GetPlayers(); }
  int GetPlayerInHomeTokensCount(int slot) override { return static_cast<int>(GetPlayerTokensInHome(slot).size()); }
  bool GetPlayerIsLeftStatus(int actor) override { return std::count(leftActors.begin(), leftActors.end(), actor) > 0; }
  bool GetPlayerIsVerifiedStatus(int) override { return true; }
  bool GetPlayerIsActiveStatus(int actor) override { return std::count(awayActors.begin(), awayActors.end(), actor) == 0; }
  bool GetTurnIsActive(int actor) override { return activePlayer && activePlayer->ActorNumber == actor; }
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int) override { return nullptr; }
  std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int slot) override { return states.at(static_cast<size_t>(slot)); }
  std::shared_ptr<TokenData> GetPlayerToken(int slot, int tokenId) override;
  std::shared_ptr<TokenData> GetPlayerTokenInTile(int slot, int positionId, ETokenHolderType type) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int slot) override;
  std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int slot) override;
  void LogPlayersRubberBanding() override {}

  void PlayerTurnStarted(LudoPlayer& player) override { activePlayer = &player; }
  void PlayerCaptured(LudoPlayer&, int) override { happened.push_back("captured"); }
  void PlayerFinished(LudoPlayer&) override { happened.push_back("finished"); }
  void PlayerTokenFinished(LudoPlayer&, int, bool) override { happened.push_back("token home"); }
  void AddPlayerPrizedPlace(LudoPlayer&, int) override { happened.push_back("prize"); }
  void SetLastPlayerTurnEnded() override;
  void OwnerPlayerExitTheGame() override { happened.push_back("exit"); }
  void CaptureEnd() override {}

  bool GameIsStarted() override { return true; }
  bool IsGameStepPlaying() override { return playingStep != nullptr; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override { return prizes; }
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool) override { return nullptr; }
  bool IsSimpleBoard() override { return false; }
  bool IsTutorialMatch() override { return isTutorial; }
  bool IsTrainingMatch() override { return false; }
  bool IsPlayWithBotsMatch() override { return isWithBots; }
  bool IsPlayWithFriendsMatch() override { return false; }
  bool ShowLeaderBoardRewards() override { return false; }
  std::string GetRoomConnectionType() override { return "normal"; }
  int GetHostIndex() override { return 0; }
  void SendChatMessage(std::string, std::string, EBotPersonalityType, std::string, std::string, ChatMessageType) override {}

  std::shared_ptr<TurnHolderPlayerData> GetTurnHolder() override { return turnHolder; }
  int GetGameRound() override { return 10; }
  PlayerModeType GetPlayerMode() override { return {}; }
  std::vector<int> GetActivePlayersSlotsIndices() override { return {0, 1, 2, 3}; }
  std::vector<std::shared_ptr<TokenData>> GetTokensInTile(int positionId, ETokenHolderType type) override;
  const std::vector<int>& GetRemainingDynamicTiles() override { return remaining; }
  std::vector<std::shared_ptr<TokenData>> GetAllTokens() override { return tokens; }
  std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() override { return {tokens.begin(), tokens.end()}; }
  std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() override { return {}; }
  std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType) override { return {}; }
  int GetBotsCount() override { return 0; }
  int GetPrizedPlaceCount() override { return 1; }
  bool IsRubberBandingEnabled() override { return false; }
  int GetGameCaptureCount() override { return 0; }

  int64_t GenerateNextStepId() override { return nextStep++; }
  void UpdateTurnHolder() override {}
  void UpdateTokens() override {}
  void UpdatePlayerDynamic() override {}
  void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>>) override {}
  void UpdateRemainingDynamicTiles(std::vector<int>) override {}
  void AddPlayerReward(int, RewardType, int, std::optional<RewardType>) override {}

  void SynchronizeGeneratedSteps(const Steps& steps) override;

  PlayableTiles GetAvailableTilesToPlay() override;
  std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType type, int offset) override;
  std::shared_ptr<TileData> GetResultTile(int slot, const TileData& tile, int die) override {
    return paths->GetResultTile(slot, tile, die);
  }
  std::vector<std::shared_ptr<TileData>> GetMovePath(int slot, int id, ETokenHolderType type, int resultId,
                                                     ETokenHolderType resultType) override;
  ELudoMoveType GetMoveType(int rolls, int dice) override { return turnRule.GetMoveType(rolls, dice); }
  std::shared_ptr<TileData> GetConnectionTile(int slot) override { return paths->GetPlayerConnectionTile(slot); }

 private:
  template <class Condition>
  std::vector<std::shared_ptr<TokenData>> TokensWhere(Condition condition);
  void PlayNext();

  LudoPlayer* activePlayer = nullptr;
  std::shared_ptr<AStep> playingStep;
  Steps waiting;
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> prizes;
  std::vector<int> remaining = std::vector<int>(7);
  int64_t nextStep = 1;
};

}  // namespace ludo
