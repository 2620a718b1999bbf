/*
 * Ties the four data members of the settings record to their names in stored data.
 */
#include "net/rooms/network_game_settings_asset.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(ANetworkGameSettingsAsset, Record) {
  return {FIELD(AppId, "appId"), FIELD(AppVersion, "appVersion"), FIELD(OldestVersion, "oldestVersion"), FIELD(Region, "region")};
}

}  // namespace ludo
