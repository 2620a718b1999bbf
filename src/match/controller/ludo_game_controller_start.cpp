#include <algorithm>
#include <charconv>

#include "core/singletons/coroutine_runner.h"
#include "core/ui/question_dialog.h"
#include "core/util/string_extension.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/unicode.h"
#include "services/ads/ads_manager.h"
#include "services/localisation/localization_service.h"

// The ways into a match room, and the start of the session in it. What a room operation needs is done behind its await, because the session
// starts right after.

namespace ludo {

namespace {

NetworkGameArgs ArgsFor(std::string roomName) {
  NetworkGameArgs args;
  args.RoomName = std::move(roomName);
  args.PlayersCount = static_cast<uint8_t>(GameData::GameStartData()->playersCount);
  args.PlayerTtl = -1;
  return args;
}

// The name of a random room doesn't tell its region, and after a restart another one may be the best.
constexpr const char *LastRoomNameKey = "last_room_name", *LastRoomRegionKey = "last_room_region";

void RememberRegionOfRoom(std::string roomName, std::string region) {
  Preferences& store = PreferenceManager::Store();
  store.SetText(LastRoomNameKey, std::move(roomName));
  store.SetText(LastRoomRegionKey, std::move(region));
  store.Save();
}

// Empty for a room that another device entered, and when its region is no more.
std::string RememberedRegionOfRoom(const std::string& roomName) {
  const Preferences& store = PreferenceManager::Store();
  const std::string region = store.GetText(LastRoomRegionKey);
  const auto isIt = [&](const auto& one) { return EqualsIgnoringCase(one.token, region); };
  return store.GetText(LastRoomNameKey) == roomName && std::ranges::any_of(DataManager::Instance()->configData->multiplayerRegions, isIt)
             ? region
             : "";
}

}  // namespace

void LudoGameController::StartMultiplayer() {
  DataManager& data = *DataManager::Instance();
  data.LoadEmojiIcons();
  SubscribeToMultiplayerEvents();
  SubscribeToChatEvents();
  auto start = MultiplayerMatchStartData();
  if (IsOffline())
    CreateOfflineGame();
  else if (data.userData->HasUncompleteGame())
    RejoinMultiplayerGame(0);
  else if (!IsPlayWithFriends())
    JoinRandomMultiplayerGame();
  else if (start && start->isJoining)
    JoinMultiplayerGame();
  else
    CreateMultiplayerGame();
}

void LudoGameController::SubscribeToMultiplayerEvents() {
  ludo::NetworkGameRunner& runner = Runner();
  runner.onSessionStart.AddOnce({this, &LudoGameController::MultiplayerSessionStart});
  runner.onSessionPause.AddOnce({this, &LudoGameController::MultiplayerSessionPause});
  runner.onSessionRestart.AddOnce({this, &LudoGameController::MultiplayerSessionRestart});
  runner.onSessionEnd.AddOnce({this, &LudoGameController::MultiplayerSessionEnd});
  runner.onSessionShutdown.AddOnce({this, &LudoGameController::MultiplayerSessionShutdown});
  runner.onSessionFailed.AddOnce({this, &LudoGameController::MultiplayerSessionFailedToJoin});
  runner.onHostChanged.AddOnce({this, &LudoGameController::MultiplayerSessionHostChanged});
  runner.onClientStateChanged.AddOnce({this, &LudoGameController::MultiplayerSessionClientStateChanged});
  AdsManager::Instance()->onBannerLoaded.AddOnce({this, &LudoGameController::OnBannerLoadedHandler});
}

void LudoGameController::UnsubscribeFromMultiplayerEvents() {
  if (NetworkGameService* service = NetworkGameService::InstanceIfAny()) {
    ludo::NetworkGameRunner& runner = service->NetworkGameRunner();
    runner.onSessionStart.Remove({this, &LudoGameController::MultiplayerSessionStart});
    runner.onSessionPause.Remove({this, &LudoGameController::MultiplayerSessionPause});
    runner.onSessionRestart.Remove({this, &LudoGameController::MultiplayerSessionRestart});
    runner.onSessionEnd.Remove({this, &LudoGameController::MultiplayerSessionEnd});
    runner.onSessionShutdown.Remove({this, &LudoGameController::MultiplayerSessionShutdown});
    runner.onSessionFailed.Remove({this, &LudoGameController::MultiplayerSessionFailedToJoin});
    runner.onHostChanged.Remove({this, &LudoGameController::MultiplayerSessionHostChanged});
    runner.onClientStateChanged.Remove({this, &LudoGameController::MultiplayerSessionClientStateChanged});
  }
  if (AdsManager* ads = AdsManager::InstanceIfAny()) ads->onBannerLoaded.Remove({this, &LudoGameController::OnBannerLoadedHandler});
}

void LudoGameController::MultiplayerSessionClientStateChanged(ENetworkClientState /*state*/) {}

// --- the ways in ---

void LudoGameController::CreateOfflineGame() { EnterOfflineRoom().RunWithoutAwait(); }
void LudoGameController::RejoinMultiplayerGame(int delayInMilliseconds) { Rejoin(delayInMilliseconds).RunWithoutAwait(); }
void LudoGameController::JoinRandomMultiplayerGame() { EnterRandomRoom().RunWithoutAwait(); }
void LudoGameController::JoinMultiplayerGame() { JoinFriendsRoom().RunWithoutAwait(); }
void LudoGameController::CreateMultiplayerGame() { CreateFriendsRoom().RunWithoutAwait(); }

Task<> LudoGameController::EnterOfflineRoom() {
  NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized;
  NetworkGameArgs args = ArgsFor(OfflineRoomName);
  args.SuppressRoomEvents = args.IsOffline = true;
  Task<bool> creating = Runner().CreateRoom(args);
  const bool isCreated = co_await creating;
  if (!isCreated || IsDestroyed()) co_return;
  EnteredRoom();
  UpdateGameDataAndReinitialize(GameData::GameStartData()->gameType);
  // The session starts only now, and finds everything that the stored match had got to.
  std::optional<RoomProperties> stored;
  Guarded("The stored match",
          [&] { stored = IsTutorialGame() ? PreferenceManager::GetTutorialMatchState() : PreferenceManager::GetLastMatchState(); });
  if (stored) CurrentRoom()->RestoreOfflineRoom(stored);
}

void LudoGameController::EnteredRoom() {
  auto room = CurrentRoom();
  currentRoomIdForAnalytics = room ? room->Name() : "";
  currentRoomTypeForAnalytics = GetRoomConnectionType();
}

Task<> LudoGameController::BeginEntering() {
  reconnectingForAnalytics = false;
  SendMatchmakingInitatedEvent();
  CreateJoinTimerForAnalytics();
  NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized;
  ShowConnectionDialog(LocalizationService::Joining, false, false);
  if (!Runner().InRoom()) co_return;
  Task<bool> leaving = Runner().LeaveRoom(false);
  co_await leaving;
}

Task<bool> LudoGameController::BeginEnteringInBestRegion(int attempt) {
  Task<> beginning = BeginEntering();
  co_await beginning;
  if (IsSuperseded(attempt)) co_return false;
  Task<bool> connecting = ConnectToRegion("", false, attempt);
  co_return co_await connecting;
}

// Connects to a region, or to the best one when none is named. False, after everything that a failure asks for, when that doesn't succeed.
Task<bool> LudoGameController::ConnectToRegion(std::string region, bool reconnecting, int attempt) {
  if (region.empty()) {
    if (Runner().BestMasterRegion().empty()) {
      Task<bool> asking = Runner().GetRegions();
      co_await asking;
    }
    if (IsSuperseded(attempt)) co_return false;
    region = RegionName();
    if (!reconnecting && Runner().ConnectedToMaster()) {
      SendConnectedToMasterEvent(false);
      co_return true;
    }
  } else if (!reconnecting && Runner().ConnectedToMaster() && EqualsIgnoringCase(Runner().MasterRegion(), region)) {
    SendConnectedToMasterEvent(false);
    co_return true;
  }
  Task<bool> connecting = Runner().ConnectToMaster(region);
  const bool isConnected = co_await connecting;
  if (IsSuperseded(attempt)) co_return false;
  if (isConnected) {
    SendConnectedToMasterEvent(reconnecting);
  } else {
    SendFailToConnectToMasterEvent(reconnecting);
    DeleteJoinTimerForAnalytics();
    if (reconnecting) DeleteRejoinTimerForAnalytics();
    ExplainSilentFailure(attempt).RunWithoutAwait();
  }
  co_return isConnected;
}

// Refused and unanswered requests raise no session event, which would otherwise lead to a dialog: the player must not be left waiting.
Task<> LudoGameController::ExplainSilentFailure(int attempt) {
  Task<> nextFrame = Yield();
  co_await nextFrame;
  if (!IsSuperseded(attempt) && !Runner().InRoom() && !Scenes::IsLoadRequested()) ShowPresentProblem();
}

// The end of each way into a room of the service.
void LudoGameController::EnteringEnded(bool isEntered, bool reconnecting) {
  if (isEntered) {
    EnteredRoom();
    if (const auto room = CurrentRoom()) RememberRegionOfRoom(room->Name(), Runner().MasterRegion());
    SendConnectedToGameEvent(reconnecting);
    if (reconnecting)
      SetLocalPlayerRejoin();
    else
      SetLocalPlayerFirstJoin();
  } else {
    SendFailToConnectToGameEvent(reconnecting);
    ExplainSilentFailure(currentAttempt).RunWithoutAwait();
  }
  if (reconnecting)
    DeleteRejoinTimerForAnalytics();
  else
    DeleteJoinTimerForAnalytics();
}

Task<> LudoGameController::EnterRandomRoom() {
  const int attempt = ++currentAttempt;
  Task<bool> connecting = BeginEnteringInBestRegion(attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  const DataManager& data = *DataManager::Instance();
  auto quickMode = FindFirst(data.configData->gameModesData,
                             [](const GameModeData& mode) { return mode.displayName == DataManager::QuickGameModeName; });
  const bool isPrivate = data.configData->onlyBots && quickMode && quickMode->id == data.userData->gameModeId;
  NetworkGameArgs args = ArgsFor("");
  args.MatchmakingParameters = CreateMatchmakingParameters();
  Task<bool> entering = isPrivate ? Runner().CreateRoom(args) : Runner().CreateOrJoinRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    if (isPrivate) CurrentRoom()->HideRoom();
    UpdateGameDataAndReinitialize(EGameType::Multiplayer);
  }
  EnteringEnded(isEntered, false);
}

namespace {

void TellThatRoomIsGone(LudoGameController& match) {
  match.ShowPlayWithFriendsErrorDialog(LocalizationService::RoomNotAvailableTitle, LocalizationService::RoomNotAvailableDescription);
}

}  // namespace

// Whether this is a friends' room that can no longer start, because its creator has gone. Tells the player.
bool LudoGameController::IsFriendsRoomAbandoned() {
  auto room = CurrentRoom();
  if (!room || !IsPlayWithFriends() || room->GameStarted() || !room->IsOwnerLeft()) return false;
  TellThatRoomIsGone(*this);
  return true;
}

Task<> LudoGameController::JoinFriendsRoom() {
  const int attempt = ++currentAttempt;
  Task<> beginning = BeginEntering();
  co_await beginning;
  if (IsSuperseded(attempt)) co_return;
  const std::string region = GetRegionName();
  if (region.empty()) {
    DeleteJoinTimerForAnalytics();
    TellThatRoomIsGone(*this);
    co_return;
  }
  Task<bool> connecting = ConnectToRegion(region, false, attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  NetworkGameArgs args = ArgsFor(MultiplayerMatchStartData()->roomName);
  Task<bool> entering = Runner().JoinRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    if (IsFriendsRoomAbandoned()) {
      DeleteJoinTimerForAnalytics();
      co_return;
    }
    UpdateGameDataAndReinitialize(EGameType::MultiplayerWithFriends);
  }
  EnteringEnded(isEntered, false);
}

Task<> LudoGameController::CreateFriendsRoom() {
  const int attempt = ++currentAttempt;
  Task<bool> connecting = BeginEnteringInBestRegion(attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  const std::string name = CreatePublicRoomName();
  if (name.empty()) {  // friends could not be told where to come
    SendFailToConnectToGameEvent(false);
    DeleteJoinTimerForAnalytics();
    TellThatRoomIsGone(*this);
    co_return;
  }
  NetworkGameArgs args = ArgsFor(name);
  args.EmptyRoomTtl = FriendsRoomLifeInMilliseconds;
  Task<bool> entering = Runner().CreateRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    UpdateGameDataAndReinitialize(EGameType::MultiplayerWithFriends);
    if (auto start = MultiplayerMatchStartData()) start->roomName = CurrentRoom()->Name();
  }
  EnteringEnded(isEntered, false);
}

Task<> LudoGameController::Rejoin(int delayInMilliseconds) {
  const int attempt = ++currentAttempt;
  const std::string roomName = DataManager::Instance()->userData->lastUncompleteRoomId;
  reconnectingForAnalytics = true;
  currentRoomIdForAnalytics = roomName;
  currentRoomTypeForAnalytics = GetRoomConnectionType();
  SendReconnectionStartedEvent();
  CreateRejoinTimerForAnalytics();
  ResetGameState();
  NetworkGameInitializationState = ENetworkGameInitializationState::NotInitialized;
  ShowConnectionDialog(LocalizationService::Reconnecting, false, true);
  if (delayInMilliseconds > 0) {
    Task<> waiting = Delay(delayInMilliseconds / 1000.0);
    co_await waiting;
    if (IsSuperseded(attempt)) co_return;
  }
  const std::string region = IsPlayWithFriends() ? RegionOfCode(roomName) : RememberedRegionOfRoom(roomName);
  if (IsPlayWithFriends() && region.empty()) {
    DeleteRejoinTimerForAnalytics();
    TellThatRoomIsGone(*this);
    co_return;
  }
  Task<bool> connecting = ConnectToRegion(region, true, attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  Task<bool> entering = Runner().RejoinRoom(roomName);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    if (IsFriendsRoomAbandoned()) {
      DeleteRejoinTimerForAnalytics();
      co_return;
    }
    UpdateGameDataAndReinitialize(GameData::GameStartData()->gameType);
  }
  EnteringEnded(isEntered, true);
}

// --- names of rooms ---

OrderedMap<std::string, std::string> LudoGameController::CreateMatchmakingParameters() const {
  const UserData& user = *DataManager::Instance()->userData;
  auto city = GameData::CurrentRoom();
  OrderedMap<std::string, std::string> parameters;
  parameters[GroupNameKey] = city && city->roomGroup ? city->roomGroup->id : "";
  parameters[PlayerModeKey] = EnumName(user.playerMode);
  parameters[GameModeKey] = user.gameModeId;
  if (user.matchMakingVersion > 0) parameters[GameVersionKey] = std::to_string(user.matchMakingVersion);
  return parameters;
}

std::string LudoGameController::CreatePublicRoomName() const {
  const ConfigData& config = *DataManager::Instance()->configData;
  const std::string here = RegionName();
  auto region = std::ranges::find_if(config.multiplayerRegions, [&](const auto& one) { return EqualsIgnoringCase(one.token, here); });
  if (region == config.multiplayerRegions.end()) return "";
  return ConvertToStringAndFillDigits(region->order, config.multiplayerMatchConfig.digitsCountForRegionCodeInRoomName) +
         StringExtension::GenerateRandomStringOfNumbers(config.multiplayerMatchConfig.roomNameDigitsCount);
}

std::string LudoGameController::GetRegionName() const {
  auto start = MultiplayerMatchStartData();
  return start ? RegionOfCode(start->roomName) : "";
}

std::string LudoGameController::RegionOfCode(const std::string& code) const {
  const ConfigData& config = *DataManager::Instance()->configData;
  const auto digitsCount = static_cast<size_t>(std::max(config.multiplayerMatchConfig.digitsCountForRegionCodeInRoomName, 0));
  if (digitsCount == 0 || code.size() < digitsCount) return "";
  int order = 0;
  const char* end = code.data() + digitsCount;
  if (auto [stop, error] = std::from_chars(code.data(), end, order); stop != end || error != std::errc()) return "";
  auto region = std::ranges::find(config.multiplayerRegions, order, &MultiplayerRegionData::order);
  return region == config.multiplayerRegions.end() ? "" : region->token;
}

std::string LudoGameController::ConvertToStringAndFillDigits(int number, int digitsCount) {
  std::string digits = std::to_string(number);
  const auto wanted = static_cast<size_t>(std::max(digitsCount, 0));
  return digits.size() < wanted ? std::string(wanted - digits.size(), Zero) + digits : digits;
}

void LudoGameController::ShowConnectionDialog(const std::string& labelText, bool isTrainingMatch, bool reconnection) {
  connectionDialogIsOpen = reconnection;
  DataManager& data = *DataManager::Instance();
  DialogManager::Instance()->Show<EstimatedTimeDialog>(
      EstimatedTimeDialog::ConstructParameters(labelText, GameModeInPlay(data.userData->gameModeId), reconnection, isTrainingMatch));
}

// --- a room that others have set up ---

void LudoGameController::UpdateGameDataAndReinitialize(EGameType gameType) {
  auto room = CurrentRoom();
  if (!room || !room->Initialized()) return;
  if (room->GameTypeId() >= 0) gameType = static_cast<EGameType>(room->GameTypeId());
  UpdateGameData(gameType, room->MaxPlayers(), room->GetPlayerMode(), room->GameModeId(), room->Name());
  InitGameLogic();
  GameViewController::Instance()->UpdateDiceItems(LudoGameLogic()->DiceCount());
}

void LudoGameController::UpdateGameData(EGameType gameType, int playersCount, PlayerModeType playerModeType, const std::string& gameModeId,
                                        const std::string& roomName) {
  DataManager& data = *DataManager::Instance();
  auto gameMode = data.GetGameModeData(gameModeId);
  if (!gameMode) throw DataError("There is no game mode " + gameModeId);
  data.userData->SetPlaySetup(gameType, playersCount, playerModeType, gameModeId, roomName, false);
  data.SetUpGameStartData(gameType, playersCount, gameMode, data.GetPlayerModeData(playerModeType),
                          data.GetFeeMultiplierData(data.userData->feeMultiplierId, playerModeType, gameModeId),
                          std::make_shared<ludo::MultiplayerMatchStartData>(false, roomName));
}

void LudoGameController::SetLocalPlayerFirstJoin() {
  if (auto player = GetOwnerNetworkPlayer()) player->SetFirstJoin();
}

void LudoGameController::SetLocalPlayerRejoin() {
  if (auto player = GetOwnerNetworkPlayer()) player->SetRejoin();
}

void LudoGameController::ResetGameState() {
  SceneCoroutineRunner::Instance()->StopAllRoutines();
  for (LudoPlayer* seat : LudoPlayers()) seat->Reset();
  ClearUnusedSteps();
}

// --- the session ---

void LudoGameController::MultiplayerSessionStart() {
  auto room = CurrentRoom();
  if (!room) return;
  inUse.push_back(room);
  CreateCountdownTimerForAnalytics();
  SendMultiplayerSessionStartedEvent(reconnectingForAnalytics);
  ludo::LudoGameLogic& logic = *LudoGameLogic();
  logic.StartGame(*room, *room, LudoPlayers(), {this, &LudoGameController::EndGame});
  gameStepGenerator->InitRules(*this, *this, *this, *room, *room, logic, logic.DiceInitializationRule, logic.TurnPlayRule,
                               logic.TokenPathDeterminationRule, logic.CaptureRewardRule, logic.TileRespawnRule, logic.GameFinishRule,
                               logic.FunctionalTilesRules);
  CreateMultiplayerGameState();
  StartTutorialIfNecessary();
  JoinChat();
}

void LudoGameController::StartTutorialIfNecessary() {
  TutorialManager& tutorial = *TutorialManager::Instance();
  auto tellOfStart = [] {
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartClick);
    TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::StartGame);
  };
  if (IsTutorialGame()) tutorial.HideInMatchUI();
  const bool isFirstTime = IsTutorialGame() && PreferenceManager::GetIsFirstTimeInTutorial();
  if (isFirstTime && DataManager::Instance()->configData->IsFamiliarityPopUpEnabled) {
    DialogManager::Instance()->Show<QuestionDialog>(QuestionDialog::ConstructParameters(
        LocalizationService::Welcome + "!", LocalizationService::LudoFamiliarityQuestionDescription, LocalizationService::Yes,
        LocalizationService::No, {this, [this, tellOfStart](const std::string& answer) {
                                    SendLudoFamiliarityEvent(answer);
                                    PreferenceManager::SetIsFirstTimeInTutorial();
                                    TutorialManager::Instance()->StartTutorial();
                                    tellOfStart();  // what was told before the script began is forgotten
                                  }}));
  } else {
    if (isFirstTime) PreferenceManager::SetIsFirstTimeInTutorial();
    tutorial.StartTutorial();
  }
  if (IsTutorialGame()) tellOfStart();  // a script that still waits for its match must not take another one for it
}

}  // namespace ludo
