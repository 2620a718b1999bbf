/*
 * Packs a game event into a property table with the keys `code` and `data`, and unpacks tables
 * that other devices may have filled with anything.
 */
#include "net/rooms/network_event_data.h"

namespace ludo {

PropertyTable HashtableExtension::ToServiceHashtable(const NetworkEventData& eventData) {
  return {{"code", eventData.CustomCode}, {"data", eventData.JsonData}};
}

std::optional<NetworkEventData> HashtableExtension::ToNetworkEventData(const PropertyTable& table) {
  const Scalar *code = table.Find("code"), *data = table.Find("data");
  // The range counts because of the cast below, which would turn 256 into 0.
  if (!code || !code->IsInteger() || code->AsInteger() < 0 || code->AsInteger() > UINT8_MAX) return {};
  if (!data || !(data->IsText() || data->IsNone())) return {};
  return NetworkEventData{static_cast<uint8_t>(code->AsInteger()), data->AsText()};
}

}  // namespace ludo
