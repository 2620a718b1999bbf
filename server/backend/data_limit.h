#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/realtime/address_groups.h"
#include "platform/storage/database.h"

namespace ludo::backend {

class Call;

enum class Standing { Nobody, Newcomer, Regular };

// Keeps the database from filling the disk, although anybody can make accounts. It knows two kinds of players. The numbers are those of a
// database of 8 GB:
// - Newcomers always get an account, and share an eighth, 1 GB. When that is full, the network whose newcomers take most loses one: first a
//   record over 48 KB, and then the player who has been away for longest. A day away counts as much for a player who was there for five
//   minutes as 12 days for one who was there for an hour. The device still has everything, and brings it back.
// - Regulars have come back on another day. Each has 52 KB put by for good, and can always save. There is room for 140,000. In one day, a
//   network can put by a fiftieth of what is free, which is enough for 2,800 new regulars. So no network can take all.
// Players of programs on this machine are regulars from the beginning. When there is no room, the status is 507.
class DataLimit {
 public:
  // More than a player with every collectible, two races and a full journal has.
  static constexpr size_t OrdinaryRecordBytes = 48 << 10;
  static constexpr int64_t SecondsUntilReturn = 12 * 3600;

  // A database that is larger already goes on working, and only doesn't grow.
  DataLimit(Database& database, int64_t bytes);

  // Before a player comes into the database.
  void AddPlayer(const Call& call, const std::string& player);
  // Before this player's record becomes so long.
  void CheckRoomForRecord(const Call& call, const std::string& player, size_t bytes);
  // After what is kept beside this player's record has grown by so many bytes.
  void CountLate(const std::string& player, int64_t growth);
  // With what the running transaction has written.
  void CheckNotExceeded() const;
  // Whether there are free bytes that are neither put by nor for newcomers.
  bool HasSpareRoom() const { return SpareBytes() > 0; }

  // After each request, whether or not it has written anything.
  void Settle(bool isWritten);

  bool IsRegular(const std::string& player);
  // Of the player who is open on the device with this hash. And all devices of regulars.
  Standing StandingOn(std::string_view device);
  std::vector<std::string> DevicesOfRegulars();

 private:
  // A newcomer's place in the order of forgetting, and how many bytes they take up.
  struct Place {
    int64_t number = 0, bytes = 0;
  };
  struct Change {
    std::string address;
    Place before, after;
    int newRegulars = 0;
    int64_t putBy = 0;  // for the network of the address
  };

  int64_t BytesLeft() const;
  int64_t SpareBytes() const;
  int64_t BytesForNewcomers() const { return maxPages * pageBytes / 8; }
  // For good. False when the caller's network has had its part of today.
  bool PutBy(const Call& call, int64_t bytes);
  int64_t NumberOf(int64_t known, int64_t now);
  void Count(const Change& change);
  void MakeRoom();

  Database& database;
  const int64_t pageBytes;
  int64_t maxPages;
  int64_t regulars = 0, newcomerBytes = 0, lastSerial = 0;
  SharesByGroup newcomers;                              // of their bytes
  std::vector<Change> changes;                          // of the running request
  std::unordered_map<std::string, int64_t> putByToday;  // bytes, by network
  int64_t today = 0, nextWarning = 0;
};

}  // namespace ludo::backend
