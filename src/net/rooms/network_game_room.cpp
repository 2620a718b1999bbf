#include "net/rooms/network_game_room.h"

namespace ludo {

bool ANetworkGameRoom::ChangeMasterClientIfAvailble() {
  if (!IsJoined() || !IsLocalPlayerMaster()) return false;
  // Takes the player with the next higher number, or else the lowest. Skips players who are away, because they could do nothing as the
  // master.
  int next = 0;
  for (auto& [number, player] : Players()) {
    if (player->IsLocal() || player->IsInactive()) continue;
    if (number > MasterClientId()) return SetMasterClient(number);
    if (!next) next = number;
  }
  return next && SetMasterClient(next);
}

}  // namespace ludo
