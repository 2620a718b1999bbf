#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/room/room_properties.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

// The property table of an offline room, from which an interrupted match can go on. A match changes and copies it thousands of times, but
// hardly ever needs the stored form. So copies share their values, and long texts are compressed only when operator() makes that form.
class OfflineProperties {
 public:
  OfflineProperties() = default;
  explicit OfflineProperties(const RoomProperties& stored);

  void Set(ECustomRoomProperties property, Scalar value) { Put(property, {std::move(value), false}); }
  // A text that is compressed in the stored form.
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

  static constexpr auto Last = ECustomRoomProperties::Receipt;
  static_assert(IsLast<Last>);
  std::array<std::shared_ptr<const Entry>, static_cast<size_t>(Last) + 1> entries;
};

}  // namespace ludo
