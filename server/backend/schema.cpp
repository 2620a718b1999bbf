#include "server/backend/schema.h"

#include "data/models/journal.h"
#include "platform/record/record_json.h"

namespace ludo::backend {
namespace {

// Every statement of the backend goes through one of these keys or indexes. Times are seconds since 1970; devices and tokens stand here
// as hashes.
// An older version, from 1.1.0 on, must be able to go on with what a later one has made of the file. So tables only grow, by columns that
// may be NULL or have a default, and each INSERT names its columns.
constexpr const char* Tables[] = {
    R"(CREATE TABLE IF NOT EXISTS players (
         id TEXT PRIMARY KEY, publicId TEXT NOT NULL UNIQUE, referralCode TEXT NOT NULL UNIQUE,
         device TEXT NOT NULL,  -- where the player is open
         session TEXT NOT NULL DEFAULT '', formerSession TEXT NOT NULL DEFAULT '', lastLogin INTEGER NOT NULL,
         name TEXT NOT NULL, avatar TEXT NOT NULL, level INTEGER NOT NULL, coins INTEGER NOT NULL, gems INTEGER NOT NULL,
         unfinishedRoom TEXT NOT NULL DEFAULT '', nextDailyGift INTEGER NOT NULL DEFAULT 0,
         giftDay INTEGER NOT NULL DEFAULT 0, giftsSent INTEGER NOT NULL DEFAULT 0, giftsClaimed INTEGER NOT NULL DEFAULT 0,
         late TEXT NOT NULL DEFAULT '[]'  -- what other devices have brought, and claims have paid, until a save has it
         ))",
    // Players who have not come back on another day, with the address from which they came and the bytes that they take up. The address
    // goes as soon as they do.
    R"(CREATE TABLE IF NOT EXISTS newcomers (
         number INTEGER PRIMARY KEY, player TEXT NOT NULL UNIQUE, address TEXT NOT NULL, madeAt INTEGER NOT NULL, bytes INTEGER NOT NULL))",
    // The newest save of each player, as it was sent, and its order number.
    "CREATE TABLE IF NOT EXISTS saves (player TEXT PRIMARY KEY, json TEXT NOT NULL, number INTEGER NOT NULL DEFAULT 0)",
    // The player that a device opened last.
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, player TEXT NOT NULL) WITHOUT ROWID",
    // Devices on which a player is not open, but was or may be. Early versions name no columns here, so it has to keep these.
    R"(CREATE TABLE IF NOT EXISTS otherDevices (
         player TEXT, device TEXT, mayTakeOver INTEGER NOT NULL, PRIMARY KEY (player, device)) WITHOUT ROWID)",
    // Those on which a player was open. Nothing asks for `income`.
    "CREATE TABLE IF NOT EXISTS formerDevices (player TEXT, device TEXT, income TEXT NOT NULL, PRIMARY KEY (player, device)) WITHOUT ROWID",

    R"(CREATE TABLE IF NOT EXISTS logins (
         socialId TEXT PRIMARY KEY, provider TEXT NOT NULL, name TEXT NOT NULL, upperName TEXT NOT NULL, phraseHash TEXT NOT NULL,
         lastSignIn INTEGER NOT NULL,
         player TEXT,  -- to whom it is bound
         UNIQUE (provider, upperName), UNIQUE (player, provider)))",
    "CREATE INDEX IF NOT EXISTS loginsByTime ON logins (provider, lastSignIn)",
    "CREATE INDEX IF NOT EXISTS unboundLogins ON logins (lastSignIn) WHERE player IS NULL",
    R"(CREATE TABLE IF NOT EXISTS tokens (
         token TEXT PRIMARY KEY, socialId TEXT NOT NULL, device TEXT NOT NULL, UNIQUE (socialId, device)))",

    // The last gift from one player to another.
    R"(CREATE TABLE IF NOT EXISTS gifts (
         id TEXT PRIMARY KEY, sender TEXT NOT NULL, receiver TEXT NOT NULL, sentAt INTEGER NOT NULL, claimedAt INTEGER,
         UNIQUE (sender, receiver)))",
    "CREATE INDEX IF NOT EXISTS giftsByReceiver ON gifts (receiver)",
    "CREATE TABLE IF NOT EXISTS invitations (invited TEXT PRIMARY KEY, inviter TEXT NOT NULL, isClaimed INTEGER NOT NULL DEFAULT 0)",
    "CREATE INDEX IF NOT EXISTS invitationsByInviter ON invitations (inviter, isClaimed)",

    // Answers to requests that may come again.
    R"(CREATE TABLE IF NOT EXISTS answers (
         device TEXT, request TEXT, givenAt INTEGER NOT NULL, json TEXT NOT NULL, PRIMARY KEY (device, request)))",
    "CREATE INDEX IF NOT EXISTS answersByTime ON answers (givenAt)",
};

// Earlier versions kept late income as sums beside what the last save had received of it, and claims in a table of their own. What belongs
// to a match, race or claim stands there as "Coin@ROOM", "EventCurrency@RACE" and "Coin@claim/REQUEST", and "@ROOM" says that all of it
// has been received.
void ConvertLateIncome(Database& database) {
  using Sums = MaybeMap<std::string, int>;
  // Most players have none, and reading the records of all would keep a large server closed for minutes.
  for (const Database::Row& row : database.QueryRows(
           "SELECT id, lateIncome, ifnull(json_extract(json, '$.receivedIncome'), '{}') FROM players LEFT JOIN saves ON player = id "
           "WHERE lateIncome != '{}' OR EXISTS (SELECT 1 FROM grants WHERE grants.player = id)",
           {})) {
    const Sums received = ReadJson<Sums>(TextOf(row[2]));
    Journal late;
    Amounts rest;
    for (const auto& [key, amount] : ReadJson<Sums>(TextOf(row[1]))) {
      const size_t end = std::min(key.find('@'), key.size());
      const std::string what = key.substr(0, end), source = key.substr(end);
      if (amount <= received->Get(key) || (!source.empty() && received->Contains(source))) continue;
      rest[what == "EventCurrency" ? std::string(GainModel::Race) + source.substr(1) : what] += amount - received->Get(key);
    }
    if (!rest.empty()) late.Add("before-journal", rest);
    for (const Database::Row& grant : database.QueryRows("SELECT request, income FROM grants WHERE player = ?", {row[0]}))
      if (!received->Contains("@claim/" + TextOf(grant[0]))) late.Add(TextOf(grant[0]), ReadJson<Amounts>(TextOf(grant[1])));
    if (!late.unheard.empty()) database.Execute("UPDATE players SET late = ? WHERE id = ?", {WriteJson(late.unheard), row[0]});
  }
}

}  // namespace

void CreateTables(Database& database) {
  Database::Transaction transaction(database);
  for (const char* statement : Tables) database.Execute(statement);
  // What the tables of earlier versions lack.
  const auto hasColumn = [&](const std::string& table, const std::string& name) {
    return !database.QueryRows("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {table, name}).empty();
  };
  const auto addColumn = [&](const std::string& table, const std::string& name, const std::string& type) {
    if (!hasColumn(table, name)) database.Execute("ALTER TABLE " + table + " ADD COLUMN " + name + " " + type);
  };
  addColumn("saves", "number", "INTEGER NOT NULL DEFAULT 0");
  if (hasColumn("players", "lateIncome") && !hasColumn("players", "late")) {
    addColumn("players", "late", "TEXT NOT NULL DEFAULT '[]'");
    database.Execute("CREATE TABLE IF NOT EXISTS grants (player TEXT, request TEXT, income TEXT, PRIMARY KEY (player, request))");
    ConvertLateIncome(database);
  }
  addColumn("players", "late", "TEXT NOT NULL DEFAULT '[]'");
  // One version has the former devices here, and knows more of them when it was the last to use the file.
  if (hasColumn("otherDevices", "income")) {
    database.Execute("INSERT OR REPLACE INTO formerDevices SELECT player, device, income FROM otherDevices WHERE income IS NOT NULL");
    database.Execute("ALTER TABLE otherDevices DROP COLUMN income");
  }
  transaction.Commit();
}

void ForgetPlayer(Database& database, const std::string& id) {
  // What others have sent them stays, for when their device brings them again.
  for (const char* statement :
       {"DELETE FROM answers WHERE device = (SELECT device FROM players WHERE id = ?)",
        "DELETE FROM devices WHERE player = ?1 AND device = (SELECT device FROM players WHERE id = ?1)",
        "DELETE FROM saves WHERE player = ?", "DELETE FROM otherDevices WHERE player = ?", "DELETE FROM formerDevices WHERE player = ?",
        "UPDATE logins SET player = NULL WHERE player = ?", "DELETE FROM gifts WHERE sender = ?",
        "DELETE FROM invitations WHERE invited = ?", "DELETE FROM newcomers WHERE player = ?", "DELETE FROM players WHERE id = ?"})
    database.Execute(statement, {id});
}

}  // namespace ludo::backend
