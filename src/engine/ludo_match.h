#pragma once

#include <memory>
#include <vector>

#include "engine/providers.h"

namespace ludo {

class GameStepGenerator;
class LudoNetworkGameRoom;
class MatchLogic;

// A match as one device takes part in it. Each seat is driven by one device: a player's seat by their own, the seats of bots and of players
// who are away by the room's master device. The driving device opens the seat's turn and generates its steps. All devices, the driving one
// included, get the steps from the room and show them. When all steps are shown, the turn goes on from the new state.
//
// The driving device writes each step to the room together with all that the step changes. So the match goes on even if no device shows the
// step, and whole matches can be played without a screen. `LudoGameController` adds the screen.
class LudoMatch : public IPlayersProvider, public IPlayerStateProvider, public IStepHandler {
 public:
  // Null while this device is in no match room.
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

  // Whether the next move may be asked for now. The tutorial can hold it back.
  virtual bool CanGoOn() const { return true; }
  // Whether the match is over for this device's player, who is leaving it.
  virtual bool IsLeavingOthers() const { return false; }
  // Called when a seat of this device has taken an item of the race. The service has not accepted the step yet.
  virtual void OnRaceItemTaken() {}
  // Gives each finished seat that this device drives its place. Usually that happens right after the seat's last step. If the device that
  // made this step is gone, the next device that drives the seat does it later.
  void GivePlaces();

  std::shared_ptr<GameStepGenerator> gameStepGenerator;
};

}  // namespace ludo
