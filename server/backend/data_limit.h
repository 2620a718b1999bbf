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

// Keeps the database from filling the disk, as anybody can make accounts. It knows two kinds of players:
// - Newcomers get an account whenever they ask, and share an eighth of the room. When that is full, the largest network forgets those with
//   more than an ordinary record, and then whoever has been away for longest, beside how long it has known them. One who comes back after
//   that loses next to nothing: the device brings all that it has.
// - Regulars have come back on another day. Each has room for an ordinary record put by for good, so they can always save, whatever others
//   do. One network can put by only a part of what is free, each day, so that it never takes all.
// Programs on this machine are trusted: their players are regulars from the beginning. Where there is no room, the status is 507.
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
  // Beyond what is put by, and what newcomers may have.
  bool HasSpareRoom() const { return SpareBytes() > 0; }

  // After each request, whether or not it has written anything.
  void Settle(bool isWritten);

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
