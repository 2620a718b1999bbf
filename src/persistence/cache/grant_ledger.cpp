#include "persistence/cache/grant_ledger.h"

#include "data/data_manager.h"
#include "data/records/user_profile.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/guid.h"

namespace ludo {

// The database with the ledger's tables in it, and no work under way that would hold writes back.
static std::shared_ptr<DbManager> LedgerDatabase() {
  std::shared_ptr<DbManager> database = CacheService::GetDbManager();
  database->FinishTask();
  database->Execute("CREATE TABLE IF NOT EXISTS GrantLedger (Entry TEXT PRIMARY KEY)");
  database->Execute(
      "CREATE TABLE IF NOT EXISTS OpenClaims (Player TEXT, Kind INTEGER, Subject TEXT, Request TEXT, PRIMARY KEY (Player, Kind, Subject))");
  return database;
}

std::string GrantLedger::TodaysGift(const UserProfile& user) {
  constexpr int64_t secondsOfDay = 24 * 3600;
  const auto now = static_cast<int64_t>(DataManager::Instance()->ServerTime());
  return "gift/" + user.UserPublicId() + "/" + std::to_string(now / secondsOfDay);
}

bool GrantLedger::Has(const std::string& entry) {
  return !LedgerDatabase()->QueryRows("SELECT 1 FROM GrantLedger WHERE Entry=?", {entry}).empty();
}

bool GrantLedger::IsSafe(const std::string& entry) { return Has(entry) && CacheService::SaveNow(); }

bool GrantLedger::GrantOnce(const std::string& entry, const std::function<void()>& give) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  if (!database->CanSave()) {
    CacheService::TellPlayerAgain();  // who sees nothing come
    return false;
  }
  Database::Transaction transaction(*database);
  if (database->Execute("INSERT OR IGNORE INTO GrantLedger VALUES (?)", {entry}) == 0) return false;
  give();
  transaction.Commit();
  return true;
}

static const std::string& Claimant() { return DataManager::Instance()->Profile().UserId; }

static Database::Arguments KeyOf(const GrantLedger::Claim& claim) { return {Claimant(), static_cast<int>(claim.kind), claim.subject}; }

std::string GrantLedger::Open(const Claim& claim) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  Database::Arguments row = KeyOf(claim);
  const auto known = database->QueryRows("SELECT Request FROM OpenClaims WHERE Player=? AND Kind=? AND Subject=?", row);
  if (!known.empty()) return known[0][0].AsText().value();
  const std::string request = NewGuid();
  row.emplace_back(request);
  database->Execute("INSERT INTO OpenClaims VALUES (?, ?, ?, ?)", row);
  return request;
}

std::vector<GrantLedger::Claim> GrantLedger::OpenClaims() {
  std::vector<Claim> claims;
  for (const Database::Row& row : LedgerDatabase()->QueryRows("SELECT Kind, Subject FROM OpenClaims WHERE Player=?", {Claimant()}))
    claims.push_back({static_cast<Claim::Kind>(row[0].AsInteger()), row[1].AsText().value()});
  return claims;
}

void GrantLedger::Settle(const Claim& claim, const std::function<void()>& give) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  Database::Transaction transaction(*database);
  if (database->Execute("DELETE FROM OpenClaims WHERE Player=? AND Kind=? AND Subject=?", KeyOf(claim)) == 0) return;
  give();
  transaction.Commit();
}

}  // namespace ludo
