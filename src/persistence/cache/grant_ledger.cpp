#include "persistence/cache/grant_ledger.h"

#include "persistence/cache/cache_service.h"

namespace ludo {

// The database, with the ledger's table in it. Waits for a running task first, because the worker uses the database until the task has
// ended.
static std::shared_ptr<DbManager> LedgerDatabase() {
  std::shared_ptr<DbManager> database = CacheService::GetDbManager();
  database->FinishTask();
  database->Execute("CREATE TABLE IF NOT EXISTS GrantLedger (Entry TEXT PRIMARY KEY)");
  return database;
}

bool GrantLedger::Has(const std::string& entry) {
  return !LedgerDatabase()->QueryRows("SELECT 1 FROM GrantLedger WHERE Entry=?", {entry}).empty();
}

bool GrantLedger::IsSafe(const std::string& entry) { return Has(entry) && CacheService::SaveNow(); }

bool GrantLedger::GrantOnce(const std::string& entry, const std::function<void()>& give) {
  const std::shared_ptr<DbManager> database = LedgerDatabase();
  if (!CacheService::CanSave()) return false;
  Database::Transaction transaction(*database);
  if (database->Execute("INSERT OR IGNORE INTO GrantLedger VALUES (?)", {entry}) == 0) return false;
  give();
  transaction.Commit();
  return true;
}

}  // namespace ludo
