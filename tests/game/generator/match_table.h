#pragma once

#include <gtest/gtest.h>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "engine/generator/game_step_generator.h"
#include "engine/rules/functional_tile_kinds.h"
#include "game/generator/room_in_memory.h"
#include "platform/loop/engine.h"

namespace ludo {

// Four seats at a board of 52 track tiles, with the real rules and generator, and a room that exists only in memory. As in a real room,
// publishing replaces the old records by new ones. A token's place is given by the steps that it has taken on its seat's way: 0 is the
// yard, 1 the start tile, 52 to 56 the finish column, and 57 the home.
class MatchTable : public testing::Test, public IPlayersProvider, public RoomInMemory {
 public:
  MatchTable();

  // Makes the rules again. Must be called after a change of the settings below.
  void Begin();
  // An empty board, every token in its yard.
  void Clear();
  void Put(int slot, int tokenId, int steps);
  // Puts a token on the tile that the seat `way` reaches after so many steps.
  void PutOnWayOf(int way, int steps, int slot, int tokenId);
  void PutTile(int slot, int steps, BoardTileActionType type, int value = 0);
  std::shared_ptr<TileData> Tile(int slot, int steps) const;
  int StepsOf(int slot, int tokenId);
  // Gives the turn to this seat, which still has these rolls, and `dice` to play.
  void Turn(int slot, const std::vector<int>& dice = {}, const std::vector<DiceType>& rolls = {});
  Steps Move(int tokenId, int die);
  // Describes steps, as "move 0 to 12, capture 1/0, use Rocket, add SilverDice, throw 6 6, end". Places are given in steps on the moving
  // seat's way.
  std::string Text(const Steps& steps);
  // The remaining rolls and the unused dice: "After6 AfterHome | 6 3".
  std::string Owed();

  Engine engine{std::make_shared<VirtualClock>()};
  DataManager& data = *DataManager::Instance();
  ConfigData& config = *data.configData;
  std::shared_ptr<LudoGameLogicSetup> setup = std::make_shared<LudoGameLogicSetup>();
  std::shared_ptr<RubberBandingConfig> deactivation = std::make_shared<RubberBandingConfig>();
  bool isTraining = false;
  std::vector<std::shared_ptr<PlayerStaticData>> seats;
  int round = 10;

  std::shared_ptr<DiceInitializationRule> diceRule;
  std::shared_ptr<TurnPlayRule> turnRule;
  GameStepGenerator generator;

  // IPlayersProvider
  Seat* GetPlayerBySlotIndex(int) override { return nullptr; }
  std::vector<Seat*> GetPlayers() override { return {}; }
  std::vector<Seat*> GetOwnedPlayers() override { return {}; }
  // IPlayerStateProvider
  bool GetPlayerIsLeftStatus(int) override { return false; }
  bool GetPlayerIsActiveStatus(int) override { return true; }
  bool GetTurnIsActive(int) override { return true; }
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int slot) override { return seats.at(static_cast<size_t>(slot)); }
  // IGameInfoProvider
  bool IsGameStepPlaying() override { return false; }
  bool IsTrainingMatch() override { return isTraining; }
  bool IsPlayWithBotsMatch() override { return false; }
  std::string GetRoomConnectionType() override { return "local"; }
  // IRoomState
  int GetGameRound() override { return round; }
  std::vector<int> GetActivePlayersSlotsIndices() override;
  bool IsRubberBandingEnabled() override;
  int GetGameCaptureCount() override;
  // IRoomActionsHandler
  void UpdateTurnHolder() override;
  void UpdateTokens() override;
  void UpdatePlayerDynamic() override;
  // ITileInfoProvider
  ELudoMoveType GetMoveType(int rolls, int dice) override { return turnRule->GetMoveType(rolls, dice); }
};

}  // namespace ludo
