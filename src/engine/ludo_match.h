#pragma once

#include <memory>
#include <vector>

#include "engine/providers.h"

namespace ludo {

class GameStepGenerator;
class LudoNetworkGameRoom;
class MatchLogic;

// A match as one device takes part in it. One device drives each seat: its owner's, or the master's for bots and for people who are away.
// It opens the seat's turn and generates steps; every device, this one included, gets them from the room and shows them. When none is left,
// the turn goes on from the state that the steps have led to.
//
// Whatever a step does to the match is in the room together with the step, so that no device is needed to see it happen. That is also why
// all of this plays without a screen; `LudoGameController` adds one.
class LudoMatch : public IPlayersProvider, public IPlayerStateProvider, public IStepHandler {
 public:
  // None when there is none.
  virtual std::shared_ptr<LudoNetworkGameRoom> MatchRoom() const = 0;
  virtual MatchLogic* Logic() const = 0;

  // Opens the next turn if it is this device's to open, and asks the seat for its move.
  void DoNextMoveIfPossible(bool playerLeft, int leftPlayerSlotIndex);
  // Whether this device drives the seat.
  bool OwnsSeat(int slotIndex);
  // Whether the seat has brought home as many tokens as the rules want.
  bool HasTokensHome(int slotIndex);

  // --- IPlayersProvider ---
  Seat* GetPlayerBySlotIndex(int slotIndex) override;
  std::vector<Seat*> GetOwnedPlayers() override;

  // --- IPlayerStateProvider ---
  int GetPlayerInHomeTokensCount(int playerSlotIndex) override;
  bool GetPlayerIsLeftStatus(int actorNumber) override;
  bool GetPlayerIsVerifiedStatus(int actorNumber) override;
  bool GetPlayerIsActiveStatus(int actorNumber) override;
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int playerSlotIndex) override;
  std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int playerSlotIndex) override;
  std::shared_ptr<TokenData> GetPlayerToken(int playerSlotIndex, int tokenId) override;
  std::shared_ptr<TokenData> GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int playerSlotIndex) override;
  void LogPlayersRubberBanding() override {}

  // --- IStepHandler ---
  void SynchronizeGeneratedSteps(const Steps& steps) override;

 protected:
  LudoMatch();
  ~LudoMatch() override;

  // Whether turns go on by themselves just now.
  virtual bool CanGoOn() const { return true; }
  // The match is over for this device's player, who leaves the others to themselves.
  virtual bool IsLeavingOthers() const { return false; }
  // A seat of this device's has taken an item of the race, but the room has yet to agree.
  virtual void OnRaceItemTaken() {}
  // Who has brought the tokens home gets the place together with the last step, or, when the device that made the step is gone by then,
  // from whichever drives the seat next.
  void GivePlaces();

  std::shared_ptr<GameStepGenerator> gameStepGenerator;
};

}  // namespace ludo
