#pragma once

#include <memory>

#include "net/rooms/network_game_builder.h"
#include "platform/record/record.h"

namespace ludo {

// Base of the game's settings for the rooms service: which program, version and region it is, and what builds the game's objects. The game
// reads its settings from the packaged file `NetworkGameService::NetworkGameSettingsName`.
struct ANetworkGameSettingsAsset : Record {
  LUDO_RECORD(ANetworkGameSettingsAsset)
  std::string AppId;
  // The version in which this game writes into rooms, and the oldest one that it can also play; docs/release.md says when they rise.
  std::string AppVersion, OldestVersion;
  std::string Region;  // used until the service has named a better one
  virtual std::shared_ptr<INetworkGameBuilder> GetNetworkGameBuilder() const = 0;
};

}  // namespace ludo
