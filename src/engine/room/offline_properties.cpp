/*
 * Converts between the stored table, keyed by property name, and the array of shared entries,
 * indexed by property number.
 */
#include "engine/room/offline_properties.h"

#include "core/util/string_extension.h"

namespace ludo {

OfflineProperties::OfflineProperties(const RoomProperties& stored) {
  // Names that the enum doesn't know are dropped. Values go in through Set, so a text stored
  // compressed isn't compressed a second time.
  for (auto& [name, value] : stored)
    if (const EnumMember* property = FindEnumName(EnumMembers<ECustomRoomProperties>(), name))
      Set(static_cast<ECustomRoomProperties>(property->number), value);
}

RoomProperties OfflineProperties::operator()() const {
  RoomProperties table;
  for (const EnumMember& property : EnumMembers<ECustomRoomProperties>()) {
    const std::shared_ptr<const Entry>& entry = entries[static_cast<size_t>(property.number)];
    if (!entry) continue;
    // The result stays in the shared entry, so copies of the table that share it compress the text
    // only once.
    if (entry->isToPack && !entry->packed) entry->packed = StringExtension::CompressGZip(*entry->value.AsText());
    table.Add(std::string(property.name), entry->isToPack ? Scalar(*entry->packed) : entry->value);
  }
  return table;
}

}  // namespace ludo
