#pragma once

#include "data/data_manager.h"
#include "data/records/match_start.h"
#include "engine/generator/game_step_generator.h"
#include "game/board/board_stage.h"
#include "game/generator/room_in_memory.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hud/game_view_controller.h"
#include "platform/outside/analytics.h"
#include "tutorial/object_pointer.h"

namespace ludo {

enum class EBotPersonalityType;

extern const ETokenHolderType OnTrack;

// A match around real seats, with the real board, panels, rules and generator. Its room exists only in memory, and applies and plays steps
// as soon as they are generated. Seat 0 is the user's; the test controls the others.
class SeatStage : public BoardStage,
                  public IPlayersProvider,
                  public RoomInMemory,
                  public IPlayerActionsHandler,
                  public IHostProvider,
                  public IChatProvider,
                  public IStepHandler {
 public:
  explicit SeatStage(bool hasTwoDice = false, StageOptions options = {});

  LudoPlayer& Seat(int slot) { return *players.at(static_cast<size_t>(slot)); }
  void Fill(int slot, EPlayerType type);
  // Puts a token both on the board and into the room.
  void Place(int slot, int tokenId, ETokenHolderType type, int id);
  // Gives the turn to this seat. It has already rolled `dice`, or still has to roll.
  void BeginTurn(int slot, const std::vector<int>& dice = {});
  void AskForMove(int diceValue = 0) { Seat(turnHolder->PlayerSlotIndex).DoNextMove(diceValue, -1, false); }
  void TapToken(int slot, int tokenId);
  bool IsOffered(int slot, int tokenId);
  // "throw 6 5, move 0 by 6, capture 1/0, end".
  std::string Published();

  // Settings for tests.
  bool isWithBots = false, goesOn = true;  // `goesOn`: whether the match asks for the next move by itself
  bool isTraining = false;
  int hostIndex = 0;  // the board is turned by so many quarters
  std::vector<int> leftActors, awayActors;
  std::shared_ptr<LocalAnalytics> analytics = std::make_shared<LocalAnalytics>();
  std::vector<std::string> happened;  // the calls that the seats have made to the match

  std::shared_ptr<LudoGameLogicSetup> setup = std::make_shared<LudoGameLogicSetup>();
  std::vector<std::shared_ptr<LudoPlayer>> players;
  std::shared_ptr<GameFinishRule> finishRule = std::make_shared<GameFinishRule>();
  TurnPlayEachRoll turnRule;
  GameStepGenerator generator;
  Steps published;

  // --- the match, as the seats know it ---
  LudoPlayer* GetPlayerBySlotIndex(int slot) override {
    return static_cast<size_t>(slot) < players.size() ? players[static_cast<size_t>(slot)].get() : nullptr;
  }
  std::vector<ludo::Seat*> GetPlayers() override;
  std::vector<ludo::Seat*> GetOwnedPlayers() override { return GetPlayers(); }
  bool GetPlayerIsLeftStatus(int actor) override { return std::count(leftActors.begin(), leftActors.end(), actor) > 0; }
  bool GetPlayerIsActiveStatus(int actor) override { return std::count(awayActors.begin(), awayActors.end(), actor) == 0; }
  bool GetTurnIsActive(int actor) override { return activePlayer && activePlayer->ActorNumber == actor; }
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int) override { return nullptr; }

  void PlayerTurnStarted(LudoPlayer& player) override { activePlayer = &player; }
  void PlayerCaptured(LudoPlayer&, int) override { happened.push_back("captured"); }
  void PlayerTokenFinished(LudoPlayer&, int, bool) override { happened.push_back("token home"); }
  void AddPlayerPrizedPlace(LudoPlayer&, int) override { happened.push_back("prize"); }
  void SetLastPlayerTurnEnded() override;
  void OwnerPlayerExitTheGame() override { happened.push_back("exit"); }
  void CaptureEnd() override {}

  bool IsGameStepPlaying() override { return playingStep != nullptr; }
  bool IsTrainingMatch() override { return isTraining; }
  bool IsPlayWithBotsMatch() override { return isWithBots; }
  std::string GetRoomConnectionType() override { return "normal"; }
  int GetHostIndex() override { return hostIndex; }
  void SendChatMessage(std::string, std::string, EBotPersonalityType, std::string, std::string, ChatMessageType) override {}

  int GetGameRound() override { return 10; }
  std::vector<int> GetActivePlayersSlotsIndices() override { return {0, 1, 2, 3}; }
  bool IsRubberBandingEnabled() override { return false; }
  int GetGameCaptureCount() override { return 0; }

  void UpdateTurnHolder() override {}
  void UpdateTokens() override {}
  void UpdatePlayerDynamic() override {}

  void SynchronizeGeneratedSteps(const Steps& steps) override;

  ELudoMoveType GetMoveType(int rolls, int dice) override { return turnRule.GetMoveType(rolls, dice); }

 private:
  void PlayNext();

  LudoPlayer* activePlayer = nullptr;
  std::shared_ptr<AStep> playingStep;
  Steps waiting;
};

}  // namespace ludo
