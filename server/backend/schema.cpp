#include "server/backend/schema.h"

namespace ludo::backend {
namespace {

// Every statement of the backend goes through one of these keys or indexes. Times are seconds since 1970; devices and tokens stand here as
// hashes. An older version of the server must be able to use the file of a later one. So tables only grow, by columns that may be NULL or
// have a default, and each INSERT names its columns.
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
    // Players who have not come back on another day, with the address from which they came and the bytes that they take up. The row with
    // the address is deleted as soon as the player comes back.
    R"(CREATE TABLE IF NOT EXISTS newcomers (
         number INTEGER PRIMARY KEY, player TEXT NOT NULL UNIQUE, address TEXT NOT NULL, madeAt INTEGER NOT NULL, bytes INTEGER NOT NULL))",
    // The newest save of each player, as it was sent, and its order number.
    "CREATE TABLE IF NOT EXISTS saves (player TEXT PRIMARY KEY, json TEXT NOT NULL, number INTEGER NOT NULL DEFAULT 0)",
    // The player that a device opened last.
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, player TEXT NOT NULL) WITHOUT ROWID",
    // Devices on which a player is not open, but was or may be. Each has proved the player's log-in, or made the player.
    R"(CREATE TABLE IF NOT EXISTS knownDevices (
         player TEXT, device TEXT, mayTakeOver INTEGER NOT NULL,
         number INTEGER NOT NULL DEFAULT 0,  -- of the last save from there
         PRIMARY KEY (player, device)) WITHOUT ROWID)",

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

}  // namespace

void CreateTables(Database& database) {
  Database::Transaction transaction(database);
  for (const char* statement : Tables) database.Execute(statement);
  transaction.Commit();
}

void ForgetPlayer(Database& database, const std::string& id) {
  // Gifts that other players have sent to this player stay, because the player's device may bring the player back.
  for (const char* statement :
       {"DELETE FROM answers WHERE device = (SELECT device FROM players WHERE id = ?)",
        "DELETE FROM devices WHERE player = ?1 AND device = (SELECT device FROM players WHERE id = ?1)",
        "DELETE FROM saves WHERE player = ?", "DELETE FROM knownDevices WHERE player = ?",
        "UPDATE logins SET player = NULL WHERE player = ?", "DELETE FROM gifts WHERE sender = ?",
        "DELETE FROM invitations WHERE invited = ?", "DELETE FROM newcomers WHERE player = ?", "DELETE FROM players WHERE id = ?"})
    database.Execute(statement, {id});
}

}  // namespace ludo::backend
