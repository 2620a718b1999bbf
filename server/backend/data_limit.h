#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/realtime/address_groups.h"
#include "platform/storage/database.h"
#include "server/allowance.h"

namespace ludo::backend {

class Call;

// Keeps the database from filling the disk, as anybody can make accounts. It knows two kinds of players:
// - Regulars have come back on another day. Each has room for an ordinary record put by, so they can always save, whatever strangers do.
// - Newcomers have what is left. Where that ends, the largest network loses its oldest newcomer, so that there is always room for another.
//   One who comes back after that loses next to nothing: the device brings all that it has.
// Whoever makes many accounts has to wait, and so has whoever wants to turn many into regulars. Programs on this machine are trusted: their
// players are regulars from the beginning. All checks refuse the request, with status 507 where there is no room.
class DataLimit {
 public:
  // More than a player with every collectible and two races has.
  static constexpr size_t OrdinaryRecordBytes = 40 << 10;
  static constexpr int64_t SecondsUntilReturn = 12 * 3600;

  // A database that is larger already goes on working, and only doesn't grow.
  DataLimit(Database& database, int64_t bytes);

  // Before a player comes into the database.
  void AddPlayer(const Call& call, const std::string& player);
  // Before a name signs in for the first time.
  void CheckRoomForLogin(const Call& call);
  // Before an account comes to a device on which it never was.
  void CheckRoomForDevice(const Call& call);
  // Before this player's record becomes so long.
  void CheckRoomForRecord(const Call& call, const std::string& player, size_t bytes);
  // With what the running transaction has written.
  void CheckNotExceeded() const;
  // Beyond what is put by.
  bool HasSpareRoom() const;

  // After each request, whether or not it has written anything.
  void Settle(bool isWritten);

  // Whether a regular is open on the device with this hash. And all such devices.
  bool IsOfRegular(std::string_view device);
  std::vector<std::string> DevicesOfRegulars();

 private:
  // Who makes accounts, by address and network.
  struct Source {
    AddressAllowance<360, 100, 3600> newcomers;
    AddressAllowance<40, 100, 86'400> regulars;
  };
  struct Change {
    std::string address;
    uint64_t newcomer;
    int64_t before, after;  // in bytes
    int newRegulars = 0;
  };

  int64_t BytesLeft() const;
  void CheckTries(const Call& call);
  bool MayStay(const Call& call, int64_t madeAt);
  template <class Rate>
  bool Take(const Call& call, Rate Source::*rate);
  void Count(const Change& change);
  void MakeRoom();

  Database& database;
  const int64_t pageBytes;
  int64_t maxPages;
  int64_t regulars = 0, newcomerBytes = 0;
  SharesByGroup newcomers;      // of their bytes
  std::vector<Change> changes;  // of the running request
  std::map<std::string, Source> sources;
  int64_t latest = 0, nextWarning = 0;
};

}  // namespace ludo::backend
