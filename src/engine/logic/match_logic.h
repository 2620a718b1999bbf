#pragma once

#include "engine/game_logic.h"
#include "engine/providers.h"
#include "engine/rules/ludo_game_logic_creator.h"

namespace ludo {

enum class RewardType;

struct TutorialTokenData;

// How big the board of a match is.
struct BoardShape {
  int partsCount = 4;
  int legTilesCount = 6;    // along one side of an arm
  int tokenSlotsCount = 4;  // in the yard of each part
};

// Applies the rules of one match: has them made, knows where the tokens begin, answers questions of the step generator and the seats about
// tiles, and works out what the seats earn. The match's state is in the room, not here. No visible board is needed: `LudoGameLogic` adds
// one. The providers must outlive the logic.
class MatchLogic : public GameLogic, public ITileInfoProvider, public MatchRules {
 public:
  // Experience in the tutorial and in the player's first match, whatever the configuration says.
  static constexpr int CaptureExp = 1, HomeExp = 1, FirstTrainingGameBoardRewardExp = 1;
  // The prize chest of the tutorial and of the first matches.
  static constexpr int ChestExp = 15, ChestTutorialExp = 5, ChestCoin = 1000, ChestGem = 0, FirstTrainingKeysCount = 1;
  static constexpr int FirstTrainingPenguinCount = 2, SecondAndThirdTrainingPenguinCount = 1;

  // `onStepsGeneratedHandler` applies generated steps to the room and publishes them.
  MatchLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
             IStepGenerator& networkGameStepGeneratorProvider, Callback<void(const Steps&)> onStepsGeneratedHandler,
             IPlayersProvider& playersProvider);

  // --- set-up ---
  // Makes the rules from the creator and the setup that `InitLogic` was given. These must be a LudoGameLogicCreator and a
  // LudoGameLogicSetup.
  void MakeRules(const BoardShape& boardShape);
  using GameLogic::StartGame;
  // Connects the logic to the room and its seats. Called each time that this device has entered the match's room.
  void StartMatch(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<Seat*> seats);
  void UpdatePlayers(std::vector<Seat*> seats) { allPlayers = std::move(seats); }

  // Where the tokens stand when the match begins, seat by seat. By some rules, the first tokens of each seat start on the track.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData();
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(int predeployedTokensCount);
  // The tokens on the places that the tutorial's script gives them.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(const DataList<TutorialTokenData>& scripted);

  // --- turns ---
  // Adds new functional tiles, if the rules say so. Called when the turn goes to this seat, by the device that has opened the turn, and no
  // other. A player who is just coming back would otherwise add tiles, too, and undo the steps that were made for them meanwhile.
  void TurnStart(int playerSlotIndex);
  // Asks the seat for its next move. `predefinedDiceValue` above 0 forces the die. If `clickableTokenId` is 0 or more, only that token can
  // be moved. Ids beyond the seat's last token start again at its first one.
  void DoNextMove(int playerSlotIndex, int predefinedDiceValue, int clickableTokenId);

  // --- rewards ---
  // Gives the seats what these steps earn. Call it before the steps are applied, while the tiles that they use are still on the board.
  void ClaimRewards(const Steps& steps);
  // The experience for one capture, and for one token that comes home.
  int CaptureExperience() const;
  int HomeExperience() const;
  // Finds out which places win which prizes. Called again once the room knows how many places win.
  void UpdatePrizedPlaceRewards();
  // The largest amount of this kind that a seat can get at once on the board.
  int MostOnBoard(RewardType type) const;
  // Gives the player the chest of this place, if the seat is theirs. Call it when the place is final.
  void AddPlayerPrizedPlace(Seat& seat, int prizedPlace);
  // The factor for all that this seat gets from the board. It depends on the seat's stake.
  int FeeCoefficient(const Seat& seat) const;

  // --- ITileInfoProvider ---
  PlayableTiles GetAvailableTilesToPlay() override;
  std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType tileType, int partIndexOffset) override;
  std::shared_ptr<TileData> GetResultTile(int playerSlotIndex, const TileData& tile, int diceValue) override;
  std::vector<std::shared_ptr<TileData>> GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                                                     ETokenHolderType resultTileType) override;
  ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) override;
  std::shared_ptr<TileData> GetConnectionTile(int playerSlotIndex) override;

  int DiceCount() const { return DiceInitializationRule ? DiceInitializationRule->DiceCount : 1; }
  const std::vector<Seat*>& AllPlayers() const { return allPlayers; }
  // The prizes by finishing place, from 1.
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& PrizedPlaceRewards() const { return prizedPlaceRewards; }
  bool IsTutorialOrFirstTrainingMatch() const;

 protected:
  // Null when there is no such seat.
  Seat* SeatAt(int slotIndex) const;
  bool IsOwned(const Seat& seat) const;
  // Called when the player takes an item of the weekly race from the board. Returns whether the item counts for the race.
  virtual bool TakeRaceItem() { return false; }

  IGameInfoProvider& gameInfoProvider;
  IPlayerStateProvider& playerStateProvider;

 private:
  int ClaimTile(const DynamicTileUseStep& step);
  int ClaimBoardReward(const Seat& seat, RewardType type);
  int ClaimLeaderboardReward(const Seat& seat);
  void GiveFinishReward(Seat& seat, int prizedPlace);

  IStepGenerator& networkGameStepGeneratorProvider;
  IPlayersProvider& playersProvider;
  Callback<void(const Steps&)> onStepsGeneratedHandler;
  // Null before the match starts.
  IRoomState* networkGameRoomState = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;

  BoardShape shape;
  bool isFirstMatch = false;                                           // the player has finished no match yet
  std::shared_ptr<GameboardRewardsData> gameboardRewardsData;          // null: no experience, board rewards or chests
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;  // null without a race
  std::vector<Seat*> allPlayers;                                       // in the controller's order
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> prizedPlaceRewards;
};

}  // namespace ludo
