#include "persistence/cache/grant_ledger.h"

#include "data/data_manager.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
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

static int64_t Today() {
  constexpr int64_t secondsOfDay = 24 * 3600;
  return static_cast<int64_t>(DataManager::Instance()->ServerTime()) / secondsOfDay;
}

std::string GrantLedger::TodaysGift(const UserProfile& user) { return "gift/" + user.UserPublicId() + "/" + std::to_string(Today()); }

std::string GrantLedger::ClaimOfTodaysGift() { return IncomeKey::ClaimOfGift(Today()); }

bool GrantLedger::HasTodaysGift(const UserData& user) {
  return Has(TodaysGift(user)) || IncomeKey::OfClaim(ClaimOfTodaysGift()).HasSourceIn(user.receivedIncome);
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

static std::optional<std::string> RequestOf(DbManager& database, const GrantLedger::Claim& claim) {
  const auto rows = database.QueryRows("SELECT Request FROM OpenClaims WHERE Player=? AND Kind=? AND Subject=?", KeyOf(claim));
  return rows.empty() ? std::nullopt : rows[0][0].AsText();
}

std::string GrantLedger::Open(const Claim& claim) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  if (const auto known = RequestOf(*database, claim)) return *known;
  Database::Arguments row = KeyOf(claim);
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

bool GrantLedger::IsOpen(const IncomeKey& key) {
  const std::string request = key.source.substr(std::string_view(IncomeKey::Claim).size());
  return !LedgerDatabase()->QueryRows("SELECT 1 FROM OpenClaims WHERE Player=? AND Request=?", {Claimant(), request}).empty();
}

void GrantLedger::Settle(const Claim& claim, const DataList<RewardData>& rewards) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  Database::Transaction transaction(*database);
  const auto request = RequestOf(*database, claim);
  if (!request) return;
  database->Execute("DELETE FROM OpenClaims WHERE Player=? AND Kind=? AND Subject=?", KeyOf(claim));
  if (!rewards.empty()) {
    DataManager::Instance()->NoteClaim(*request);
    DataManager::Instance()->GiveRewardsToUser(rewards);
  }
  transaction.Commit();
}

}  // namespace ludo
