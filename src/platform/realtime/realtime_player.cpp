/*
 * Hands property changes of this device's player to the rooms client, and takes changes into the
 * player's own table.
 */
#include "platform/realtime/realtime_player.h"

#include "platform/realtime/rooms_client.h"

namespace ludo {

RealtimePlayer::RealtimePlayer(std::string nickName, int actorNumber, bool isLocal, PropertyTable properties)
    : nickName(std::move(nickName)), actorNumber(actorNumber), isLocal(isLocal), properties(std::move(properties)) {}

bool RealtimePlayer::SetCustomProperties(const PropertyTable& changes) {
  if (!client) return false;
  client->SendPlayerProperties(changes);
  return true;
}

void RealtimePlayer::CacheProperties(const PropertyTable& changes) {
  // Only the keys in `changes` are added or overwritten; all others keep their values.
  MergeInto(properties, changes);
  InternalCacheProperties(changes);
}

}  // namespace ludo
