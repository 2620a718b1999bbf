#include <algorithm>
#include <set>

#include "engine/room/ludo_network_game_room.h"

namespace ludo {

// The seats that have no place yet, in the order of their slots. They also count while their players are away.
std::vector<std::shared_ptr<PlayerDynamicData>> LudoNetworkGameRoom::GetActivePlayers() const {
  std::vector<std::shared_ptr<PlayerDynamicData>> seats;
  for (auto& seat : *state.playersDynamics)
    if (seat && seat->Place < 0 && GetPlayerStatic(seat->SlotIndex)) seats.push_back(seat);
  return seats;
}

std::vector<int> LudoNetworkGameRoom::GetPlaces() const {
  std::vector<int> places;
  for (auto& seat : *state.playersDynamics) places.push_back(seat ? seat->Place : -1);
  return places;
}

int LudoNetworkGameRoom::GetAgreedPlace(int slotIndex) const {
  const std::vector<int> places = IsOffline() ? GetPlaces() : agreedPlaces;
  return slotIndex >= 0 && slotIndex < static_cast<int>(places.size()) ? places[static_cast<size_t>(slotIndex)] : -1;
}

void LudoNetworkGameRoom::StopWaitingForPlaces() {
  agreedPlaces = GetPlaces();
  TellOf(Property::PlayersDynamics);
  if (state.gameFinished || !GetActivePlayers().empty()) return;
  state.gameFinished = true;  // only on this device; the others get it together with the places, if the service accepts them
  TellOf(Property::GameFinished);
}

int LudoNetworkGameRoom::GetNextTurnHolderSlotIndex() {
  const std::vector<int> slots = GetActivePlayersSlotsIndices();
  if (slots.empty()) return -1;
  // Before the first turn, search from the first player's slot on, because that player may have left.
  const int before = state.turnHolder ? state.turnHolder->PlayerSlotIndex : state.firstPlayerSlot - 1;
  const auto next = std::ranges::upper_bound(slots, before);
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

// Every device in the room can write the places of all seats. So a place that another device wrote counts only if the board confirms it:
// the seat's tokens are home, its player has left or gives up, or all other seats have their places.
void LudoNetworkGameRoom::RefuseUnearnedPlaces(const std::vector<int>& placesBefore, int writer) {
  if (!state.gameStarted || writer == 0 || !localState) return;
  const auto hadPlace = [&](const PlayerDynamicData& seat) {
    const auto slot = static_cast<size_t>(seat.SlotIndex);
    return slot < placesBefore.size() && placesBefore[slot] >= 0;
  };
  int lastPlace = 0;
  for (auto& seat : *state.playersDynamics)
    if (seat && !hadPlace(*seat)) lastPlace = std::max(lastPlace, seat->Place);
  std::vector<PlayerDynamicData*> unearned;
  size_t playing = 0;
  bool isDecided = false;
  for (auto& seat : *state.playersDynamics) {
    const auto player = seat ? GetPlayerStatic(seat->SlotIndex) : nullptr;
    if (!player) continue;
    const bool hasFinished = localState->HasFinished(seat->SlotIndex);
    const bool hasGivenUp = player->ActorNumber == writer && seat->Place == lastPlace;
    const bool isOut = hadPlace(*seat) || hasFinished || hasGivenUp || PlayerLeftTheGame(player->ActorNumber);
    isDecided |= hasFinished && seat->Place >= GetPrizedPlaceCount();
    if (seat->Place >= 0 && isOut) continue;
    playing++;
    if (seat->Place >= 0) unearned.push_back(seat.get());
  }
  if (!unearned.empty() && !isDecided && playing > 1) {
    for (PlayerDynamicData* seat : unearned) seat->Place = -1;
    agreedPlaces = GetPlaces();
    // Writes the seats back to the room without these places, unless another device changes them first.
    unconfirmedSeatsChanges.push_front({.make = [isDue = true]() mutable { return std::exchange(isDue, false); }});
  }
}

void LudoNetworkGameRoom::CheckGameFinished(bool callGameFinishAnyway) {
  if (state.gameFinished) {
    if (callGameFinishAnyway) Raise(&IRoomEventListener::GameFinished, true);
  } else if (GetActivePlayers().empty() && (IsOffline() || agreedPlaces == GetPlaces())) {
    Set(&State::gameFinished, Property::GameFinished, true);
  }
}

void LudoNetworkGameRoom::AddFinishedPlayer(int playerSlotIndex) {
  const bool hasFinished = ChangeSeats([=, this] {
    const std::shared_ptr<PlayerDynamicData> finished = GetPlayerDynamic(playerSlotIndex);
    if (!finished || finished->Place >= 0) return false;
    finished->Place = GetNextPlace(true);
    if (finished->Place < GetPrizedPlaceCount())
      SettleLastPlayer();
    else
      for (auto& seat : GetActivePlayers()) seat->Place = GetNextPlace(true);
    return true;
  });
  if (!hasFinished) return;
  CheckGameFinished(false);
  if (!state.turnHolder) return;
  if (GetActivePlayers().empty() || state.turnHolder->PlayerSlotIndex == playerSlotIndex) state.turnHolder->TurnEnded = true;
  UpdateTurnHolder();
}

void LudoNetworkGameRoom::LeftGame(int actorNumber) {
  GiveLastPlace(actorNumber);
  CheckGameFinished(false);
}

void LudoNetworkGameRoom::GiveLastPlace(int actorNumber) {
  ChangeSeats([=, this] {
    const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(GetSlotIndexOfPlayer(actorNumber));
    const bool isPlaying = seat && seat->Place < 0;
    if (isPlaying) seat->Place = GetNextPlace(false);
    return SettleLastPlayer() || isPlaying;
  });
}

// Gives places to the players who left while the match was starting.
void LudoNetworkGameRoom::SettleLeftPlayers() {
  for (const auto& player : std::vector(*state.playersStatics)) {
    if (!player || !PlayerLeftTheGame(player->ActorNumber)) continue;
    RemovePlayerTokens(player->SlotIndex);
    GiveLastPlace(player->ActorNumber);
  }
}

void LudoNetworkGameRoom::PlayerJoined(int actorNumber) {
  if (GetPlayerStaticByActorNumber(actorNumber)) Raise(&IRoomEventListener::PlayersDynamicsUpdated);
}

void LudoNetworkGameRoom::PlayerLeftHandler(int actorNumber) {
  const int slot = GetSlotIndexOfPlayer(actorNumber);
  if (!PlayerLeftTheGame(actorNumber)) {
    // A player who is only away keeps everything.
  } else if (state.gameStarted) {
    RemovePlayerTokens(slot);
    GiveLastPlace(actorNumber);  // unless their own device has done it
    CheckGameFinished(false);
  } else {
    RemoveLeftPlayers();
  }
  Raise(&IRoomEventListener::PlayersDynamicsUpdated);
  Raise(&IRoomEventListener::PlayerLeftTheRoom, slot);
}

void LudoNetworkGameRoom::RestoreStateAndCheckGameFinished() {
  ChangeSeats([this] { return SettleLastPlayer(); });
  CheckGameFinished(true);
}

bool LudoNetworkGameRoom::PlayerLeftTheGame(int actorNumber) const {
  return actorNumber > 0 && ANetworkGameRoom::PlayerLeftTheGame(actorNumber);
}

void LudoNetworkGameRoom::VerifyOwnerPlayer(int playerSlotIndex) {
  ChangeSeats([=, this] {
    const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(playerSlotIndex);
    return seat && !std::exchange(seat->Verified, true);
  });
}

bool LudoNetworkGameRoom::IsPlayerVerified(int actorNumber) const {
  const std::shared_ptr<PlayerDynamicData> seat = GetPlayerDynamic(GetSlotIndexOfPlayer(actorNumber));
  return seat && seat->Verified;
}

}  // namespace ludo
