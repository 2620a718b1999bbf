/*
 * Takes the match from an entered room to its first turn through a chain of requests and
 * callbacks: the room, the user's player, the seats, the board and the countdown.
 * `NetworkGameInitializationState` records the stage reached, and a change of host reads it to
 * repeat the request for a seat. Seats are filled from the room's records by slot, so slots must
 * be settled before the records are read. At the start, a fresh match may charge the fee and count
 * the game, while a returning player catches up with the room instead. Both paths then meet to
 * show the turn and make the next move.
 */
#include <algorithm>
#include <cmath>

#include "core/localisation/localization_service.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_bots.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/controller/match_playback.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/guid.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

// Sets the match room up, from the first player in it to the first turn. The controller asks the room for each stage, and the room's
// callback starts the next one. If the room has passed a stage already, the callback comes at once; otherwise it comes when the room has
// changed.

namespace ludo {

using State = ENetworkGameInitializationState;

void LudoGameController::CreateMultiplayerGameState() {
  // The state is set before the room is asked, because the callback may run inside the call and
  // move the state on. Setting it afterwards would put the match back to an earlier stage.
  NetworkGameInitializationState = State::InitializingRoom;
  NetworkGameManager()->InitializeRoomIfNecessary(*this, *this, *this, static_cast<int>(ludoBoard->boardParts.size()),
                                                  static_cast<int>(GetPrizedPlaceRewards().size()), IsTutorialGame(), IsTrainingGame());
}

void LudoGameController::RoomInitialized() { CreateNetworkPlayerState(); }

void LudoGameController::CreateNetworkPlayerState() {
  NetworkGameInitializationState = State::InitializingPlayer;
  auto room = CurrentRoom();
  if (!room) return;
  // Once the match runs, the master gives out no more seats (see `PlayerIsReadyInRoom`), so a user
  // who isn't ready in the room by then would wait in vain.
  if (room->GameStarted() && !room->IsLocalPlayerReady(GetLocalPlayerUserId())) return connection->LeaveWithoutSeat();
  NetworkGameManager()->InitializeLocalPlayerIfNecessary();
}

void LudoGameController::PlayerIsReadyInRoom(const PlayerIsReadyEventData& player) {
  auto room = CurrentRoom();
  // Only the master's device sets up a new player. Otherwise several devices could give the same
  // player different seats.
  if (room && !room->GameStarted() && room->IsLocalPlayerMaster()) room->InitializeNewPlayer(player);
}

void LudoGameController::LocalPlayerInitialized() { SetNetworkPlayerState(); }

// The order matters. The slots come first, because the records are looked up by slot. The static
// records come before the dynamic ones, because `InitializeSeat` sets `ownerPlayer` and
// `PlayersDynamicsUpdated` needs it to see whether the user has finished.
void LudoGameController::SetNetworkPlayerState() {
  SetupPlayerSlots();
  PlayersStaticsUpdated();
  LudoGameLogic()->UpdatePrizedPlaceRewards();  // a player who comes back may have won a place meanwhile
  PlayersDynamicsUpdated();
  CreateMultiplayerBoardState();
}

void LudoGameController::SetupPlayerSlots() {
  auto room = CurrentRoom();
  auto localPlayer = GetOwnerNetworkPlayer();
  if (!room || !localPlayer) return;
  const int actorNumber = localPlayer->ActorNumber();
  auto record = room->GetPlayerStaticByActorNumber(actorNumber);
  // Without a record the user counts as slot 0 for the colors, and the seats keep the slots they
  // have.
  const int ownerSlot = record ? record->SlotIndex : 0;
  const auto seats = LudoPlayers();
  // Turns the seats so that their slots are counted from the user's. With four board parts and the
  // user in slot 2, an offset of 3 gives (2 + 3) % 4 = 1. Once a seat holds the user's actor
  // number this is skipped, so a later call doesn't move seats that are in use.
  if (record && std::ranges::none_of(seats, [&](LudoPlayer* seat) { return seat->ActorNumber == actorNumber; }))
    for (size_t i = 0; i < seats.size(); i++)
      seats[i]->UpdateSlotIndex((ownerSlot + GetUserSlotIndex(static_cast<int>(i))) % static_cast<int>(ludoBoard->boardParts.size()));

  UpdateColors(ownerSlot);
  ludoBoard->BoardColorsUpdate(PlayersColorAssets, SimpleBoardColors);
  GameViewController::Instance()->UpdatePlayerPanelsColor();
}

// --- the seats, as the room's records describe them ---

void LudoGameController::PlayersStaticsUpdated() {
  auto room = CurrentRoom();
  if (!room) return;
  for (LudoPlayer* seat : LudoPlayers()) {
    // A negative slot is never looked up. Such a seat is treated like one whose slot has no
    // record, and is cleared.
    auto record = seat->SlotIndex < 0 ? nullptr : room->GetPlayerStatic(seat->SlotIndex);
    if (!record) {
      // This test must come before `ClearPlayer`, because it reads who held the seat. It tells
      // friends who are still waiting that the maker of the room has gone. After the start the
      // match goes on without this dialog.
      if (seat->ActorNumber == LudoNetworkGameRoom::FirstPlayerActorNumber && seat->IsLeft() && room->IsPlayWithFriends() &&
          !room->GameStarted())
        connection->ShowPlayWithFriendsErrorDialog(LocalizationService::HostLeftTitle, LocalizationService::HostLeftDescription);
      seat->ClearPlayer();
      continue;
    }
    // Another player may have taken the seat while this device was away.
    if (seat->IsInitialized && seat->ActorNumber != record->ActorNumber) seat->ClearPlayer();
    // The flag is read again, because the seat may have been cleared just above. A seat that is
    // still initialized keeps its player and only gets its sources anew.
    if (seat->IsInitialized)
      seat->InitializeSources(*this, *this, *this, *room, *room, *this, *gameStepGenerator, *LudoGameLogic());
    else
      InitializeSeat(*seat, *record, *room);
  }
  UpdateWaitForPlayersDialog();
  UpdateTokenOverlapIndexes();
  ludoChatManager->UpdateChatDialogPlayerPanels();
}

void LudoGameController::InitializeSeat(LudoPlayer& seat, const PlayerStaticData& record, LudoNetworkGameRoom& room) {
  // A record can exist without a person in the room. The pointer is then null, and the seat is set
  // up as an AI player.
  RealtimePlayer* person = room.FindPlayer(record.ActorNumber);
  const bool isOwner = person && person->IsLocal();
  if (isOwner) {
    const int partsCount = static_cast<int>(ludoBoard->boardParts.size());
    ownerPlayer = &seat;
    // The slot's distance to the end of the round, which `PutTokensRight` uses to find places on
    // the board. With four parts, slot 1 gives 3, and slot 0 gives 4 % 4 = 0, so the result stays
    // a valid index.
    hostIndex = (partsCount - seat.SlotIndex) % partsCount;
  }
  auto dynamicRecord = room.GetPlayerDynamic(seat.SlotIndex);
  // A seat without a dynamic record starts with its home closed.
  seat.Initialize(LudoGameLogic()->DiceCount() * Util::SixDiceMaxCount, isOwner,
                  isOwner  ? EPlayerType::Human
                  : person ? EPlayerType::Multiplayer
                           : EPlayerType::AI,
                  record, dynamicRecord && dynamicRecord->IsHomeOpen, *this, *this, *this, room, room, *this, *gameStepGenerator,
                  *LudoGameLogic());
}

void LudoGameController::PlayersDynamicsUpdated() {
  auto room = CurrentRoom();
  if (!room) return;
  std::vector<LudoPlayer*> seats = LudoPlayers();
  std::erase_if(seats, [](LudoPlayer* seat) { return !seat->IsInitialized; });
  for (LudoPlayer* seat : seats) {
    if (auto record = room->GetPlayerDynamic(seat->SlotIndex)) {
      // Works on a copy, so that the place on which the room has agreed replaces the recorded one
      // for the seat without changing the room's own record.
      PlayerDynamicData agreed = *record;
      agreed.Place = room->GetAgreedPlace(seat->SlotIndex);
      seat->UpdatePlayerDynamicData(agreed);
    }
    seat->CheckControllerChange();
    seat->ShowWhetherAway();
  }
  UpdateWaitForPlayersDialog();
  // The player has finished before the others, so book the end for them now. The end for all is booked when the room reports it.
  if (ownerPlayer && ownerPlayer->Place > 0 && !HasEverybodyPlace()) end->Book(false);
  // The places are shown only after tokens that are still moving have arrived, so a seat isn't
  // shown as finished before its last token is.
  playback->AfterArrivals({this, &LudoGameController::ShowPlaces});
}

bool LudoGameController::HasEverybodyPlace() const {
  // Seats without a player count as placed. Otherwise a match with empty seats would never be
  // complete.
  return std::ranges::all_of(LudoPlayers(), [](LudoPlayer* seat) { return !seat->IsInitialized || seat->Place > 0; });
}

void LudoGameController::ShowPlaces() {
  // Worked out when the arrivals are over, not when the callback was handed over, so places that
  // were given in the meantime count too.
  const bool everybodyHasPlace = HasEverybodyPlace();
  for (LudoPlayer* seat : LudoPlayers())
    if (seat->IsInitialized) seat->CheckIfGameEnded(everybodyHasPlace);
}

// --- the board ---

void LudoGameController::CreateMultiplayerBoardState() {
  NetworkGameInitializationState = State::InitializingBoard;
  const ConfigData& config = *DataManager::Instance()->configData;
  auto tokens = IsTutorialGame() ? LudoGameLogic()->GenerateTokensInitialData(config.tutorialData->tokens)
                                 : LudoGameLogic()->GenerateTokensInitialData();
  const std::vector<int> slots = CurrentRoom()->Slots();
  // Drops the tokens of slots that nobody holds. If the room has slots 0 and 2, a token of slot 1
  // is removed before the board is published.
  std::erase_if(tokens, [&](const auto& token) { return std::ranges::find(slots, token->PlayerSlotIndex) == slots.end(); });
  std::vector<std::shared_ptr<DynamicTileData>> tiles;
  // A match with bots takes neither branch and hands the room an empty list of tiles, unless it is
  // the tutorial, which brings its own from the configuration.
  if (IsTutorialGame())
    tiles = gameStepGenerator->GenerateTutorialFunctionalTiles(config.tutorialData->functionalTiles);
  else if (!IsPlayWithBots())
    tiles = GenerateFunctionalTiles(tokens);
  if (auto manager = NetworkGameManager()) manager->InitializeBoardIfNecessary(tokens, tiles);
}

std::vector<std::shared_ptr<DynamicTileData>> LudoGameController::GenerateFunctionalTiles(
    const std::vector<std::shared_ptr<TokenData>>& tokens) {
  std::vector<int> slots;
  for (LudoPlayer* seat : LudoPlayers()) slots.push_back(seat->SlotIndex);
  // Each token pointer converts to a pointer to its base type, but a vector of them doesn't, so
  // the list is built again. The tokens themselves are shared, not copied.
  std::vector<std::shared_ptr<BaseTileData>> busyTiles(tokens.begin(), tokens.end());
  return gameStepGenerator->GenerateFunctionalTiles(slots, tokens, busyTiles, true);
}

void LudoGameController::BoardInitialized() { SetMultiplayerBoardState(); }

void LudoGameController::SetMultiplayerBoardState() {
  showLeaderBoardRewards = LeaderBoardManager::Instance()->IsPlayerRacing() && !IsPlayWithFriends() && !IsPlayWithBots();
  LayBoard();
  CreateMultiplayerGameStartCountdownTimer();
}

// Puts the room's present state on the board. It runs when the board is first initialized and
// again when friends start, so it works from the records and not from what was laid before.
void LudoGameController::LayBoard() {
  auto room = CurrentRoom();
  if (!room) return;
  for (LudoPlayer* seat : LudoPlayers()) {
    ludoBoard->boardParts.at(static_cast<size_t>(seat->PlayerBoardPartIndex))->EnableTokens();
    // Open the homes that captures have opened while this device was away, because the device doesn't play these captures any more.
    auto record = seat->IsInitialized ? room->GetPlayerDynamic(seat->SlotIndex) : nullptr;
    if (record && record->IsHomeOpen) seat->OpenHome();
    if (seat->IsLeft()) seat->PutTokensAsFinished(LudoGameLogic()->GameFinishRule->GetLeftTokensCountToWin(seat->TokensCount(), 0));
  }
  LudoGameLogic()->ApplyInitialData(room->GetAllDynamicTiles(), room->GetAllTokens());
}

void LudoGameController::OwnerStartedTheGame(bool readyToStart) {
  auto room = CurrentRoom();
  if (!readyToStart || !room) {
    ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::WaitingForFriends);
    return;
  }
  // The board isn't laid here but in the callback, because friends may take or leave seats until
  // the room has started.
  room->StartGame({this, &LudoGameController::LayBoardForFriends});
}

void LudoGameController::LayBoardForFriends() {
  PlayersStaticsUpdated();  // shows players who have just taken a seat
  // Must follow the refresh of the seats, because the logic's players are chosen by the actor
  // numbers that the refresh sets. In the other order, somebody who sat down last would be
  // missing.
  UpdateGameLogicPlayers();
  auto tokens = LudoGameLogic()->GenerateTokensInitialData();
  NetworkGameManager()->InitializeBoardWithPredeployedTokensIfNecessary(tokens, GenerateFunctionalTiles(tokens));
}

void LudoGameController::BoardInitializedWithPredeployedTokens(bool needToBeUpdated) {
  if (needToBeUpdated) LayBoard();
}

void LudoGameController::UpdateGameLogicPlayers() {
  auto seats = LudoPlayers();
  // Actor number 0 marks a seat without a player. `GameStartCountdownIsFinished` uses the same
  // test to clear such seats from the board.
  std::erase_if(seats, [](LudoPlayer* seat) { return seat->ActorNumber == 0; });
  LudoGameLogic()->UpdatePlayers({seats.begin(), seats.end()});
}

// --- the countdown ---

void LudoGameController::CreateMultiplayerGameStartCountdownTimer() {
  if (IsPlayWithFriends()) SaveLastPlaySetup();
  NetworkGameInitializationState = State::InitializingGameStartCountdownTimer;
  if (IsTrainingGame() || IsLocalMultiplayer()) connection->ShowConnectionDialog(LocalizationService::Joining, IsTrainingGame(), false);
  if (auto manager = NetworkGameManager()) manager->InitializeGameStartCountdownTimerIfNecessary();
}

void LudoGameController::SaveLastPlaySetup() {
  DataManager& data = *DataManager::Instance();
  UserData& user = *data.userData;
  auto room = CurrentRoom();
  // A room that is already noted as unfinished isn't overwritten, so the note stays as it was when
  // the user comes back.
  if (user.HasUncompleteGame() || !room) return;
  // Called for its side effect: it creates the table's id if there is none, so that the id exists
  // before the user's data is saved.
  NameTable();
  user.SetLastUncompletRoomId(room->Name());
  data.SaveUserData();
}

void LudoGameController::CountdownTimersUpdated(float gameStartTimer, float addBotTimer, float timersUpdateFrequency) {
  NetworkGameInitializationState = State::RunningGameStartCountdownTimer;
  // The time is already up, so there is nothing to count. The value goes back to the room at once,
  // and no routine is started.
  if (gameStartTimer <= 0) {
    if (auto room = CurrentRoom()) room->SyncGameStartCountdownTimer(gameStartTimer, addBotTimer);
    return;
  }
  if (IsTutorialGame() || IsPlayWithBots()) return;
  SceneCoroutineRunner& runner = *SceneCoroutineRunner::Instance();
  // The room's new values replace those of the running countdown. Without this stop, two routines
  // would count down and publish side by side.
  runner.StopRoutine(countdownRoutine);
  countdownRoutine = runner.StartRoutine(RunGameStartCountdown(gameStartTimer, addBotTimer, timersUpdateFrequency));
}

// Every device counts down and publishes its values. The room keeps the lowest ones. The start of the match ends this routine.
Routine LudoGameController::RunGameStartCountdown(float gameStartTimer, float addBotTimer, float timersUpdateFrequency) {
  float untilSync = timersUpdateFrequency;
  // No real second equals this value, so the dialog is set in the first frame that has one.
  int shownSecond = std::numeric_limits<int>::max();
  while (gameStartTimer > 0) {
    co_yield NextFrame();
    auto countDown = [](float& timer) { timer = std::max(0.0F, timer - Time::Delta()); };
    countDown(untilSync);
    countDown(addBotTimer);
    countDown(gameStartTimer);
    if (const int second = static_cast<int>(gameStartTimer); second != shownSecond) {
      shownSecond = second;
      // The fraction is cut off and one is added, so the display rounds up: 4.7 seconds are shown
      // as 5, and 0.3 as 1. The dialog is touched only when the whole second changes, not in each
      // frame.
      if (auto* dialog = DialogManager::Instance()->Get<EstimatedTimeDialog>()) dialog->SetCountdownView(second + 1);
    }
    // Publishes when the interval is over or the countdown has reached zero, so the end isn't held
    // back until the next interval. With 5 seconds left and an interval of 2, values go out at
    // about 3, 1 and 0 if nothing restarts the routine.
    if (untilSync > 0 && gameStartTimer > 0) continue;
    untilSync = timersUpdateFrequency;
    auto room = CurrentRoom();
    if (!room) break;
    room->SyncGameStartCountdownTimer(gameStartTimer, addBotTimer);
  }
}

void LudoGameController::WaitUntilPlayersConnect() {
  DialogManager::Instance()->Hide<EstimatedTimeDialog>();
  auto room = CurrentRoom();
  if (!room) return;
  // Asked first, so that a user who is already leaving isn't shown a dialog about the host or the
  // wait.
  if (connection->OwnerIsTryingToLeave()) return connection->LeavePresentRoom();
  const auto isMaker = [](const LudoPlayer* seat) { return seat->ActorNumber == LudoNetworkGameRoom::FirstPlayerActorNumber; };
  if (std::ranges::none_of(LudoPlayers(), isMaker))
    return connection->ShowPlayWithFriendsErrorDialog(LocalizationService::HostLeftTitle, LocalizationService::HostLeftDescription);
  ShowWaitForPlayersDialog(room->Name(), {this, &LudoGameController::OwnerStartedTheGame});
}

// --- the start ---

void LudoGameController::GameStarted(bool gameIsAlreadyStarted) { GameStartCountdownIsFinished(gameIsAlreadyStarted); }

void LudoGameController::GameStartCountdownIsFinished(bool gameIsAlreadyStarted) {
  // Comes before any early return, so that the countdown stops publishing its values even if the
  // room is gone or the user has no seat.
  SceneCoroutineRunner::Instance()->StopRoutine(countdownRoutine);
  auto room = CurrentRoom();
  if (!room) return;
  // A user without a seat leaves here, before a game is counted or a fee is taken.
  if (!ownerPlayer || !ownerPlayer->IsOwner()) return connection->LeaveWithoutSeat();
  UpdateGameLogicPlayers();
  GameData::GameStartData()->UpdatePlayersCount(room->GetAllPlayersCount());
  LudoGameLogic()->UpdatePrizedPlaceRewards();
  for (LudoPlayer* seat : LudoPlayers())
    if (seat->ActorNumber == 0) seat->ClearFromBoard();
  if (!DataManager::Instance()->userData->HasUncompleteGame()) room->VerifyOwnerPlayer(ownerPlayer->SlotIndex);
  if (IsPlayWithFriends()) IncreaseNumberOfGamesPlayedWithFriends(gameIsAlreadyStarted);
  NetworkGameInitializationState = State::Initialized;
  NameTable();

  // A returning user has already joined this match, so nothing is charged for entry or greeted
  // again. What happened in the room is caught up with instead.
  if (gameIsAlreadyStarted) {
    DialogManager::Instance()->Hide<EstimatedTimeDialog>();
    ownerPlayer->PayReroll();
    ownerPlayer->ReturnGemsOfLostRerolls();
    // Steps may have been accepted while the user was away. Points already in the user's journal
    // are recognized by name and not added twice.
    CountRacePoints();
    room->RestoreStateAndCheckGameFinished();
    if (connection->OwnerIsTryingToLeave()) connection->LeavePresentRoom();  // the player had quit, but the room doesn't know it
    ShowBoardChest(false);
  } else if (!connection->IsLeaving()) {  // a player who is already leaving doesn't pay for a match that starts meanwhile
    BeginFreshMatch(*room);
  }
  analytics.GameIsRunning();
  hasBegun = true;
  LogPlayersRubberBanding();
  ShowPlayersWinToggle();

  // A match that ended during the user's absence has no next move. The goals and the banner below
  // are set up all the same.
  if (!room->GameFinished()) GoOnWithTurn(*room, gameIsAlreadyStarted);
  InitializeGoals();
  ShowBanner();
}

// Gives the table an id on the first call and the same one afterwards. `CountRacePoints` builds
// the names of the points from it, so a new id in the middle of a match would make counted points
// look new. The method is const, yet it writes to the shared start data.
const std::string& LudoGameController::NameTable() const {
  std::string& id = LudoGameStartData()->tableId;
  if (id.empty()) id = PreferenceManager::GetInstallationId() + "/" + NewGuid();
  return id;
}

void LudoGameController::BeginFreshMatch(const LudoNetworkGameRoom& room) {
  if (IsOffline()) PreferenceManager::SetMatchTableId(NameTable());
  if (IsPlayWithFriends()) {
    HideWaitForPlayersDialog();
  } else if (!IsTutorialGame() && !IsPlayWithBots()) {
    if (auto* dialog = DialogManager::Instance()->Get<EstimatedTimeDialog>()) dialog->PlayersFound();
    // If the service never got this start, the match starts a second time after the reconnection. Then the player has already paid.
    if (DataManager::Instance()->userData->lastUncompleteRoomId != room.Name()) RemovePrice();
  }
  AccentBoardElements();
  if (!IsPlayWithFriends()) {
    if (IsPlayWithBots()) {
      IncreaseNumberOfGamesPlayedWithBots();
    } else {
      IncreaseNumberOfGamesPlayed();
      analytics.SendNonTutorialMatchesPlayedEventMMP();
    }
    // Must come after the fee and the counters. They compare the noted room with this one or ask
    // whether a game is unfinished, so noting the room first would make a new match look like one
    // that was already paid and counted.
    SaveLastPlaySetup();
  }
  for (LudoPlayer* seat : LudoPlayers()) seat->SetReadyForGreeting();
  analytics.SendMultiplayerGameStartedEvent();
  analytics.SendAnalyticsLeaderBoardMatchStarted();
}

void LudoGameController::RemovePrice() {
  const int price = GameData::GetGamePrice();
  if (price == 0) return;
  UserData& user = *DataManager::Instance()->userData;
  // With 30 coins and a price of 100, the amount is 30 and the user is left with 0. A negative
  // balance gives an amount of 0, so the fee never adds coins.
  const int amount = std::clamp(user.coins, 0, price);  // the player may have fewer coins than the price
  user.coins -= amount;
  DataManager::Instance()->NoteCost("fee", RewardType::Coin, amount);
  // Keeps what was really taken, which can be less than the price.
  LudoGameStartData()->paidCoins = amount;
  AnalyticEvents::SendSpendEvent("Coin", "Coin", amount, user.coins, AnalyticEvents::ParametersValue::MatchJoin, analytics.RoomId(),
                                 analytics.RoomType());
  CacheService::SaveUserResourcesDelta(user.UserId, -amount, 0, 0);
  DataManager::Instance()->SaveUserData();
}

void LudoGameController::IncreaseNumberOfGamesPlayed() {
  UserData& user = *DataManager::Instance()->userData;
  // A match that the user enters again after a break was counted at its first start.
  if (!user.HasUncompleteGame()) user.IncreaseTotalMatchesCount();
}

void LudoGameController::IncreaseNumberOfGamesPlayedWithBots() {
  UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame()) user.IncreaseTotalMatchesWithBotsCount();
}

void LudoGameController::IncreaseNumberOfGamesPlayedWithFriends(bool gameIsAlreadyStarted) {
  auto room = CurrentRoom();
  // The stored room name makes each room count once in a row, however often the user leaves it and
  // comes back.
  if (!room || PreferenceManager::GetLastPlayWithFriendsRoomName() == room->Name()) return;
  DataManager::Instance()->userData->IncreaseTotalMatchesWithFriendsCount();
  StoreLastPlayWithFriendsRoomName();
  if (gameIsAlreadyStarted) DataManager::Instance()->SaveUserData();
}

void LudoGameController::StoreLastPlayWithFriendsRoomName() {
  if (auto room = CurrentRoom()) PreferenceManager::SetLastPlayWithFriendsRoomName(room->Name());
}

void LudoGameController::GoOnWithTurn(LudoNetworkGameRoom& room, bool gameIsAlreadyStarted) {
  PreferenceManager::SetLastGamePassedView(EGameplayView::Gameplay);
  // Marks that the user missed the beginning of the decision. Without this mark
  // `GetMissedDecisionTime` returns 0, as if the decision had only just begun.
  if (gameIsAlreadyStarted) NoteAbsence();
  auto holder = room.GetTurnHolder();
  LudoPlayer* seat = holder ? GetPlayerBySlotIndex(holder->PlayerSlotIndex) : nullptr;
  // A slot without a seat, or a seat whose player has left, gets no turn view. The move itself is
  // still asked for below.
  if (seat && !seat->IsLeft()) {
    if (gameIsAlreadyStarted && !holder->TurnEnded) seat->CatchUpWithTurn(*holder);
    SetTurnHolderTurnView();
  }
  // While the user was coming back, the device that played for them may have made more steps. They arrive before the service's answer, so
  // wait for this answer. If steps are still being shown then, the end of the last one leads to the next move.
  const auto goOn = [this] {
    if (!playback->AreAllPlayed()) return;
    if (IsTurnHolderOnwerAndStillPlaying() && !IsTutorialGame()) ownerPlayer->OfferRerollAgain();
    DoNextMoveIfPossible(false, -1);
  };
  // A fresh match has no steps to wait for and goes on at once. The -1 says that no player's
  // leaving is the cause, whereas `PlayerLeftTheRoom` passes the leaver's slot.
  gameIsAlreadyStarted ? room.WhenTaken({this, goOn}) : DoNextMoveIfPossible(false, -1);
  chat->MakeChatInteractable();
}

void LudoGameController::MultiplayerSessionHostChanged() {
  if (IsGameStarted()) {
    // While the user still has to decide, a new host changes nothing for this device, and the
    // user's turn must not be played for them.
    if (IsGameFinished() || IsTurnHolderOnwerAndStillPlaying()) return;
    PlayersDynamicsUpdated();
    const auto goOn = [this] {
      // Asked a second time, because the turn may have passed to the user in the frame between.
      if (!IsTurnHolderOnwerAndStillPlaying()) DoNextMoveIfPossible(false, -1);
    };
    CallLater(0, {this, goOn});  // in the next frame, for the reason given in `PlayerLeftTheRoom`
  } else if (NetworkGameInitializationState == State::InitializingPlayer) {
    CreateNetworkPlayerState();  // the former master may have left before it gave this player a seat
  }
}

void LudoGameController::RoomPropertyUpdated() {
  // Stores the match state at each change that the room reports. Without a room, the state stored
  // last is kept.
  if (auto room = CurrentRoom()) PreferenceManager::SetLastMatchState(room->OfflineCustomProperties());
}

}  // namespace ludo
