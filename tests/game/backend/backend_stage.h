/*
 * Drives a BackendCore inside the test process, without a network. The helpers build the requests
 * of a game client and pass them to Ask, which adds the device header, calls Handle with the
 * current `address` and returns the status with the parsed body. Open must have made a core before
 * a helper is used; SetUp does so, and a test may replace it or reset it to look into the
 * database. Time stands still unless a test changes `now`.
 */
#pragma once

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "platform/base/secrets.h"
#include "platform/storage/database.h"
#include "server/backend/backend_core.h"
#include "support/temporary_folder.h"
#include "support/test_backend.h"

namespace ludo {

// Each device has the name of its player, and the player's id is the same name.
class Backend : public testing::Test {
 protected:
  using Json = nlohmann::json;
  static constexpr int64_t Day = 86'400;

  struct Reply {
    int code;
    Json json;
  };
  struct Login {
    std::string id, token;
  };

  // emplace destroys the old core before it makes the new one, so two cores never use one folder
  // at the same time. The clock reads `now` at each call and returns microseconds, so a change of
  // `now` reaches a core that is already open.
  void Open(std::filesystem::path folder = {}, int64_t maxBytes = BackendCore::DefaultMaxDataBytes) {
    core.emplace(BackendCore::Options{TestBackend::PackagedContent(), [this] { return now * 1'000'000; }, std::move(folder), maxBytes});
  }
  // These tests use a database that a later version of the server has opened and extended.
  void SetUp() override {
    // The first core creates the tables, and the second must work with the additional column in
    // each of them. The block around `database` closes it before the second core opens the file. A
    // test that opens `scratch` leaves this database behind.
    Open(extended.path);
    core.reset();
    {
      Database database(extended.path / BackendCore::DatabaseName);
      for (const auto& row : database.QueryRows("SELECT name FROM sqlite_master WHERE type = 'table'"))
        database.Execute("ALTER TABLE " + Database::Quote(*row.front().AsText()) + " ADD COLUMN ofLaterVersion TEXT");
    }
    Open(extended.path);
  }

  // A request without a body is a GET, any other a POST. The path may carry a query of its own.
  Reply Ask(const std::string& device, const std::string& path, const std::string& body = "", HttpHeaders headers = {}) {
    headers.emplace_back("Ludo-Device", Secrets::Hash(device));
    const HttpResponse response =
        core->Handle({.method = body.empty() ? "GET" : "POST", .url = "/api/" + path, .headers = headers, .body = body}, address);
    // A body that isn't JSON gives a discarded value and no exception, so a test can still check
    // the code of such an answer.
    return {response.code, Json::parse(response.body, nullptr, false)};
  }
  // The first call for a name also creates the player, and many tests call it just for that.
  Json User(const std::string& name) { return Ask(name, "users/get_user?userId=" + name + "&userPublicId=public-" + name).json; }
  // `number` is the same in each call unless it is given, so a test about the order of saves must
  // pass its own.
  int Save(const std::string& device, const std::string& id, int coins, HttpHeaders headers = {}, int64_t number = 1) {
    return Ask(device, "users/save_user_data", Json{{"_id", id}, {"name", id}, {"coins", coins}, {"saveNumber", number}}.dump(), headers)
        .code;
  }
  Reply TrySignIn(const std::string& device, const std::string& name, const std::string& phrase) {
    return Ask(device, "login/sign_in", Http::EncodeForm({{"provider", "facebook"}, {"name", name}, {"phrase", phrase}}));
  }
  // The phrase is always the same, so another device can sign in under a name that was used
  // before. When the sign-in is refused, the conversion to strings throws and the test fails.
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
    // The player must exist before the log-in is bound to it. isFirstTime is 1 only for the first
    // binding, so this is called once for each name in a store.
    User(name);
    const Login login = SignIn(name, name);
    EXPECT_EQ(Sync(name, login).json["isFirstTime"], 1);
    return login;
  }
  Json Friends(const std::string& name, const Login& other) {
    // An id that nobody has goes along, so each call also checks that it doesn't disturb the
    // answer.
    const Json request{{"provider", "facebook"}, {"userId", name}, {"socialIds", {other.id, "unknown"}}};
    return Ask(name, "account/get_users_by_social", request.dump()).json["users"];
  }
  Reply SendGift(const std::string& from, const std::string& to) {
    return Ask(from, "users/send_gift", Json{{"sender", from}, {"receiver", to}}.dump());
  }
  int ClaimGift(const std::string& name, const Json& id) { return Ask(name, "users/claimed_gift", Json{{"giftId", id}}.dump()).code; }
  int Invite(const std::string& inviter, const std::string& invited) {
    User(invited);
    // The invited player submits the code, which is read from the inviter's own record.
    return Ask(invited, "users/submit_invitation",
               Json{{"userId", invited}, {"referralCode", User(inviter)["referral"]["referralCode"]}}.dump())
        .code;
  }

  TemporaryFolder extended, scratch;
  // In seconds, 1,728,082,800: day 20,000 at 23:00, so an hour more begins another day.
  int64_t now = 20'000 * Day + 23 * 3600;
  std::string address;  // the address from which the devices ask; empty for this machine
  // Declared last and therefore destroyed first, while the folders and the clock's `now` still
  // exist.
  std::optional<BackendCore> core;
};

}  // namespace ludo
