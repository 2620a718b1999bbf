/*
 * Decides whether a request may take up more of the database, and forgets newcomers when space
 * runs short. The newcomers table changes at once, within the request, while the effect on the
 * totals in memory waits in a list of changes. Settle applies that list if the request was written
 * and drops it otherwise, so the totals stay in step with the tables. The constructor rebuilds the
 * totals from the tables, but what networks have put by today is held in memory alone and starts
 * again from nothing. A player without a row in newcomers counts as a regular.
 */
#include "server/backend/data_limit.h"

#include <algorithm>
#include <utility>

#include "platform/base/log.h"
#include "server/backend/call.h"
#include "server/backend/schema.h"

namespace ludo::backend {

// So many bytes count for an account beside its record, because of all that can gather in other tables. An empty account needs some 450.
static constexpr int64_t BytesOfAccount = 4096, BytesPutBy = DataLimit::OrdinaryRecordBytes + BytesOfAccount;
// The server remembers a newcomer 300 times as long as it has known them: after five minutes, for a day.
static constexpr int64_t RememberedFor = 300;
// Each day, a network can reserve a fiftieth of what is free.
static constexpr int64_t PartOfNetwork = 50;
static constexpr int64_t SecondsPerDay = 86'400, SecondsBetweenLimitWarnings = 3600;
// Newcomers whose time ends in the same second are forgotten in the order in which they were last seen.
static constexpr int64_t SerialsPerSecond = 1 << 28;

static int64_t Pragma(Database& database, const std::string& name) { return FirstRow(database, "PRAGMA " + name, {})->front().AsInteger(); }

// pageBytes is declared before maxPages and so is set first, which the division by it needs.
DataLimit::DataLimit(Database& database, int64_t bytes)
    : database(database), pageBytes(Pragma(database, "page_size")), maxPages(std::max(bytes / pageBytes, Pragma(database, "page_count"))) {
  regulars = FirstRow(database, "SELECT (SELECT count(*) FROM players) - (SELECT count(*) FROM newcomers)", {})->front().AsInteger();
  for (const Database::Row& row : database.QueryRows("SELECT address, number, bytes FROM newcomers")) {
    // Without a former place, Count only adds, so the same function that serves requests fills the
    // totals here.
    Count({.address = TextOf(row[0]), .after = {row[1].AsInteger(), row[2].AsInteger()}});
    lastSerial = std::max(lastSerial, row[1].AsInteger() % SerialsPerSecond);
  }
}

// The bytes that are neither used nor reserved for regulars.
int64_t DataLimit::BytesLeft() const {
  // Pages on the free list count as unused, because SQLite fills them again before it makes the
  // file longer.
  const int64_t used = Pragma(database, "page_count") - Pragma(database, "freelist_count");
  return (maxPages - used) * pageBytes - regulars * BytesPutBy;
}

// The part of their eighth that newcomers don't use yet stays theirs. With 5 GB left, 0.25 GB
// taken by newcomers and an eighth of 1 GB, 4.25 GB are spare.
int64_t DataLimit::SpareBytes() const { return BytesLeft() + newcomerBytes - BytesForNewcomers(); }

// The second in which the newcomer's time ends forms the high part of the number and the serial
// the low part, so numbers sort by time first. Someone known for 300 seconds gets 90,000 more,
// which is 25 hours. The cap of 30 days limits this to 9,000 days and keeps the product within 64
// bits.
int64_t DataLimit::NumberOf(int64_t known, int64_t now) {
  return (now + std::min(known, 30 * SecondsPerDay) * RememberedFor) * SerialsPerSecond + ++lastSerial % SerialsPerSecond;
}

void DataLimit::AddPlayer(const Call& call, const std::string& player) {
  const bool isLocal = call.address.empty();
  // A newcomer can start while any bytes are left. A local player becomes a regular at once, and
  // so must not cut into the part kept for newcomers.
  if (isLocal ? !HasSpareRoom() : BytesLeft() <= 0) throw Refusal(Status::Full, "The server takes no new accounts");
  if (isLocal) return changes.push_back({.newRegulars = 1});
  // Known for 0 seconds, the newcomer has a time that ends now, until a saved record moves it.
  const Place place{NumberOf(0, call.now), BytesOfAccount};
  database.Execute("INSERT INTO newcomers (number, player, address, madeAt, bytes) VALUES (?, ?, ?, ?, ?)",
                   {place.number, player, std::string(call.address), call.now, place.bytes});
  changes.push_back({.address = std::string(call.address), .after = place});
}

bool DataLimit::PutBy(const Call& call, int64_t bytes) {
  const int64_t spare = SpareBytes();
  if (spare < bytes) {
    if (call.now >= nextWarning) {
      nextWarning = call.now + SecondsBetweenLimitWarnings;
      Log::Warning("[Backend] The database is nearly full. New players can start, but may be forgotten when more come: raise --data-limit");
    }
    return false;
  }
  // Local callers share no network with strangers, so the daily part doesn't apply to them.
  if (call.address.empty()) return true;
  if (const int64_t day = call.now / SecondsPerDay; day != std::exchange(today, day)) putByToday.clear();
  const ClientGroups groups = GroupsOfAddress(call.address);
  const int64_t own = putByToday[groups.empty() ? "" : groups.back()];
  // What the network has put by today is added back, so that its limit doesn't shrink with its own
  // reservations. With 100,000,000 bytes spare and nothing put by, the limit is 2,000,000, and a
  // first reservation of 53,248 passes.
  if (own + bytes > (spare + own) / PartOfNetwork) return false;
  changes.push_back({.address = std::string(call.address), .putBy = bytes});
  return true;
}

void DataLimit::CheckRoomForRecord(const Call& call, const std::string& player, size_t size) {
  const auto bytes = static_cast<int64_t>(size), ordinary = static_cast<int64_t>(OrdinaryRecordBytes);
  if (const auto row = FirstRow(database,
                                "SELECT address, number, bytes, madeAt, length(CAST(late AS BLOB)) "
                                "FROM newcomers JOIN players ON id = player WHERE player = ?",
                                {player})) {
    const int64_t madeAt = (*row)[3].AsInteger(), late = (*row)[4].AsInteger();
    Change change{.address = TextOf((*row)[0]), .before = {(*row)[1].AsInteger(), (*row)[2].AsInteger()}};
    // PutBy must be the last condition, because it records a reservation when it succeeds. If it
    // fails, the player isn't refused but stays a newcomer.
    if (bytes <= ordinary && call.now - madeAt >= SecondsUntilReturn && PutBy(call, BytesPutBy)) {
      database.Execute("DELETE FROM newcomers WHERE player = ?", {player});
      change.newRegulars = 1;
    } else {
      // A newcomer who has saved an ordinary record stays longer than one who has saved nothing, also in the first second.
      const int64_t known = bytes + late > ordinary ? 0 : std::max<int64_t>(1, call.now - madeAt);
      // A record of 10,000 bytes without late rewards, saved 300 seconds after the account was
      // made, counts as 14,096 bytes and keeps the newcomer for 25 hours.
      change.after = {NumberOf(known, call.now), BytesOfAccount + bytes + late};
      // Only growth can be refused, so a newcomer can still save a record that is no longer than
      // the last in a full database.
      if (change.after.bytes > change.before.bytes && BytesLeft() < change.after.bytes) throw Refusal(Status::Full, "The server is full");
      database.Execute("UPDATE newcomers SET number = ?, bytes = ? WHERE player = ?", {change.after.number, change.after.bytes, player});
    }
    return changes.push_back(std::move(change));
  }
  // This much was reserved when the player became a regular.
  if (bytes <= ordinary) return;
  const auto former = FirstRow(database, "SELECT length(CAST(json AS BLOB)) FROM saves WHERE player = ?", {player});
  // Only what exceeds both the reserve and the former record is new. From 40,000 to 50,000 bytes,
  // that is 848; from 60,000 to 70,000, it is 10,000.
  const int64_t growth = bytes - std::max(former ? former->front().AsInteger() : 0, ordinary);
  if (growth > 0 && !PutBy(call, growth)) throw Refusal(Status::Full, "The server is full");
}

void DataLimit::CountLate(const std::string& player, int64_t growth) {
  const auto row = FirstRow(database, "SELECT address, number, bytes FROM newcomers WHERE player = ?", {player});
  if (!row) return;
  // The number stays the same, so late rewards don't change when the newcomer is forgotten.
  const Place before{(*row)[1].AsInteger(), (*row)[2].AsInteger()}, after{before.number, before.bytes + growth};
  database.Execute("UPDATE newcomers SET bytes = ? WHERE player = ?", {after.bytes, player});
  changes.push_back({.address = TextOf(row->front()), .before = before, .after = after});
}

void DataLimit::CheckNotExceeded() const {
  // Unlike BytesLeft, this includes free pages, because it limits the length of the file.
  if (Pragma(database, "page_count") > maxPages) throw Refusal(Status::Full, "The server is full");
}

void DataLimit::Settle(bool isWritten) {
  // The list is emptied in either case, so nothing of a failed request is counted with the next
  // one.
  for (const Change& change : std::exchange(changes, {}))
    if (isWritten) Count(change);
  if (isWritten) MakeRoom();
}

void DataLimit::Count(const Change& change) {
  regulars += change.newRegulars;
  newcomerBytes += change.after.bytes - change.before.bytes;
  const ClientGroups groups = GroupsOfAddress(change.address);
  if (change.putBy) putByToday[groups.empty() ? "" : groups.back()] += change.putBy;
  // The old place is set to 0 bytes before the new one is set. In this order, a change that keeps
  // its number, as in CountLate, ends with the new bytes. Number 0 stands for no place.
  for (const Place& place : {Place{change.before.number}, change.after})
    if (place.number) newcomers.Set(groups, static_cast<uint64_t>(place.number), static_cast<size_t>(place.bytes));
}

// Forgets newcomers when they take too much, but only a few at a time, because a player is waiting for the answer.
void DataLimit::MakeRoom() {
  constexpr int mostAtOnce = 10;
  const int64_t reserve = maxPages * pageBytes / 64;
  const auto isCrowded = [&] { return newcomerBytes > BytesForNewcomers() || (newcomerBytes > 0 && BytesLeft() < reserve); };
  if (!isCrowded()) return;
  Database::Transaction transaction(database);
  for (int i = 0; i < mostAtOnce && isCrowded(); i++) {
    const auto next = newcomers.NextToGo({});
    const auto row =
        next ? FirstRow(database, "SELECT address, bytes, player FROM newcomers WHERE number = ?", {static_cast<int64_t>(*next)})
             : std::nullopt;
    // Without a row there is nothing to delete, and further rounds would make no progress.
    if (!row) break;
    ForgetPlayer(database, TextOf(row->back()));
    // Counted at once and not through the list of changes, because the next isCrowded needs the
    // new total.
    Count({.address = TextOf(row->front()), .before = {static_cast<int64_t>(*next), (*row)[1].AsInteger()}});
  }
  transaction.Commit();
}

// Also true for an id that no player has.
bool DataLimit::IsRegular(const std::string& player) { return !FirstRow(database, "SELECT 1 FROM newcomers WHERE player = ?", {player}); }

// The device must be linked to the player and also be the one in the player's own row; otherwise
// the answer is Nobody.
Standing DataLimit::StandingOn(std::string_view device) {
  const auto row = FirstRow(database,
                            "SELECT EXISTS (SELECT 1 FROM newcomers WHERE player = players.id) FROM devices JOIN players ON id = player "
                            "WHERE devices.device = ?1 AND players.device = ?1",
                            {device});
  return !row ? Standing::Nobody : row->front().AsFlag() ? Standing::Newcomer : Standing::Regular;
}

std::vector<std::string> DataLimit::DevicesOfRegulars() {
  std::vector<std::string> devices;
  for (const Database::Row& row : database.QueryRows("SELECT device FROM players WHERE id NOT IN (SELECT player FROM newcomers)"))
    devices.push_back(TextOf(row.front()));
  return devices;
}

}  // namespace ludo::backend
