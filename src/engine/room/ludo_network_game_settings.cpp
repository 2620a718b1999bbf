/*
 * Turns a packaged JSON text into the settings of the rooms service and passes the three values on
 * to the builder of match rooms. Load must succeed first, since a record made any other way holds
 * zeros until its fields are set.
 */
#include "engine/room/ludo_network_game_settings.h"

#include "engine/room/ludo_network_game_builder.h"
#include "net/rooms/network_game_service.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"

namespace ludo {

LUDO_FIELDS(LudoNetworkGameSettings, ANetworkGameSettingsAsset) {
  // The quoted names are the JSON keys. They differ from the members in their first letter, so
  // they have to be spelled out here.
  return {FIELD(EmptyRoomLiveTimeInMilliseconds, "emptyRoomLiveTimeInMilliseconds"),
          FIELD(BotInitializationTimeBuffer, "botInitializationTimeBuffer"),
          FIELD(CountdownTimersUpdateFrequency, "countdownTimersUpdateFrequency")};
}

std::shared_ptr<LudoNetworkGameSettings> LudoNetworkGameSettings::Load() {
  const std::optional<std::string> text = Resources::Packaged().ReadText(NetworkGameService::NetworkGameSettingsName);
  // Stops here because a default record would pass off its zeros as real settings.
  if (!text) throw DataError("The settings of the rooms service are missing");
  return ReadRecord<LudoNetworkGameSettings>(std::string_view(*text));
}

std::shared_ptr<INetworkGameBuilder> LudoNetworkGameSettings::GetNetworkGameBuilder() const {
  return std::make_shared<LudoNetworkGameBuilder>(EmptyRoomLiveTimeInMilliseconds, BotInitializationTimeBuffer,
                                                  CountdownTimersUpdateFrequency);
}

}  // namespace ludo
