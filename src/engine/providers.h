#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/state/steps.h"
#include "platform/base/callback.h"
#include "platform/base/ordered_map.h"

namespace ludo {

class AGameplayEvent;
class LudoNetworkPlayer;
class Seat;
struct AIActionDelayData;
struct PlayerData;
struct PlayerIsReadyEventData;
struct PrizedPlaceRewardData;
enum class ELudoMoveType;
enum class ETokenHolderType : uint8_t;
enum class ETokenMoveCause;
enum class ETokenMoveType;
enum class PlayerModeType;
enum class RewardType;

// The small interfaces through which the parts of a match know each other. The match controller implements most of them; the room, the
// step generator, the game logic and the seats hold only the ones they need, so that each can be tested alone.

// The tiles of the board on which a die can be played, with the values that may be spent from each.
using PlayableTiles = OrderedMap<std::shared_ptr<TileData>, std::vector<int>>;

// Who sits at the board.
class IPlayersProvider {
 public:
  virtual ~IPlayersProvider() = default;
  // The seat of this slot; null when it has none.
  virtual Seat* GetPlayerBySlotIndex(int slotIndex) = 0;
  // All seats, in the order of their creation.
  virtual std::vector<Seat*> GetPlayers() = 0;
  // The seats whose steps this device generates.
  virtual std::vector<Seat*> GetOwnedPlayers() = 0;
};

// What the room knows of the seats. The returned records are the room's own, and the generator and the logic edit them in place.
class IPlayerStateProvider {
 public:
  virtual ~IPlayerStateProvider() = default;
  virtual int GetPlayerInHomeTokensCount(int playerSlotIndex) = 0;
  virtual bool GetPlayerIsLeftStatus(int actorNumber) = 0;
  virtual bool GetPlayerIsVerifiedStatus(int actorNumber) = 0;
  virtual bool GetPlayerIsActiveStatus(int actorNumber) = 0;
  virtual bool GetTurnIsActive(int actorNumber) = 0;
  virtual std::shared_ptr<PlayerStaticData> GetPlayerStatic(int playerSlotIndex) = 0;
  virtual std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int playerSlotIndex) = 0;
  virtual std::shared_ptr<TokenData> GetPlayerToken(int playerSlotIndex, int tokenId) = 0;
  virtual std::shared_ptr<TokenData> GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) = 0;
  virtual std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int playerSlotIndex) = 0;
  virtual std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int playerSlotIndex) = 0;
  virtual std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int playerSlotIndex) = 0;
  // Tokens of the other seats that are not in their yard.
  virtual std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int playerSlotIndex) = 0;
  virtual void LogPlayersRubberBanding() = 0;
};

// The user's own seat.
class IOwnerProvider {
 public:
  virtual ~IOwnerProvider() = default;
  virtual int GetOwnerSlotIndex() = 0;
  // The local player in the room; null outside a room.
  virtual std::shared_ptr<LudoNetworkPlayer> GetOwnerNetworkPlayer() = 0;
};

// What kind of match this is and how far it has come.
class IGameInfoProvider {
 public:
  virtual ~IGameInfoProvider() = default;
  virtual bool GameIsStarted() = 0;
  virtual bool IsGameStepPlaying() = 0;
  // How many seconds of the time for the present decision are already over. 0 if this device has seen the decision begin, or no other
  // player is waiting.
  virtual float GetMissedDecisionTime() = 0;
  // The prizes by finishing place.
  virtual const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() = 0;
  virtual std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool isFirstAction) = 0;
  virtual bool IsSimpleBoard() = 0;
  virtual bool IsTutorialMatch() = 0;
  virtual bool IsTrainingMatch() = 0;
  virtual bool IsPlayWithBotsMatch() = 0;
  virtual bool IsPlayWithFriendsMatch() = 0;
  virtual bool ShowLeaderBoardRewards() = 0;
  // "friends", "local", "bots" or "normal", as analytics names it.
  virtual std::string GetRoomConnectionType() = 0;
};

// What the room needs to know from its own device.
class IRoomLocalState {
 public:
  virtual ~IRoomLocalState() = default;
  virtual std::string GetLocalPlayerUserId() = 0;
  virtual std::shared_ptr<PlayerData> GenerateRandomBotData(int index) = 0;
  virtual bool IsLocalPlayerSlotIndexSet() = 0;
  // Whether this seat has brought home as many tokens as the rules want.
  virtual bool HasFinished(int slotIndex) = 0;
};

// Takes the steps that the generator has made.
class IStepHandler {
 public:
  virtual ~IStepHandler() = default;
  // Applies generated steps to the room and publishes them to all devices.
  virtual void SynchronizeGeneratedSteps(const Steps& steps) = 0;
};

// What the room tells the match. The room calls these functions while it writes or receives a property, and the match may write further
// properties inside the call.
class IRoomEventListener {
 public:
  virtual ~IRoomEventListener() = default;
  virtual void RoomInitialized() = 0;
  virtual void BoardInitialized() = 0;
  virtual void BoardInitializedWithPredeployedTokens(bool needToBeUpdated) = 0;
  virtual void LocalPlayerInitialized() = 0;
  virtual void GameStarted(bool gameIsAlreadyStarted) = 0;
  virtual void GameFinished(bool shouldSkipViewsAlreadyShown) = 0;
  virtual void CountdownTimersUpdated(float gameStartTimer, float addBotTimer, float timersUpdateFrequency) = 0;
  virtual void WaitUntilPlayersConnect() = 0;
  virtual void PlayersStaticsUpdated() = 0;
  virtual void PlayersDynamicsUpdated() = 0;
  virtual void PlayerIsReadyInRoom(const PlayerIsReadyEventData& player) = 0;
  virtual void PlayerLeftTheRoom(int playerSlotIndex) = 0;
  virtual void StartAddingBots(bool instant) = 0;
  virtual void TurnHolderChanged() = 0;
  virtual void NewStepsReceived(const Steps& steps) = 0;
  virtual void RoomPropertyUpdated() = 0;
};

// Reads the shared match state.
class IRoomState {
 public:
  virtual ~IRoomState() = default;
  // The room's own record, which callers edit in place; null before the first turn.
  virtual std::shared_ptr<TurnHolderPlayerData> GetTurnHolder() = 0;
  virtual int GetGameRound() = 0;
  virtual PlayerModeType GetPlayerMode() = 0;
  // The slots of all taken seats that still play, in ascending order.
  virtual std::vector<int> GetActivePlayersSlotsIndices() = 0;
  virtual std::vector<std::shared_ptr<TokenData>> GetTokensInTile(int tilePositionId, ETokenHolderType tileType) = 0;
  virtual const std::vector<int>& GetRemainingDynamicTiles() = 0;
  virtual std::vector<std::shared_ptr<TokenData>> GetAllTokens() = 0;
  // Every token, then every functional tile.
  virtual std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() = 0;
  virtual std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() = 0;
  virtual std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType type) = 0;
  virtual int GetBotsCount() = 0;
  virtual int GetPrizedPlaceCount() = 0;
  virtual bool IsRubberBandingEnabled() = 0;
  virtual int GetGameCaptureCount() = 0;
};

// Changes the shared match state, and publishes the changes to all devices.
class IRoomActionsHandler {
 public:
  virtual ~IRoomActionsHandler() = default;
  virtual int64_t GenerateNextStepId() = 0;
  virtual void UpdateTurnHolder() = 0;
  virtual void UpdateTokens() = 0;
  virtual void UpdatePlayerDynamic() = 0;
  // Doubles the price of the seat's next reroll and publishes the changes that `roll` makes, both or neither. Calls `onBought` once the
  // service has accepted them. If the connection breaks before that, `onBought` is never called.
  virtual void BuyReroll(int playerSlotIndex, const Callback<void()>& roll, Callback<void()> onBought) = 0;
  virtual void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles) = 0;
  virtual void UpdateRemainingDynamicTiles(std::vector<int> remainingDynamicTiles) = 0;
  // `bagType` is empty for a reward that came without a bag.
  virtual void AddPlayerReward(int playerSlotIndex, RewardType type, int value, std::optional<RewardType> bagType) = 0;
};

// Tile and path questions, answered by the game logic.
class ITileInfoProvider {
 public:
  virtual ~ITileInfoProvider() = default;
  // The tiles on which the turn holder's tokens stand, each with the unspent dice that a token there may play.
  virtual PlayableTiles GetAvailableTilesToPlay() = 0;
  virtual std::shared_ptr<TileData> GetTileById(int positionId, ETokenHolderType tileType, int partIndexOffset) = 0;
  virtual std::shared_ptr<TileData> GetResultTile(int playerSlotIndex, const TileData& tile, int diceValue) = 0;
  // The tiles that a token passes on this move. The last one is the destination.
  virtual std::vector<std::shared_ptr<TileData>> GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type,
                                                             int resultTilePositionId, ETokenHolderType resultTileType) = 0;
  virtual ELudoMoveType GetMoveType(int rollDiceCount, int unspentDiceCount) = 0;
  // The tile before the seat's start tile.
  virtual std::shared_ptr<TileData> GetConnectionTile(int playerSlotIndex) = 0;
};

// Whether the dice help or hinder a seat. That depends on its score, compared with the best score of the other seats.
class IRubberBandingInfoProvider {
 public:
  virtual ~IRubberBandingInfoProvider() = default;
  virtual bool RubberBandingLogicActive(int playerSlotIndex) = 0;
  virtual bool ReverseRubberBandingLogicActive(int playerSlotIndex) = 0;
  virtual bool ShouldRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) = 0;
  virtual bool ShouldReverseRubberBandingBeUsed(int playerSlotIndex, int diceRollNumber, int playerScore, int opponentsMaxScore) = 0;
  virtual bool CheckRubberBandingEnabledForPlayer(int playerSlotIndex, int playerScore, int opponentsMaxScore) = 0;
  virtual bool CheckReverseRubberBandingEnabledForPlayer(int playerSlotIndex, int playerScore, int opponentsMaxScore) = 0;
  virtual int GetRubberBandingDisableRoundNumber() = 0;
};

// Makes the steps of the turn holder. Every list must be applied and published before the next one is asked for, because the generator
// reads the present state of the room.
class IStepGenerator {
 public:
  virtual ~IStepGenerator() = default;
  // `predefinedValue` above 0 forces the die.
  virtual Steps GenerateRollDiceStep(float stepPlayDelay, int actionNumber, int diceRollNumber, int predefinedValue, bool rerolled) = 0;
  // The move and what follows from it: captures, functional tiles, the end of the game.
  virtual Steps GenerateTokenMoveStepForChosenToken(float stepPlayDelay, int chosenTokenId, int chosenDiceValue, const TileData& resultTile,
                                                    ETokenMoveType moveType, ETokenMoveCause moveCause) = 0;
  virtual Steps GenerateDynamicTileAddSteps(const std::vector<std::shared_ptr<DynamicTileData>>& usedDynamicTiles,
                                            const std::vector<std::shared_ptr<BaseTileData>>& blockedTiles) = 0;
  // One roll or one move, as the rules engine decides. Negative delays stand for the defaults.
  virtual Steps GenerateOneStep(ELudoMoveType& resultType, int actionNumber, int diceRollNumber, int predefinedDiceValue, float minDelay,
                                float maxDelay, float reactionDelay) = 0;
  virtual std::shared_ptr<TokenMoveData> ChooseTokenToMove(const PlayableTiles& availableTilesToPlay) = 0;
  virtual void GetScores(int playerSlotIndex, int& playerScore, int& opponentsMaxScore) = 0;
  virtual IRubberBandingInfoProvider& GetRubberBandingInfoProvider() = 0;
  // Captures and home entries that the unspent dice would allow.
  virtual std::vector<std::shared_ptr<AGameplayEvent>> CalculatePossibleGamePlayEvents() = 0;
};

// Decides a seat's next move, either by a person's taps or automatically.
class IPlayerController {
 public:
  virtual ~IPlayerController() = default;
  // Calls `onComplete` once with the generated steps. An empty list ends the turn.
  virtual void DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int predefinedDiceValue, int clickableTokenId, float minDelay,
                          float maxDelay) = 0;
  virtual bool IsAutomatic() const { return true; }
  // Whether a person is being asked for a decision now.
  virtual bool IsDeciding() const { return false; }
  // Takes back the choice that the player was offered.
  virtual void ResetActiveActions() {}
};

}  // namespace ludo
