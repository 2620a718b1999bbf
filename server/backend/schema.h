#pragma once

#include <optional>
#include <string>

#include "platform/storage/database.h"

namespace ludo::backend {

// Makes the tables and indexes that are missing.
void CreateTables(Database& database);
// Removes a player from all tables.
void ForgetPlayer(Database& database, const std::string& id);

// The first row of a result, or none.
inline std::optional<Database::Row> FirstRow(Database& database, const std::string& sql, const Database::Arguments& arguments) {
  std::vector<Database::Row> rows = database.QueryRows(sql, arguments);
  if (rows.empty()) return std::nullopt;
  return std::move(rows.front());
}

inline std::string TextOf(const Scalar& column) { return column.AsText().value_or(""); }
inline int IntOf(const Scalar& column) { return static_cast<int>(column.AsInteger()); }

}  // namespace ludo::backend
