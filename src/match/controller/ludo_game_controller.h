#pragma once

#include "data/records/bots.h"
#include "data/records/features.h"
#include "data/records/look_records.h"
#include "data/records/player_data.h"
#include "engine/ludo_match.h"
#include "match/board/ludo_board.h"
#include "match/controller/game_controller.h"
#include "match/controller/match_analytics.h"
#include "match/providers.h"
#include "match/seats/ludo_player.h"
#include "platform/loop/task.h"
#include "services/util/util.h"

namespace ludo {

class BoardBackdrop;
class BoardChestIconShow;
class Camera;
class LudoBoard;
class LudoChatManager;
class LudoGameLogic;
class LudoNetworkGameManager;
class LudoNetworkGameRoom;
class MatchBots;
class MatchChat;
class MatchConnection;
class MatchEnd;
class MatchPlayback;
class MatchTutorial;
enum class EGameType;
struct GameBoardData;
struct LudoGameStartData;
struct MultiplayerMatchStartData;
struct VersusAIMatchStartData;

// How far the match room is set up.
enum class ENetworkGameInitializationState {
  NotInitialized,
  InitializingRoom,
  InitializingPlayer,
  InitializingBoard,
  InitializingGameStartCountdownTimer,
  RunningGameStartCountdownTimer,
  Initialized
};

// The controller of a match: puts the scene together, sets up the room that its `MatchConnection` has entered, and drives the turns of the
// seats that this device plays. Room, rules, generator, seats and display know only the small interfaces that it implements. Its work is
// spread over files by subject: ludo_game_controller_turns.cpp, ..._room.cpp, ..._start.cpp and so on. The way into the room and out, the
// playing of steps, the chat, the bots, the tutorial and the end are objects of their own.
class LudoGameController : public GameController,
                           public LudoMatch,
                           public IOwnerProvider,
                           public IHostProvider,
                           public IGameInfoProvider,
                           public IRoomLocalState,
                           public IPlayerActionsHandler,
                           public IRoomEventListener {
 public:
  static constexpr int ShortBoardLegTileCount = Util::ShortBoardLegTileCount;
  // Seconds, unless the name says otherwise.
  static constexpr float OwnerTokensAccentDelayTrainingMatches = 0.2F, ShowBoardChestDelay = 2.5F;
  static constexpr float ShakeCameraDuration = 0.5F;
  static constexpr float FairDecisionTime = 5;       // for a player who comes back when their time is nearly over
  static constexpr double LongestWaitForMaker = 60;  // of a friends' room, before another player may start the match
  static constexpr int ShakeCameraVibrato = 20, ShakeCameraRandomness = 0;
  static constexpr bool ShakeCameraFadeOut = true, ShakeCameraModeHarmonic = true;

  // --- set in the scene ---
  Ref<LudoChatManager> ludoChatManager;
  Ref<SceneObject> boardPath, boardPathShort;  // the tutorial's drawing of a token's way; both begin hidden
  Ref<BoardChestIconShow> boardChest;
  Ref<BoardBackdrop> background;

  Vec2 ShakeCameraStrength{0.5F, 0};

  LudoGameController();
  ~LudoGameController() override;

  // --- the kind of match ---
  bool IsTutorialGame() const;
  bool IsTrainingGame() const;
  bool IsPlayWithBots() const;
  bool IsPlayWithFriends() const;
  // Whether no other device takes part, so that the room exists only on this one.
  bool IsOffline() const { return IsTutorialGame() || IsTrainingGame() || IsLocalMultiplayer() || IsPlayWithBots(); }

  // Returns the match's `tableId`, and makes it first if the match has none.
  const std::string& NameTable() const;

  // --- its room, rules and data; null when there is none, or it is of another kind ---
  static std::shared_ptr<LudoNetworkGameRoom> CurrentRoom();
  static std::shared_ptr<LudoNetworkGameManager> NetworkGameManager();
  std::shared_ptr<TurnHolderPlayerData> TurnHolder() const;
  ludo::LudoGameLogic* LudoGameLogic() const;
  std::shared_ptr<ludo::LudoGameStartData> LudoGameStartData() const;
  std::shared_ptr<ludo::MultiplayerMatchStartData> MultiplayerMatchStartData() const;
  std::shared_ptr<ludo::VersusAIMatchStartData> VersusAIMatchStartData() const;
  std::vector<LudoPlayer*> LudoPlayers() const;
  LudoPlayer* GetPlayerBySlotIndex(int slotIndex) override { return static_cast<LudoPlayer*>(LudoMatch::GetPlayerBySlotIndex(slotIndex)); }
  int GetOwnerSlotIndex() override;
  bool IsGameStarted() const;
  bool IsGameFinished() const;
  bool IsMasterClient() const;
  bool HasGoals() const { return !IsTutorialGame() && !goals.empty(); }
  bool BoardIsShort() const { return boardIsShort; }
  int HostIndex() const { return hostIndex; }
  LudoPlayer* OwnerPlayer() const { return ownerPlayer; }
  LudoPlayer* ActivePlayer() const { return activePlayer; }

  std::string GetRoomConnectionType() override;
  std::shared_ptr<LudoNetworkPlayer> GetOwnerNetworkPlayer() override;
  MatchConnection& Connection() const { return *connection; }
  MatchChat& Chat() const { return *chat; }
  MatchEnd& End() const { return *end; }
  MatchTutorial& Tutorial() const { return *tutorial; }
  MatchAnalytics& Analytics() { return analytics; }

  // --- for its connection ---
  // Takes over the settings of a room that others have set up.
  void UpdateGameDataAndReinitialize(EGameType gameType);
  // Forgets the state of the match, which is then read anew from the room.
  void ResetGameState();
  // Forgets how far the room was set up. Called before the device enters another room.
  void ForgetRoomSetup() { NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized; }
  // Whether the player has a seat in the room. Only the master gives out seats, so without a master the player waits.
  bool HasSeat() const { return NetworkGameInitializationState > ENetworkGameInitializationState::InitializingPlayer; }
  // Whether the match has begun, also while its room is out of reach.
  bool HasBegun() const { return hasBegun || IsGameStarted(); }
  void MultiplayerSessionStart();
  void MultiplayerSessionHostChanged();
  void ExitGame(const std::string& sceneName, bool returnToLobby) override;
  void HideBanner();
  void UpdateWaitForPlayersDialog();
  void HideWaitForPlayersDialog();

  // Called when this device was away or asleep. From then on, the room's time tells how long the present decision has been open.
  void NoteAbsence();

  // --- for its playback ---
  // Shows which seat has the next turn, before the device that plays this seat has opened the turn.
  void SetNextPlayerTurnView();

  // How many seats the scene makes for this many players. With three players, one quarter of the board stays empty, but each player sees
  // the empty quarter at another place. So the scene makes a seat for every quarter.
  int SeatsCountFor(int playersCount) const;

  // --- what is shown ---
  void ShakeCamera();
  // Shows the chest that the players can win, in the middle of the board.
  void ShowBoardChest(bool isAnimationPlaying);
  void ShowGameInfoContainer();
  bool HideGameInfoConatiner();

  void OnStart() override;
  void OnDestroy() override;

 private:
  bool IsGameType(EGameType type) const;
  bool GetActivePlayerIsOwner() const;
  bool IsLocalMultiplayer() const;
  Camera* MainCamera() const;

  // --- composition ---
  void InitializeComponents() override;
  void InitStartData() override;
  void InitBoard() override;
  void InitGameLogic() override;
  void InitCameraSize() override;
  void InitPlayers() override;
  void InitUI() override;
  void InitBackrgoundSize() override;
  // The quarter of the board that belongs to the seat at this index of `Players`.
  int GetUserSlotIndex(int index) const;
  // On shared places, puts seats with taller tokens behind seats with smaller ones, so that no small token is hidden.
  void UpdateTokenOverlapIndexes();

  // --- the start of the session in a room ---
  bool UpdateGameData(LudoNetworkGameRoom& room, EGameType gameType);

  // --- setting the room up ---
  void CreateMultiplayerGameState();
  void CreateNetworkPlayerState();
  void SetNetworkPlayerState();
  void SetupPlayerSlots();
  void CreateMultiplayerBoardState();
  void SetMultiplayerBoardState();
  void CreateMultiplayerGameStartCountdownTimer();
  void SaveLastPlaySetup();
  void OwnerStartedTheGame(bool readyToStart);
  void LayBoardForFriends();
  void UpdateGameLogicPlayers();
  void GameStartCountdownIsFinished(bool gameIsAlreadyStarted);

  // --- turns ---
  void ShowPlaces();
  bool HasEverybodyPlace() const;
  void SetTurnHolderTurnView();
  bool IsTurnHolderOnwerAndStillPlaying() const;
  // For how many seconds the present decision has been open.
  double DecisionAge() const;

  // Gives the player the race's points for the items that they have taken in this match. Each item in the room's list counts only once.
  void CountRacePoints();

  // --- the end of the match ---
  void RemovePrice();
  void IncreaseNumberOfGamesPlayed();
  void IncreaseNumberOfGamesPlayedWithBots();
  void IncreaseNumberOfGamesPlayedWithFriends(bool gameIsAlreadyStarted);
  void StoreLastPlayWithFriendsRoomName();

  void ClearBoardAndUI();
  void LogGameRounds();
  void ShowPlayersWinToggle();

  // --- accents, goals, banner, friends ---
  void AccentBoardElements();
  void HighlightBoardChest(float delay);
  void ShowBoardChestWithAnimation() { ShowBoardChest(true); }
  void HideBoardChest();
  void InitializeGoals();
  void UpdateGoals();
  void InitializeAds();
  void ShowBanner();
  void OnBannerLoadedHandler();
  void WatchForMaker(const LudoPlayer& maker);
  Task<> AwaitMaker();
  bool IsMakerMissed() const;
  void ShowWaitForPlayersDialog(const std::string& roomName, Callback<void(bool)> okButtonHandler);

  // --- LudoMatch ---
  std::shared_ptr<LudoNetworkGameRoom> MatchRoom() const override { return CurrentRoom(); }
  MatchLogic* Logic() const override;
  bool CanGoOn() const override;
  void OnRaceItemTaken() override;
  bool IsLeavingOthers() const override;
  std::vector<Seat*> GetPlayers() override;
  bool GetTurnIsActive(int actorNumber) override;
  void LogPlayersRubberBanding() override;

  // --- IOwnerProvider, IHostProvider ---
  int GetHostIndex() override { return hostIndex; }

  // --- IGameInfoProvider ---
  bool GameIsStarted() override { return IsGameStarted(); }
  bool IsGameStepPlaying() override;
  float GetMissedDecisionTime() override;
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override;
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool isFirstAction) override;
  bool IsSimpleBoard() override { return isSimpleBoard; }
  bool IsTutorialMatch() override { return IsTutorialGame(); }
  bool IsTrainingMatch() override { return IsTrainingGame(); }
  bool IsPlayWithBotsMatch() override { return IsPlayWithBots(); }
  bool IsPlayWithFriendsMatch() override { return IsPlayWithFriends(); }
  bool ShowLeaderBoardRewards() override { return showLeaderBoardRewards; }

  // --- IRoomLocalState ---
  std::string GetLocalPlayerUserId() override;
  std::shared_ptr<PlayerData> GenerateRandomBotData(int index) override;
  bool IsLocalPlayerSlotIndexSet() override;
  bool HasFinished(int slotIndex) override { return HasTokensHome(slotIndex); }

  // --- IPlayerActionsHandler ---
  void PlayerTurnStarted(LudoPlayer& ludoPlayer) override;
  void PlayerCaptured(LudoPlayer& ludoPlayer, int tokenId) override;
  void PlayerTokenFinished(LudoPlayer& ludoPlayer, int tokenId, bool captureToHome) override;
  void AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int place) override;
  void SetLastPlayerTurnEnded() override;
  void OwnerPlayerExitTheGame() override;
  void CaptureEnd() override;

  // --- IRoomEventListener ---
  void RoomInitialized() override;
  void BoardInitialized() override;
  void BoardInitializedWithPredeployedTokens(bool needToBeUpdated) override;
  void LocalPlayerInitialized() override;
  void GameStarted(bool gameIsAlreadyStarted) override;
  void GameFinished(bool shouldSkipViewsAlreadyShown) override;
  void CountdownTimersUpdated(float gameStartTimer, float addBotTimer, float timersUpdateFrequency) override;
  void WaitUntilPlayersConnect() override;
  void PlayersStaticsUpdated() override;
  void PlayersDynamicsUpdated() override;
  void PlayerIsReadyInRoom(const PlayerIsReadyEventData& player) override;
  void PlayerLeftTheRoom(int playerSlotIndex) override;
  void StartAddingBots(bool instant) override;
  void TurnHolderChanged() override;
  void NewStepsReceived(const Steps& steps) override;
  void RoomPropertyUpdated() override;

  // Reads the seats' colours from the configuration. The board's first quarter gets the colour of `firstSlot`.
  void UpdateColors(int firstSlot);

  void BeginFreshMatch(const LudoNetworkGameRoom& room);
  void GoOnWithTurn(LudoNetworkGameRoom& room, bool gameIsAlreadyStarted);
  void InitializeSeat(LudoPlayer& seat, const PlayerStaticData& record, LudoNetworkGameRoom& room);
  std::vector<std::shared_ptr<DynamicTileData>> GenerateFunctionalTiles(const std::vector<std::shared_ptr<TokenData>>& tokens);
  void LayBoard();
  Routine RunGameStartCountdown(float gameStartTimer, float addBotTimer, float timersUpdateFrequency);
  void PutTokensRight();

  Ref<MatchConnection> connection;
  Ref<MatchPlayback> playback;
  Ref<MatchChat> chat;
  Ref<MatchEnd> end;
  Ref<MatchBots> bots;
  Ref<MatchTutorial> tutorial;
  MatchAnalytics analytics{*this};

  // --- board and view ---
  Ref<LudoBoard> ludoBoard;
  BoardSettingsPtr ludoBoardSettings;
  std::shared_ptr<GameBoardData> gameBoardData;  // of the current city; can be none
  bool boardIsShort = false;
  bool knowsRoomsRules = true;  // whether this version can play by the room's rules
  float uiScaleFactor = 1;
  DataList<PlayerColorAssets> PlayersColorAssets;
  DataList<SimpleColorPalette> SimpleBoardColors;
  int hostIndex = 0;
  int seatsCount = 0;  // number of seats that were made for this scene

  // --- the match engine ---
  // Keeps all rooms and rules of this scene alive, because a motion may still use one that has been replaced.
  std::vector<std::shared_ptr<const void>> inUse;
  RoutineHandle countdownRoutine;
  LudoPlayer *ownerPlayer = nullptr, *activePlayer = nullptr;  // both point into `Players`
  ENetworkGameInitializationState NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized;

  double makerAwaySince = 0;  // since when the player who made the friends' room has been away; 0: they are here

  // --- the present decision, when this device was away ---
  bool hasMissedDecisionBegin = false;
  int64_t fairDecision = 0;  // `AskedAt` of the decision for which the user got more time
  double fairUntil = 0;      // when that extra time ends, by the unscaled clock

  // --- the state of the match ---
  bool bannersIsShowing = false, showLeaderBoardRewards = false;
  bool hasBegun = false;  // stays true until the scene ends
  std::vector<std::shared_ptr<GameModeGoalData>> goals;
};

}  // namespace ludo
