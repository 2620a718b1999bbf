#pragma once

#include "engine/logic/match_logic.h"
#include "match/providers.h"
#include "platform/loop/routine.h"
#include "platform/object/scene_object.h"

namespace ludo {

class BoardTile;
class LudoBoard;
class LudoPlayer;
class Token;
class TokenHolder;

// The rules of a match with a visible board. It lays the room's tokens and functional tiles on the board, and lets the seats show every
// step. The match controller makes one with `std::make_shared`, and another whenever it takes over the settings of a room. What is shown
// never influences the match.
class LudoGameLogic : public MatchLogic {
 public:
  // Seconds between a capture in the tutorial match and the moment when the player sees the home's lock open.
  static constexpr float TutorialBoardUpdateAfterCaptureDelay = 3;

  LudoGameLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
                IStepGenerator& networkGameStepGeneratorProvider, IHostProvider& hostProvider, IOwnerProvider& ownerProvider,
                Callback<void(const Steps&)> onStepsGeneratedHandler, IPlayersProvider& playersProvider);

  // --- set-up ---
  void InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) override;
  using MatchLogic::StartGame;
  // Connects the logic to the room and its seats, which are `LudoPlayer`s, and prepares the board. Called each time that a session starts.
  void StartGame(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<Seat*> seats, Callback<void()> whenEnded);
  // Shows the state of the room: lays its functional tiles and tokens on the visible board.
  void ApplyInitialData(const std::vector<std::shared_ptr<DynamicTileData>>& dynamicTilesData,
                        const std::vector<std::shared_ptr<TokenData>>& tokens);
  void RemoveFunctionalTilesFromBoard();

  // --- steps ---
  // Shows a step and calls back once, `stepDelay` seconds after its end. With `instantNextStep`, the end of a capture doesn't wait for the
  // flight of the captured token.
  void PlayStep(std::shared_ptr<AStep> step, float stepPlayTime, float stepDelay, bool instantNextStep, Callback<void()> playStepComplete);
  // Waits `delay` seconds of game time and calls back.
  static Routine WaitDelay(float delay, Callback<void()> playStepComplete);
  // Called when the seat's token has captured another.
  void PlayerCaptured(LudoPlayer& player, int tokenId);
  void PlayerTokenFinished(LudoPlayer& player, int tokenId, bool captureToHome);
  // Each of these lets the item on a tile fly to the seat that took it.
  void HandleBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, BoardTileActionType stepType, int rewardValue);
  void HandleLBGameBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, int value);

  // --- closed homes, in matches in which a capture opens them ---
  // Shows a lock on the finish line of each closed home.
  void SetBoardView();
  // If the seat's home is open now, shows how its lock opens.
  void UpdateBoardViewForPlayer(LudoPlayer& player);

  // Null when there is no such seat.
  LudoPlayer* GetPlayerBySlotId(int slotIndex) const;

 protected:
  bool TakeRaceItem() override;

 private:
  // The place on the visible board; null when the board has no such place.
  TokenHolder* HolderAt(int positionId, ETokenHolderType tileType) const;
  BoardTile* TileAt(int positionId, ETokenHolderType tileType) const;
  void LayFunctionalTiles(const std::vector<std::shared_ptr<DynamicTileData>>& tiles);
  bool HasClosedHomes() const;

  void PlayCapture(const TokenCaptureStep& step, float stepPlayTime, bool instantNextStep, const Callback<void()>& complete);
  void PlayTileUse(const DynamicTileUseStep& step);
  void PlayTileAdd(const DynamicTileAddStep& step);
  void ShowExperience(LudoPlayer& player, Token& token, int value);

  std::string TokenActionKind(const LudoPlayer& player, const TokenMoveStep& step) const;
  void SendTokenMoveEvent(const LudoPlayer& player, const TokenMoveStep& step) const;
  void SendCaptureEvent(const LudoPlayer& attacker, const TokenCaptureStep& step) const;
  void SendRewardClaimedEvent(const LudoPlayer& player, std::string_view kind) const;

  IHostProvider& hostProvider;
  IOwnerProvider& ownerProvider;
  Ref<LudoBoard> ludoBoard;
};

}  // namespace ludo
