/*
 * Takes the device into the room of its match: a local room, a random one, a friends' room to join
 * or create, or the room of an unfinished match. `StartMultiplayer` subscribes to the session's
 * events, and for online matches `EnterRoom` picks one coroutine. That coroutine draws a number
 * from `currentAttempt`, connects to a region, asks for its room, prepares the game data and
 * normally closes with `EnteringEnded`, which marks the player as joined or plans another try.
 * After an await, a changed number tells it to stop. The codes of friends' rooms begin with the
 * number of their region, so that friends connect to the same one.
 */
#include <algorithm>
#include <charconv>

#include "core/localisation/localization_service.h"
#include "core/util/string_extension.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "data/unfinished_match.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/seats/ludo_player.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "net/rooms/network_game_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/unicode.h"

// The ways into a room: a search for a new match, or the return to one that had begun before. When a room operation succeeds, first the
// code that awaits it runs, and then the session starts. So this code prepares all that the session needs.

namespace ludo {

namespace {

// Holds what the ways of creating or joining a room have in common. The random search passes an
// empty name and adds matchmaking parameters instead.
NetworkGameArgs ArgsFor(std::string roomName) {
  NetworkGameArgs args;
  args.RoomName = std::move(roomName);
  args.PlayersCount = static_cast<uint8_t>(GameData::GameStartData()->playersCount);
  args.PlayerTtl = -1;
  return args;
}

}  // namespace

void MatchConnection::StartMultiplayer() {
  DataManager& data = *DataManager::Instance();
  data.LoadEmojiIcons();
  // The handlers must be in place before a room operation begins, so that the start or failure of
  // the session finds its listeners.
  SubscribeToMultiplayerEvents();
  match->Chat().SubscribeToChatEvents();
  if (!match->IsOffline()) return EnterRoom();
  UnfinishedMatch::MakeWay();
  CreateOfflineGame();
}

void MatchConnection::EnterRoom() {
  isServiceSilent = true;
  const auto start = match->MultiplayerMatchStartData();
  // An unfinished game comes first, whatever the start data ask for. Without one, a friends' match
  // joins by code only if the start data say so; missing start data lead to a new room.
  if (DataManager::Instance()->Profile().HasUncompleteGame())
    RejoinMultiplayerGame();
  else if (!match->IsPlayWithFriends())
    JoinRandomMultiplayerGame();
  else if (start && start->isJoining)
    JoinMultiplayerGame();
  else
    CreateMultiplayerGame();
}

void MatchConnection::EnterRoomAgain() {
  way.nextTry = 0;
  // With an unfinished game nothing is reset here, because `Rejoin` resets the game state itself.
  // A new search must first clear the seats of the players from the former room.
  if (!DataManager::Instance()->Profile().HasUncompleteGame()) {
    match->ResetGameState();
    for (LudoPlayer* seat : match->LudoPlayers()) {
      seat->ClearPlayer();
      seat->UpdateSlotIndex(-1);  // the next room gives the seats new slots
    }
  }
  EnterRoom();
}

// --- the session's events ---

void MatchConnection::OnDestroy() { UnsubscribeFromMultiplayerEvents(); }

ludo::NetworkGameRunner& MatchConnection::Runner() const { return NetworkGameService::Instance()->NetworkGameRunner(); }

std::string MatchConnection::RegionName() const { return Runner().CurrentRegion(); }

// Adding and removing share this one list, so each handler is removed with the same pair of object
// and method that it was added with. A new event belongs here, not in the two callers.
template <class Change>
void MatchConnection::ForEachSessionEvent(ludo::NetworkGameRunner& runner, const Change& change) {
  change(runner.onSessionStart, match.Get(), &LudoGameController::MultiplayerSessionStart);
  change(runner.onSessionPause, this, &MatchConnection::MultiplayerSessionPause);
  change(runner.onSessionRestart, this, &MatchConnection::MultiplayerSessionRestart);
  change(runner.onSessionEnd, this, &MatchConnection::MultiplayerSessionEnd);
  change(runner.onSessionShutdown, this, &MatchConnection::MultiplayerSessionShutdown);
  change(runner.onSessionFailed, this, &MatchConnection::MultiplayerSessionFailedToJoin);
  change(runner.onHostChanged, match.Get(), &LudoGameController::MultiplayerSessionHostChanged);
  change(runner.onClientStateChanged, this, &MatchConnection::MultiplayerSessionClientStateChanged);
}

void MatchConnection::SubscribeToMultiplayerEvents() {
  ForEachSessionEvent(Runner(), [](auto& event, auto* object, auto method) { event.AddOnce({object, method}); });
}

void MatchConnection::UnsubscribeFromMultiplayerEvents() {
  if (NetworkGameService* service = NetworkGameService::InstanceIfAny())
    ForEachSessionEvent(service->NetworkGameRunner(), [](auto& event, auto* object, auto method) { event.Remove({object, method}); });
}

// --- the attempts ---

Task<> MatchConnection::EnterOfflineRoom() {
  // No attempt number is drawn and no way is opened. If creating the local room fails, the
  // coroutine just ends without planning another try.
  match->ForgetRoomSetup();
  NetworkGameArgs args = ArgsFor(OfflineRoomName);
  args.SuppressRoomEvents = args.IsOffline = true;
  Task<bool> creating = Runner().CreateRoom(args);
  const bool isCreated = co_await creating;
  if (!isCreated || IsDestroyed()) co_return;
  match->Analytics().EnteredRoom(OfflineRoomName);
  match->UpdateGameDataAndReinitialize(GameData::GameStartData()->gameType);
  // Restore the stored match now, because the session starts next and goes on from it.
  std::optional<RoomProperties> stored;
  Guarded("The stored match",
          [&] { stored = match->IsTutorialGame() ? PreferenceManager::GetTutorialMatchState() : PreferenceManager::GetLastMatchState(); });
  // With no stored state, the new room stays as it was created.
  if (stored) match->CurrentRoom()->RestoreOfflineRoom(stored);
}

Task<> MatchConnection::BeginEntering() {
  BeginWay(Way::Kind::Search);
  match->Analytics().JoiningBegan();
  match->ForgetRoomSetup();
  ShowConnectionDialog(LocalizationService::Joining, false, false);
  // Another attempt can begin while this one waits to leave its old room. This coroutine has no
  // attempt number to compare, so its callers check theirs right after it.
  if (!Runner().InRoom()) co_return;
  Task<bool> leaving = Runner().LeaveRoom(false);
  co_await leaving;
}

Task<bool> MatchConnection::BeginEnteringInBestRegion(int attempt) {
  Task<> beginning = BeginEntering();
  co_await beginning;
  if (IsSuperseded(attempt)) co_return false;
  Task<bool> connecting = ConnectToRegion("", false, attempt);
  co_return co_await connecting;
}

// Connects to a region, or to the best one when none is named. False when that fails or the attempt is over. The caller must then return.
Task<bool> MatchConnection::ConnectToRegion(std::string region, bool reconnecting, int attempt) {
  // An empty region stands for the best one. The regions are asked for only while no best region
  // is known, and then the runner's current region is used.
  if (region.empty()) {
    if (Runner().BestMasterRegion().empty()) {
      Task<bool> asking = Runner().GetRegions();
      co_await asking;
    }
    if (IsSuperseded(attempt)) co_return false;
    region = RegionName();
    // A search reuses a live connection, but a return connects anew each time. For a named region,
    // the branch below also requires that the connection is to that region: a connection to "eu"
    // doesn't serve a code for "us".
    if (!reconnecting && Runner().ConnectedToMaster()) {
      match->Analytics().SendConnectedToMasterEvent();
      co_return true;
    }
  } else if (!reconnecting && Runner().ConnectedToMaster() && EqualsIgnoringCase(Runner().MasterRegion(), region)) {
    match->Analytics().SendConnectedToMasterEvent();
    co_return true;
  }
  Task<bool> connecting = Runner().ConnectToMaster(region);
  const bool isConnected = co_await connecting;
  // This check comes before the failure is handled. Otherwise an outdated attempt would plan
  // another try beside the attempt that has replaced it.
  if (IsSuperseded(attempt)) co_return false;
  if (isConnected) {
    match->Analytics().SendConnectedToMasterEvent();
  } else {
    match->Analytics().SendFailToConnectToMasterEvent();
    match->Analytics().EnteringEnded();
    TryAgainLater();  // the session's shutdown comes next, and may name a reason to stop
  }
  co_return isConnected;
}

// Called at the end of each attempt that has asked the service for a room.
void MatchConnection::EnteringEnded(bool isEntered, bool reconnecting) {
  MatchAnalytics& analytics = match->Analytics();
  if (isEntered) {
    const auto room = match->CurrentRoom();
    analytics.EnteredRoom(room ? room->Name() : "");
    // The region is noted in the start data because `RegionOfMatch` reads it there when the player
    // has to return to this match.
    if (const auto start = match->MultiplayerMatchStartData()) {
      start->region = Runner().MasterRegion();
      start->memory = Runner().ServiceMemory();
    }
    analytics.SendConnectedToGameEvent();
    if (reconnecting)
      SetLocalPlayerRejoin();
    else
      SetLocalPlayerFirstJoin();
  } else {
    analytics.SendFailToConnectToGameEvent();
    TryAgainLater();
  }
  analytics.EnteringEnded();
}

Task<> MatchConnection::EnterRandomRoom() {
  // Raising the number makes an earlier attempt that is still waiting outdated, so it stops at its
  // next check.
  const int attempt = ++currentAttempt;
  Task<bool> connecting = BeginEnteringInBestRegion(attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  // When the configuration allows only bots, a quick game gets a room of its own, which is hidden
  // once created. `searchesAlone` also leads to a new room, but that one isn't hidden.
  const bool isPrivate =
      DataManager::Instance()->configData->onlyBots && GameData::Match().GameModeName() == DataManager::QuickGameModeName;
  NetworkGameArgs args = ArgsFor("");
  args.MatchmakingParameters = CreateMatchmakingParameters();
  Task<bool> entering = isPrivate || searchesAlone ? Runner().CreateRoom(args) : Runner().CreateOrJoinRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    if (isPrivate) match->CurrentRoom()->HideRoom();
    match->UpdateGameDataAndReinitialize(EGameType::Multiplayer);
  }
  EnteringEnded(isEntered, false);
}

// Called before the session starts in the room. The session would give the player a seat in a match whose rules this device hasn't read.
bool MatchConnection::LeaveAbandonedRoom() {
  // All conditions must hold: a friends' match that hasn't started and whose owner has left. A
  // room whose match has started is kept even without its owner.
  const auto room = match->CurrentRoom();
  if (!room || !match->IsPlayWithFriends() || room->GameStarted() || !room->IsOwnerLeft()) return false;
  match->Analytics().EnteringEnded();
  // The handlers go first, so that the shutdown that follows from leaving isn't handled as a lost
  // connection.
  UnsubscribeFromMultiplayerEvents();
  Runner().LeaveRoom(false).RunWithoutAwait();
  TellThatRoomIsGone();
  return true;
}

Task<> MatchConnection::JoinFriendsRoom() {
  const int attempt = ++currentAttempt;
  Task<> beginning = BeginEntering();
  co_await beginning;
  if (IsSuperseded(attempt)) co_return;
  // The region is read from the code before the service is asked for anything. A code that names
  // no known region ends the attempt without a retry, because the same code would give the same
  // result again.
  const std::string region = GetRegionName();
  if (region.empty()) {
    match->Analytics().EnteringEnded();
    TellThatRoomIsGone();
    co_return;
  }
  Task<bool> connecting = ConnectToRegion(region, false, attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  NetworkGameArgs args = ArgsFor(match->MultiplayerMatchStartData()->roomName);
  Task<bool> entering = Runner().JoinRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    // This must come before the game data are updated and before `EnteringEnded`, which would mark
    // the player as joined in a room that is being left.
    if (LeaveAbandonedRoom()) co_return;
    match->UpdateGameDataAndReinitialize(EGameType::MultiplayerWithFriends);
  }
  EnteringEnded(isEntered, false);
}

Task<> MatchConnection::CreateFriendsRoom() {
  const int attempt = ++currentAttempt;
  Task<bool> connecting = BeginEnteringInBestRegion(attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  // The name is drawn only after connecting, because it begins with the number of the region that
  // the device is connected to.
  const std::string name = CreatePublicRoomName();
  if (name.empty()) {  // without a code, no friend could find the room
    match->Analytics().SendFailToConnectToGameEvent();
    match->Analytics().EnteringEnded();
    TellThatRoomIsGone();
    co_return;
  }
  NetworkGameArgs args = ArgsFor(name);
  // 300000 ms are five minutes, so the room outlasts a moment in which nobody is in it.
  args.EmptyRoomTtl = FriendsRoomLifeInMilliseconds;
  Task<bool> entering = Runner().CreateRoom(args);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    match->UpdateGameDataAndReinitialize(EGameType::MultiplayerWithFriends);
    // The start data get the name of the new room, so that `GetRegionName` can find the region in
    // it later.
    if (auto start = match->MultiplayerMatchStartData()) start->roomName = match->CurrentRoom()->Name();
  }
  EnteringEnded(isEntered, false);
}

Task<> MatchConnection::Rejoin() {
  const int attempt = ++currentAttempt;
  // This is a copy, so a change to the profile during the awaits below can't switch the attempt to
  // another room.
  const std::string roomName = DataManager::Instance()->Profile().lastUncompleteRoomId;
  BeginWay(Way::Kind::Return);
  match->Analytics().RejoiningBegan(roomName);
  match->ResetGameState();
  match->ForgetRoomSetup();
  // While a problem is shown, its dialog stays, and the device tries again without opening the
  // connection dialog.
  if (shownProblem.empty()) ShowConnectionDialog(LocalizationService::Reconnecting, false, true);
  // A friends' code must name its region, or the return ends here. For other matches an empty
  // region is allowed, and `ConnectToRegion` then takes the best one.
  const std::string region = match->IsPlayWithFriends() ? RegionOfCode(roomName) : RegionOfMatch();
  if (match->IsPlayWithFriends() && region.empty()) {
    match->Analytics().EnteringEnded();
    TellThatRoomIsGone();
    co_return;
  }
  Task<bool> connecting = ConnectToRegion(region, true, attempt);
  const bool isConnected = co_await connecting;
  if (!isConnected) co_return;

  Task<bool> entering = Runner().RejoinRoom(roomName);
  const bool isEntered = co_await entering;
  if (IsSuperseded(attempt)) co_return;
  if (isEntered) {
    if (LeaveAbandonedRoom()) co_return;
    match->UpdateGameDataAndReinitialize(GameData::GameStartData()->gameType);
    // The scene has as many seats as this device's last set-up asked for. For a match with another number, the scene is loaded anew.
    const int seats = match->CurrentRoom()->MaxPlayers();
    // If `SeatsCountFor` gives four and the scene has two seats, the scene doesn't fit and the
    // match is left for a reload. A maximum below 2 isn't taken as a number of seats.
    if (seats >= 2 && match->SeatsCountFor(seats) != static_cast<int>(match->Players.size())) {
      UnsubscribeFromMultiplayerEvents();
      // This runs while the device is still in the room, because it reads the room's name and the
      // local player.
      EnteringEnded(isEntered, true);
      Task<bool> leaving = Runner().LeaveRoom(true);
      co_await leaving;
      if (!IsDestroyed()) match->ExitGame("Ludo", false);
      co_return;
    }
  }
  EnteringEnded(isEntered, true);
}

void MatchConnection::SetLocalPlayerFirstJoin() {
  if (auto player = match->GetOwnerNetworkPlayer()) player->SetFirstJoin();
}

void MatchConnection::SetLocalPlayerRejoin() {
  if (auto player = match->GetOwnerNetworkPlayer()) player->SetRejoin();
}

// --- names of rooms ---

OrderedMap<std::string, std::string> MatchConnection::CreateMatchmakingParameters() const {
  const int version = DataManager::Instance()->Profile().matchMakingVersion;
  const auto& start = GameData::Match();
  OrderedMap<std::string, std::string> parameters;
  // The key is sent even without a city or group. Its value is then empty, so such players can
  // meet only others with an empty value.
  parameters[GroupNameKey] = start.city && start.city->roomGroup ? start.city->roomGroup->id : "";
  parameters[PlayerModeKey] = EnumName(start.playerMode);
  parameters[GameModeKey] = start.RulesId();
  // Custom rules may ask for three players, and there is no player mode for three.
  if (!start.gameMode) parameters[PlayersCountKey] = std::to_string(start.playersCount);
  // A version of 0 or less leaves the key out altogether.
  if (version > 0) parameters[GameVersionKey] = std::to_string(version);
  return parameters;
}

std::string MatchConnection::CreatePublicRoomName() const {
  const ConfigData& config = *DataManager::Instance()->configData;
  const std::string here = RegionName();
  auto region = std::ranges::find_if(config.multiplayerRegions, [&](const auto& one) { return EqualsIgnoringCase(one.token, here); });
  // Without a number for the present region no usable code can be made. The empty name tells
  // `CreateFriendsRoom` to stop.
  if (region == config.multiplayerRegions.end()) return "";
  // With order 3, two region digits and the random digits 5821, the code is "035821".
  // `RegionOfCode` relies on the same digit count to split it again.
  return ConvertToStringAndFillDigits(region->order, config.multiplayerMatchConfig.digitsCountForRegionCodeInRoomName) +
         StringExtension::GenerateRandomStringOfNumbers(config.multiplayerMatchConfig.roomNameDigitsCount);
}

std::string MatchConnection::GetRegionName() const {
  auto start = match->MultiplayerMatchStartData();
  return start ? RegionOfCode(start->roomName) : "";
}

// The region in which the player, perhaps on another device, entered the room of the unfinished match. Empty when the configuration no
// longer has it.
std::string MatchConnection::RegionOfMatch() const {
  const auto start = match->MultiplayerMatchStartData();
  // The lambda uses `start` without a check. That works because `start &&` below keeps it from
  // being called when there are no start data.
  const auto isIt = [&](const auto& one) { return EqualsIgnoringCase(one.token, start->region); };
  return start && std::ranges::any_of(DataManager::Instance()->configData->multiplayerRegions, isIt) ? start->region : "";
}

std::string MatchConnection::RegionOfCode(const std::string& code) const {
  const ConfigData& config = *DataManager::Instance()->configData;
  // A negative setting counts as 0, and with 0 digits no code names a region.
  const auto digitsCount = static_cast<size_t>(std::max(config.multiplayerMatchConfig.digitsCountForRegionCodeInRoomName, 0));
  if (digitsCount == 0 || code.size() < digitsCount) return "";
  int order = 0;
  const char* end = code.data() + digitsCount;
  // The whole prefix must be a number. With two digits, "035821" gives order 3, while "3a5821"
  // stops at the letter and gives no region.
  if (auto [stop, error] = std::from_chars(code.data(), end, order); stop != end || error != std::errc()) return "";
  auto region = std::ranges::find(config.multiplayerRegions, order, &MultiplayerRegionData::order);
  return region == config.multiplayerRegions.end() ? "" : region->token;
}

std::string MatchConnection::ConvertToStringAndFillDigits(int number, int digitsCount) {
  // With two digits, 3 becomes "03". A longer number isn't cut: 12 with one digit stays "12", so
  // the configured count must be wide enough for the largest order.
  std::string digits = std::to_string(number);
  const auto wanted = static_cast<size_t>(std::max(digitsCount, 0));
  return digits.size() < wanted ? std::string(wanted - digits.size(), Zero) + digits : digits;
}

void MatchConnection::ShowConnectionDialog(const std::string& labelText, bool isTrainingMatch, bool reconnection) {
  DialogManager::Instance()->Show<EstimatedTimeDialog>(
      EstimatedTimeDialog::ConstructParameters(labelText, GameData::Match().gameMode, reconnection, isTrainingMatch));
}

}  // namespace ludo
