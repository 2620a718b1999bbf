#include "server/backend/backend_core.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <random>

#include "data/models/config_document.h"
#include "platform/base/gzip.h"
#include "platform/base/secrets.h"
#include "platform/storage/database.h"
#include "platform/storage/disk.h"
#include "platform/storage/files.h"
#include "server/backend/data_limit.h"
#include "server/backend/logins.h"
#include "server/backend/repeats.h"
#include "support/temporary_folder.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// Devices have the names of their players, whose id is that name too.
class Backend : public testing::Test {
 protected:
  using DataLimit = backend::DataLimit;
  using Json = nlohmann::json;
  static constexpr int64_t Day = 86'400;

  struct Reply {
    int code;
    Json json;
  };
  struct Login {
    std::string id, token;
  };

  void Open(std::filesystem::path folder = {}, int64_t maxBytes = BackendCore::DefaultMaxDataBytes) {
    core.emplace(BackendCore::Options{TestBackend::PackagedContent(), [this] { return now * 1'000'000; }, std::move(folder), maxBytes});
  }
  // The database is one that a later version has opened and extended.
  void SetUp() override {
    Open(extended.path);
    core.reset();
    {
      Database database(extended.path / BackendCore::DatabaseName);
      for (const auto& row : database.QueryRows("SELECT name FROM sqlite_master WHERE type = 'table'"))
        database.Execute("ALTER TABLE " + Database::Quote(*row.front().AsText()) + " ADD COLUMN ofLaterVersion TEXT");
    }
    Open(extended.path);
  }

  Reply Ask(const std::string& device, const std::string& path, const std::string& body = "", HttpHeaders headers = {}) {
    headers.emplace_back("Ludo-Device", Secrets::Hash(device));
    const HttpResponse response =
        core->Handle({.method = body.empty() ? "GET" : "POST", .url = "/api/" + path, .headers = headers, .body = body}, address);
    return {response.code, Json::parse(response.body, nullptr, false)};
  }
  Json User(const std::string& name) { return Ask(name, "users/get_user?userId=" + name + "&userPublicId=public-" + name).json; }
  int Save(const std::string& device, const std::string& id, int coins, HttpHeaders headers = {}, int64_t number = 1) {
    return Ask(device, "users/save_user_data", Json{{"_id", id}, {"name", id}, {"coins", coins}, {"saveNumber", number}}.dump(), headers)
        .code;
  }
  Reply TrySignIn(const std::string& device, const std::string& name, const std::string& phrase) {
    return Ask(device, "login/sign_in", Http::EncodeForm({{"provider", "facebook"}, {"name", name}, {"phrase", phrase}}));
  }
  Login SignIn(const std::string& device, const std::string& name) {
    Json answer = TrySignIn(device, name, "open sesame").json;
    return {answer["id"], answer["token"]};
  }
  Reply Sync(const std::string& name, const Login& login) {
    return Ask(name, "account/sync", "userId=" + name + "&provider=facebook&socialId=" + login.id, {{"ludo-token", login.token}});
  }
  int Overwrite(const std::string& name, const std::string& loser, const Login& login) {
    const std::string form = "userId=" + name + "&selectedUserId=" + loser + "&provider=facebook&socialId=" + login.id;
    return Ask(name, "account/overwrite", form, {{"ludo-token", login.token}}).code;
  }
  // A new player with a log-in of their name.
  Login Bound(const std::string& name) {
    User(name);
    const Login login = SignIn(name, name);
    EXPECT_EQ(Sync(name, login).json["isFirstTime"], 1);
    return login;
  }
  Json Friends(const std::string& name, const Login& other) {
    const Json request{{"provider", "facebook"}, {"userId", name}, {"socialIds", {other.id, "unknown"}}};
    return Ask(name, "account/get_users_by_social", request.dump()).json["users"];
  }
  Reply SendGift(const std::string& from, const std::string& to) {
    return Ask(from, "users/send_gift", Json{{"sender", from}, {"receiver", to}}.dump());
  }
  int ClaimGift(const std::string& name, const Json& id) { return Ask(name, "users/claimed_gift", Json{{"giftId", id}}.dump()).code; }
  int Invite(const std::string& inviter, const std::string& invited) {
    User(invited);
    return Ask(invited, "users/submit_invitation",
               Json{{"userId", invited}, {"referralCode", User(inviter)["referral"]["referralCode"]}}.dump())
        .code;
  }

  TemporaryFolder extended, scratch;
  int64_t now = 20'000 * Day + 23 * 3600;
  std::string address;  // from which devices ask; empty for this machine
  std::optional<BackendCore> core;
};

TEST_F(Backend, ASaveOutlivesTheProcessAndLeavesWhatTheBackendOwns) {
  Open(scratch.path);
  Json first = Ask("ann", "users/get_user?sessionId=run-1").json;
  EXPECT_EQ(Ask("ann", "users/get_user?sessionId=run-1").json, first) << "a repeated first request makes no second player";
  EXPECT_EQ(first["coins"], 1000);
  EXPECT_EQ(first["IsUserDataSynced"], false);

  const std::string id = first["_id"];
  Ask("ann", "users/save_user_level", "level=5&userId=" + id);
  Ask("ann", "users/save_user_level", "level=4&userId=" + id);
  EXPECT_EQ(Ask("ann", "users/claimDailyGift", "giftId=g&userId=" + id).json["value"], 3600);
  const Json save{
      {"userPublicId", first["userPublicId"]}, {"coins", 5}, {"level", 0}, {"referral", nullptr}, {"unlockedRooms", {"a", "b", "c"}}};
  EXPECT_EQ(Ask("ann", "users/save_user_data", save.dump()).code, 200);
  Ask("ann", "users/setLastUncompleteRoomId", "lastUncompleteRoomId=a+room%21&userId=" + id);

  // As a kill leaves the files: the database is not closed.
  TemporaryFolder copy;
  std::filesystem::copy(scratch.path, copy.path);
  EXPECT_EQ(ReadFile(copy.path / "backend.db-wal").value().find(Secrets::Hash("ann")), std::string::npos);
  Open(copy.path);
  now += 600;
  Json later = Ask("ann", "users/get_user?userPublicId=" + id).json;
  EXPECT_EQ(later["coins"], 5);
  EXPECT_EQ(later["unlockedRooms"].size(), 3U);
  EXPECT_EQ(later["level"], 5);
  EXPECT_EQ(later["referral"], first["referral"]);
  EXPECT_EQ(later["dailyGiftRemainingTime"], 3000);
  EXPECT_EQ(later["lastUncompleteRoomId"], "a room!");
  EXPECT_EQ(later["IsUserDataSynced"], true);
  EXPECT_NE(Ask("ann", "users/get_user?sessionId=run-2").json["_id"], id) << "a device that starts over is a new guest";
}

TEST_F(Backend, AStrangerWhoKnowsEveryIdCanDoNothing) {
  const Login login = Bound("ann");
  const Json before = User("ann");
  User("eve");
  const std::string social = "&provider=facebook&socialId=" + login.id;
  const std::pair<std::string, std::string> attempts[] = {
      {"users/get_user?userId=ann&sessionId=mine-9", ""},
      {"users/get_user?userPublicId=public-ann", ""},
      {"users/get_user?userId=new&userPublicId=ann", ""},
      {"users/get_user?userId=public-ann&userPublicId=new", ""},
      {"users/get_invited_users?userId=ann", ""},
      {"users/save_user_data", R"({"_id":"ann"})"},
      {"users/save_user_data", R"({"_id":"new","userPublicId":"public-ann"})"},
      {"users/save_user_level", "level=9&userId=ann"},
      {"users/claimDailyGift", "giftId=g&userId=ann"},
      {"users/setLastUncompleteRoomId", "lastUncompleteRoomId=r&userId=ann"},
      {"users/submit_invitation", R"({"userId":"ann","referralCode":"c"})"},
      {"users/send_gift", R"({"sender":"ann","receiver":"eve"})"},
      {"account/get_users_by_social", R"({"userId":"ann","provider":"facebook"})"},
      {"account/sync", "userId=ann" + social},
      {"account/overwrite", "userId=ann&selectedUserId=eve" + social},
  };
  for (const auto& [path, body] : attempts) EXPECT_EQ(Ask("eve", path, body).code, 403) << path << " " << body;
  EXPECT_EQ(core->Handle({.url = "/api/users/get_user?userId=ann"}).code, 403);

  EXPECT_EQ(Sync("eve", {login.id, ""}).code, 401);
  EXPECT_EQ(Sync("eve", login).code, 401) << "a token is good on its own device only";
  EXPECT_EQ(Overwrite("eve", "ann", {login.id, SignIn("eve", "eve").token}), 403);
  EXPECT_EQ(Friends("eve", login), Json::array());
  EXPECT_EQ(SendGift("eve", "ann").code, 470);

  Ask("eve", "users/get_user?userId=twin&userPublicId=twin");
  Ask("eve", "users/save_user_data", R"({"_id":"twin","userPublicId":"ann"})");
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("eve"), "public-ann"));
  EXPECT_TRUE(core->MaySpeakAs(Secrets::Hash("ann"), "public-ann"));
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("ann"), "ann")) << "or she could be two players of one match";
  EXPECT_EQ(User("ann"), before);
}

TEST_F(Backend, ASecondDeviceTakesOverAndTheFirstIsSignedOut) {
  Bound("ann");
  User("tablet");
  Reply conflict = Sync("tablet", SignIn("tablet", " ANN"));
  EXPECT_EQ(conflict.code, 270);
  EXPECT_EQ(conflict.json["user"]["userId"], "ann");
  EXPECT_EQ(Save("ann", "ann", 50), 200) << "nothing is decided yet";

  EXPECT_EQ(Ask("tablet", "users/get_user?userId=ann&userPublicId=ann").json["coins"], 50);
  EXPECT_EQ(Save("tablet", "ann", 60, {}, 2'000'000), 200);
  EXPECT_EQ(Save("ann", "ann", 1), 440);
  EXPECT_EQ(Ask("ann", "users/get_user?userId=ann&sessionId=next-5").code, 440);
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("ann"), "public-ann"));

  Ask("ann", "users/get_user?userId=guest");
  const Login again = SignIn("ann", "ann");
  EXPECT_EQ(Ask("ann", "account/sync", "userId=guest&provider=facebook&socialId=" + again.id, {{"ludo-token", again.token}}).code, 270);
  EXPECT_EQ(User("ann")["coins"], 60);
}

// The journal of a save: what the backend has heard of before has only its name.
nlohmann::json JournalOf(const std::map<std::string, std::map<std::string, int>>& gains) {
  nlohmann::json journal = nlohmann::json::array();
  for (const auto& [name, what] : gains) journal.push_back({{"name", name}, {"what", what}});
  return journal;
}

TEST_F(Backend, KeepsWhatALosingCopyHasWonUntilTheNewestHasIt) {
  Open(scratch.path);
  using Gains = std::map<std::string, std::map<std::string, int>>;
  const auto save = [&](const char* device, int64_t number, const Gains& gains) {
    return Ask(device, "users/save_user_data", Json{{"_id", "ann"}, {"saveNumber", number}, {"journal", JournalOf(gains)}}.dump()).code;
  };
  const auto late = [&](const char* device) {
    Gains gains;
    const Json player = Ask(device, "users/get_user?userId=ann").json;
    for (const Json& gain : player["late"]) gains[gain["name"]] = gain["what"];
    return gains;
  };
  Bound("ann");
  User("tablet");
  Sync("tablet", SignIn("tablet", "ann"));
  EXPECT_EQ(save("eve", 99, {{"a", {{"Coin", 9}}}}), 403) << "it never had the player";
  EXPECT_EQ(save("ann", 5, {{"a", {{"Coin", 50}}}}), 200);
  EXPECT_EQ(save("ann", 4, {{"a", {{"Coin", 50}}}, {"b", {{"Coin", 7}}}}), 200) << "an older copy";
  EXPECT_EQ(late("tablet"), (Gains{{"b", {{"Coin", 7}}}}));

  // Two devices come to the same thing, and the one that has lost the account brings all twice.
  for (int time = 0; time < 2; time++)
    EXPECT_EQ(save("ann", 6, {{"b", {{"Coin", 7}}}, {"c", {{"Exp", INT32_MAX}, {"nothing of ours", 7}}}}), 440);
  EXPECT_EQ(late("tablet"), (Gains{{"b", {{"Coin", 7}}}, {"c", {{"Exp", 100'000}}}}));
  EXPECT_EQ(save("tablet", 2'000'000, {{"b", {{"Coin", 7}}}}), 200);
  EXPECT_EQ(save("ann", 7, {{"b", {{"Coin", 7}}}}), 440);
  Ask("ann", "users/save_user_data", R"({"_id":"ann","journal":[null]})");
  EXPECT_EQ(late("tablet"), (Gains{{"c", {{"Exp", 100'000}}}}));
  for (const Json& wrong : {Json(7), Json{{{"name", "d"}, {"what", {{"Coin", 1e10}}}}}, Json{{{"name", "d"}, {"what", 7}}}})
    EXPECT_EQ(Ask("ann", "users/save_user_data", Json{{"_id", "ann"}, {"journal", wrong}}.dump()).code, 400) << wrong;
}

TEST_F(Backend, ASaveFromAheadOfTheAccountWaitsForTheProofOfTheLogin) {
  const auto save = [&](const char* device, int64_t number, int coins) {
    return Ask(device, "users/save_user_data", Json{{"_id", "ann"}, {"saveNumber", number}, {"coins", coins}}.dump()).code;
  };
  Bound("ann");
  EXPECT_EQ(save("ann", 5, 50), 200);
  User("tablet");
  const Login login = SignIn("tablet", "ann");
  EXPECT_EQ(save("tablet", 2'000'007, 70), 403) << "the backend has been set back to before that device had the player";
  Sync("tablet", login);
  EXPECT_EQ(save("tablet", 4, 40), 440) << "an older copy";
  EXPECT_EQ(save("tablet", 2'000'007, 70), 200);
  Json player = Ask("tablet", "users/get_user?userId=ann").json;
  EXPECT_EQ(player["coins"], 70);
  EXPECT_EQ(player["saveNumber"], 3'000'007);
  EXPECT_EQ(save("ann", 10'000'000, 1), 403);
  EXPECT_EQ(save("ann", 5, 1), 440);
}

TEST_F(Backend, NamesTheLoginsThatLeadToAPlayer) {
  const Login login = Bound("ann");
  EXPECT_EQ(User("ann")["logins"], Json{"facebook"});
  EXPECT_EQ(User("eve")["logins"], Json::array());
  Sync("eve", SignIn("eve", "ann"));
  EXPECT_EQ(Overwrite("eve", "ann", SignIn("eve", "ann")), 200);
  EXPECT_EQ(User("ann")["logins"], Json::array());
  EXPECT_EQ(User("eve")["logins"], Json{"facebook"});
}

// It is an hour before the midnight that ends day 20,000.
TEST_F(Backend, CountsADailyGiftAsTodaysUnlessItsClaimIsOfYesterday) {
  const auto claim = [&](const std::string& name, const char* request) {
    HttpHeaders headers;
    if (*request) headers.emplace_back("ludo-request", request);
    return Ask(name, "users/claimDailyGift", "giftId=1&userId=" + name, headers).json["value"];
  };
  for (const char* request : {"", "gift-20000", "gift-19998"}) {
    SCOPED_TRACE(request);
    const std::string name = "ann" + std::string(request);
    User(name);
    EXPECT_EQ(claim(name, "gift-19999"), 0);
    EXPECT_EQ(claim(name, request), 3600);
    EXPECT_EQ(claim(name, "gift-19999"), 3600);
  }
}

TEST_F(Backend, KeepsWhatAClaimPaysUntilASaveHasIt) {
  const auto late = [&] { return Ask("ann", "users/get_user?userId=ann").json["late"]; };
  const auto claim = [&](const std::string& gain) {
    return Ask("ann", "users/claimDailyGift", "userId=ann&giftId=1", {{"ludo-gain", gain}}).code;
  };
  const auto save = [&](int64_t number, const char* name) {
    Ask("ann", "users/save_user_data",
        Json{{"_id", "ann"}, {"saveNumber", number}, {"journal", JournalOf({{name, {{"Coin", 1}}}})}}.dump());
  };
  Bound("ann");
  save(5, "early");
  EXPECT_EQ(claim(R"({"name":"early","what":{"Coin":1}})"), 200) << "the save has overtaken it";
  for (int time = 0; time < 2; time++) EXPECT_EQ(claim(R"({"name":"gift","what":{"Coin":350,"nothing of ours":7}})"), 200);
  for (const char* wrong : {"7", R"({"name":"wrong","what":{"Coin":1e10}})", "{", "null"}) EXPECT_EQ(claim(wrong), 400) << wrong;
  EXPECT_EQ(late(), JournalOf({{"gift", {{"Coin", 350}}}}));
  save(6, "gift");
  EXPECT_TRUE(late().empty());
}

TEST_F(Backend, NoSaveIsSoNewThatTheNextDeviceCannotSave) {
  const auto save = [&](const char* device, int64_t number, int coins) {
    Ask(device, "users/save_user_data", Json{{"_id", "ann"}, {"coins", coins}, {"saveNumber", number}}.dump());
  };
  Bound("ann");
  save("ann", INT64_MAX, 50);
  User("tablet");
  Sync("tablet", SignIn("tablet", "ann"));
  const Json taken = Ask("tablet", "users/get_user?userId=ann").json;
  EXPECT_EQ(taken["coins"], 50);
  save("tablet", taken["saveNumber"].get<int64_t>() + 1, 60);
  EXPECT_EQ(Ask("tablet", "users/get_user?userId=ann").json["coins"], 60);
}

TEST_F(Backend, KeepingTheOwnProfileMovesTheLoginAndNothingElse) {
  const Login old = Bound("ann");
  User("tablet");
  const Login login = SignIn("tablet", "ann");
  EXPECT_EQ(Sync("tablet", login).code, 270);
  EXPECT_EQ(Overwrite("tablet", "somebody", login), 470);
  EXPECT_EQ(Overwrite("tablet", "ann", login), 200);
  EXPECT_EQ(Overwrite("tablet", "ann", login), 200);
  EXPECT_EQ(Sync("tablet", login).json["isFirstTime"], 0);
  EXPECT_EQ(Sync("tablet", SignIn("tablet", "another")).code, 470);
  EXPECT_NE(Ask("tablet", "users/get_user?userId=ann").code, 200);
  EXPECT_EQ(Save("ann", "ann", 1), 200);
  EXPECT_EQ(Sync("ann", old).json["user"]["userId"], "tablet");
}

TEST_F(Backend, OnlyASessionThatALaterOneReplacedIsOver) {
  const auto save = [&](const char* session) { return Save("ann", "ann", 1, {{"ludo-session", session}}); };
  Ask("ann", "users/get_user?userId=ann&sessionId=a-100");
  Ask("ann", "users/get_user?userId=ann&sessionId=b-200");
  EXPECT_EQ(save("a-100"), 440);
  EXPECT_EQ(save("b-200"), 200);
  EXPECT_EQ(save("started-offline-300"), 200);
  Ask("ann", "users/get_user?userId=ann&sessionId=a-100");
  EXPECT_EQ(save("b-200"), 200);
}

TEST_F(Backend, PhrasesCannotBeGuessedQuicklyAndTokensEnd) {
  const Login ann = SignIn("ann", "Ann"), ben = SignIn("ben", "Ben");
  Json friends = Ask("ann", "login/friends", "", {{"ludo-token", ann.token}}).json["data"];
  EXPECT_EQ(friends, Json::array({Ask("ben", "login/me", "", {{"ludo-token", ben.token}}).json}));
  Ask("ann", "login/sign_out", "-", {{"ludo-token", ann.token}});
  EXPECT_EQ(Ask("ann", "login/me", "", {{"ludo-token", ann.token}}).code, 401);

  for (int i = 0; i < 5; i++) EXPECT_EQ(TrySignIn("eve", "Ann", "a guess").code, 401);
  EXPECT_EQ(TrySignIn("eve", "Ann", "open sesame").code, 429);
  now += 60;
  EXPECT_EQ(SignIn("ann", "Ann").id, ann.id);
}

TEST_F(Backend, AnAccountIsSignedInOnItsLatestDevices) {
  const auto isSignedIn = [&](const std::string& device, const Login& login) {
    return Ask(device, "login/me", "", {{"ludo-token", login.token}}).code == 200;
  };
  SignIn("phone", "Ann");
  const Login tablet = SignIn("tablet", "Ann"), phone = SignIn("phone", "Ann");
  for (int i = 2; i <= backend::Logins::MaxDevices; i++) {
    EXPECT_TRUE(isSignedIn("tablet", tablet)) << i;
    SignIn(std::to_string(i), "Ann");
  }
  EXPECT_FALSE(isSignedIn("tablet", tablet));
  EXPECT_TRUE(isSignedIn("phone", phone));
}

// The server has the long part of it done elsewhere.
TEST_F(Backend, ASignInGoesByTheCheckThatIsHandedOver) {
  SignIn("ann", "Ann");
  const HttpRequest request{.method = "POST",
                            .url = "/api/login/sign_in?version=1.0",
                            .headers = {{"ludo-device", Secrets::Hash("ann")}},
                            .body = "provider=facebook&name=ann&phrase=open+sesame"};
  const auto check = core->PhraseToCheck(request, "");
  ASSERT_TRUE(check);
  EXPECT_EQ(core->Handle(request, "", check.get()).code, 401) << "it has not been carried out";
  check->CarryOut();
  EXPECT_EQ(core->Handle(request, "", check.get()).code, 200);
}

TEST_F(Backend, AGiftGoesOnceADayAndIsClaimedOnce) {
  const Login ann = Bound("ann"), ben = Bound("ben");
  const Json gift = SendGift("ann", "ben").json["giftId"];
  EXPECT_EQ(SendGift("ann", "ben").code, 470);
  EXPECT_EQ(SendGift("ann", "ann").code, 470);
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"]["lastSentTime"], now);
  EXPECT_EQ(User("ann")["friendGift"]["remainGifts"], 9);

  now += 3600;
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"]["lastSentTime"], 0);
  EXPECT_EQ(Friends("ben", ann)[0]["receiveGift"]["giftId"], gift);
  EXPECT_EQ(ClaimGift("ann", gift), 403);
  EXPECT_EQ(ClaimGift("ben", gift), 200);
  EXPECT_EQ(ClaimGift("ben", gift), 471);
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"], nullptr);
  EXPECT_EQ(ClaimGift("ben", SendGift("ann", "ben").json["giftId"]), 200);
  EXPECT_EQ(User("ben")["friendGift"]["remainCollectGifts"], 8);
}

TEST_F(Backend, ARetryGetsItsAnswerAgainButOnlyFromItsDeviceAndForAWhile) {
  Invite("ann", "ben");
  const std::string claim = Json{{"giftId", SendGift("ann", "ben").json["giftId"]}}.dump();
  auto ask = [&](const char* device, const char* id) { return Ask(device, "users/claimed_gift", claim, {{"ludo-request", id}}).code; };
  EXPECT_EQ(ask("ben", "first"), 200);
  EXPECT_EQ(ask("ben", "first"), 200);
  EXPECT_EQ(User("ben")["friendGift"]["remainCollectGifts"], 9);
  EXPECT_EQ(ask("ben", "second"), 471);
  EXPECT_EQ(ask("ann", "first"), 403);
  now += 91 * Day;
  EXPECT_EQ(ask("ben", "first"), 471);
}

TEST_F(Backend, ABindIsNotRepeatedOnceItsLoginHasMoved) {
  User("ann"), User("ben");
  const Login login = SignIn("ann", "ann");
  const auto bind = [&] {
    return Ask("ann", "account/sync", "userId=ann&provider=facebook&socialId=" + login.id,
               {{"ludo-token", login.token}, {"ludo-request", "a"}});
  };
  for (int again = 0; again < 2; again++) EXPECT_EQ(bind().json["isFirstTime"], 1);
  ASSERT_EQ(Overwrite("ben", "ann", SignIn("ben", "ann")), 200);
  EXPECT_EQ(bind().code, 270);
}

TEST_F(Backend, FriendsWithWhomAPlayerHasToDoStayInTheListWhoeverElseSignsIn) {
  std::map<std::string, Login> logins;
  for (const char* name : {"ann", "given", "giver", "inviter", "idle", "eve"}) logins[name] = Bound(name);
  Invite("inviter", "ann");
  SendGift("ann", "given");
  ClaimGift("ann", SendGift("giver", "ann").json["giftId"]);
  SendGift("eve", "ann");  // who never wanted it
  now += 60;
  for (int i = 0; i < backend::Logins::MaxFriends; i++) SignIn("eve", "made up " + std::to_string(i));
  const Json friends = Ask("ann", "login/friends", "", {{"ludo-token", logins["ann"].token}}).json["data"];
  ASSERT_EQ(friends.size(), static_cast<size_t>(backend::Logins::MaxFriends));
  std::set<std::string> first;
  for (size_t i = 0; i < 3; i++) first.insert(friends[i]["name"]);
  EXPECT_EQ(first, (std::set<std::string>{"given", "giver", "inviter"}));
  EXPECT_TRUE(friends[3]["name"].get<std::string>().starts_with("made up"));
}

TEST_F(Backend, AskingAgainAndAgainTakesNoRoom) {
  Open(scratch.path);
  const Login eve = Bound("eve");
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
    Ask("eve", "users/invitation_claimed", Json{{"targetUserId", {name}}}.dump(), {{"ludo-request", "claim-" + std::to_string(i)}});
  }
  core.reset();
  Database database(scratch.path / BackendCore::DatabaseName);
  EXPECT_EQ(database.QueryRows("SELECT count(*) FROM answers")[0][0].AsInteger(), backend::Repeats::MostKept);
}

TEST_F(Backend, GiftsEndWithTheDaysQuotas) {
  Json lastGift;
  for (int i = 1; i <= 11; i++) {
    const std::string name = "friend" + std::to_string(i);
    Invite("ann", name);
    EXPECT_EQ(SendGift("ann", name).code, i <= 10 ? 200 : 470);
    lastGift = SendGift(name, "ann").json["giftId"];
    EXPECT_EQ(ClaimGift("ann", lastGift), i <= 10 ? 200 : 470);
  }
  now += Day;
  EXPECT_EQ(ClaimGift("ann", lastGift), 200);
}

TEST_F(Backend, AnInvitationPaysTheFirstInviterOnceAtTheLevel) {
  const auto claim = [&](const char* name, std::vector<std::string> ids) {
    return Ask(name, "users/invitation_claimed", Json{{"targetUserId", ids}}.dump()).code;
  };
  EXPECT_EQ(Invite("ann", "ann"), 470);
  EXPECT_EQ(Invite("ann", "ben"), 200);
  EXPECT_EQ(Invite("eve", "ben"), 200);
  EXPECT_EQ(claim("ann", {"ben"}), 470);
  Ask("ben", "users/save_user_level", "level=4&userId=ben");
  EXPECT_EQ(claim("eve", {"ben"}), 403);
  EXPECT_EQ(claim("ann", {"ben", "eve"}), 470);
  EXPECT_EQ(claim("ann", {"ben"}), 200);
  EXPECT_EQ(claim("ann", {"ben"}), 471);
  Json invited = Ask("ann", "users/get_invited_users?userId=ann").json["invitedUsers"];
  ASSERT_EQ(invited.size(), 1U);
  EXPECT_EQ(invited[0]["claimed"], 1);
}

TEST_F(Backend, StrangersCannotFillTheDiskAndThoseWhoWereThereGoOn) {
  constexpr int64_t Limit = 4 << 20;
  Open(scratch.path, Limit);
  const Login ann = Bound("ann");
  ASSERT_EQ(Save("ann", "ann", 100), 200);
  for (const std::string device : {"tablet", "stranger"}) User(device);
  EXPECT_EQ(Sync("tablet", SignIn("tablet", "ann")).code, 270);
  const auto swell = [&](int number, size_t bytes) {
    return Ask("eve", "users/save_user_data", Json{{"_id", "eve" + std::to_string(number)}}.dump() + std::string(bytes, ' ')).code;
  };
  // Small accounts first, which then grow.
  int made = 0;
  while (made < 1000 && swell(made, 10) == 200) made++;
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
  // Whoever proves the log-in gets their account on a new phone all the same.
  for (const std::string device : {"tablet", "stranger"}) EXPECT_EQ(Sync(device, SignIn(device, "ann")).code, 270);
  for (size_t bytes : {200'000, 50'000, 40'000})
    for (int i = 0; i < made; i++) EXPECT_EQ(swell(i, bytes), bytes > DataLimit::OrdinaryRecordBytes ? 507 : 200);
  // And claims that pay all that there is.
  Json reward;
  const Json items = Ask("eve", "data/getConfigData").json["collectionItems"];
  for (const Json& item : items) reward[item["_id"]] = 1;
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

  Open(scratch.path, Limit / 4);
  EXPECT_EQ(TrySignIn("ann", "ann", "open sesame").code, 200);
  EXPECT_EQ(User("ann")["coins"], 200);
}

TEST_F(Backend, WhoeverMakesAccountsWithoutEndTakesTheRoomOnlyFromThemselves) {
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
  for (int second = 0; second < 1200; second++, now++) {
    ASSERT_EQ(saveFrom(second % 3 ? "2001:db8:7:1::1" : shared, "eve" + std::to_string(second), 39'000), 200);
    if (second < 300 && second % 10 == 0) EXPECT_EQ(saveFrom(shared, "neighbour", 5000), 200);
    if (second % 100 == 0) {
      const std::string number = std::to_string(second / 100);
      EXPECT_EQ(saveFrom("198.51.100." + number, "new" + number, 5000), 200);
      EXPECT_EQ(saveFrom("", "ann" + number, DataLimit::OrdinaryRecordBytes - 100), 200);
    }
  }
  // Eve's accounts are more than there is room for. Whoever has played for five minutes at her address stays.
  for (const std::string name : {"first", "neighbour", "new0", "new11", "ann29"}) EXPECT_EQ(User(name)["coins"], 7) << name;
  // Whoever was forgotten and comes back begins anew under the same ids, and the device brings the rest.
  const Json eve = User("eve1");
  EXPECT_EQ(eve["_id"], "eve1");
  EXPECT_EQ(eve["IsUserDataSynced"], false);
  core.reset();
  EXPECT_LE(std::filesystem::file_size(scratch.path / BackendCore::DatabaseName), Limit);
}

TEST_F(Backend, WhoeverComesBackOnAnotherDayIsARegularButNoNetworkTakesAllTheRoom) {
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

  Open(scratch.path, 64 << 20);
  for (const char* from : {"192.0.2.1", "198.51.100.1"}) EXPECT_EQ(regularsAfter(from), 0U);
  now += Day;
  const size_t first = regularsAfter("192.0.2.1"), both = regularsAfter("198.51.100.1");
  EXPECT_GT(first, 10U);
  EXPECT_LT(first, 30U);
  EXPECT_GT(both, first + 10);
  now += Day;
  EXPECT_GT(regularsAfter("192.0.2.1"), both + 10);
}

TEST_F(Backend, ANewConfigurationNeedsNoRestart) {
  Save("ann", "ann", 70);
  const auto config = ReadConfigDocument();
  config->Chests = config->Chests.Empty();
  core->Use(std::make_shared<BackendContent>(*config, Resources::Packaged()));
  EXPECT_EQ(Ask("ann", "data/getConfigData").json["chests"], Json::array());
  EXPECT_EQ(Ask("ann", "data/get_chests").json, Json::array());
  EXPECT_EQ(User("ann")["coins"], 70);
}

TEST_F(Backend, AnAccountGrowsLittleWithEachDeviceThatOpensIt) {
  Open(scratch.path);
  Bound("eve");
  const auto bytes = [&] {
    core.reset();
    const auto size = std::filesystem::file_size(scratch.path / BackendCore::DatabaseName);
    Open(scratch.path);
    return size;
  };
  Json hoard{{"_id", "eve"}};
  for (int i = 100; i < 900; i++)
    hoard["journal"].push_back({{"name", std::to_string(i)}, {"what", {{"Coin", 1}, {"race " + std::string(90, 'x'), 1}}}});
  ASSERT_EQ(Ask("eve", "users/save_user_data", hoard.dump()).code, 200);
  const auto openOn = [&](const char* device) {
    User(device);
    Sync(device, SignIn(device, "eve"));
    Ask(device, "users/get_user?userId=eve");
    ASSERT_EQ(Ask(device, "users/save_user_data", hoard.dump()).code, 200);
  };
  openOn("first");  // after which the database keeps room to write a long record anew
  const auto before = bytes();
  for (const char* device : {"a", "b", "c", "d", "e", "f", "g", "h"}) openOn(device);
  EXPECT_LT(bytes() - before, 8 * 8192);
}

// Anybody can send a record that is far longer in memory, or when it is written in full.
TEST_F(Backend, NoRecordBecomesALongerAnswerThanItMayBe) {
  User("eve");
  const auto save = [&](const std::string& member) { return Ask("eve", "users/save_user_data", R"({"_id":"eve",)" + member + "}").code; };
  const auto list = [](size_t count, const std::string& item) {
    std::string text = "[" + item;
    for (size_t i = 1; i < count; i++) text += "," + item;
    return text + "]";
  };
  EXPECT_EQ(save("\"diceDatas\":" + list(87'000, "{}")), 400);
  EXPECT_EQ(save("\"diceDatas\":" + list(1001, "{}")), 400);
  EXPECT_EQ(save("\"unknown\":" + list(100'000, "0")), 400);
  EXPECT_EQ(save("\"quickLeaderboards\":" + list(90, "{\"listPlayers\":" + list(200, "{}") + "}")), 413);
  EXPECT_EQ(save("\"diceDatas\":" + list(1000, "{}")), 200);
  EXPECT_LE(core->Handle({.url = "/api/users/get_user?userId=eve", .headers = {{"ludo-device", Secrets::Hash("eve")}}}).body.size(),
            BackendCore::MaxBodyBytes);

  const Login eve = SignIn("eve", "eve"), ann = Bound("ann");
  Sync("eve", eve);
  const Json request{{"provider", "facebook"}, {"userId", "eve"}, {"socialIds", std::vector<std::string>(1000, ann.id)}};
  EXPECT_EQ(Ask("eve", "account/get_users_by_social", request.dump()).json["users"].size(), 1U);
}

TEST_F(Backend, AFullDiskKeepsNobodyFromStarting) {
  Open(scratch.path);
  ASSERT_EQ(Save("ann", "ann", 70), 200);
  Disk::SetWatcher([](const auto&) { return false; });
  EXPECT_EQ(Ask("ann", "users/get_user?userId=ann&sessionId=run-2").json["coins"], 70);
  EXPECT_EQ(Ask("eve", "users/get_user?userId=ann&sessionId=run-2").code, 403);
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
  EXPECT_EQ(Save("ann", "ann", 80), 507);
  Disk::SetWatcher(nullptr);
  EXPECT_EQ(Save("ann", "ann", 90), 200);
}

TEST_F(Backend, AFullDatabaseKeepsNobodyFromStarting) {
  Open(scratch.path);
  for (int i = 0; i < 200; i++) User("ann" + std::to_string(i));
  Open(scratch.path, 1);
  for (int i = 0; i < 200; i++) {
    const std::string name = "ann" + std::to_string(i);
    ASSERT_EQ(Ask(name, "users/get_user?userId=" + name + "&sessionId=a-session-with-a-long-name-1").code, 200) << name;
  }
  EXPECT_EQ(Ask("ben", "users/get_user").code, 507);
}

TEST_F(Backend, AClockThatWasAheadTakesNoGift) {
  User("ann");
  now += 400 * Day;
  Ask("ann", "users/claimDailyGift", "giftId=g&userId=ann");
  for (int i = 0; i < 7; i++) TrySignIn("ann", "ann", "open sesame" + std::to_string(i));
  now -= 400 * Day;
  EXPECT_EQ(User("ann")["dailyGiftRemainingTime"], 0);
  EXPECT_EQ(TrySignIn("ann", "ann", "open sesame0").code, 200);
}

TEST_F(Backend, GarbageIsRefusedAndChangesNothing) {
  const Json before = User("ann");
  std::string wide = R"({"_id":"ann")";
  for (int i = 0; i < 300; i++) wide += ",\"m" + std::to_string(i) + "\":0";
  const std::tuple<std::string, std::string, int> cases[] = {
      {"users/save_user_data", "null", 400},
      {"users/save_user_data", "{}", 400},
      {"users/save_user_data", R"({"_id":"ann","coins":"many"})", 400},
      {"users/save_user_data", R"({"_id":"ann","coins":1,"name":")" + std::string(100, 'n') + "\"}", 400},
      {"users/save_user_data", wide + "}", 400},
      {"users/save_user_data", std::string(100'000, '['), 400},
      {"users/save_user_data", "\xEF\xBB\xBF{\"_id\":\"ann\"}", 400},
      {"users/save_user_data", std::string(300'000, ' '), 413},
      {"users/save_user_data", "", 405},
      {"users/get_user?userId=-7", "", 400},
      {"users/get_user?userId=x%27%20OR%201", "", 400},
      {"users/get_user?userId=" + std::string(2000, 'a'), "", 400},
      {"users/save_user_level", "userId=ann&level=9x", 400},
      {"users/setLastUncompleteRoomId", "userId=ann&lastUncompleteRoomId=%FF", 400},
      {"login/sign_in", "provider=google&name=+&phrase=long+enough", 400},
      {"login/sign_in", "provider=google&name=Ann&phrase=short", 400},
      {"users", "", 404},
  };
  for (const auto& [path, body, code] : cases)
    EXPECT_EQ(Ask("ann", path, body).code, code) << path.substr(0, 50) << " " << body.substr(0, 50);
  EXPECT_EQ(User("ann"), before);
}

TEST_F(Backend, MangledRequestsAreNeverItsOwnFault) {
  Invite("ann", "ben");
  const std::pair<std::string, std::string> sound[] = {
      {"users/get_user?userId=ann&userPublicId=public-ann&sessionId=a-1", ""},
      {"users/save_user_data",
       R"({"_id":"ann","name":"Änn","level":3,"keyDatas":[{"id":"k"}],"userAnalyticsData":{"finishedGameModes":{"Quick":1}}})"},
      {"users/setLastUncompleteRoomId", "userId=ann&lastUncompleteRoomId=%C3%84%F0%9F%8E%B2"},
      {"users/invitation_claimed", R"({"targetUserId":["ben"]})"},
      {"users/send_gift", R"({"sender":"ann","receiver":"ben"})"},
      {"data/getLocalizationData?langs=XX,YY", ""},
  };
  std::mt19937 random(1);
  for (int i = 0; i < 1500; i++) {
    auto [path, body] = sound[i % std::size(sound)];
    std::string& text = body.empty() ? path : body;
    const char character = random() % 2 ? text[random() % text.size()] : static_cast<char>(random());
    text[random() % text.size()] = character;
    ASSERT_NE(Ask("ann", path, body).code, 500) << path << " " << body;
  }
}

// A slow line carries a twentieth of the configuration in the time that it may take.
TEST_F(Backend, LongAnswersComeCompressedToWhoeverTakesThat) {
  Ask("ann", "users/save_user_data", Json{{"_id", "ann"}, {"unlockedRooms", std::vector<std::string>(500, "a city")}}.dump());
  for (const char* path : {"data/getConfigData", "data/getLocalizationData?langs=EN,XX,AR",
                           "data/getLocalizationData?langs=", "users/get_user?userId=ann", "users/get_user?userId=ben"}) {
    const std::string device = std::string(path).ends_with("ben") ? "ben" : "ann";
    HttpRequest request{.url = std::string("/api/") + path, .headers = {{"ludo-device", Secrets::Hash(device)}}};
    const std::string plain = core->Handle(request).body;
    request.headers.emplace_back("Accept-Encoding", "deflate, gzip");
    const HttpResponse packed = core->Handle(request);
    if (packed.Header("Content-Encoding").empty()) {
      EXPECT_EQ(packed.body, plain);
      EXPECT_LT(plain.size(), 1024U);
      continue;
    }
    EXPECT_LT(packed.body.size(), 40'000U);
    const std::vector<uint8_t> bytes(packed.body.begin(), packed.body.end());
    EXPECT_EQ(DecompressGzip(bytes, 10 << 20), plain) << path;
  }
}

TEST_F(Backend, PublishesPicturesAndNothingElseOfItsFolder) {
  Open(scratch.path);
  ReplaceFile(scratch.path / "pictures/a b.png", "picture");
  ReplaceFile(scratch.path / "private.png", "private");
  const HttpResponse picture = core->Handle({.url = "/pictures/a%20b.png?v=2"});
  EXPECT_EQ(picture.body, "picture");
  EXPECT_EQ(picture.Header("Content-Type"), "image/png");
  for (const std::string& name :
       std::vector<std::string>{"../private.png", "%2e%2e/private.png", scratch.path / "private.png", "../backend.db%00.png", ""})
    EXPECT_EQ(core->Handle({.url = "/pictures/" + name}).code, 404) << name;
}

}  // namespace
}  // namespace ludo
