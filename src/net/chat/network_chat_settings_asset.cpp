/*
 * Names the three settings that are read from the game's packaged file.
 */
#include "net/chat/network_chat_settings_asset.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(ANetworkChatSettingsAsset, Record) { return {FIELD(appId, "appId"), FIELD(appVersion, "appVersion"), FIELD(region, "region")}; }

}  // namespace ludo
