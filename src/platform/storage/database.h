#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/scalar.h"
#include "platform/record/record.h"

namespace SQLite {
class Database;
class Statement;
}  // namespace SQLite

namespace ludo {

// One SQLite database whose tables mirror record classes: a table is named after its class and has a column for each stored field; nested
// records are rows of their own class. Which tables exist and how rows belong together is up to the caller. The main thread and a worker
// may use it at once: reads wait for no more than one statement, writes also for a transaction of the other thread. A statement that fails
// throws a DataError, or a StorageError when the disk refuses it.
class Database {
 public:
  using Arguments = std::vector<Scalar>;  // for the question marks of a statement, in order
  using Row = std::vector<Scalar>;
  using Values = std::vector<std::pair<std::string_view, Scalar>>;  // names of columns and their values

  // Opens or creates `file`. Throws a DataError when the file is damaged or no database, and a StorageError after any other failure; the
  // file stays untouched. Damage inside a large file may show only when the damaged part is read. Without a file name, the database lives
  // in memory and is gone with this object.
  explicit Database(const std::filesystem::path& file = {});
  virtual ~Database();
  const std::filesystem::path& Path() const { return file; }
  // Closes the database. Any later use throws an ObjectDisposedError.
  void Close();
  // When a database is opened on a full disk, other programs can't use its file. This lets them in again once the disk has room, so call it
  // now and then where there are such programs.
  void ShareAgain();

  // Replaces the whole content of this database with that of another database or database file.
  void CopyFrom(Database& other);
  void CopyFrom(const std::filesystem::path& file);

  // A statement that has changed this database. Carried out in a copy of the database, it makes the same change there.
  struct Change {
    std::string sql;
    Arguments arguments;
  };
  // From now on remembers all changes. `TakeChanges` returns those since its last call.
  void RememberChanges() { remembersChanges = true; }
  std::vector<Change> TakeChanges();
  // Carries out the changes of another database as one transaction.
  void Apply(const std::vector<Change>& changes);

  bool TableExists(const RecordClass& recordClass);
  // Creates the table of a class if there is none. A table from an earlier version gets the columns that it lacks.
  void CreateTable(const RecordClass& recordClass);
  void DropTable(const RecordClass& recordClass);
  // Removes all rows. Does nothing when the table doesn't exist.
  void TruncateTable(const RecordClass& recordClass);

  // Adds a row to the table of the record's most derived class. Before that, fills the JSON texts of the record's lists and maps.
  void Insert(Record& record);
  // Adds all records in one transaction. Leaves out those that are null.
  template <class Records>
  void InsertAll(const Records& records) {
    Transaction transaction(*this);
    for (auto& record : records)
      if (record) Insert(*record);
    transaction.Commit();
  }

  // Sets `values` in the rows that have the values of `where`, or in all rows if `where` is empty. Returns the number of these rows. Does
  // nothing when the table doesn't exist.
  int Update(const RecordClass& recordClass, const Values& values, const Values& where = {});
  // Runs a statement and returns how many rows it changed.
  int Execute(const std::string& sql, const Arguments& arguments = {});
  // Runs a query, and returns the rows as plain values.
  std::vector<Row> QueryRows(const std::string& sql, const Arguments& arguments = {});
  // Runs a query, and returns the rows as new records. Ignores columns for which T has no field.
  template <class T>
  std::vector<std::shared_ptr<T>> Query(const std::string& sql, const Arguments& arguments = {}) {
    std::vector<std::shared_ptr<T>> records;
    for (auto& record : QueryRecords(T::Class(), sql, arguments)) records.push_back(std::static_pointer_cast<T>(record));
    return records;
  }
  // Runs a query, and returns the first row as a new record; null when there is none.
  template <class T>
  std::shared_ptr<T> QueryFirstRecord(const std::string& sql, const Arguments& arguments = {}) {
    const auto records = Query<T>(sql, arguments);
    return records.empty() ? nullptr : records.front();
  }
  // The rows of T's own table in the order in which they were added: all, or those that meet a condition. None when the table doesn't
  // exist.
  template <class T>
  std::vector<std::shared_ptr<T>> Rows(const std::string& where = "1", const Arguments& arguments = {}) {
    if (!TableExists(T::Class())) return {};
    return Query<T>("SELECT * FROM " + Quote(T::Class().Name()) + " WHERE " + where + " ORDER BY rowid", arguments);
  }
  std::vector<std::shared_ptr<Record>> QueryRecords(const RecordClass& recordClass, const std::string& sql, const Arguments& arguments);

  // Puts the name of a table or column in quotes, so that any name is safe inside a statement.
  static std::string Quote(std::string_view name);

  // While a transaction lives, everything that is written belongs to it. `Commit` keeps these changes. If the transaction ends without it,
  // they are undone. Transactions can be nested.
  class Transaction {
   public:
    explicit Transaction(Database& database);
    ~Transaction();
    void Commit();

   private:
    Database& database;
    std::unique_lock<std::recursive_mutex> lock;
    size_t changesBefore;
    bool isOpen = true;
  };

 private:
  SQLite::Database& Connection();
  void CopyFrom(SQLite::Database& source);
  void AskDisk(std::string_view sql) const;
  void Control(const std::string& sql);
  template <class Action>
  auto Run(const std::string& sql, const Arguments& arguments, Action action);

  // A transaction locks `writeMutex` for as long as it lives. Each statement locks `statementMutex` while it runs.
  std::recursive_mutex writeMutex;
  std::mutex statementMutex;
  std::filesystem::path file;
  std::unique_ptr<SQLite::Database> connection;
  std::map<const RecordClass*, std::unique_ptr<SQLite::Statement>> inserts;
  std::set<const RecordClass*> currentTables;  // classes whose tables are known to have all columns
  int openTransactions = 0;
  bool isExclusive = false;  // whether no other program can use the file
  bool remembersChanges = false;
  std::vector<Change> changes;
};

}  // namespace ludo
