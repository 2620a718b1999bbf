#include "server/backend/data_limit.h"

#include <algorithm>

#include "platform/base/log.h"
#include "server/backend/call.h"
#include "server/backend/schema.h"

namespace ludo::backend {

// With the player's rows in all other tables and indexes.
static constexpr int64_t BytesPutBy = DataLimit::OrdinaryRecordBytes + 4096;
// What an account counts beside its record.
static constexpr int64_t BytesOfAccount = 1024;
static constexpr int64_t SecondsBetweenLimitWarnings = 3600;

static int64_t Pragma(Database& database, const std::string& name) { return FirstRow(database, "PRAGMA " + name, {})->front().AsInteger(); }

DataLimit::DataLimit(Database& database, int64_t bytes)
    : database(database), pageBytes(Pragma(database, "page_size")), maxPages(std::max(bytes / pageBytes, Pragma(database, "page_count"))) {
  regulars = FirstRow(database, "SELECT (SELECT count(*) FROM players) - (SELECT count(*) FROM newcomers)", {})->front().AsInteger();
  for (const Database::Row& row : database.QueryRows("SELECT address, number, bytes FROM newcomers"))
    Count({TextOf(row[0]), static_cast<uint64_t>(row[1].AsInteger()), 0, row[2].AsInteger()});
}

// Beyond what is used, and put by for regulars.
int64_t DataLimit::BytesLeft() const {
  const int64_t used = Pragma(database, "page_count") - Pragma(database, "freelist_count");
  return (maxPages - used) * pageBytes - regulars * BytesPutBy;
}

// An eighth is always left for newcomers.
bool DataLimit::HasSpareRoom() const { return BytesLeft() + newcomerBytes > maxPages * pageBytes / 8; }

void DataLimit::AddPlayer(const Call& call, const std::string& player) {
  if (call.address.empty()) {
    if (!HasSpareRoom()) throw Refusal(Status::Full, "The server takes no new accounts");
    return changes.push_back({.newRegulars = 1});
  }
  CheckTries(call);
  database.Execute("INSERT INTO newcomers (player, address, madeAt, bytes) VALUES (?, ?, ?, ?)",
                   {player, std::string(call.address), call.now, BytesOfAccount});
  const int64_t number = FirstRow(database, "SELECT last_insert_rowid()", {})->front().AsInteger();
  changes.push_back({std::string(call.address), static_cast<uint64_t>(number), 0, BytesOfAccount});
}

void DataLimit::CheckRoomForLogin(const Call& call) {
  CheckTries(call);
  // Whoever signs in binds the name to their player in the next moment, so the others are made up.
  constexpr int64_t secondsKept = 7 * 86'400;
  database.Execute("DELETE FROM logins WHERE socialId IN (SELECT socialId FROM logins WHERE player IS NULL AND lastSignIn < ? LIMIT 10)",
                   {call.now - secondsKept});
}

void DataLimit::CheckRoomForDevice(const Call& call) {
  CheckTries(call);
  if (!HasSpareRoom()) throw Refusal(Status::Full, "The server takes accounts to no further devices");
}

// All that strangers can add to the database without end costs them the same.
void DataLimit::CheckTries(const Call& call) {
  if (call.address.empty() ? !HasSpareRoom() : BytesLeft() <= 0) throw Refusal(Status::Full, "The server takes no new accounts");
  if (!Take(call, &Source::newcomers)) throw Refusal(Status::TooManyTries, "Too many accounts come from this address");
}

template <class Rate>
bool DataLimit::Take(const Call& call, Rate Source::*rate) {
  if (call.address.empty()) return true;
  // After the clock was put back, old debts would last for ever.
  if (call.now < std::exchange(latest, call.now)) sources.clear();
  const int64_t micros = call.now * 1'000'000;
  if (sources.size() > 10'000)
    std::erase_if(sources, [&](const auto& one) { return one.second.newcomers.IsWhole(micros) && one.second.regulars.IsWhole(micros); });
  const ClientGroups groups = GroupsOfAddress(call.address);
  if (groups.size() < 2) return true;
  return (sources[groups[0]].*rate).Take(micros, 1, &(sources[groups[1]].*rate));
}

bool DataLimit::MayStay(const Call& call, int64_t madeAt) {
  if (call.now - madeAt < SecondsUntilReturn) return false;
  if (HasSpareRoom()) return Take(call, &Source::regulars);
  if (call.now >= nextWarning) {
    nextWarning = call.now + SecondsBetweenLimitWarnings;
    Log::Warning("[Backend] The database is nearly full. New players can start, but are forgotten when more come: raise --data-limit");
  }
  return false;
}

void DataLimit::CheckRoomForRecord(const Call& call, const std::string& player, size_t bytes) {
  if (const auto row = FirstRow(database, "SELECT address, number, bytes, madeAt FROM newcomers WHERE player = ?", {player})) {
    Change change{TextOf((*row)[0]), static_cast<uint64_t>((*row)[1].AsInteger()), (*row)[2].AsInteger(), 0};
    if (MayStay(call, (*row)[3].AsInteger())) {
      database.Execute("DELETE FROM newcomers WHERE player = ?", {player});
      change.newRegulars = 1;
    } else {
      change.after = BytesOfAccount + static_cast<int64_t>(bytes);
      if (change.after > change.before && BytesLeft() < change.after) throw Refusal(Status::Full, "The server is full");
      if (change.after != change.before) database.Execute("UPDATE newcomers SET bytes = ? WHERE player = ?", {change.after, player});
    }
    changes.push_back(std::move(change));
  }
  if (bytes <= OrdinaryRecordBytes || HasSpareRoom()) return;
  const auto former = FirstRow(database, "SELECT length(CAST(json AS BLOB)) FROM saves WHERE player = ?", {player});
  if (!former || former->front().AsInteger() < static_cast<int64_t>(bytes)) throw Refusal(Status::Full, "The server is full");
}

void DataLimit::CheckNotExceeded() const {
  if (Pragma(database, "page_count") > maxPages) throw Refusal(Status::Full, "The server is full");
}

void DataLimit::Settle(bool isWritten) {
  for (const Change& change : std::exchange(changes, {}))
    if (isWritten) Count(change);
  if (isWritten) MakeRoom();
}

void DataLimit::Count(const Change& change) {
  regulars += change.newRegulars;
  newcomerBytes += change.after - change.before;
  if (change.newcomer) newcomers.Set(GroupsOfAddress(change.address), change.newcomer, static_cast<size_t>(change.after));
}

// A few at a time, as somebody is waiting for their answer.
void DataLimit::MakeRoom() {
  constexpr int mostAtOnce = 50;
  const int64_t reserve = maxPages * pageBytes / 64;
  if (newcomerBytes == 0 || BytesLeft() > reserve) return;
  Database::Transaction transaction(database);
  for (int i = 0; i < mostAtOnce && BytesLeft() <= 2 * reserve; i++) {
    const auto next = newcomers.NextToGo({});
    const auto row =
        next ? FirstRow(database, "SELECT address, bytes, player FROM newcomers WHERE number = ?", {static_cast<int64_t>(*next)})
             : std::nullopt;
    if (!row) break;
    ForgetPlayer(database, TextOf(row->back()));
    Count({TextOf(row->front()), *next, (*row)[1].AsInteger(), 0});
  }
  transaction.Commit();
}

bool DataLimit::IsOfRegular(std::string_view device) {
  return FirstRow(database,
                  "SELECT 1 FROM devices JOIN players ON id = player WHERE devices.device = ?1 AND players.device = ?1 "
                  "AND NOT EXISTS (SELECT 1 FROM newcomers WHERE player = players.id)",
                  {device})
      .has_value();
}

std::vector<std::string> DataLimit::DevicesOfRegulars() {
  std::vector<std::string> devices;
  for (const Database::Row& row : database.QueryRows("SELECT device FROM players WHERE id NOT IN (SELECT player FROM newcomers)"))
    devices.push_back(TextOf(row.front()));
  return devices;
}

}  // namespace ludo::backend
