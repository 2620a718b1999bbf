/*
 * Keeps a player's first-join flag alike on all devices: the player's own device publishes a
 * change as a custom property, and the others take it from the changes they receive.
 */
#include "engine/room/ludo_network_player.h"

#include "engine/room/room_properties.h"

namespace ludo {

void LudoNetworkPlayer::SetJoinedFirstTime(bool joined) {
  if (joinedFirstTime == joined) return;
  joinedFirstTime = joined;
  if (IsLocal()) SetCustomProperties({{PropertyName(ECustomActorProperties::JoinedFirstTime), joined}});
}

void LudoNetworkPlayer::InternalCacheProperties(const PropertyTable& changes) {
  ANetworkGamePlayer::InternalCacheProperties(changes);
  const Scalar* joined = changes.Find(PropertyName(ECustomActorProperties::JoinedFirstTime));
  // A change without this key, or with a value that isn't a flag, leaves the last known state.
  if (joined && joined->IsFlag()) joinedFirstTime = joined->AsFlag();
}

}  // namespace ludo
