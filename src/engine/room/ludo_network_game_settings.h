#pragma once

#include "net/rooms/network_game_settings_asset.h"

namespace ludo {

// The game's settings for the rooms service.
struct LudoNetworkGameSettings : ANetworkGameSettingsAsset {
  LUDO_RECORD(LudoNetworkGameSettings)
  int EmptyRoomLiveTimeInMilliseconds = 0;   // a match that everybody has dropped out of can be returned to for so long
  float BotInitializationTimeBuffer = 0;     // a room lets nobody in any more so many seconds before its bots come
  float CountdownTimersUpdateFrequency = 0;  // seconds between two updates of the countdown

  // The packaged ones.
  static std::shared_ptr<LudoNetworkGameSettings> Load();
  std::shared_ptr<INetworkGameBuilder> GetNetworkGameBuilder() const override;
};

}  // namespace ludo
