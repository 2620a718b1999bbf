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

// Keeps the database from filling the disk, although strangers can make any number of accounts. It knows two kinds of players. The numbers
// are those of a database of 8 GB:
// - Newcomers always get an account. Together they may take an eighth, 1 GB. When that is full, the network whose newcomers take the most
//   loses one: the newcomer whose time is over first. After a visit of five minutes a newcomer is kept for a day, after an hour for 12
//   days, and with a record over 48 KB for no time at all. The player's device still has everything, and brings it back.
// - Regulars are players who have come back on another day. The database reserves 52 KB for each of them for good, so they can always save.
//   There is room for 140,000. In one day, a network can reserve a fiftieth of what is free, which is enough for 2,800 new regulars. So no
//   network can take everything.
// Players of programs on this machine are regulars from the beginning. A request for which there is no room gets status 507.
class DataLimit {
 public:
  // The record of a player with every collectible, two races and a full journal is shorter than this.
  static constexpr size_t OrdinaryRecordBytes = 48 << 10;
  static constexpr int64_t SecondsUntilReturn = 12 * 3600;

  // A database that is already larger than `bytes` goes on working, but can't grow.
  DataLimit(Database& database, int64_t bytes);

  // Must be called before a player is added to the database. Throws when there is no room.
  void AddPlayer(const Call& call, const std::string& player);
  // Must be called before a record of this length is stored for the player. Throws when there is no room.
  void CheckRoomForRecord(const Call& call, const std::string& player, size_t bytes);
  // Must be called when the late rewards, which are stored beside the player's record, have grown by so many bytes.
  void CountLate(const std::string& player, int64_t growth);
  // Throws if the running transaction has made the database too large.
  void CheckNotExceeded() const;
  // Whether there are free bytes that are reserved neither for regulars nor for newcomers.
  bool HasSpareRoom() const { return SpareBytes() > 0; }

  // Must be called after each request. `isWritten` says whether the request's changes are in the database.
  void Settle(bool isWritten);

  bool IsRegular(const std::string& player);
  // What the player who is open on the device with this hash is. The second function gives the hashes of all devices of regulars.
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
    int64_t putBy = 0;  // bytes that the address's network has reserved
  };

  int64_t BytesLeft() const;
  int64_t SpareBytes() const;
  int64_t BytesForNewcomers() const { return maxPages * pageBytes / 8; }
  // Reserves bytes for good. False when there aren't enough, or the caller's network has had its part for today.
  bool PutBy(const Call& call, int64_t bytes);
  int64_t NumberOf(int64_t known, int64_t now);
  void Count(const Change& change);
  void MakeRoom();

  Database& database;
  const int64_t pageBytes;
  int64_t maxPages;
  int64_t regulars = 0, newcomerBytes = 0, lastSerial = 0;
  SharesByGroup newcomers;                              // the bytes of each newcomer
  std::vector<Change> changes;                          // of the running request
  std::unordered_map<std::string, int64_t> putByToday;  // bytes, by network
  int64_t today = 0, nextWarning = 0;
};

}  // namespace ludo::backend
