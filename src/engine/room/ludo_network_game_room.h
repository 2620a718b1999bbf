#pragma once

#include <deque>

#include "engine/providers.h"
#include "engine/room/ludo_network_player.h"
#include "engine/room/offline_properties.h"
#include "engine/room/player_is_ready_event_data.h"
#include "net/rooms/network_game_room.h"

namespace ludo {

struct PlayerData;
enum class ETokenHolderType : uint8_t;
enum class PlayerModeType;
enum class RewardType;

// The settings of a match. The device of its first player writes them into the new room.
struct MatchRoomSettings {
  bool hasPreDeployedTokens = false;
  int boardPartsCount = 0;  // seats that the board has
  PlayerModeType playerMode{};
  EGameType gameType{};
  std::string gameRuleId, gameModeId, gameRoomId;
  int prizedPlaceCount = 0;
  float timersUpdateFrequency = 0, gameStartTimer = 0, addBotTimer = 0;  // seconds
  std::vector<int> remainingDynamicTiles;                                // by BoardTileActionType; -1: not counted
  bool tutorialMatch = false;
  bool hideGameStartTimer = false;  // no other player can come: the match starts at once
};

// The state of a match that all devices in its room share: settings, seats, tokens, tiles, turn and steps. Each is a property of the
// service's room, so a device that comes later gets the same. Offline the same properties lie in a table that can be stored.
//
// To change a record, change it in place and then publish it. Publishing reads the property back at once, and online that replaces the old
// records by new ones (the turn holder is always replaced). So fetch records again after each publication. The room also calls its listener
// before the publication returns, and the listener may write further properties. Arrays are compared by identity: to publish a changed
// array, pass a new one.
//
// Several devices can change the seats at the same moment: one player comes, another leaves, a third finishes. So each change names the
// state from which it was made, and the service accepts only a change of the present state. A device that was slower reads the new state
// and makes its change again. The start of a match is such a change too, so it happens once, with the seats that all players see. A place
// and the end of a match are shown only when the service has agreed, because what follows from them can't be taken back.
class LudoNetworkGameRoom : public ANetworkGameRoom, public IRoomState, public IRoomActionsHandler {
 public:
  static constexpr int FirstPlayerActorNumber = 1;  // the player who created the room

  LudoNetworkGameRoom(std::string roomName, const NetworkRoomOptions& options, NetworkGameEventHandler networkGameEventHandler,
                      bool isOffline, int emptyRoomLiveTime, float botInitializationBuffer);

  // --- the shared state ---
  bool Initialized() const { return state.initialized; }
  bool BoardInitialized() const { return state.boardInitialized; }
  bool GameStarted() const { return state.gameStarted; }
  bool GameFinished() const { return state.gameFinished; }
  bool TutorialMatch() const { return state.tutorialMatch; }
  bool HasPreDeployedTokens() const { return state.hasPreDeployedTokens; }
  bool IsRandomRoom() const { return state.isRandomRoom; }
  int FirstPlayerSlot() const { return state.firstPlayerSlot; }
  int GameRound() const { return state.gameRound; }
  int PlayerModeId() const { return state.playerModeId; }
  int GameTypeId() const { return state.gameTypeId; }  // -1 before the room is initialised
  const std::string& GameRuleId() const { return state.gameRuleId; }
  const std::string& GameModeId() const { return state.gameModeId; }
  const std::string& GameRoomId() const { return state.gameRoomId; }
  float TimersUpdateFrequency() const { return state.timersUpdateFrequency; }
  float GameStartTimer() const { return state.gameStartTimer; }
  float AddBotTimer() const { return state.addBotTimer; }
  int PrizedPlaceCount() const { return state.prizedPlaceCount; }
  int BoardPartsCount() const { return state.boardPartsCount; }
  int64_t NextStepId() const { return state.nextStepId; }
  // By slot; null for an empty seat.
  const RecordArray<PlayerStaticData>& PlayersStatics() const { return state.playersStatics; }
  const RecordArray<PlayerDynamicData>& PlayersDynamics() const { return state.playersDynamics; }
  const RecordArray<TokenData>& Tokens() const { return state.tokens; }
  const RecordArray<DynamicTileData>& DynamicTiles() const { return state.dynamicTiles; }
  const RecordArray<PlayerClaimedData>& PlayerClaimes() const { return state.playerClaimes; }
  const RecordArray<AStep>& UnplayedSteps() const { return state.unplayedSteps; }

  // --- IRoomState ---
  std::shared_ptr<TurnHolderPlayerData> GetTurnHolder() override { return state.turnHolder; }
  int GetGameRound() override { return state.gameRound; }
  PlayerModeType GetPlayerMode() override { return static_cast<PlayerModeType>(state.playerModeId); }
  std::vector<int> GetActivePlayersSlotsIndices() override;
  std::vector<std::shared_ptr<TokenData>> GetTokensInTile(int tilePositionId, ETokenHolderType tileType) override;
  const std::vector<int>& GetRemainingDynamicTiles() override { return state.remainingDynamicTiles; }
  std::vector<std::shared_ptr<TokenData>> GetAllTokens() override { return *state.tokens; }
  std::vector<std::shared_ptr<BaseTileData>> GetAllBusyTiles() override;
  std::vector<std::shared_ptr<DynamicTileData>> GetAllDynamicTiles() override { return *state.dynamicTiles; }
  std::vector<std::shared_ptr<DynamicTileData>> GetDynamicTilesByType(BoardTileActionType type) override;
  int GetBotsCount() override;
  int GetPrizedPlaceCount() override;
  bool IsRubberBandingEnabled() override;
  int GetGameCaptureCount() override;

  // --- tokens of the seats, in the order of `Tokens` ---
  std::shared_ptr<TokenData> GetPlayerToken(int playerSlotIndex, int tokenId) const;
  std::shared_ptr<TokenData> GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) const;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int playerSlotIndex) const;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int playerSlotIndex) const;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int playerSlotIndex) const;
  // Tokens of the other seats that are not in their yard.
  std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int playerSlotIndex) const;

  // --- IRoomActionsHandler ---
  int64_t GenerateNextStepId() override;
  void UpdateTurnHolder() override;
  void UpdateTokens() override;
  void UpdatePlayerDynamic() override;
  void BuyReroll(int playerSlotIndex, const Callback<void()>& roll, Callback<void()> onBought) override;
  void UpdateDynamicTiles(std::vector<std::shared_ptr<DynamicTileData>> dynamicTiles) override;
  void UpdateRemainingDynamicTiles(std::vector<int> remainingDynamicTiles) override;
  void AddPlayerReward(int playerSlotIndex, RewardType type, int value, std::optional<RewardType> bagType) override;

  // Publishes this record as the turn holder, unless it is the turn holder already.
  void AddTurnHolder(const std::shared_ptr<TurnHolderPlayerData>& turnHolderPlayerData);
  void IncreaseGameRound();
  // Sends steps to all devices, this one included.
  void AddSteps(Steps steps);
  // All changes that `write` makes reach the service and the other devices together or not at all. Changes of seats are the exception: they
  // are sent before the others.
  void WriteTogether(const Callback<void()>& write);
  // Calls back when the service has accepted all that this device has written so far. Without a connection, `then` is never called.
  void WhenTaken(Callback<void()> then);

  // --- set-up ---
  void InitializeEventListener(IOwnerProvider& ownerProvider, IRoomLocalState& networkGameRoomLocalState,
                               IRoomEventListener& networkGameRoomEventListener);
  void InitializeGame(const MatchRoomSettings& settings);
  // Announces this device's player to the other devices. The master device then gives the player a seat.
  void InitializeLocalPlayer(const PlayerIsReadyEventData& player);
  // Seats a player, in place of a bot when no seat is free. The game starts when this fills the last seat. False when the player already
  // has a seat, or no seat is left.
  bool InitializeNewPlayer(const PlayerIsReadyEventData& player);
  // Gives a free seat to a bot with this profile, or with a random one. False when no seat was free; further calls would fail too.
  bool InitializeNewBot(const MaybeText& equippedDiceId, const MaybeText& equippedTokenId, int goldenDiceCount, int rerollPrice,
                        float botDiceWeightModifier, int botPersonality, std::shared_ptr<PlayerData> predefinedBot = nullptr);
  void InitializeBoard(std::vector<std::shared_ptr<TokenData>> tokensData, std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData);
  void InitializeBoardWithPredeployedTokens(bool hasPredeployedTokens, std::vector<std::shared_ptr<TokenData>> tokensData,
                                            std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData);
  // Publishes the countdowns, in seconds left. They never rise: when several devices publish them, the lowest counts.
  void SyncGameStartCountdownTimer(float gameStartTimerValue, float addBotTimerValue);
  // Starts the match in a friends' room that has more than one player. `layBoard` is called before, and again if another player has taken a
  // seat meanwhile.
  void StartGame(Callback<void()> layBoard = nullptr);
  // Closes the room to new players.
  void HideRoom();
  void RemoveFromLobbyList() { HideRoom(); }

  // --- seats ---
  bool IsLocalPlayerReady(std::string_view userId) const;  // whether this user has a seat
  // All slots of this room, in the order in which they are given to players.
  std::vector<int> Slots() const { return SlotOrder(MaxPlayers()); }
  bool SlotsAreFull() const { return GetAllPlayersCount() >= MaxPlayers(); }
  int GetAllPlayersCount() const;
  int GetRealPlayersCount() const;  // without bots
  bool IsPlayWithFriends() const;
  bool IsPlayWithBots() const;
  // Whether all players in the room have come back to a match that they had left.
  bool GameIsRecreated() const;
  int GetSlotIndexOfPlayer(int actorNumber) const;  // -1 without a seat
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int slotIndex) const;
  std::shared_ptr<PlayerStaticData> GetPlayerStaticByActorNumber(int actorNumber) const;
  std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int slotIndex) const;
  std::vector<std::shared_ptr<PlayerClaimedData>> GetPlayerClaimedData(int slotIndex) const;

  // --- turns, places, leaving, the end ---
  // The place that the service has accepted, or -1. The seat's record may already show a place for which this device is still asking the
  // service.
  int GetAgreedPlace(int slotIndex) const;
  // Call this when the service doesn't answer. From then on, the places in this device's records count.
  void StopWaitingForPlaces();
  // The seat that has the next turn, or -1 when no seat plays any more. The latter can happen shortly before the match counts as finished.
  int GetNextTurnHolderSlotIndex();
  // Gives the seat its place. Called when its tokens are home.
  void AddFinishedPlayer(int playerSlotIndex);
  // Called when this device's player quits a match that has started.
  void LeftGame(int actorNumber);
  // Called when another player has entered the room, and when another player has left or lost the connection.
  void PlayerJoined(int actorNumber);
  void PlayerLeftHandler(int actorNumber);
  // Called on a device that enters the room after the start of the match.
  void RestoreStateAndCheckGameFinished();
  // Whether a player has left the room for good. A player who is only away has not.
  bool PlayerLeftTheGame(int actorNumber) const override;
  bool IsOwnerLeft() const { return PlayerLeftTheGame(FirstPlayerActorNumber); }
  void VerifyOwnerPlayer(int playerSlotIndex);
  bool IsPlayerVerified(int actorNumber) const;
  void RemovePlayerTokens(int playerSlotIndex);

  // --- offline ---
  // The present table of an offline room, cheap to take after every change. Hand it to the preferences as it is:
  // `PreferenceManager::SetLastMatchState(room.OfflineCustomProperties())`. Its operator() makes the table that is stored.
  const OfflineProperties& OfflineCustomProperties() const { return offlineCustomProperties; }
  // Continues from a stored table; without one, nothing changes. If the table can't be read, this logs an error and the match starts anew.
  void RestoreOfflineRoom(const std::optional<RoomProperties>& table);

  bool SetCustomProperties(const PropertyTable& changes) override;
  void HandleEventRecived(int actorNumber, const NetworkEventData& eventData) override;

 protected:
  void InternalCacheProperties(const PropertyTable& changes) override;

 private:
  using Property = ECustomRoomProperties;
  // The state that all devices share. Every device begins with these values, so a value that is equal to them needn't be sent.
  struct State {
    explicit State(int maxPlayers);

    bool initialized = false, boardInitialized = false, gameStarted = false, gameFinished = false;
    bool tutorialMatch = false, hasPreDeployedTokens = false, isRandomRoom = true;
    uint8_t firstPlayerSlot = 0, playerModeId = 0, prizedPlaceCount = 0, boardPartsCount = 0;
    int gameRound = 0, gameTypeId = -1;
    std::string gameRuleId, gameModeId, gameRoomId;
    float timersUpdateFrequency = -1, gameStartTimer = -1, addBotTimer = -1;
    int64_t nextStepId = 0;
    std::vector<int> remainingDynamicTiles;  // always one for each BoardTileActionType
    RecordArray<PlayerStaticData> playersStatics;
    RecordArray<PlayerDynamicData> playersDynamics;
    RecordArray<TokenData> tokens;
    RecordArray<DynamicTileData> dynamicTiles;
    RecordArray<PlayerClaimedData> playerClaimes;
    RecordArray<AStep> unplayedSteps;
    std::shared_ptr<TurnHolderPlayerData> turnHolder;
  };

  struct SeatsChange {
    std::function<bool()> make;  // makes the change on the present seats; false when there is nothing to change
    Callback<void()> onConfirmed{};
    PropertyTable others{};  // properties that change together with the seats or not at all
    bool startsGame = false;
    int64_t version = 0;        // of the seats after this change
    std::vector<int> places{};  // after this change, by slot
  };

  // Writing.
  template <class T>
  void Set(T State::*field, Property property, std::type_identity_t<T> value) {
    if (state.*field == value) return;
    state.*field = std::move(value);
    Publish(property, state.*field);
  }
  template <class T>
  void SetArray(RecordArray<T> State::*field, Property property, std::type_identity_t<RecordArray<T>> array);
  void SetGameStartTimer(float seconds);
  void Publish(Property property, const Scalar& value);
  void PublishLongText(Property property, std::string text);
  void PublishTurnHolder(const TurnHolderPlayerData& record);
  void SetCustomPropertiesOffline(Property property, const Scalar& value);

  // Reading.
  void InternalCachePropertiesOffline(Property property, const Scalar& value);
  void Store(Property property, const Scalar& value);
  void TellOf(Property property);
  void ReadGameStartTimer(float seconds);
  void ReadTurnHolder(const Scalar& value);
  template <class... Parameters, class... Args>
  void Raise(void (IRoomEventListener::*call)(Parameters...), Args&&... args) {
    if (IRoomEventListener* listener = eventListener.Get()) (listener->*call)(std::forward<Args>(args)...);
  }

  // Seats.
  bool ChangeSeats(std::function<bool()> make, Callback<void()> onConfirmed = nullptr, PropertyTable others = {});
  void SendSeats(SeatsChange change);
  // Tells the service who takes part in the match, if this device is the master.
  void NamePlayers();
  std::string NumbersOfPlayers() const;
  // Runs `write` and returns the properties that it would have sent.
  PropertyTable Collect(const Callback<void()>& write);
  std::optional<SeatsChange> TakeConfirmedSeatsChange(const PropertyTable& changes);
  void RemakeSeatsChanges();
  void RememberSeats();
  int64_t VersionAfter(int64_t version) const;
  std::vector<int> SlotOrder(int seatsCount) const;
  bool TakeSeat(const PlayerStaticData& player, int goldenDiceCount, int rerollPrice);
  void RemoveLeftPlayers();
  bool CanStart() const;
  bool IsStarting() const;  // whether the service has been asked to start the match
  void CheckGameStarted();
  void Start(Callback<void()> layBoard = nullptr);
  uint8_t DrawFirstPlayerSlot() const;

  // Places.
  std::vector<std::shared_ptr<PlayerDynamicData>> GetActivePlayers() const;
  std::vector<int> GetPlaces() const;
  int GetNextPlace(bool minValue) const;
  bool SettleLastPlayer();
  void RefuseUnearnedPlaces(const std::vector<int>& placesBefore, int writer);
  void GiveLastPlace(int actorNumber);
  void SettleLeftPlayers();
  void CheckGameFinished(bool callGameFinishAnyway);

  friend class LudoNetworkGameManager;
  State state;
  int64_t seatsVersion = 0;
  std::deque<SeatsChange> unconfirmedSeatsChanges;
  int64_t lastReceipt = 0;
  std::deque<std::pair<int64_t, Callback<void()>>> awaitedReceipts;
  std::vector<int> agreedPlaces;                     // by slot; not used offline
  PropertyTable* collected = nullptr;                // while this is set, changes are collected there, not sent one by one
  std::vector<PlayerDynamicData> publishedDynamics;  // as last published, by slot, to see what was changed in place since
  int emptyRoomLiveTime;
  float botInitializationBuffer;
  OfflineProperties offlineCustomProperties;
  Ref<IOwnerProvider> ownerProvider;
  Ref<IRoomLocalState> localState;
  Ref<IRoomEventListener> eventListener;
};

}  // namespace ludo
