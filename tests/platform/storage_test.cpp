#include <gtest/gtest.h>
#include <sys/resource.h>

#include <atomic>
#include <csignal>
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

// Gives each test a folder of its own, which is deleted afterwards.
class Storage : public testing::Test {
 protected:
  const TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path / "data";  // doesn't exist yet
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

TEST_F(Storage, ADatabaseCanBeReadWhereNothingCanBeWritten) {
  {
    Database database(folder / "full.db");
    database.CreateTable(Row::Class());
    database.Insert(*NewRow("kept", 0));
  }
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  const rlimit none{0, before.rlim_max};
  const auto ignoring = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &none);
  {
    Database database(folder / "full.db");
    EXPECT_EQ(database.Rows<Row>().size(), 1);
    EXPECT_THROW(database.Insert(*NewRow("lost", 0)), StorageError);
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, ignoring);
    database.Insert(*NewRow("new", 0));
    EXPECT_EQ(database.Rows<Row>().size(), 2);
    database.ShareAgain();
    EXPECT_EQ(Database(folder / "full.db").Rows<Row>().size(), 2) << "as a backup reads it meanwhile";
    database.Insert(*NewRow("newer", 0));
  }
  EXPECT_EQ(Database(folder / "full.db").Rows<Row>().size(), 3);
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
  Database database;
  Preferences preferences;
  EXPECT_FALSE(preferences.ReadFrom(database));
  preferences.SetInt("count", -5);
  preferences.SetFloat("weight", 2);
  preferences.SetText("name", "Zoë \x01\n");
  preferences.SetText("gone", "x");
  Preferences::Write(database, preferences.TakeChanges());
  preferences.Delete("gone");
  int made = 0;
  for (int i = 0; i < 3; i++)
    preferences.SetTextLater("long", [&made] {
      made++;
      return "text";
    });
  Preferences::Write(database, preferences.TakeChanges());
  EXPECT_EQ(made, 1);
  EXPECT_TRUE(preferences.TakeChanges().empty());

  Preferences again;
  again.SetInt("count", 7);
  EXPECT_TRUE(again.ReadFrom(database));
  EXPECT_EQ(again.GetInt("count"), 7) << "what was set before the database could be read is newer";
  EXPECT_EQ(again.GetFloat("weight"), 2);
  EXPECT_EQ(again.GetText("name"), "Zoë \x01\n");
  EXPECT_EQ(again.GetText("long"), "text");
  EXPECT_FALSE(again.Has("gone"));
  EXPECT_EQ(again.GetInt("name", 3), 3) << "a value of another kind counts as none";
  again.DeleteAll();
  Preferences::Write(database, again.TakeChanges());
  EXPECT_TRUE(database.QueryRows("SELECT * FROM Preferences").empty());
}

TEST_F(Storage, ADatabaseFollowsAnotherByItsChanges) {
  Database leader, follower(folder / "follower.db");
  leader.RememberChanges();
  auto follow = [&] {
    follower.Apply(leader.TakeChanges());
    const auto rows = follower.Rows<Row>();
    std::string ids;
    for (const auto& row : rows) ids += *row->Id + " ";
    return ids;
  };
  leader.CreateTable(Row::Class());
  leader.InsertAll(RecordList<Row>{NewRow("a", 1), NewRow("b", 2)});
  EXPECT_EQ(follow(), "a b ");
  {
    Database::Transaction undone(leader);
    leader.Insert(*NewRow("c", 3));
  }
  leader.Execute("DELETE FROM Row WHERE Id='nobody'");
  leader.Execute("CREATE TABLE IF NOT EXISTS Row (Id)");
  EXPECT_TRUE(leader.TakeChanges().empty()) << "nothing has changed";
  leader.Execute("DELETE FROM Row WHERE Id=?", {"a"});
  leader.Insert(*NewRow("d", 4));
  EXPECT_EQ(follow(), "b d ");
  follower.Execute("DELETE FROM Row");
  follower.CopyFrom(leader);
  EXPECT_EQ(follow(), "b d ");
}

}  // namespace
}  // namespace ludo
