#pragma once

#include "net/rooms/network_game_settings_asset.h"

namespace ludo {

// The game's settings for the rooms service.
struct LudoNetworkGameSettings : ANetworkGameSettingsAsset {
  LUDO_RECORD(LudoNetworkGameSettings)
  int EmptyRoomLiveTimeInMilliseconds = 0;   // above 0, the service keeps a match that all have dropped out of
  float BotInitializationTimeBuffer = 0;     // so many seconds before its bots come, a room is closed to new players
  float CountdownTimersUpdateFrequency = 0;  // seconds between two updates of the countdown

  // The packaged ones.
  static std::shared_ptr<LudoNetworkGameSettings> Load();
  std::shared_ptr<INetworkGameBuilder> GetNetworkGameBuilder() const override;
};

}  // namespace ludo
