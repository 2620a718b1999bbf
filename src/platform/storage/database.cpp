#include "platform/storage/database.h"

#include <sqlite3.h>
#include <SQLiteCpp/Backup.h>
#include <SQLiteCpp/SQLiteCpp.h>

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/record/describe.h"
#include "platform/storage/disk.h"

namespace ludo {
namespace {

constexpr int openFlags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX;
constexpr int busyMillis = 1000;

const char* ColumnType(const ScalarType& type) {
  switch (type.scalar) {
    case ScalarKind::Text:
      return "varchar";
    case ScalarKind::Float:
    case ScalarKind::Double:
      return "real";
    case ScalarKind::Integer:
      return type.maximum > INT32_MAX ? "bigint" : "integer";
    case ScalarKind::Flag:
      return "integer";
    case ScalarKind::Any:
      break;
  }
  return "";
}

const ScalarType& TypeOfColumn(const Field& field) { return static_cast<const ScalarType&>(*field.type); }

void Bind(SQLite::Statement& statement, int index, const Scalar& value) {
  if (value.IsNone())
    statement.bind(index);
  else if (value.IsText())
    statement.bind(index, *value.AsText());
  else if (value.IsFraction())
    statement.bind(index, value.AsNumber());
  else
    statement.bind(index, value.AsInteger());
}

Scalar Read(const SQLite::Column& column) {
  if (column.isNull()) return {};
  if (column.isInteger()) return column.getInt64();
  if (column.isFloat()) return column.getDouble();
  return column.getString();
}

// Throws a StorageError when the disk has refused the statement, and a DataError for all other errors.
[[noreturn]] void Fail(const SQLite::Exception& error, const std::string& what) {
  switch (error.getErrorCode()) {
    case SQLITE_FULL:
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN:
    case SQLITE_READONLY:
    case SQLITE_BUSY:
      throw StorageError(what);
    default:
      throw DataError(what);
  }
}

std::string InsertStatement(const RecordClass& recordClass) {
  std::string names, marks, verb = "INSERT";
  for (const Field* field : recordClass.Columns()) {
    names += (names.empty() ? "" : ",") + Database::Quote(field->name);
    marks += marks.empty() ? "?" : ",?";
    if (field->isPrimaryKey) verb = "INSERT OR REPLACE";
  }
  return verb + " INTO " + Database::Quote(recordClass.Name()) + " (" + names + ") VALUES (" + marks + ")";
}

}  // namespace

Database::Database(const std::filesystem::path& file) : file(file) {
  if (file.empty()) {
    connection = std::make_unique<SQLite::Database>(":memory:", openFlags);
    return;
  }
  const std::string problem = "The database " + file.string() + " can't be opened: ";
  const auto open = [&](const char* lockingMode) {
    connection = std::make_unique<SQLite::Database>(file.string(), openFlags, busyMillis);
    connection->exec(std::string("PRAGMA locking_mode=") + lockingMode);
    // Checks only small databases. For the large one of a server, this would take minutes at each start; its nightly backup reads all of it
    // anyway.
    constexpr uintmax_t mostChecked = 64 << 20;
    if (std::filesystem::file_size(file) <= mostChecked)
      if (const std::string state = connection->execAndGet("PRAGMA quick_check(1)").getString(); state != "ok")
        throw DataError(problem + state);
    // With these settings no write waits for the disk. A power failure loses at most the last writes.
    connection->exec("PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL");
  };
  try {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    try {
      open("NORMAL");
    } catch (const SQLite::Exception& error) {
      if (error.getErrorCode() != SQLITE_IOERR) throw;
      // A full disk has no room for the index file through which several programs share a database. With exclusive use, SQLite needs no
      // such file.
      open("EXCLUSIVE");
      isExclusive = true;
    }
  } catch (const SQLite::Exception& error) {
    if (error.getErrorCode() == SQLITE_CORRUPT || error.getErrorCode() == SQLITE_NOTADB) throw DataError(problem + error.what());
    throw StorageError(problem + error.what());
  } catch (const std::filesystem::filesystem_error& error) {
    throw StorageError(problem + error.what());
  }
}

Database::~Database() { Close(); }

void Database::Close() {
  std::scoped_lock lock(writeMutex, statementMutex);
  inserts.clear();
  connection.reset();
}

void Database::ShareAgain() {
  std::scoped_lock lock(writeMutex, statementMutex);
  if (!isExclusive || openTransactions > 0 || !Disk::HasRoom(file)) return;
  try {
    // SQLite can't give up exclusive use while it writes ahead, so it stops that for a moment.
    Connection().exec("PRAGMA journal_mode=DELETE; PRAGMA locking_mode=NORMAL");
    isExclusive = Connection().execAndGet("PRAGMA journal_mode=WAL").getString() != "wal";
  } catch (const SQLite::Exception& error) {
    Log::Warning("The database " + file.string() + " can't be shared yet: " + error.what());
  }
}

void Database::CopyFrom(SQLite::Database& source) {
  std::scoped_lock lock(writeMutex, statementMutex);
  AskDisk("a copy");
  inserts.clear();
  currentTables.clear();
  SQLite::Backup(Connection(), source).executeStep(-1);
}

void Database::CopyFrom(Database& other) {
  try {
    CopyFrom(other.Connection());
  } catch (const SQLite::Exception& error) {
    Fail(error, "The database " + other.file.string() + " can't be copied to " + file.string() + ": " + error.what());
  }
}

void Database::CopyFrom(const std::filesystem::path& source) {
  try {
    SQLite::Database opened(source.string(), SQLite::OPEN_READONLY);
    CopyFrom(opened);
  } catch (const SQLite::Exception& error) {
    Fail(error, "The database " + source.string() + " can't be copied: " + error.what());
  }
}

std::vector<Database::Change> Database::TakeChanges() {
  std::scoped_lock writing(writeMutex);
  if (openTransactions > 0) throw InvalidOperationError("The changes of an open transaction can't be taken");
  return std::exchange(changes, {});
}

void Database::Apply(const std::vector<Change>& others) {
  Transaction transaction(*this);
  {
    std::scoped_lock lock(statementMutex);
    std::optional<SQLite::Statement> statement;
    try {
      for (const Change& change : others) {
        if (statement && statement->getQuery() == change.sql) {
          statement->reset();
          statement->clearBindings();
        } else {
          statement.emplace(Connection(), change.sql);
        }
        for (size_t i = 0; i < change.arguments.size(); i++) Bind(*statement, static_cast<int>(i) + 1, change.arguments[i]);
        while (statement->executeStep()) {
        }
      }
    } catch (const SQLite::Exception& error) {
      Fail(error, std::string(error.what()) + " in: " + (statement ? statement->getQuery() : ""));
    }
  }
  transaction.Commit();
}

SQLite::Database& Database::Connection() {
  if (!connection) throw ObjectDisposedError("The database is closed");
  return *connection;
}

// Throws the same error as for a full disk when `Disk` doesn't allow the write.
void Database::AskDisk(std::string_view sql) const {
  if (!file.empty() && !Disk::Admits(file)) throw StorageError("database or disk is full in: " + std::string(sql));
}

template <class Action>
auto Database::Run(const std::string& sql, const Arguments& arguments, Action action) {
  std::scoped_lock lock(statementMutex);
  try {
    SQLite::Statement statement(Connection(), sql);
    for (size_t i = 0; i < arguments.size(); i++) Bind(statement, static_cast<int>(i) + 1, arguments[i]);
    return action(statement);
  } catch (const SQLite::Exception& error) {
    Fail(error, std::string(error.what()) + " in: " + sql);
  }
}

std::string Database::Quote(std::string_view name) {
  std::string quoted = "\"";
  for (char c : name) quoted += c == '"' ? "\"\"" : std::string(1, c);
  return quoted + "\"";
}

bool Database::TableExists(const RecordClass& recordClass) {
  return !QueryRows("SELECT name FROM sqlite_master WHERE type='table' AND name=?", {recordClass.Name()}).empty();
}

void Database::CreateTable(const RecordClass& recordClass) {
  std::scoped_lock writing(writeMutex);
  if (currentTables.contains(&recordClass)) return;
  std::set<std::string> present;
  for (const Row& column : QueryRows("SELECT name FROM pragma_table_info(?)", {recordClass.Name()})) present.insert(*column[0].AsText());
  std::string columns;
  for (const Field* field : recordClass.Columns()) {
    std::string column = Quote(field->name) + " " + ColumnType(TypeOfColumn(*field)) + (field->isPrimaryKey ? " PRIMARY KEY" : "");
    if (present.empty())
      columns += (columns.empty() ? "" : ", ") + column;
    else if (!present.contains(field->name))
      Execute("ALTER TABLE " + Quote(recordClass.Name()) + " ADD COLUMN " + column);
  }
  if (present.empty()) Execute("CREATE TABLE " + Quote(recordClass.Name()) + " (" + columns + ")");
  currentTables.insert(&recordClass);
}

void Database::TruncateTable(const RecordClass& recordClass) {
  if (TableExists(recordClass)) Execute("DELETE FROM " + Quote(recordClass.Name()));
}

void Database::DropTable(const RecordClass& recordClass) {
  std::scoped_lock writing(writeMutex);
  currentTables.erase(&recordClass);
  Execute("DROP TABLE IF EXISTS " + Quote(recordClass.Name()));
}

int Database::Update(const RecordClass& recordClass, const Values& values, const Values& where) {
  if (!TableExists(recordClass)) return 0;
  CreateTable(recordClass);
  std::string columns, conditions;
  Arguments arguments;
  for (auto& [column, value] : values) {
    columns += (columns.empty() ? "" : ",") + Quote(column) + "=?";
    arguments.push_back(value);
  }
  for (auto& [column, value] : where) {
    conditions += (conditions.empty() ? " WHERE " : " AND ") + Quote(column) + "=?";
    arguments.push_back(value);
  }
  return Execute("UPDATE " + Quote(recordClass.Name()) + " SET " + columns + conditions, arguments);
}

void Database::Insert(Record& record) {
  FillJsonTexts(record);
  const RecordClass& recordClass = record.GetClass();
  std::scoped_lock writing(writeMutex);
  if (openTransactions == 0) AskDisk(recordClass.Name());
  std::scoped_lock lock(statementMutex);
  try {
    auto& insert = inserts[&recordClass];
    if (!insert) insert = std::make_unique<SQLite::Statement>(Connection(), InsertStatement(recordClass));
    Arguments values;
    for (const Field* field : recordClass.Columns()) values.push_back(TypeOfColumn(*field).Get(field->In(record)));
    for (size_t i = 0; i < values.size(); i++) Bind(*insert, static_cast<int>(i) + 1, values[i]);
    insert->exec();
    insert->reset();
    if (remembersChanges) changes.push_back({insert->getQuery(), std::move(values)});
  } catch (const SQLite::Exception& error) {
    inserts.erase(&recordClass);
    Fail(error, "A " + std::string(recordClass.Name()) + " can't be stored: " + error.what());
  }
}

int Database::Execute(const std::string& sql, const Arguments& arguments) {
  std::scoped_lock writing(writeMutex);
  if (openTransactions == 0) AskDisk(sql);  // inside a transaction, `Commit` asks
  const bool isAboutRows = sql.starts_with("INSERT") || sql.starts_with("UPDATE") || sql.starts_with("DELETE");
  auto state = [&] { return isAboutRows ? Connection().getTotalChanges() : Connection().execAndGet("PRAGMA schema_version").getInt(); };
  return Run(sql, arguments, [&](SQLite::Statement& statement) {
    const int before = remembersChanges ? state() : 0;
    while (statement.executeStep()) {
    }
    if (remembersChanges && state() != before) changes.push_back({sql, arguments});
    return statement.getChanges();
  });
}

// Runs a statement that begins or ends a transaction.
void Database::Control(const std::string& sql) {
  Run(sql, {}, [](SQLite::Statement& statement) { return statement.exec(); });
}

std::vector<Database::Row> Database::QueryRows(const std::string& sql, const Arguments& arguments) {
  return Run(sql, arguments, [](SQLite::Statement& statement) {
    std::vector<Row> rows;
    while (statement.executeStep()) {
      Row& row = rows.emplace_back();
      for (int i = 0; i < statement.getColumnCount(); i++) row.push_back(Read(statement.getColumn(i)));
    }
    return rows;
  });
}

std::vector<std::shared_ptr<Record>> Database::QueryRecords(const RecordClass& recordClass, const std::string& sql,
                                                            const Arguments& arguments) {
  auto records = Run(sql, arguments, [&](SQLite::Statement& statement) {
    std::vector<const Field*> fields;
    for (int i = 0; i < statement.getColumnCount(); i++) {
      auto& columns = recordClass.Columns();
      std::string_view name = statement.getColumnName(i);
      auto found = std::find_if(columns.begin(), columns.end(), [&](const Field* field) { return field->name == name; });
      fields.push_back(found == columns.end() ? nullptr : *found);
    }
    std::vector<std::shared_ptr<Record>> results;
    while (statement.executeStep()) {
      auto record = recordClass.Create();
      for (size_t i = 0; i < fields.size(); i++)
        if (fields[i]) TypeOfColumn(*fields[i]).Set(fields[i]->In(*record), Read(statement.getColumn(static_cast<int>(i))));
      results.push_back(std::move(record));
    }
    return results;
  });
  for (auto& record : records) ReadJsonTexts(*record);
  return records;
}

Database::Transaction::Transaction(Database& database)
    : database(database), lock(database.writeMutex), changesBefore(database.changes.size()) {
  database.Control("SAVEPOINT ludo");
  database.openTransactions++;
}

void Database::Transaction::Commit() {
  if (database.openTransactions == 1) database.AskDisk("a transaction");
  database.Control("RELEASE ludo");
  database.openTransactions--;
  isOpen = false;
}

Database::Transaction::~Transaction() {
  if (!isOpen) return;
  database.openTransactions--;
  database.currentTables.clear();  // the rollback may remove tables
  database.changes.erase(database.changes.begin() + static_cast<std::ptrdiff_t>(changesBefore), database.changes.end());
  try {
    database.Control("ROLLBACK TO ludo");
    database.Control("RELEASE ludo");
  } catch (const std::exception& error) {
    // When the disk is full, SQLite has already undone the whole transaction by itself. Then there is nothing left to roll back.
    Log::Warning(std::string("Rolling back: ") + error.what());
  }
}

}  // namespace ludo
