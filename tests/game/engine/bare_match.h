#pragma once

#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/match_logic.h"
#include "engine/ludo_match.h"
#include "engine/seats/seat.h"
#include "game/room/match_room_fixture.h"

namespace ludo {

// A whole match of bots without a scene: the room, the rules, the generator, the seats, and the loop that asks them for the next move.
// Nothing is drawn, so a match takes only a few milliseconds.
class BareMatch : public TestMatch, public LudoMatch, public IGameInfoProvider {
 public:
  // Must be called before the room is entered.
  void MakeRules(std::shared_ptr<LudoGameLogicSetup> setup, int playersCount);
  // False when it doesn't end.
  bool PlayToEnd();
  // "0 has 2 at home and place 1, ...".
  std::string Standing();
  int TokensToWin() const { return logic->GameFinishRule->GetLeftTokensCountToWin(4, 0); }

  std::vector<std::shared_ptr<Seat>> seats;
  std::vector<Steps> received;  // the lists of steps, as they were published
  std::shared_ptr<MatchLogic> logic;

  // --- LudoMatch ---
  std::shared_ptr<LudoNetworkGameRoom> MatchRoom() const override { return Manager().Room(); }
  MatchLogic* Logic() const override { return logic.get(); }
  std::vector<Seat*> GetPlayers() override;
  bool GetTurnIsActive(int) override { return false; }
  bool HasFinished(int slotIndex) override { return HasTokensHome(slotIndex); }

  // --- called by the room ---
  void LocalPlayerInitialized() override;
  void GameStarted(bool isAlreadyStarted) override;
  void PlayersDynamicsUpdated() override;
  void NewStepsReceived(const Steps& steps) override;

  // --- IGameInfoProvider ---
  bool GameIsStarted() override { return Room().GameStarted(); }
  bool IsGameStepPlaying() override { return false; }
  float GetMissedDecisionTime() override { return 0; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override { return logic->PrizedPlaceRewards(); }
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool) override { return nullptr; }
  bool IsSimpleBoard() override { return false; }
  bool IsTutorialMatch() override { return false; }
  bool IsTrainingMatch() override { return false; }
  bool IsPlayWithBotsMatch() override { return false; }
  bool IsPlayWithFriendsMatch() override { return false; }
  bool ShowLeaderBoardRewards() override { return false; }
  std::string GetRoomConnectionType() override { return "local"; }

 private:
  bool HasBegun() const { return !seats.empty() && seats.front()->IsInitialized; }
};

}  // namespace ludo
