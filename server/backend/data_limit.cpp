#include "server/backend/data_limit.h"

#include <algorithm>

#include "server/backend/call.h"
#include "server/backend/schema.h"

namespace ludo::backend {

static int64_t Pragma(Database& database, const std::string& name) { return FirstRow(database, "PRAGMA " + name, {})->front().AsInteger(); }

DataLimit::DataLimit(Database& database, int64_t bytes)
    : database(database), maxPages(std::max(bytes / Pragma(database, "page_size"), Pragma(database, "page_count"))) {}

void DataLimit::CheckRoomForNewcomer() const {
  if (Pragma(database, "page_count") > maxPages / 4 * 3) throw Refusal(Status::Full, "The server takes no new accounts");
}

void DataLimit::CheckNotExceeded() const {
  if (Pragma(database, "page_count") > maxPages) throw Refusal(Status::Full, "The server is full");
}

}  // namespace ludo::backend
