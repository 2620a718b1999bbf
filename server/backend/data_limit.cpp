#include "server/backend/data_limit.h"

#include <algorithm>

#include "server/backend/call.h"
#include "server/backend/schema.h"

namespace ludo::backend {

// With the player's rows in all other tables and indexes.
static constexpr int64_t BytesPutBy = DataLimit::OrdinaryRecordBytes + 4096;

static int64_t Pragma(Database& database, const std::string& name) { return FirstRow(database, "PRAGMA " + name, {})->front().AsInteger(); }

DataLimit::DataLimit(Database& database, int64_t bytes)
    : database(database), pageBytes(Pragma(database, "page_size")), maxPages(std::max(bytes / pageBytes, Pragma(database, "page_count"))) {}

bool DataLimit::HasSpareRoom() const {
  const int64_t used = Pragma(database, "page_count") - Pragma(database, "freelist_count");
  // Players are never deleted, so the last row has their number.
  const int64_t players = FirstRow(database, "SELECT max(rowid) FROM players", {})->front().AsInteger();
  return used * pageBytes + players * BytesPutBy < maxPages * pageBytes;
}

void DataLimit::CheckRoomForNewcomer() const {
  if (!HasSpareRoom()) throw Refusal(Status::Full, "The server takes no new accounts");
}

void DataLimit::CheckRoomForDevice() const {
  if (!HasSpareRoom()) throw Refusal(Status::Full, "The server takes accounts to no further devices");
}

void DataLimit::CheckRoomForRecord(const std::string& player, size_t bytes) const {
  if (bytes <= OrdinaryRecordBytes || HasSpareRoom()) return;
  const auto former = FirstRow(database, "SELECT length(CAST(json AS BLOB)) FROM saves WHERE player = ?", {player});
  if (!former || former->front().AsInteger() < static_cast<int64_t>(bytes)) throw Refusal(Status::Full, "The server is full");
}

void DataLimit::CheckNotExceeded() const {
  if (Pragma(database, "page_count") > maxPages) throw Refusal(Status::Full, "The server is full");
}

}  // namespace ludo::backend
