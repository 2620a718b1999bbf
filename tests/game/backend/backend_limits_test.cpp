/*
 * Fills a BackendCore through its ordinary requests and checks who is refused, who is forgotten,
 * who stays and how large the database file grows. A test opens a store with a chosen limit, sends
 * saves through Ask and the fixture's helpers, and judges by the status codes or by the stored
 * data. The fixture's `now` and `address` decide when and from where each request seems to come,
 * so their changes must stand before the requests they are meant for. Tests that measure the file
 * or read its tables first destroy `core`, which closes the backend's own use of the database.
 */
#include "game/backend/backend_stage.h"
#include "platform/storage/disk.h"
#include "server/backend/data_limit.h"
#include "server/backend/repeats.h"

namespace ludo {
namespace {

class BackendLimits : public Backend {
 protected:
  using DataLimit = backend::DataLimit;
};

TEST_F(BackendLimits, AskingAgainAndAgainTakesNoRoom) {
  Open(scratch.path);
  const Login eve = Bound("eve");
  // Each call has its own ludo-request value, so the backend sees 300 different requests and not
  // 300 repeats of one. Eve's log-in is already bound, which is why isFirstTime is 0 each time.
  const auto ask = [&](int number) {
    return Ask("eve", "account/sync", "userId=eve&provider=facebook&socialId=" + eve.id,
               {{"ludo-token", eve.token}, {"ludo-request", "again-" + std::to_string(number)}})
        .json["isFirstTime"];
  };
  for (int i = 0; i < 300; i++) EXPECT_EQ(ask(i), 0);
  for (int i = 0; i < 300; i++) {
    const std::string name = "friend" + std::to_string(i);
    Invite("eve", name);
    Ask(name, "users/save_user_level", "level=4&userId=" + name);
    // The claims carry request names of their own too, so together with the syncs at least 600
    // named requests compete for the rows of `answers`.
    Ask("eve", "users/invitation_claimed", Json{{"targetUserId", {name}}}.dump(), {{"ludo-request", "claim-" + std::to_string(i)}});
  }
  core.reset();
  Database database(scratch.path / BackendCore::DatabaseName);
  EXPECT_EQ(database.QueryRows("SELECT count(*) FROM answers")[0][0].AsInteger(), backend::Repeats::MostKept);
}

TEST_F(BackendLimits, StrangersCannotFillTheDiskAndThoseWhoWereThereGoOn) {
  // 4 << 20 is 4,194,304 bytes.
  constexpr int64_t Limit = 4 << 20;
  Open(scratch.path, Limit);
  const Login ann = Bound("ann");
  ASSERT_EQ(Save("ann", "ann", 100), 200);
  for (const std::string device : {"tablet", "stranger"}) User(device);
  // The log-in belongs to the player ann already, so a device that syncs it for a player of
  // another name gets 270. The same answer is expected again below, when there is no room for
  // newcomers.
  EXPECT_EQ(Sync("tablet", SignIn("tablet", "ann")).code, 270);
  // One device, eve, saves under many ids: eve0, eve1 and so on. The spaces after the JSON
  // lengthen the body without changing what it says.
  const auto swell = [&](int number, size_t bytes) {
    return Ask("eve", "users/save_user_data", Json{{"_id", "eve" + std::to_string(number)}}.dump() + std::string(bytes, ' ')).code;
  };
  // Creates small accounts first, and then lets them grow.
  int made = 0;
  while (made < 1000 && swell(made, 10) == 200) made++;
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
  // A player who proves the log-in still gets the account on a new phone.
  for (const std::string device : {"tablet", "stranger"}) EXPECT_EQ(Sync(device, SignIn(device, "ann")).code, 270);
  // The accounts exist by now, so a record up to OrdinaryRecordBytes must be accepted even though
  // ben was just turned away as a new player. Only a longer one may get 507.
  for (size_t bytes : {200'000, 50'000, 40'000})
    for (int i = 0; i < made; i++) EXPECT_EQ(swell(i, bytes), bytes > DataLimit::OrdinaryRecordBytes ? 507 : 200);
  // Then claims in which each account receives one of every collectible.
  Json reward;
  const Json items = Ask("eve", "data/getConfigData").json["collectionItems"];
  for (const Json& item : items) reward[item["_id"]] = 1;
  // i / 32 gives each account 32 claims in a row: 0 to 31 go to eve0, 32 to 63 to eve1. The name
  // in ludo-gain differs in each claim, so none repeats an earlier one.
  for (int i = 0; i < made * 32; i++)
    EXPECT_EQ(Ask("eve", "users/claimDailyGift", "giftId=1&userId=eve" + std::to_string(i / 32),
                  {{"ludo-gain", Json{{"name", std::to_string(i)}, {"what", reward}}.dump()}})
                  .code,
              200);
  EXPECT_EQ(Save("ann", "ann", 200), 200);
  const std::string grown = Json{{"_id", "ann"}, {"name", "ann"}, {"coins", 200}}.dump() + std::string(20'000, ' ');
  EXPECT_EQ(Ask("ann", "users/save_user_data", grown).code, 200);
  core.reset();
  EXPECT_LE(std::filesystem::file_size(scratch.path / BackendCore::DatabaseName), Limit);

  // The limit is now 1,048,576 bytes, a quarter of what the file was allowed before. An existing
  // player must still be able to sign in and read the last save.
  Open(scratch.path, Limit / 4);
  EXPECT_EQ(TrySignIn("ann", "ann", "open sesame").code, 200);
  EXPECT_EQ(User("ann")["coins"], 200);
}

TEST_F(BackendLimits, WhoeverMakesAccountsWithoutEndTakesTheRoomOnlyFromThemselves) {
  // Clears `address` after the save, so that requests outside this lambda, such as the User calls
  // at the end, come from this machine.
  const auto saveFrom = [&](const std::string& from, const std::string& name, size_t bytes) {
    address = from;
    const int code = Ask(name, "users/save_user_data", Json{{"_id", name}, {"coins", 7}}.dump() + std::string(bytes, ' ')).code;
    address.clear();
    return code;
  };
  constexpr int64_t Limit = 8 << 20;
  Open(scratch.path, Limit);
  for (int i = 0; i < 30; i++) ASSERT_EQ(saveFrom("", "ann" + std::to_string(i), 20'000), 200);
  ASSERT_EQ(saveFrom("192.0.2.1", "first", 5000), 200);
  const std::string shared = "2001:db8:7::1";
  // The clock moves one second with each round, 20 minutes in all. Eve's 1200 saves send over 46.8
  // million bytes, against a limit of 8,388,608.
  for (int second = 0; second < 1200; second++, now++) {
    // Every third save comes from the shared address and the others from 2001:db8:7:1::1. The two
    // differ in the fourth group, so they lie in different /64 networks of the same /48.
    ASSERT_EQ(saveFrom(second % 3 ? "2001:db8:7:1::1" : shared, "eve" + std::to_string(second), 39'000), 200);
    // The neighbour saves 30 times, at seconds 0 to 290, and then is silent for the remaining 15
    // minutes while Eve goes on.
    if (second < 300 && second % 10 == 0) EXPECT_EQ(saveFrom(shared, "neighbour", 5000), 200);
    // Runs at seconds 0, 100 and so on to 1100, which gives new0 to new11, each at its own
    // address. Meanwhile ann0 to ann11 grow almost to OrdinaryRecordBytes; the 100 bytes left over
    // hold the JSON in front of the spaces.
    if (second % 100 == 0) {
      const std::string number = std::to_string(second / 100);
      EXPECT_EQ(saveFrom("198.51.100." + number, "new" + number, 5000), 200);
      EXPECT_EQ(saveFrom("", "ann" + number, DataLimit::OrdinaryRecordBytes - 100), 200);
    }
  }
  // There isn't enough room for all of Eve's accounts. But players at her address who have played for five minutes must stay.
  for (const std::string name : {"first", "neighbour", "new0", "new11", "ann29"}) EXPECT_EQ(User(name)["coins"], 7) << name;
  // A player who was deleted and comes back gets a new record with the same ids. The device sends the rest.
  const Json eve = User("eve1");
  EXPECT_EQ(eve["_id"], "eve1");
  EXPECT_EQ(eve["IsUserDataSynced"], false);
  core.reset();
  EXPECT_LE(std::filesystem::file_size(scratch.path / BackendCore::DatabaseName), Limit);
}

TEST_F(BackendLimits, SwollenAccountsAreForgottenBeforeTheNewestPlayerBesideThem) {
  Open(scratch.path, 8 << 20);
  address = "192.0.2.1";
  const auto save = [&](const std::string& name, size_t bytes) {
    return Ask(name, "users/save_user_data", Json{{"_id", name}, {"coins", 7}}.dump() + std::string(bytes, ' ')).code;
  };
  for (int i = 0; i < 20; i++) EXPECT_EQ(save("eve" + std::to_string(i), 39'000), 200);
  // Kim comes a minute after the other accounts at this address, which makes her the newest player
  // there when they begin to swell.
  now += 60;
  EXPECT_EQ(save("kim", 5000), 200);
  // The twenty accounts now ask for 4,000,000 bytes, nearly half of the store. Each save is still
  // answered with 200, and the room must not come from Kim's record.
  for (int i = 0; i < 20; i++) EXPECT_EQ(save("eve" + std::to_string(i), 200'000), 200);
  EXPECT_EQ(User("kim")["coins"], 7);
}

// The backend doesn't store a save that comes after a later one. It keeps what that save adds beside the record.
TEST_F(BackendLimits, AllThatNewcomersStoreCountsInWhateverOrderItComes) {
  constexpr int64_t Limit = 8 << 20;
  Open(scratch.path, Limit);
  address = "2001:db8:7::1";
  for (int i = 0; i < 60; i++) {
    const std::string name = "eve" + std::to_string(i);
    const auto save = [&](int number, Json journal, size_t bytes) {
      const Json record{{"_id", name}, {"saveNumber", number}, {"journal", std::move(journal)}};
      EXPECT_EQ(Ask(name, "users/save_user_data", record.dump() + std::string(bytes, ' ')).code, 200);
    };
    // 400 names of over 100 characters make more than 40,000 bytes of journal for one account. The
    // 30 accounts that send it would exceed the 1,048,576 bytes allowed at the end by this alone.
    Json gains;
    for (int gain = 0; gain < 400; gain++)
      gains.push_back({{"name", std::to_string(gain) + std::string(100, 'x')}, {"what", {{"Coin", 1}}}, {"save", 1}});
    // Save 5 comes before save 0, so the second one is the late one. Odd accounts put their weight
    // in the record and even accounts in the late journal, so a limit that counted only one of the
    // two would be exceeded.
    save(5, Json::array(), i % 2 ? 100'000 : 0);
    save(0, i % 2 ? Json::array() : gains, 0);
  }
  core.reset();
  Database database(scratch.path / BackendCore::DatabaseName);
  const auto bytes = [&](const std::string& sum) { return database.QueryRows("SELECT " + sum).front().front().AsInteger(); };
  // Makes sure that late journals really are stored. Otherwise the limit below could hold just
  // because they were dropped.
  EXPECT_GT(bytes("sum(length(late)) FROM players"), 100'000);
  EXPECT_LE(bytes("sum(length(json)) FROM saves") + bytes("sum(length(late)) FROM players"), Limit / 8);
}

TEST_F(BackendLimits, WhoeverComesBackOnAnotherDayIsARegularButNoNetworkTakesAllTheRoom) {
  const auto regularsAfter = [&](const std::string& from) {
    address = from;
    for (int i = 0; i < 700; i++) {
      const std::string name = "ben" + std::to_string(i) + "-" + std::to_string(from.size());
      EXPECT_EQ(Save(name, name, 1), 200);
    }
    return core->DevicesOfRegulars().size();
  };
  EXPECT_EQ(regularsAfter("192.0.2.1"), 0U);
  now += DataLimit::SecondsUntilReturn;
  EXPECT_EQ(regularsAfter("192.0.2.1"), 700U) << "a launch at the one address of a mobile network";

  // A new folder starts without regulars, and its limit is 64 MiB. Here the number of players who
  // become regulars at one address in a day is restricted.
  Open(scratch.path, 64 << 20);
  for (const char* from : {"192.0.2.1", "198.51.100.1"}) EXPECT_EQ(regularsAfter(from), 0U);
  now += Day;
  // Refused saves don't count against the limit that players at one address share.
  address = "192.0.2.1";
  for (int i = 0; i < 700; i++)
    EXPECT_EQ(
        Ask("ben0-9", "users/save_user_data", Json{{"_id", "ben0-9"}, {"saveNumber", 1}, {"name", std::string(100, 'a')}}.dump()).code,
        400);
  // `first` is set before the second address asks. DevicesOfRegulars covers the whole store, so
  // `both` includes the regulars of the first address as well.
  const size_t first = regularsAfter("192.0.2.1"), both = regularsAfter("198.51.100.1");
  EXPECT_GT(first, 10U);
  EXPECT_LT(first, 30U);
  EXPECT_GT(both, first + 10);
  now += Day;
  // Another day lets more of the same 700 players become regulars, so the restriction delays them
  // and doesn't shut them out for good.
  EXPECT_GT(regularsAfter("192.0.2.1"), both + 10);
}

TEST_F(BackendLimits, AnAccountGrowsLittleWithEachDeviceThatOpensIt) {
  Open(scratch.path);
  Bound("eve");
  // Closes the store before it measures the file and opens it again for the requests that follow.
  const auto bytes = [&] {
    core.reset();
    const auto size = std::filesystem::file_size(scratch.path / BackendCore::DatabaseName);
    Open(scratch.path);
    return size;
  };
  Json hoard{{"_id", "eve"}};
  // push_back turns the missing journal into an array. The 800 entries hold a key of 95 characters
  // each, so the record has more than 76,000 bytes.
  for (int i = 100; i < 900; i++)
    hoard["journal"].push_back({{"name", std::to_string(i)}, {"what", {{"Coin", 1}, {"race " + std::string(90, 'x'), 1}}}});
  ASSERT_EQ(Ask("eve", "users/save_user_data", hoard.dump()).code, 200);
  // Goes through what a new device does: it makes its own player, signs in as eve, reads her
  // record and saves all of it again.
  const auto openOn = [&](const char* device) {
    User(device);
    Sync(device, SignIn(device, "eve"));
    Ask(device, "users/get_user?userId=eve");
    ASSERT_EQ(Ask(device, "users/save_user_data", hoard.dump()).code, 200);
  };
  openOn("first");  // from then on, the database keeps enough space to write a long record again
  const auto before = bytes();
  for (const char* device : {"a", "b", "c", "d", "e", "f", "g", "h"}) openOn(device);
  // The eight devices together may add less than 65,536 bytes, which is less than a single copy of
  // the record. So nothing of that size may be kept for each device.
  EXPECT_LT(bytes() - before, 8 * 8192);
}

// Any client can send a record that is much longer in memory, or when it is written with all its members.
TEST_F(BackendLimits, NoRecordBecomesALongerAnswerThanItMayBe) {
  User("eve");
  const auto save = [&](const std::string& member) { return Ask("eve", "users/save_user_data", R"({"_id":"eve",)" + member + "}").code; };
  // Always writes at least one item, since the loop starts with the second: a count of 3 with {}
  // gives [{},{},{}].
  const auto list = [](size_t count, const std::string& item) {
    std::string text = "[" + item;
    for (size_t i = 1; i < count; i++) text += "," + item;
    return text + "]";
  };
  EXPECT_EQ(save("\"diceDatas\":" + list(87'000, "{}")), 400);
  EXPECT_EQ(save("\"diceDatas\":" + list(1001, "{}")), 400);
  EXPECT_EQ(save("\"unknown\":" + list(100'000, "0")), 400);
  // No list here has more than 200 items, so a limit for each list wouldn't notice it. But there
  // are 18,000 players in all, and that is refused with 413.
  EXPECT_EQ(save("\"quickLeaderboards\":" + list(90, "{\"listPlayers\":" + list(200, "{}") + "}")), 413);
  EXPECT_EQ(save("\"diceDatas\":" + list(1000, "{}")), 200);
  // Calls the core directly because Ask returns only the parsed JSON, and the length of the body
  // is what counts here.
  EXPECT_LE(core->Handle({.url = "/api/users/get_user?userId=eve", .headers = {{"ludo-device", Secrets::Hash("eve")}}}).body.size(),
            BackendCore::MaxBodyBytes);

  const Login eve = SignIn("eve", "eve"), ann = Bound("ann");
  Sync("eve", eve);
  // The same social id 1000 times must find one user, or a short request could multiply a record
  // in the answer.
  const Json request{{"provider", "facebook"}, {"userId", "eve"}, {"socialIds", std::vector<std::string>(1000, ann.id)}};
  EXPECT_EQ(Ask("eve", "account/get_users_by_social", request.dump()).json["users"].size(), 1U);
}

TEST_F(BackendLimits, AFullDiskKeepsNobodyFromStarting) {
  Open(scratch.path);
  ASSERT_EQ(Save("ann", "ann", 70), 200);
  // With this watcher the disk takes no writes. It isn't part of the fixture, so it must be
  // removed before the test ends, or later tests would run with it.
  Disk::SetWatcher([](const auto&) { return false; });
  EXPECT_EQ(Ask("ann", "users/get_user?userId=ann&sessionId=run-2").json["coins"], 70);
  // Eve's device may not read ann's record, and the full disk must not change that answer.
  EXPECT_EQ(Ask("eve", "users/get_user?userId=ann&sessionId=run-2").code, 403);
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
  EXPECT_EQ(Save("ann", "ann", 80), 507);
  Disk::SetWatcher(nullptr);
  // The same core saves again as soon as the disk does, without being reopened.
  EXPECT_EQ(Save("ann", "ann", 90), 200);
}

TEST_F(BackendLimits, AFullDatabaseKeepsNobodyFromStarting) {
  Open(scratch.path);
  for (int i = 0; i < 200; i++) User("ann" + std::to_string(i));
  // A limit of one byte, so the 200 players made before are far beyond it. They must still be able
  // to start with a session that the database doesn't know yet.
  Open(scratch.path, 1);
  for (int i = 0; i < 200; i++) {
    const std::string name = "ann" + std::to_string(i);
    ASSERT_EQ(Ask(name, "users/get_user?userId=" + name + "&sessionId=a-session-with-a-long-name-1").code, 200) << name;
  }
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
}

}  // namespace
}  // namespace ludo
