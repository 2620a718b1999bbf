#include <algorithm>
#include <set>

#include "engine/room/ludo_network_game_room.h"

namespace ludo {

// The seats that have no place yet, by slot. Whether their players are present makes no difference for the places.
std::vector<std::shared_ptr<PlayerDynamicData>> LudoNetworkGameRoom::GetActivePlayers() const {
  std::vector<std::shared_ptr<PlayerDynamicData>> seats;
  for (auto& seat : *state.playersDynamics)
    if (seat && seat->Place < 0 && GetPlayerStatic(seat->SlotIndex)) seats.push_back(seat);
  return seats;
}

int LudoNetworkGameRoom::GetNextTurnHolderSlotIndex() {
  const std::vector<int> slots = GetActivePlayersSlotsIndices();
  if (slots.empty()) return -1;
  const auto next = std::upper_bound(slots.begin(), slots.end(), state.turnHolder ? state.turnHolder->PlayerSlotIndex : -1);
  return next == slots.end() ? slots.front() : *next;
}

int LudoNetworkGameRoom::GetNextPlace(bool minValue) const {
  std::set<int> held;
  for (auto& seat : *state.playersDynamics)
    if (seat) held.insert(seat->Place);
  const int last = GetAllPlayersCount();
  int place = minValue ? 1 : last;
  while (held.contains(place)) place += minValue ? 1 : -1;
  return place;
}

bool LudoNetworkGameRoom::SettleLastPlayer() {
  const auto seats = GetActivePlayers();
  if (seats.size() != 1) return false;
  seats[0]->Place = GetNextPlace(true);
  return true;
}

// Players who quit at the same moment all take the last place. The lowest slot keeps it, and the others move up.
void LudoNetworkGameRoom::SeparateEqualPlaces() {
  std::vector<PlayerDynamicData*> worstFirst;
  for (auto& seat : *state.playersDynamics)
    if (seat && seat->Place > 0) worstFirst.push_back(seat.get());
  std::ranges::stable_sort(worstFirst, std::greater(), &PlayerDynamicData::Place);
  int worstFree = GetAllPlayersCount(), better = static_cast<int>(worstFirst.size());
  for (PlayerDynamicData* seat : worstFirst) {
    better--;
    seat->Place = std::max(std::min(seat->Place, worstFree), better + 1);
    worstFree = seat->Place - 1;
  }
}

void LudoNetworkGameRoom::CheckGameFinished(bool callGameFinishAnyway) {
  if (state.gameFinished) {
    if (callGameFinishAnyway) Raise(&IRoomEventListener::GameFinished, true);
  } else if (GetActivePlayers().empty()) {
    Set(&State::gameFinished, Property::GameFinished, true);
  }
}

void LudoNetworkGameRoom::AddFinishedPlayer(int playerSlotIndex) {
  const std::shared_ptr<PlayerDynamicData> finished = GetPlayerDynamic(playerSlotIndex);
  if (!finished || finished->Place >= 0) return;
  finished->Place = GetNextPlace(true);
  if (finished->Place < GetPrizedPlaceCount())
    SettleLastPlayer();
  else
    for (auto& seat : GetActivePlayers()) seat->Place = GetNextPlace(true);
  UpdatePlayerDynamic();
  CheckGameFinished(false);
  if (!state.turnHolder) return;
  if (state.gameFinished || state.turnHolder->PlayerSlotIndex == playerSlotIndex) state.turnHolder->TurnEnded = true;
  UpdateTurnHolder();
}

void LudoNetworkGameRoom::LeftGame(int actorNumber) {
  const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(GetSlotIndexOfPlayer(actorNumber));
  if (seat && seat->Place < 0) {
    seat->Place = GetNextPlace(false);
    SettleLastPlayer();
    UpdatePlayerDynamic();
  }
  CheckGameFinished(false);
}

void LudoNetworkGameRoom::PlayerJoined(int actorNumber) {
  if (state.gameStarted && GetPlayerStaticByActorNumber(actorNumber)) Raise(&IRoomEventListener::PlayersDynamicsUpdated);
}

void LudoNetworkGameRoom::PlayerLeftHandler(int actorNumber) {
  const int slot = GetSlotIndexOfPlayer(actorNumber);
  if (PlayerLeftTheGame(actorNumber)) {
    if (state.gameStarted) {
      RemovePlayerTokens(slot);
      // The place of who left came from their own device, unless that was cut off.
      if (const auto seat = GetPlayerDynamic(slot); seat && seat->Place < 0) seat->Place = GetNextPlace(false);
      SettleLastPlayer();
      CheckGameFinished(false);
    } else if (slot >= 0) {
      FreeSeat(slot);
      UpdatePlayersStatics();
    }
  }
  UpdatePlayerDynamic();
  Raise(&IRoomEventListener::PlayerLeftTheRoom, slot);
}

void LudoNetworkGameRoom::RestoreStateAndCheckGameFinished() {
  if (SettleLastPlayer()) UpdatePlayerDynamic();
  CheckGameFinished(true);
}

bool LudoNetworkGameRoom::PlayerLeftTheGame(int actorNumber) const {
  return actorNumber > 0 && ANetworkGameRoom::PlayerLeftTheGame(actorNumber);
}

void LudoNetworkGameRoom::VerifyOwnerPlayer(int playerSlotIndex) {
  const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(playerSlotIndex);
  if (!seat) return;
  seat->Verified = true;
  UpdatePlayerDynamic();
}

bool LudoNetworkGameRoom::IsPlayerVerified(int actorNumber) const {
  const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(GetSlotIndexOfPlayer(actorNumber));
  return seat && seat->Verified;
}

}  // namespace ludo
