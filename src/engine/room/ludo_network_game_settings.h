#pragma once

#include "net/rooms/network_game_settings_asset.h"

namespace ludo {

// The game's settings for the rooms service.
struct LudoNetworkGameSettings : ANetworkGameSettingsAsset {
  LUDO_RECORD(LudoNetworkGameSettings)
  int EmptyRoomLiveTimeInMilliseconds = 0;   // how long the service keeps a match that all players have dropped out of
  float BotInitializationTimeBuffer = 0;     // a room closes to new players this many seconds before its bots come
  float CountdownTimersUpdateFrequency = 0;  // seconds between two updates of the countdown

  // The settings that come with the app.
  static std::shared_ptr<LudoNetworkGameSettings> Load();
  std::shared_ptr<INetworkGameBuilder> GetNetworkGameBuilder() const override;
};

}  // namespace ludo
