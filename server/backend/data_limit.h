#pragma once

#include <cstdint>

namespace ludo {
class Database;
}

namespace ludo::backend {

// Keeps the database from filling the disk, as anybody can make accounts. Its last quarter is left to those who have one already. Both
// checks refuse the request with status 507.
class DataLimit {
 public:
  // A database that is larger already goes on working, and only doesn't grow.
  DataLimit(Database& database, int64_t bytes);

  void CheckRoomForNewcomer() const;
  // With what the running transaction has written.
  void CheckNotExceeded() const;

 private:
  Database& database;
  int64_t maxPages;
};

}  // namespace ludo::backend
