#pragma once

#include "game/seats/seat_stage.h"
#include "match/logic/ludo_game_logic.h"

namespace ludo {

enum class RewardType;

// SeatStage with a real match logic. The logic makes the rules, lays the board out, and plays the generated steps one by one, with the
// pauses of a real match. The room also keeps functional tiles, and records claimed rewards.
class LogicStage : public SeatStage, public IOwnerProvider {
 public:
  LogicStage();

  // Makes the rules from `setup` and starts the game, as for a new match in this scene.
  void Start();
  // Makes a step on this device and plays it.
  void Make(std::shared_ptr<AStep> step);
  // Plays one step to its end and tells how long that took.
  double Play(std::shared_ptr<AStep> step, float delay = 0, bool instantNextStep = false);
  // The tokens that are not in their yards, as "0/1 Normal 14, ...": first by what the board shows, then by what the room contains.
  std::string OnBoard();
  std::string InRoom();
  BoardTile& Tile(int id) { return dynamic_cast<BoardTile&>(Holder(OnTrack, id)); }

  std::shared_ptr<LudoGameLogicCreator> creator = std::make_shared<LudoGameLogicCreator>();
  std::shared_ptr<GameboardRewardsData> rewards = std::make_shared<GameboardRewardsData>();
  std::shared_ptr<LudoGameLogic> logic;
  std::vector<int> ownedSlots{0, 1, 2, 3};  // the seats that this device plays
  std::vector<std::string> claims;          // "0 Exp 10", followed by " bag" if the reward comes in a bag
  std::vector<std::shared_ptr<DynamicTileData>> tiles;
  std::vector<int> remainingTiles = std::vector<int>(7, 3);
  int prizedPlaces = 1;

  std::vector<ludo::Seat*> GetOwnedPlayers() override;
  int GetOwnerSlotIndex() override { return 0; }
  std::shared_ptr<LudoNetworkPlayer> GetOwnerNetworkPlayer() override { return nullptr; }
  bool ShowLeaderBoardRewards() override { return true; }
  int GetPrizedPlaceCount() override { return prizedPlaces; }
  void AddPlayerReward(int slot, RewardType type, int value, std::optional<RewardType> bagType) override;
  std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() override;
  std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() override { return tiles; }
  std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType type) override;
  void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> changed) override { tiles = std::move(changed); }
  const std::vector<int>& GetRemainingDynamicTiles() override { return remainingTiles; }
  void UpdateRemainingDynamicTiles(std::vector<int> remaining) override { remainingTiles = std::move(remaining); }
  void PlayerCaptured(LudoPlayer& player, int tokenId) override { logic->PlayerCaptured(player, tokenId); }
  void PlayerTokenFinished(LudoPlayer& player, int tokenId, bool captureToHome) override {
    logic->PlayerTokenFinished(player, tokenId, captureToHome);
  }
  void SynchronizeGeneratedSteps(const Steps& steps) override;

 private:
  void PlayNext();

  Steps queue;
  bool isPlaying = false;
};

}  // namespace ludo
