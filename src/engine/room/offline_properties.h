#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/room/room_properties.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

// The property table of an offline room, as an interrupted match is stored. A match changes and stores it thousands of times and needs it
// hardly ever, so copies share their values, and long texts are packed only when the table itself is asked for.
class OfflineProperties {
 public:
  OfflineProperties() = default;
  explicit OfflineProperties(const RoomProperties& stored);

  void Set(ECustomRoomProperties property, Scalar value) { Put(property, {std::move(value), false}); }
  // A text that belongs into the compressed envelope.
  void SetLongText(ECustomRoomProperties property, std::string text) { Put(property, {std::move(text), true}); }

  // The table in its stored form.
  RoomProperties operator()() const;

 private:
  struct Entry {
    Scalar value;
    bool isToPack = false;
    mutable std::optional<std::string> packed{};
  };
  void Put(ECustomRoomProperties property, Entry entry) {
    entries[static_cast<size_t>(property)] = std::make_shared<const Entry>(std::move(entry));
  }

  std::array<std::shared_ptr<const Entry>, static_cast<size_t>(ECustomRoomProperties::Receipt) + 1> entries;
};

}  // namespace ludo
