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

// The rules of one match at work: has them made, knows where the tokens begin, answers what the step generator and the seats ask about
// tiles, and tells what seats earn. The shared state is the room's; this holds none of it. It needs no board that can be seen:
// `LudoGameLogic` adds that. The providers must outlive it.
class MatchLogic : public GameLogic, public ITileInfoProvider, public MatchRules {
 public:
  // Experience of the first matches, in which nothing goes by the configuration.
  static constexpr int CaptureExp = 1, HomeExp = 1, FirstTrainingGameBoardRewardExp = 1;
  // The prize chest of the tutorial and of the first matches.
  static constexpr int ChestExp = 15, ChestTutorialExp = 5, ChestCoin = 1000, ChestGem = 0, FirstTrainingKeysCount = 1;
  static constexpr int FirstTrainingPenguinCount = 2, SecondAndThirdTrainingPenguinCount = 1;

  // `onStepsGeneratedHandler` applies generated steps to the room and publishes them.
  MatchLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
             IStepGenerator& networkGameStepGeneratorProvider, Callback<void(const Steps&)> onStepsGeneratedHandler,
             IPlayersProvider& playersProvider);

  // --- set-up ---
  // Has the rules made. The creator must be a LudoGameLogicCreator and the setup a LudoGameLogicSetup.
  void MakeRules(const BoardShape& boardShape);
  using GameLogic::StartGame;
  // Binds the logic to the room and its seats. Comes with every start of a session.
  void StartMatch(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<Seat*> seats);
  void UpdatePlayers(std::vector<Seat*> seats) { allPlayers = std::move(seats); }

  // Where the tokens stand when the match begins, seat by seat: the first ones of each seat already on the way, if the rules say so.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData();
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(int predeployedTokensCount);
  // As the tutorial's script has them.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(const DataList<TutorialTokenData>& scripted);

  // --- turns ---
  // The turn has gone to this seat. Its device adds new functional tiles, if the rules say so.
  void TurnStart(int playerSlotIndex);
  // Has the seat decide. `predefinedDiceValue` above 0 forces the die; of `clickableTokenId` from 0, counted round the seat's tokens, only
  // that token can be moved.
  void DoNextMove(int playerSlotIndex, int predefinedDiceValue, int clickableTokenId);

  // --- rewards ---
  // Gives the seats what these steps earn them, before they are applied: a tile that is used is still there.
  void ClaimRewards(const Steps& steps);
  // Of one capture, and of one token that comes home.
  int CaptureExperience() const;
  int HomeExperience() const;
  // Finds out which places win what. Comes again when the room knows how many win.
  void UpdatePrizedPlaceRewards();
  // The most of this kind that the board gives at once.
  int MostOnBoard(RewardType type) const;
  // The seat has this place for good: gives the user its chest.
  void AddPlayerPrizedPlace(Seat& seat, int prizedPlace);
  // What everything from the board counts for this seat, by its stake.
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
  // By finishing place, from 1.
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& PrizedPlaceRewards() const { return prizedPlaceRewards; }
  bool IsTutorialOrFirstTrainingMatch() const;

 protected:
  // None when there is no such seat.
  Seat* SeatAt(int slotIndex) const;
  bool IsOwned(const Seat& seat) const;
  // The user takes an item of the race from the board. Whether it counts.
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
  // None before the match starts.
  IRoomState* networkGameRoomState = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;

  BoardShape shape;
  bool isFirstMatch = false;                                           // of the player, who has finished none before
  std::shared_ptr<GameboardRewardsData> gameboardRewardsData;          // none: such a match gives nothing on the way
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;  // none without a race
  std::vector<Seat*> allPlayers;                                       // in the controller's order
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> prizedPlaceRewards;
};

}  // namespace ludo
