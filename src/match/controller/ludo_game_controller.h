#pragma once

#include <deque>

#include "core/managers/tutorial_providers.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/util/timer.h"
#include "data/records/bots.h"
#include "data/records/features.h"
#include "data/records/look_records.h"
#include "data/records/player_data.h"
#include "engine/providers.h"
#include "match/board/ludo_board.h"
#include "match/controller/game_controller.h"
#include "platform/loop/task.h"
#include "platform/realtime/rooms_enums.h"

namespace ludo {

struct AnalyticsParameterData;
class BoardBackdrop;
class BoardChestIconShow;
class Camera;
class GameStepGenerator;
class Image;
class LudoBoard;
class LudoChatManager;
class LudoGameLogic;
class LudoNetworkGameManager;
class LudoNetworkGameRoom;
class NetworkGameRunner;
class RectTransform;
enum class ENetworkChatConnectionStatus : int32_t;
struct ConfigData;
struct GameBoardData;
struct LudoGameStartData;
struct MultiplayerMatchStartData;
struct NetworkGameArgs;
struct RewardData;
struct TutorialFunctionalTileData;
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

// The controller of a match: puts the scene together, enters a room, has it set up, drives the turns of the seats that this device plays,
// and plays the steps that everybody gets, one after the other. Room, rules, generator, seats and display know it only by the small
// interfaces it implements. Its work is spread over files by subject: ludo_game_controller_turns.cpp, ..._room.cpp, ..._start.cpp and so
// on.
class LudoGameController : public GameController,
                           public IPlayersProvider,
                           public IPlayerStateProvider,
                           public IOwnerProvider,
                           public IHostProvider,
                           public IGameInfoProvider,
                           public IRoomLocalState,
                           public IPlayerActionsHandler,
                           public IStepHandler,
                           public IRoomEventListener,
                           public ITutorialCommonFunctionalityProvider,
                           public ITutorialGameFunctionalityProvider {
 public:
  static constexpr char Zero = '0';  // fills up the region in the names of friends' rooms
  static constexpr const char* OfflineRoomName = "offline_room";
  // What strangers must have in common to meet in a room.
  static constexpr const char *GroupNameKey = "group_name", *PlayerModeKey = "player_mode", *GameModeKey = "game_mode",
                              *GameVersionKey = "game_version";
  static constexpr int ShortBoardLegTileCount = 4;
  // Seconds, unless the name says otherwise.
  static constexpr float StepPlayTime = 1.0F, StepDelay = 0.5F, SilverDiceStepDelay = 0.8F, AnalyticsTimersFrequency = 1.0F,
                         LongestStepPlayDelay = 30.0F, GameFinishDelay = 1.0F, OwnerTokensAccentDelayTrainingMatches = 0.2F,
                         ShowBoardChestDelay = 2.5F;
  static constexpr int ReconnectionWaitTimeInMilliseconds = 1000;
  static constexpr int FriendsRoomLifeInMilliseconds = 300000;  // once everybody has left it
  static constexpr int BotDelayFactor = 3;
  static constexpr float ShakeCameraDuration = 0.5F;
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
  bool IsTutorialGame() const { return IsGameType(EGameType::Tutorial); }
  bool IsTrainingGame() const { return IsGameType(EGameType::Training); }
  bool IsLocalMultiplayer() const { return IsGameType(EGameType::MultiplayerLocal); }
  bool IsPlayWithBots() const { return IsGameType(EGameType::VersusAI); }
  bool IsPlayWithFriends() const { return IsGameType(EGameType::MultiplayerWithFriends); }
  // The player is on the way back to the lobby.
  bool IsLeaving() const { return isLeaving; }
  // Nobody else takes part: the room lives on this device.
  bool IsOffline() const { return IsTutorialGame() || IsTrainingGame() || IsLocalMultiplayer() || IsPlayWithBots(); }

  // --- what it stands on; none when there is none, or one of another kind ---
  std::shared_ptr<LudoNetworkGameRoom> CurrentRoom() const;
  std::shared_ptr<LudoNetworkGameManager> NetworkGameManager() const;
  std::shared_ptr<TurnHolderPlayerData> TurnHolder() const;
  ludo::LudoGameLogic* LudoGameLogic() const;
  std::shared_ptr<ludo::LudoGameStartData> LudoGameStartData() const;
  std::shared_ptr<ludo::MultiplayerMatchStartData> MultiplayerMatchStartData() const;
  std::shared_ptr<ludo::VersusAIMatchStartData> VersusAIMatchStartData() const;
  std::vector<LudoPlayer*> LudoPlayers() const;
  Camera* MainCamera() const;
  bool IsGameStarted() const;
  bool IsGameFinished() const;
  bool IsMasterClient() const;
  // The region of the rooms service to play in.
  std::string RegionName() const;
  bool HasGoals() const { return !IsTutorialGame() && !goals.empty(); }
  bool BoardIsShort() const { return boardIsShort; }
  int HostIndex() const { return hostIndex; }
  LudoPlayer* OwnerPlayer() const { return ownerPlayer; }
  LudoPlayer* ActivePlayer() const { return activePlayer; }
  bool GetActivePlayerIsOwner() const;

  // --- composition ---
  void InitializeComponents() override;
  void InitStartData() override;
  void InitBoard() override;
  void InitGameLogic() override;
  void InitCameraSize() override;
  void InitPlayers() override;
  void InitUI() override;
  void InitBackrgoundSize() override;
  void OnStart() override;
  void OnDestroy() override;
  void ExitGame(const std::string& sceneName, bool returnToLobby) override;
  // The quarter of the board of the seat created at this position.
  int GetUserSlotIndex(int index) const;
  // Lays the tokens of higher quarters over those of lower ones.
  void UpdateTokenOverlapIndexes();

  // --- entering a room ---
  void StartMultiplayer();
  void SubscribeToMultiplayerEvents();
  void UnsubscribeFromMultiplayerEvents();
  // The ways into a room. Nobody waits for them; the session's events go on from there.
  void CreateOfflineGame();
  void RejoinMultiplayerGame(int delayInMilliseconds);
  void JoinRandomMultiplayerGame();
  void JoinMultiplayerGame();
  void CreateMultiplayerGame();
  OrderedMap<std::string, std::string> CreateMatchmakingParameters() const;
  // The number that friends type to meet here. Empty when this region has none.
  std::string CreatePublicRoomName() const;
  // The region that such a number names; empty when it names none.
  std::string GetRegionName() const;
  static std::string ConvertToStringAndFillDigits(int number, int digitsCount);
  void ShowConnectionDialog(const std::string& labelText, bool isTrainingMatch, bool reconnection);
  // Takes over the settings of a room that others have set up.
  void UpdateGameDataAndReinitialize(EGameType gameType);
  void UpdateGameData(EGameType gameType, int playersCount, PlayerModeType playerModeType, const std::string& gameModeId,
                      const std::string& roomName);
  void SetLocalPlayerFirstJoin();
  void SetLocalPlayerRejoin();
  // Forgets what is being played; the room tells it again.
  void ResetGameState();
  void ClearUnusedSteps();
  void MultiplayerSessionStart();
  void MultiplayerSessionClientStateChanged(ENetworkClientState state);
  void StartTutorialIfNecessary();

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
  void UpdateGameLogicPlayers();
  void GameStartCountdownIsFinished(bool gameIsAlreadyStarted);
  void MultiplayerSessionHostChanged();

  // --- turns and steps ---
  // Opens the next turn if it is this device's to open, and asks the seat for its move.
  void DoNextMoveIfPossible(bool playerLeft, int leftPlayerSlotIndex);
  void PlaySteps();
  void PlayStepComplete();
  void SetTurnHolderTurnView();
  // Shows the coming turn before its player has opened it.
  void SetNextPlayerTurnView();
  bool IsTurnHolderOnwerAndStillPlaying() const;

  // --- bots ---
  void InitializeAiDelaysProbabilityList();
  Routine AddBotsUntilAllSlotsAreFull(bool instant);
  std::shared_ptr<PlayerData> GetNextPredefinedBotData(int& nextPredefinedBotIndex);
  std::string GetRandomTokenSkin(const ConfigData& configData);
  std::string GetRandomDiceSkin(const ConfigData& configData);
  int GetRandomPersonalityTypeForBot();

  // --- the end of the match ---
  void RemovePrice();
  void IncreaseNumberOfGamesPlayed();
  void IncreaseNumberOfGamesPlayedWithBots();
  void IncreaseNumberOfGamesPlayedWithFriends(bool gameIsAlreadyStarted);
  void StoreLastPlayWithFriendsRoomName();
  void ExitAfterGameIsFinish(bool shouldSkipViewsAlreadyShown);
  void ExitAfterPlayerFinished();
  Task<> ConfirmExitGame(bool withPrizeDialog, bool shouldSkipViewsAlreadyShown);
  void UpdateBotDiceWeight();
  void CalculateRewards();
  void SetCliamedRewards();
  void ApplyRewards();
  void ShowGameFinishView(bool showPrizedPlaces);
  void ShowInterstitial();
  Routine ShowGameFinishDialogWithDelay();
  void ShowGameFinishDialog(const std::vector<LudoPlayer*>& places, const std::vector<LudoPlayer*>& notFinished);
  void HideGameFinishDialog();
  void ShowGameRewardsView();
  void ShowPostMatchDialog(Callback<void()> onDialogBecameNonFunctional);
  void HidePostMatchDialog();
  void ShowUserInfoDialog();
  void PlayAgain();

  // --- the connection, and leaving ---
  void MultiplayerSessionPause();
  void MultiplayerSessionRestart(bool disconnected);
  void MultiplayerSessionEnd();
  void MultiplayerSessionShutdown(EDisconnectionReason reason);
  void MultiplayerSessionFailedToJoin(EFailToJoinReason reason);
  void HandleSessionShutdown(EDisconnectionReason reason);
  void HandleSessionShutdownFriendRoom(EDisconnectionReason reason);
  void HandleFailedToJoin(EFailToJoinReason reason);
  void HandleFailedToJoinFriendRoom(EFailToJoinReason reason);
  void SetProblemExplanationDialogParameters(EUnexpectedProblemType& icon, std::string& description, std::string& title,
                                             std::string& okButtonText) const;
  void ShowProblemExplanationDialog(EUnexpectedProblemType type, const std::string& buttonText, const std::string& description,
                                    const std::string& title, Callback<void()> onHideHandler);
  // Says what is wrong now, and tries again once the player has read it.
  void ShowPresentProblem();
  void ShowInfoDialog(const std::string& labelText, const std::string& description, const std::string& okButtonText,
                      Callback<void()> okButtonHandler, const std::string& cancelButtonText, Callback<void()> cancelButtonHandler,
                      bool hideOnOutsideTap);
  void HideInfoDialog();
  void ShowPlayWithFriendsErrorDialog(const std::string& title, const std::string& description);
  void TryToReconnect();
  void BackToLobby();
  void JoinNewRandomMatch();
  void TryExitGame();
  void TryLeaveRoom();
  Task<> SetUpPlayerBeforeLeft();
  void ForgetUnfinishedMatch();
  Task<> Disconnect(bool becomeInactive);
  void DisconnectAndExitGame(bool becomeInactive, bool backToLobby);
  void ClearBoardAndUI();

  // --- analytics ---
  void SendMatchmakingInitatedEvent();
  void SendReconnectionStartedEvent();
  void SendConnectedToMasterEvent(bool reconnecting);
  void SendFailToConnectToMasterEvent(bool reconnecting);
  void SendConnectedToGameEvent(bool reconnecting);
  void SendFailToConnectToGameEvent(bool reconnecting);
  void SendMultiplayerSessionStartedEvent(bool reconnecting);
  void SendMultiplayerSessionPausedEvent();
  void SendMultiplayerSessionRestartedEvent(bool disconnected);
  void SendMultiplayerSessionEndedEvent(bool reconnecting);
  void SendMultiplayerSessionDisconnectedEvent(EDisconnectionReason reason);
  void SendMultiplayerSessionJoinFailedEvent(EFailToJoinReason reason, bool reconnecting);
  void SendMultiplayerSessionLeftEvent(bool gameIsAlreadyStarted);
  void SendMultiplayerGameStartedEvent();
  void SendAnalyticsLeaderBoardMatchStarted();
  void SendMatchFinishEvent();
  void SendAnalyticsLeaderBoardMatchFinished();
  void SendQuitActionEvent(const std::string& action);
  // `botPersonality` is none for a reaction of a person.
  void SendBotReactionEvent(const std::string& userId, EPlayerType sourcePlayerType, std::optional<EBotPersonalityType> botPersonality,
                            const std::string& reactionGroup, const std::string& reactionType, const std::string& reactionId);
  void SendLudoFamiliarityEvent(const std::string& answer);
  void SendNonTutorialMatchesPlayedEventMMP();
  void CreateJoinTimerForAnalytics();
  void DeleteJoinTimerForAnalytics();
  void CreateRejoinTimerForAnalytics();
  void DeleteRejoinTimerForAnalytics();
  void CreateCountdownTimerForAnalytics();
  void DeleteCountdownTimerForAnalytics();
  const std::string& CurrentRoomIdForAnalytics() const { return currentRoomIdForAnalytics; }
  void LogGameRounds();
  void ShowPlayersWinToggle();

  // --- for the tutorial ---
  void InitializeTutorial();
  void ShowBubble(const TutorialBubbleRequest& bubble) override;
  void HideBubble() override;
  SceneObject* ShowHand(SceneObject& target, bool worldObject) override;
  void RemovePointer(SceneObject* pointer) override;
  void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) override;
  void TutorialStepReached(int stepOrder) override;
  void TutorialStepCompleted(int stepOrder, bool isLastStep) override;
  void ShowBoardPath() override;
  void ShowBoardChest(bool isAnimationPlaying) override;
  void HideBoardPath() override;
  void DoNextGameMove(int diceValue, int clickableTokenId) override;
  void ShakeCamera() override;
  // Where a bubble for a thing of the interface stands, on the screen.
  Vec2 GetBubblePositionForPointing(SceneObject& target, float offset) const;
  void CompleteTutorialIfNecessary();

  // --- accents, goals, chat, banner, friends ---
  void AccentBoardElements();
  void HighlightBoardChest(float delay);
  void ShowBoardChestWithAnimation() { ShowBoardChest(true); }
  void HideBoardChest();
  // The game mode of this id, if the match goes by its rules. Those of the sandbox belong to none, whichever was chosen last.
  static std::shared_ptr<GameModeData> GameModeInPlay(const std::string& gameModeId);
  void InitializeGoals();
  void UpdateGoals();
  void ShowGameInfoContainer();
  bool HideGameInfoConatiner();
  void InitializeChat();
  void StartChat();
  void JoinChat();
  void LeaveChat();
  void MakeChatInteractable();
  void MakeChatUninteractable();
  void HideChatMessageBubbles();
  bool CheckChatWritingView() const;
  void SubscribeToChatEvents();
  void UnsubscribeFromChatEvents();
  // A match goes on without its chat.
  void ChatConnectionStatusChanged(ENetworkChatConnectionStatus /*status*/) {}
  void InitializeAds();
  void ShowBanner();
  void HideBanner();
  void OnBannerLoadedHandler();
  void ShowWaitForPlayersDialog(bool canInitiateGameStart, const std::string& description, const std::string& roomName,
                                Callback<void(bool)> okButtonHandler);
  void UpdateWaitForPlayersDialog();
  void HideWaitForPlayersDialog();

  // --- IPlayersProvider ---
  LudoPlayer* GetPlayerBySlotIndex(int slotIndex) override;
  std::vector<LudoPlayer*> GetPlayers() override { return LudoPlayers(); }
  std::vector<LudoPlayer*> GetOwnedPlayers() override;

  // --- IPlayerStateProvider ---
  int GetPlayerInHomeTokensCount(int playerSlotIndex) override;
  bool GetPlayerIsLeftStatus(int actorNumber) override;
  bool GetPlayerIsVerifiedStatus(int actorNumber) override;
  bool GetPlayerIsActiveStatus(int actorNumber) override;
  bool GetTurnIsActive(int actorNumber) override;
  std::shared_ptr<PlayerStaticData> GetPlayerStatic(int playerSlotIndex) override;
  std::shared_ptr<PlayerDynamicData> GetPlayerDynamic(int playerSlotIndex) override;
  std::shared_ptr<TokenData> GetPlayerToken(int playerSlotIndex, int tokenId) override;
  std::shared_ptr<TokenData> GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokens(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInHome(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetPlayerTokensInYard(int playerSlotIndex) override;
  std::vector<std::shared_ptr<TokenData>> GetEnemyTokensOnBoard(int playerSlotIndex) override;
  void LogPlayersRubberBanding() override;

  // --- IOwnerProvider, IHostProvider ---
  int GetOwnerSlotIndex() override;
  std::shared_ptr<LudoNetworkPlayer> GetOwnerNetworkPlayer() override;
  int GetHostIndex() override { return hostIndex; }

  // --- IGameInfoProvider ---
  bool GameIsStarted() override { return IsGameStarted(); }
  bool IsGameStepPlaying() override { return currentPlayingStep != nullptr; }
  const OrderedMap<int, std::shared_ptr<PrizedPlaceRewardData>>& GetPrizedPlaceRewards() override;
  std::shared_ptr<AIActionDelayData> GetAIActionDelayData(bool isFirstAction) override;
  bool IsSimpleBoard() override { return isSimpleBoard; }
  bool IsTutorialMatch() override { return IsTutorialGame(); }
  bool IsTrainingMatch() override { return IsTrainingGame(); }
  bool IsPlayWithBotsMatch() override { return IsPlayWithBots(); }
  bool IsPlayWithFriendsMatch() override { return IsPlayWithFriends(); }
  bool ShowLeaderBoardRewards() override { return showLeaderBoardRewards; }
  std::string GetRoomConnectionType() override;

  // --- IRoomLocalState ---
  std::string GetLocalPlayerUserId() override;
  std::shared_ptr<PlayerData> GenerateRandomBotData(int index) override;
  bool IsLocalPlayerSlotIndexSet() override;

  // --- IPlayerActionsHandler ---
  void PlayerTurnStarted(LudoPlayer& ludoPlayer) override;
  void PlayerCaptured(LudoPlayer& ludoPlayer, int tokenId) override;
  void PlayerFinished(LudoPlayer& ludoPlayer) override;
  void PlayerTokenFinished(LudoPlayer& ludoPlayer, int tokenId, bool captureToHome) override;
  void AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int place) override;
  void SetLastPlayerTurnEnded() override;
  void OwnerPlayerExitTheGame() override;
  void CaptureEnd() override;

  // --- IStepHandler ---
  void SynchronizeGeneratedSteps(const Steps& steps) override;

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
  void PlayerIsReadyInRoom(int actorNumber, const MaybeText& userId, const MaybeText& playerName, const MaybeText& playerAvatarUrl,
                           bool isAvatarEmbedded, int goldenDiceCount, int rerollPrice, const MaybeText& equippedDiceId,
                           const MaybeText& equippedTokenId, const MaybeText& multiplierId, float botDiceWeightModifier,
                           int botPersonality) override;
  void PlayerLeftTheRoom(int playerSlotIndex) override;
  void StartAddingBots(bool instant) override;
  void TurnHolderChanged() override;
  void NewStepsReceived(const Steps& steps) override;
  void RoomPropertyUpdated() override;

 private:
  bool IsGameType(EGameType type) const;
  ludo::NetworkGameRunner& Runner() const;
  // Takes the colours of the seats, those of this slot first.
  void UpdateColors(int firstSlot);

  Task<> EnterOfflineRoom();
  Task<> Rejoin(int delayInMilliseconds);
  Task<> EnterRandomRoom();
  Task<> JoinFriendsRoom();
  Task<> CreateFriendsRoom();
  // Whether an attempt to get into a room has nothing to do any more. Each asks after every wait.
  bool IsSuperseded(int attempt) const { return IsDestroyed() || attempt != currentAttempt; }
  Task<> BeginEntering();
  Task<bool> BeginEnteringInBestRegion(int attempt);
  Task<bool> ConnectToRegion(std::string region, bool reconnecting, int attempt);
  void BeginFreshMatch(const LudoNetworkGameRoom& room);
  void GoOnWithTurn(LudoNetworkGameRoom& room, bool gameIsAlreadyStarted);
  void CountFinishedMatch();
  Task<> ExplainSilentFailure(int attempt);
  void EnteredRoom();
  void EnteringEnded(bool isEntered, bool reconnecting);
  bool IsFriendsRoomAbandoned();
  std::string RegionOfCode(const std::string& code) const;

  void InitializeSeat(LudoPlayer& seat, const PlayerStaticData& record, LudoNetworkGameRoom& room);
  std::vector<std::shared_ptr<DynamicTileData>> GenerateFunctionalTiles(const std::vector<std::shared_ptr<TokenData>>& tokens);
  void LayBoard();
  Routine RunGameStartCountdown(float gameStartTimer, float addBotTimer, float timersUpdateFrequency);
  // Whether this device drives the seat.
  bool OwnsSeat(int slotIndex);
  void PlayStep(int number);
  void PutTokensRight();
  Task<> StartNextMatch();
  Task<> LeaveForRandomMatch();
  Task<> LeaveWithoutSeat();
  Task<> Leave(bool becomeInactive, bool backToLobby);
  void ReportShutdown(EDisconnectionReason reason);
  Task<> JoinChatChannel();
  Task<> LeaveChatChannel();
  std::vector<AnalyticsParameterData> MatchParameters() const;
  int ManualQuitting() const;
  static Routine WaitForSecondsRoutine(float seconds, Callback<void()> onComplete);

  // board and view
  Ref<LudoBoard> ludoBoard;
  BoardSettingsPtr ludoBoardSettings;
  std::shared_ptr<GameBoardData> gameBoardData;  // of the current city; can be none
  bool boardIsShort = false;
  float uiScaleFactor = 1;
  DataList<PlayerColorAssets> PlayersColorAssets;
  DataList<SimpleColorPalette> SimpleBoardColors;
  int hostIndex = 0;
  int seatsCount = 0;  // that were made for this scene

  // match engine
  std::shared_ptr<GameStepGenerator> gameStepGenerator;
  std::deque<std::shared_ptr<AStep>> unusedSteps;
  std::shared_ptr<AStep> currentPlayingStep;
  int playingStepNumber = 0;  // counts the steps that were begun
  // Rooms and logics of this scene, the replaced ones too: a motion that began under them may still ask them.
  std::vector<std::shared_ptr<const void>> inUse;
  RoutineHandle countdownRoutine;
  // Counts the attempts to get into a room, and whatever else ends one: a problem that the rooms layer reports, and leaving.
  int currentAttempt = 0;
  LudoPlayer *ownerPlayer = nullptr, *activePlayer = nullptr;  // of `Players`, which stay as long as the scene
  ENetworkGameInitializationState NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized;

  // bots
  DataList<PlayerData> availableAiPLayerProfiles;
  DataList<AIActionDelayData> aiActionDelays;
  RoutineHandle addBotsRoutine;
  int generalDelaysProbabilitySum = 0, firstActionDelaysProbabilitySum = 0, longExcludedDelaysProbabilitySum = 0;
  std::string longestAiDelayId;
  bool longDelayUsed = false;

  // how far the match and its dialogs are
  bool gameFinishViewWasShown = false, connectionDialogIsOpen = false, ownerIsTryingToLeave = false, isLeaving = false,
       bannersIsShowing = false, showLeaderBoardRewards = false;
  bool matchEndBegan = false, playAgainBegan = false;  // each comes once in a match
  std::vector<std::shared_ptr<GameModeGoalData>> goals;

  // analytics
  bool reconnectingForAnalytics = false, gameIsAlreadyStartedForAnalytics = false;
  std::string currentRoomIdForAnalytics, currentRoomTypeForAnalytics;
  std::unique_ptr<Timer> joinTimerForAnalytics, rejoinTimerForAnalytics, countdownTimerForAnalytics;
};

}  // namespace ludo
