#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/base/errors.h"
#include "platform/record/describe.h"
#include "platform/storage/database.h"
#include "platform/storage/files.h"
#include "platform/storage/preferences.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

struct Row : Record {
  LUDO_RECORD(Row)
  MaybeText Id;
  int Order = 0;
  bool IsNew = false;
  double Time = 0;
  MaybeList<std::string> Colors;
  MaybeText ColorsJson;
  RecordList<Row> Children;
  int Hidden = 0;
};
LUDO_FIELDS(Row, Record) {
  return {FIELD(Id), FIELD(Order), FIELD(IsNew), FIELD(Time), FIELD(Colors), FIELD(ColorsJson), FIELD(Children), FIELD(Hidden).NotStored()};
}

struct KeyedRow : Record {
  LUDO_RECORD(KeyedRow)
  MaybeText Key;
  bool Value = false;
};
LUDO_FIELDS(KeyedRow, Record) { return {FIELD(Key).PrimaryKey(), FIELD(Value)}; }

std::shared_ptr<Row> NewRow(MaybeText id, int order) {
  auto row = std::make_shared<Row>();
  row->Id = std::move(id);
  row->Order = order;
  return row;
}

// A folder of its own for each test, gone afterwards.
class Storage : public testing::Test {
 protected:
  const TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path / "data";  // not there yet
};

TEST_F(Storage, RecordsComeBackFromTheDatabaseInTheirOrder) {
  {
    Database database(folder / "cache.db");
    database.CreateTable(Row::Class());
    database.CreateTable(Row::Class());
    auto first = NewRow("b", 2);
    first->IsNew = true;
    first->Time = 0.5;
    first->Colors = {"#ff0000", "'\""};
    first->Hidden = 5;
    database.InsertAll(RecordList<Row>{first, nullptr, NewRow({}, 1), NewRow("", 1)});
    EXPECT_EQ(first->ColorsJson, R"(["#ff0000","'\""])");
  }
  Database database(folder / "cache.db");
  auto rows = database.Rows<Row>();
  ASSERT_EQ(rows.size(), 3);
  EXPECT_EQ(rows[0]->Colors[1], "'\"");
  EXPECT_TRUE(rows[0]->IsNew);
  EXPECT_EQ(rows[0]->Time, 0.5);
  EXPECT_EQ(rows[0]->Hidden, 0);
  EXPECT_TRUE(rows[1]->Colors.IsAbsent());
  EXPECT_EQ(rows[1]->Id, std::nullopt);
  EXPECT_EQ(rows[2]->Id, "");
  EXPECT_EQ(database.Update(Row::Class(), {{"Id", nullptr}, {"Time", 1}}, {{"Order", 1}}), 2);
  EXPECT_EQ(database.Update(KeyedRow::Class(), {{"Value", true}}), 0);
  Database copy;
  copy.CopyFrom(folder / "cache.db");
  EXPECT_EQ(copy.Rows<Row>().size(), 3);
  EXPECT_TRUE(database.Rows<Row>("Id=?", {"x' OR 1=1 --"}).empty());
}

TEST_F(Storage, FlagsOfOldTextColumnsStillRead) {
  Database database;
  database.Execute("CREATE TABLE Row (Id varchar, IsNew varchar(150))");
  database.Execute("INSERT INTO Row VALUES ('a', ?), ('b', ?), ('c', NULL)", {true, false});
  auto rows = database.Rows<Row>("IsNew = ?", {true});
  ASSERT_EQ(rows.size(), 1);
  EXPECT_TRUE(rows[0]->IsNew);
  EXPECT_FALSE(database.Rows<Row>()[2]->IsNew);
  database.CreateTable(Row::Class());
  rows[0]->Order = 3;
  database.Insert(*rows[0]);
  EXPECT_EQ(database.Rows<Row>("IsNew = 1")[1]->Order, 3) << "the table has got the columns that it lacked";
}

TEST_F(Storage, ASecondRowOfTheSameKeyReplacesTheFirst) {
  Database database;
  database.CreateTable(KeyedRow::Class());
  KeyedRow row;
  row.Key = "test";
  database.Insert(row);
  row.Value = true;
  database.Insert(row);
  ASSERT_EQ(database.Rows<KeyedRow>().size(), 1);
  EXPECT_TRUE(database.Rows<KeyedRow>()[0]->Value);
}

TEST_F(Storage, AFailedTransactionLeavesEverythingAsItWas) {
  Database database;
  database.CreateTable(Row::Class());
  database.Insert(*NewRow("kept", 0));
  EXPECT_THROW(
      {
        Database::Transaction transaction(database);
        database.Execute("DROP TABLE Row");
        database.CreateTable(Row::Class());
        database.InsertAll(RecordList<Row>{NewRow("lost", 0)});
        database.Execute("no statement");
      },
      DataError);
  ASSERT_EQ(database.Rows<Row>().size(), 1);
  EXPECT_EQ(database.Rows<Row>()[0]->Id, "kept");
}

TEST_F(Storage, TwoThreadsShareADatabase) {
  Database database(folder / "cache.db");
  database.CreateTable(Row::Class());
  std::atomic<bool> isDone = false;
  std::thread worker([&] {
    for (int i = 0; i < 20; i++) {
      Database::Transaction transaction(database);
      for (int j = 0; j < 20; j++) database.Insert(*NewRow("worker", j));
      if (i % 2) transaction.Commit();
    }
    isDone = true;
  });
  int own = 0;
  while (!isDone) {
    database.Insert(*NewRow("main", own++));
    database.Rows<Row>();
  }
  worker.join();
  EXPECT_EQ(database.Query<Row>("SELECT * FROM Row WHERE Id='worker'").size(), 200);
  EXPECT_EQ(database.Query<Row>("SELECT * FROM Row WHERE Id='main'").size(), own) << "no write may get lost in a rollback of the other";
}

TEST_F(Storage, ADamagedDatabaseIsAClearError) {
  ReplaceFile(folder / "cache.db", std::string(5000, 'x'));
  EXPECT_THROW(Database(folder / "cache.db"), DataError);
  EXPECT_THROW(Database{folder}, StorageError) << "what can't be opened is not damaged";
  Database closed;
  closed.Close();
  EXPECT_THROW(closed.TableExists(Row::Class()), ObjectDisposedError);
}

TEST_F(Storage, PreferencesOutliveTheApp) {
  Preferences preferences(folder / "preferences.json");
  preferences.SetInt("count", -5);
  preferences.SetFloat("weight", 2);
  preferences.SetText("name", "Zoë \x01\n");
  preferences.SetText("gone", "x");
  preferences.Delete("gone");
  preferences.Flush();
  Preferences again(folder / "preferences.json");
  EXPECT_EQ(again.GetInt("count"), -5);
  EXPECT_EQ(again.GetFloat("weight"), 2);
  EXPECT_EQ(again.GetText("name"), "Zoë \x01\n");
  EXPECT_FALSE(again.Has("gone"));
  EXPECT_EQ(again.GetInt("name", 3), 3) << "a value of another kind counts as none";
}

TEST_F(Storage, AFailedSaveKeepsTheOldPreferences) {
  Preferences preferences(folder / "preferences.json");
  preferences.SetInt("count", 1);
  preferences.Flush();
  std::filesystem::create_directory(folder / "preferences.json.new");  // the temporary file can't be written now
  preferences.SetInt("count", 2);
  preferences.Flush();
  EXPECT_EQ(Preferences(folder / "preferences.json").GetInt("count"), 1);
  std::filesystem::remove(folder / "preferences.json.new");
  preferences.Flush();
  EXPECT_EQ(Preferences(folder / "preferences.json").GetInt("count"), 2);
}

TEST_F(Storage, DamagedPreferencesAreSetAside) {
  ReplaceFile(folder / "preferences.json", R"({"count":1)");
  Preferences preferences(folder / "preferences.json");
  EXPECT_FALSE(preferences.Has("count"));
  EXPECT_EQ(ReadFile(folder / "preferences.json.damaged"), R"({"count":1)");
}

}  // namespace
}  // namespace ludo
