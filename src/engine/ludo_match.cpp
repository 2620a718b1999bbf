/*
 * Drives the turns of a match for the seats that this device owns. `DoNextMoveIfPossible` decides
 * whether a turn may be opened or continued here and asks the logic for a move; the generated
 * steps come back through `SynchronizeGeneratedSteps`, which applies and publishes them in one
 * write. The state lives in the room, so the getters only pass questions on and answer with null,
 * false, or an empty list while there is no room. Places are given both before a move is asked for
 * and after steps are written.
 */
#include "engine/ludo_match.h"

#include <algorithm>
#include <cmath>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/generator/game_step_generator.h"
#include "engine/logic/match_logic.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/seat.h"

namespace ludo {
namespace {

// Seconds that devices usually need to show the steps. The time for the next decision starts after them.
constexpr double usualShowingTime = 1.5;

// Gives a moment on the server's clock in whole milliseconds, so that it means the same on each
// device. At server time 100.25, a delay of 1.5 seconds gives 101750.
int64_t AskedIn(double seconds) { return std::llround((DataManager::Instance()->ServerTime() + seconds) * 1000); }

}  // namespace

LudoMatch::LudoMatch() : gameStepGenerator(std::make_shared<GameStepGenerator>()) {}
LudoMatch::~LudoMatch() = default;

// --- turns ---

std::vector<Seat*> LudoMatch::GetOwnedPlayers() {
  // Without a room nobody counts as master, so only the user's own seat can remain. The list from
  // `GetPlayers` is a copy, and erasing from it leaves the match's seats alone.
  const auto room = MatchRoom();
  const bool isMaster = room && room->IsLocalPlayerMaster();
  auto seats = GetPlayers();
  std::erase_if(seats, [&](Seat* seat) {
    const bool isOwned = seat->IsOwner() || (isMaster && (seat->IsBot || !seat->IsPlayerActive()));
    return !seat->IsInitialized || seat->IsLeft() || !isOwned;
  });
  return seats;
}

// Worked out anew on each call, because the master device and the presence of players can change
// during the match.
bool LudoMatch::OwnsSeat(int slotIndex) {
  return std::ranges::any_of(GetOwnedPlayers(), [&](Seat* seat) { return seat->SlotIndex == slotIndex; });
}

void LudoMatch::DoNextMoveIfPossible(bool playerLeft, int leftPlayerSlotIndex) {
  // Comes before the checks, so that they and the choice of the next seat read the room with all
  // places given.
  GivePlaces();
  auto room = MatchRoom();
  if (!room || room->GameFinished() || IsLeavingOthers()) return;
  auto holder = room->GetTurnHolder();
  int slot = room->GetNextTurnHolderSlotIndex();
  bool isNewTurn = true;
  if (holder) {
    const int holderSlot = holder->PlayerSlotIndex;
    Seat* holderSeat = GetPlayerBySlotIndex(holderSlot);
    // If the holder itself has left, its slot replaces the one passed in, and its open turn is
    // treated as abandoned below.
    if (holderSeat && holderSeat->IsLeft()) leftPlayerSlotIndex = holderSlot;
    const int next = slot;
    if (playerLeft && leftPlayerSlotIndex != holderSlot) {
      // The player who left didn't have the turn. Go on only if that player's turn would have come next, because then no other device opens
      // a turn. `next` may already be the seat after the one that was left.
      const int partsCount = std::max(room->BoardPartsCount(), 1);
      auto turnsUntil = [&](int seat) { return (seat - holderSlot + partsCount - 1) % partsCount; };
      // With 4 parts and the holder at slot 2, slots 3, 0, 1 and 2 give 0, 1, 2 and 3. If slot 3
      // left and `next` is 0, then 0 is not above 1 and the code goes on. If slot 1 left and
      // `next` is 3, then 2 is above 0 and it stops.
      if (!holder->TurnEnded || leftPlayerSlotIndex < 0 || turnsUntil(leftPlayerSlotIndex) > turnsUntil(next)) return;
    }
    Seat* left = GetPlayerBySlotIndex(leftPlayerSlotIndex);
    // A turn that has neither ended nor lost its player goes on with the same holder, who is asked
    // for another move.
    isNewTurn = holder->TurnEnded || (left && left->IsLeft());
    slot = isNewTurn ? next : holderSlot;
  }
  if (slot < 0 || !OwnsSeat(slot)) return;  // no seat plays any more, or another device drives this one

  if (isNewTurn) {
    // Must be read before `holder` is replaced. A seat that gets two turns in a row doesn't run
    // `TurnStart` again.
    const bool isOtherSeat = !holder || holder->PlayerSlotIndex != slot;
    holder = std::make_shared<TurnHolderPlayerData>(slot);
    holder->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::NewRoll));
    holder->AskedAt = AskedIn(0);
    // A round begins whenever the first player's slot opens a turn, and it is counted before the
    // new holder is written.
    if (slot == room->FirstPlayerSlot()) room->IncreaseGameRound();
    room->AddTurnHolder(holder);
    if (isOtherSeat) Logic()->TurnStart(slot);
  }
  // The holder is checked again, since the calls above may have changed its turn. The 0 leaves the
  // die free and the -1 leaves the choice of token open.
  if (CanGoOn() && holder->PlayerSlotIndex == slot && !holder->TurnEnded) Logic()->DoNextMove(slot, 0, -1);
}

void LudoMatch::SynchronizeGeneratedSteps(const Steps& steps) {
  auto room = MatchRoom();
  if (steps.empty() || !room) return;
  // The order matters: rewards need the tiles that the steps will use up, and the end of the turn
  // is worked out from the state after the steps. All of it goes out as one write, so no device
  // gets steps without their results.
  room->WriteTogether([&] {
    Logic()->ClaimRewards(steps);
    if (const auto holder = room->GetTurnHolder()) holder->AskedAt = AskedIn(usualShowingTime);
    gameStepGenerator->ApplySteps(steps);
    // A copy, because the end of the turn may have to be added to what is published. That step is
    // applied on its own, as the others have already been applied.
    Steps all = steps;
    if (const auto end = gameStepGenerator->GenerateTurnEndAfter(steps)) {
      gameStepGenerator->ApplySteps({end});
      all.push_back(end);
    }
    room->AddSteps(std::move(all));
  });
  const auto takesRaceItem = [](const auto& step) {
    const auto* use = dynamic_cast<const DynamicTileUseStep*>(step.get());
    return use && use->Type == BoardTileActionType::LeaderboardReward;
  };
  if (std::ranges::any_of(steps, takesRaceItem)) OnRaceItemTaken();
  // Only now do the room's tokens show whether these steps have brought a seat's last needed token
  // home.
  GivePlaces();
}

void LudoMatch::GivePlaces() {
  auto room = MatchRoom();
  if (!room || !room->GameStarted() || room->GameFinished()) return;
  for (const Seat* seat : GetOwnedPlayers()) {
    const auto record = room->GetPlayerDynamic(seat->SlotIndex);
    // A negative place means that the seat has none yet. This lets the method run after every step
    // without giving a seat a second place.
    if (record && record->Place < 0 && HasTokensHome(seat->SlotIndex)) room->AddFinishedPlayer(seat->SlotIndex);
  }
}

bool LudoMatch::HasTokensHome(int slotIndex) {
  const auto all = static_cast<int>(GetPlayerTokens(slotIndex).size());
  const auto home = static_cast<int>(GetPlayerTokensInHome(slotIndex).size());
  // The first test covers a seat without tokens: 0 of 0 at home could otherwise pass for finished.
  return home > 0 && Logic()->GameFinishRule->CheckPlayerFinished(all, home);
}

Seat* LudoMatch::GetPlayerBySlotIndex(int slotIndex) {
  if (slotIndex < 0) return nullptr;  // seats without a slot have -1
  const auto seats = GetPlayers();
  const auto found = std::ranges::find(seats, slotIndex, &Seat::SlotIndex);
  return found == seats.end() ? nullptr : *found;
}

// --- what the room knows ---

int LudoMatch::GetPlayerInHomeTokensCount(int playerSlotIndex) { return static_cast<int>(GetPlayerTokensInHome(playerSlotIndex).size()); }

// Takes the player's actor number, not a slot index, as do the two methods below.
bool LudoMatch::GetPlayerIsLeftStatus(int actorNumber) {
  auto room = MatchRoom();
  return room && room->PlayerLeftTheGame(actorNumber);
}

bool LudoMatch::GetPlayerIsVerifiedStatus(int actorNumber) {
  auto room = MatchRoom();
  return room && room->IsPlayerVerified(actorNumber);
}

bool LudoMatch::GetPlayerIsActiveStatus(int actorNumber) {
  auto room = MatchRoom();
  RealtimePlayer* player = room ? room->FindPlayer(actorNumber) : nullptr;
  // In a recreated room a listed player counts as active only after rejoining. Until then, the
  // master device drives the seat.
  return player && !player->IsInactive() && (!room->GameIsRecreated() || player->HasRejoined());
}

std::shared_ptr<PlayerStaticData> LudoMatch::GetPlayerStatic(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetPlayerStatic(playerSlotIndex) : nullptr;
}

std::shared_ptr<PlayerDynamicData> LudoMatch::GetPlayerDynamic(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetPlayerDynamic(playerSlotIndex) : nullptr;
}

std::shared_ptr<TokenData> LudoMatch::GetPlayerToken(int playerSlotIndex, int tokenId) {
  auto room = MatchRoom();
  return room ? room->GetPlayerToken(playerSlotIndex, tokenId) : nullptr;
}

std::shared_ptr<TokenData> LudoMatch::GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId, ETokenHolderType tileType) {
  auto room = MatchRoom();
  return room ? room->GetPlayerTokenInTile(playerSlotIndex, tilePositionId, tileType) : nullptr;
}

using TokenRecords = std::vector<std::shared_ptr<TokenData>>;

TokenRecords LudoMatch::GetPlayerTokens(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetPlayerTokens(playerSlotIndex) : TokenRecords();
}

// `HasTokensHome` counts this list, so the empty one that is returned without a room means that
// nobody has finished.
TokenRecords LudoMatch::GetPlayerTokensInHome(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetPlayerTokensInHome(playerSlotIndex) : TokenRecords();
}

TokenRecords LudoMatch::GetPlayerTokensInYard(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetPlayerTokensInYard(playerSlotIndex) : TokenRecords();
}

// Without a room the result is the same as when no other seat has a token out of its yard.
TokenRecords LudoMatch::GetEnemyTokensOnBoard(int playerSlotIndex) {
  auto room = MatchRoom();
  return room ? room->GetEnemyTokensOnBoard(playerSlotIndex) : TokenRecords();
}

}  // namespace ludo
