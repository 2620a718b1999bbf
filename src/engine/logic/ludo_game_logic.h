#pragma once

#include "data/records/rooms.h"
#include "engine/game_logic.h"
#include "engine/providers.h"
#include "engine/rules/ludo_game_logic_creator.h"
#include "platform/loop/routine.h"
#include "platform/object/scene_object.h"

namespace ludo {

class BoardTile;
class LudoBoard;
class Token;
enum class RewardType;

struct TutorialTokenData;

// The logic of one match on one device: has the rules made, lays the published tokens and functional tiles on the board, plays every step
// back through the seats, answers what the step generator and the seats ask about tiles, and grants what is won on the way. The shared
// state is the room's; this holds none of it. The match controller makes one with `std::make_shared`, and a new one whenever it takes over
// the settings of a room. The providers must outlive it.
class LudoGameLogic : public GameLogic, public ITileInfoProvider {
 public:
  // Experience of the first matches, in which nothing goes by the configuration.
  static constexpr int CaptureExp = 1, HomeExp = 1, FirstTrainingGameBoardRewardExp = 1;
  // The prize chest of the tutorial and of the first matches.
  static constexpr int ChestExp = 15, ChestTutorialExp = 5, ChestCoin = 1000, ChestGem = 0, FirstTrainingKeysCount = 1;
  static constexpr int FirstTrainingPenguinCount = 2, SecondAndThirdTrainingPenguinCount = 1;
  // Seconds for which a capture of the tutorial leaves the homes locked.
  static constexpr float TutorialBoardUpdateAfterCaptureDelay = 3;

  // `onStepsGeneratedHandler` applies generated steps to the room and publishes them.
  LudoGameLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
                IStepGenerator& networkGameStepGeneratorProvider, IHostProvider& hostProvider, IOwnerProvider& ownerProvider,
                Callback<void(const Steps&)> onStepsGeneratedHandler, IPlayersProvider& playersProvider);

  // --- set-up ---
  // Has the rules made. The creator must be a LudoGameLogicCreator and the setup a LudoGameLogicSetup.
  void InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) override;
  using GameLogic::StartGame;
  // Binds the logic to the room and its seats and prepares the board. Comes with every start of a session.
  void StartGame(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<LudoPlayer*> ludoPlayers,
                 Callback<void()> whenEnded);
  void UpdatePlayers(std::vector<LudoPlayer*> ludoPlayers) { allPlayers = std::move(ludoPlayers); }

  // Where the tokens stand when the match begins, seat by seat: the first ones of each seat already on the way, if the rules say so.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData();
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(int predeployedTokensCount);
  // As the tutorial's script has them.
  std::vector<std::shared_ptr<TokenData>> GenerateTokensInitialData(const DataList<TutorialTokenData>& scripted);
  // Lays a published board on the one that is seen.
  void ApplyInitialData(const std::vector<std::shared_ptr<DynamicTileData>>& dynamicTilesData,
                        const std::vector<std::shared_ptr<TokenData>>& tokens);
  void RemoveFunctionalTilesFromBoard();

  // --- turns and steps ---
  // The turn has gone to this seat. Its device adds new functional tiles, if the rules say so.
  void TurnStart(int playerSlotIndex);
  // Has the seat decide. `predefinedDiceValue` above 0 forces the die; of `clickableTokenId` from 0, counted round the seat's tokens, only
  // that token can be moved.
  void DoNextMove(int playerSlotIndex, int predefinedDiceValue, int clickableTokenId);
  // Gives the seats what these steps earn them, before they are applied: a tile that is used is still there.
  void ClaimRewards(const Steps& steps);
  // Shows a step and calls back once, `stepDelay` seconds after its end. With `instantNextStep` a captured token flies on meanwhile.
  void PlayStep(std::shared_ptr<AStep> step, float stepPlayTime, float stepDelay, bool instantNextStep, Callback<void()> playStepComplete);
  // Waits so many seconds of game time and calls back.
  static Routine WaitDelay(float delay, Callback<void()> playStepComplete);

  // --- rewards ---
  // Finds out which places win what. Comes again when the room knows how many win.
  void UpdatePrizedPlaceRewards();
  // The most of this kind that the board gives at once.
  int MostOnBoard(RewardType type) const;
  // The seat has this place for good: gives the user its chest.
  void AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int prizedPlace);
  // The seat's token has captured another.
  void PlayerCaptured(LudoPlayer& player, int tokenId);
  void PlayerTokenFinished(LudoPlayer& player, int tokenId, bool captureToHome);
  // What lies on a tile flies to the seat that took it.
  void HandleBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, BoardTileActionType stepType, int rewardValue);
  void HandleLBGameBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, int value);

  // --- ITileInfoProvider ---
  PlayableTiles GetAvailableTilesToPlay() override;
  std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType tileType, int partIndexOffset) override;
  std::shared_ptr<TileData> GetResultTile(int playerSlotIndex, const TileData& tile, int diceValue) override;
  std::vector<std::shared_ptr<TileData>> GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type, int resultTilePositionId,
                                                     ETokenHolderType resultTileType) override;
  ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) override;
  std::shared_ptr<TileData> GetConnectionTile(int playerSlotIndex) override;

  // None when there is no such seat.
  LudoPlayer* GetPlayerBySlotId(int slotIndex) const;
  int DiceCount() const { return DiceInitializationRule ? DiceInitializationRule->DiceCount : 1; }
  const std::vector<LudoPlayer*>& AllPlayers() const { return allPlayers; }
  // By finishing place, from 1.
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& PrizedPlaceRewards() const { return prizedPlaceRewards; }
  bool IsTutorialOrFirstTrainingMatch() const;

  std::shared_ptr<ludo::PredeployedTokensRule> PredeployedTokensRule;
  std::shared_ptr<ludo::DiceInitializationRule> DiceInitializationRule;
  std::shared_ptr<ludo::RerollAfterSixRule> RerollAfterSixRule;
  std::shared_ptr<ludo::DiceAutorollRule> DiceAutorollRule;
  std::shared_ptr<ludo::FirstPlayerDeterminationRule> FirstPlayerDeterminationRule;
  std::shared_ptr<ludo::TurnPlayRule> TurnPlayRule;
  std::shared_ptr<ludo::GameFinishRule> GameFinishRule;
  std::shared_ptr<ludo::TokenPathDeterminationRule> TokenPathDeterminationRule;
  std::shared_ptr<ludo::CaptureRewardRule> CaptureRewardRule;
  std::shared_ptr<ludo::SafeSpotsRule> SafeSpotsRule;
  std::shared_ptr<ludo::ArrowsRule> ArrowsRule;
  std::shared_ptr<ludo::TileRespawnRule> TileRespawnRule;
  // In the order in which they lay their tiles.
  DataList<FunctionalTilesRule> FunctionalTilesRules;

 private:
  // The place on the board that is seen; none when the board has no such place.
  TokenHolder* HolderAt(int positionId, ETokenHolderType tileType) const;
  BoardTile* TileAt(int positionId, ETokenHolderType tileType) const;
  void AddFunctionalTiles(const std::vector<std::shared_ptr<DynamicTileData>>& tiles);
  bool IsOwned(const LudoPlayer& player) const;

  void PlayCapture(const TokenCaptureStep& step, float stepPlayTime, bool instantNextStep, const Callback<void()>& complete);
  void PlayTileUse(const DynamicTileUseStep& step);
  void PlayTileAdd(const DynamicTileAddStep& step);

  int FeeCoefficient(const LudoPlayer& player) const;
  int CaptureExperience() const;
  int HomeExperience() const;
  void ShowExperience(LudoPlayer& player, Token& token, int value);
  int ClaimTile(const DynamicTileUseStep& step);
  int ClaimBoardReward(const LudoPlayer& player, RewardType type);
  int ClaimLeaderboardReward(const LudoPlayer& player);
  void GiveFinishReward(LudoPlayer& ludoPlayer, int prizedPlace);

  std::string TokenActionKind(const LudoPlayer& player, const TokenMoveStep& step) const;
  void SendTokenMoveEvent(const LudoPlayer& player, const TokenMoveStep& step) const;
  void SendCaptureEvent(const LudoPlayer& attacker, const TokenCaptureStep& step) const;
  void SendRewardClaimedEvent(const LudoPlayer& player, std::string_view kind) const;

  IGameInfoProvider& gameInfoProvider;
  IPlayerStateProvider& playerStateProvider;
  IStepGenerator& networkGameStepGeneratorProvider;
  IHostProvider& hostProvider;
  IOwnerProvider& ownerProvider;
  IPlayersProvider& playersProvider;
  Callback<void(const Steps&)> onStepsGeneratedHandler;
  // None before the game starts.
  IRoomState* networkGameRoomState = nullptr;
  IRoomActionsHandler* roomActionsHandler = nullptr;

  Ref<LudoBoard> ludoBoard;
  std::shared_ptr<GameboardRewardsData> gameboardRewardsData;          // none: such a match gives nothing on the way
  std::shared_ptr<LeaderboardObjectiveData> leaderboardObjectiveData;  // none without a race
  std::vector<LudoPlayer*> allPlayers;                                 // in the controller's order
  OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>> prizedPlaceRewards;
};

}  // namespace ludo
