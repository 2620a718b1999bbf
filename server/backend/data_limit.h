#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace ludo {
class Database;
}

namespace ludo::backend {

// Keeps the database from filling the disk, as anybody can make accounts. Each player has room for an ordinary record put by from the
// beginning; newcomers, and records beyond that, get only what is left. So whoever has an account can always save, however many strangers
// made small ones and let them grow. All checks refuse the request with status 507.
class DataLimit {
 public:
  // More than a player with every collectible and two races has.
  static constexpr size_t OrdinaryRecordBytes = 40 << 10;

  // A database that is larger already goes on working, and only doesn't grow.
  DataLimit(Database& database, int64_t bytes);

  void CheckRoomForNewcomer() const;
  // Before an account comes to a device on which it never was.
  void CheckRoomForDevice() const;
  // Before this player's record becomes so long.
  void CheckRoomForRecord(const std::string& player, size_t bytes) const;
  // With what the running transaction has written.
  void CheckNotExceeded() const;
  // Beyond what is put by.
  bool HasSpareRoom() const;

 private:
  Database& database;
  const int64_t pageBytes;
  int64_t maxPages;
};

}  // namespace ludo::backend
