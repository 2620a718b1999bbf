/*
 * Sends requests to the backend in the name of different devices and checks the status codes, the
 * JSON and what the next request sees. A device gets a player with get_user, signs in for a token
 * and binds that login to the player with account/sync. If the login already leads to another
 * player, the answer is 270, and the device either takes that player over with get_user or keeps
 * its own with account/overwrite. Tests move time by changing `now`. Code 440 tells a device that
 * its copy or session is out of date, 470 refuses an action and 471 says that a claim was already
 * made.
 */
#include <random>

#include "data/models/config_document.h"
#include "game/backend/backend_stage.h"
#include "platform/base/gzip.h"
#include "platform/storage/files.h"
#include "server/backend/logins.h"

namespace ludo {
namespace {

TEST_F(Backend, ASaveOutlivesTheProcessAndLeavesWhatTheBackendOwns) {
  Open(scratch.path);
  Json first = Ask("ann", "users/get_user?sessionId=run-1").json;
  EXPECT_EQ(Ask("ann", "users/get_user?sessionId=run-1").json, first) << "a repeated first request makes no second player";
  EXPECT_EQ(first["coins"], 1000);
  EXPECT_EQ(first["IsUserDataSynced"], false);

  const std::string id = first["_id"];
  Ask("ann", "users/save_user_level", "level=5&userId=" + id);
  // The lower level arrives after the higher one, as a delayed request would. The player has to
  // stay at 5.
  Ask("ann", "users/save_user_level", "level=4&userId=" + id);
  EXPECT_EQ(Ask("ann", "users/claimDailyGift", "giftId=g&userId=" + id).json["value"], 3600);
  // The save mixes what the device decides, such as coins and rooms, with values it may not lower
  // or erase. Further down, coins are 5, while the level is still 5 and the referral is unchanged.
  const Json save{
      {"userPublicId", first["userPublicId"]}, {"coins", 5}, {"level", 0}, {"referral", nullptr}, {"unlockedRooms", {"a", "b", "c"}}};
  EXPECT_EQ(Ask("ann", "users/save_user_data", save.dump()).code, 200);
  Ask("ann", "users/setLastUncompleteRoomId", "lastUncompleteRoomId=a+room%21&userId=" + id);

  // Copies the files as a killed server leaves them, with the database still open.
  TemporaryFolder copy;
  std::filesystem::copy(scratch.path, copy.path);
  // Requests carry this hash to identify the device. The write-ahead log holds the latest writes,
  // so the hash would show up here if it were stored as it was sent.
  EXPECT_EQ(ReadFile(copy.path / "backend.db-wal").value().find(Secrets::Hash("ann")), std::string::npos);
  Open(copy.path);
  // Ten minutes pass between the two servers: of the 3600 seconds until the next gift, 3000 must
  // be left.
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
  // Each attempt names ann by her inner or her public id, in the address, a form or a JSON body.
  // Some pair it with an id that is new, so checking just one of the two ids would let them
  // through.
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
  // This request has no device header at all, and gets the same refusal as a wrong device.
  EXPECT_EQ(core->Handle({.url = "/api/users/get_user?userId=ann"}).code, 403);

  // Three ways to use ann's login without owning it: no token, her token from another device, and
  // a valid token that belongs to a different login. The first two fail as not signed in, the
  // third as not allowed.
  EXPECT_EQ(Sync("eve", {login.id, ""}).code, 401);
  EXPECT_EQ(Sync("eve", login).code, 401) << "a token is good on its own device only";
  EXPECT_EQ(Overwrite("eve", "ann", {login.id, SignIn("eve", "eve").token}), 403);
  EXPECT_EQ(Friends("eve", login), Json::array());
  EXPECT_EQ(SendGift("eve", "ann").code, 470);

  // Eve gives a player of her own the id "ann" as its public id. That must not let her speak as
  // ann.
  Ask("eve", "users/get_user?userId=twin&userPublicId=twin");
  Ask("eve", "users/save_user_data", R"({"_id":"twin","userPublicId":"ann"})");
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("eve"), "public-ann"));
  EXPECT_TRUE(core->MaySpeakAs(Secrets::Hash("ann"), "public-ann"));
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("ann"), "ann")) << "or she could be two players of one match";
  // The whole player is compared, so a refused request that still changed some field would show up
  // here.
  EXPECT_EQ(User("ann"), before);
}

TEST_F(Backend, ASecondDeviceTakesOverAndTheFirstIsSignedOut) {
  Bound("ann");
  User("tablet");
  // The blank and the capitals make no difference: " ANN" is the same login as "ann", which is why
  // the tablet meets a conflict.
  Reply conflict = Sync("tablet", SignIn("tablet", " ANN"));
  EXPECT_EQ(conflict.code, 270);
  EXPECT_EQ(conflict.json["user"]["userId"], "ann");
  EXPECT_EQ(Save("ann", "ann", 50), 200) << "nothing is decided yet";

  // Asking for ann's player is what takes it over. From here on the first device gets 440 for
  // saves as well as for a new session.
  EXPECT_EQ(Ask("tablet", "users/get_user?userId=ann&userPublicId=ann").json["coins"], 50);
  EXPECT_EQ(Save("tablet", "ann", 60, {}, 2'000'000), 200);
  EXPECT_EQ(Save("ann", "ann", 1), 440);
  EXPECT_EQ(Ask("ann", "users/get_user?userId=ann&sessionId=next-5").code, 440);
  EXPECT_FALSE(core->MaySpeakAs(Secrets::Hash("ann"), "public-ann"));

  // The signed out device goes on as a guest and signs in again. Its login still leads to ann, so
  // binding it to the guest is a conflict.
  Ask("ann", "users/get_user?userId=guest");
  const Login again = SignIn("ann", "ann");
  EXPECT_EQ(Ask("ann", "account/sync", "userId=guest&provider=facebook&socialId=" + again.id, {{"ludo-token", again.token}}).code, 270);
  // The device has proved the login, so it may have ann back. She has the tablet's 60 coins, not
  // the 1 that was refused.
  EXPECT_EQ(User("ann")["coins"], 60);
}

// The journal of a save. For gains that the backend already has, it only contains the names.
nlohmann::json JournalOf(const std::map<std::string, std::map<std::string, int>>& gains, int64_t save = 0) {
  // The default save number of 0 matters to the test of claims, which compares this journal with
  // the backend's own list of late gains as a whole.
  nlohmann::json journal = nlohmann::json::array();
  for (const auto& [name, what] : gains) journal.push_back({{"name", name}, {"what", what}, {"save", save}});
  return journal;
}

TEST_F(Backend, KeepsWhatALosingCopyHasWonUntilTheNewestHasIt) {
  Open(scratch.path);
  using Gains = std::map<std::string, std::map<std::string, int>>;
  const auto save = [&](const char* device, int64_t number, const Gains& gains) {
    return Ask(device, "users/save_user_data",
               Json{{"_id", "ann"}, {"saveNumber", number}, {"journal", JournalOf(gains, number + 1)}}.dump())
        .code;
  };
  const auto late = [&](const char* device) {
    Gains gains;
    const Json player = Ask(device, "users/get_user?userId=ann").json;
    // The list becomes a map by name, so the comparisons below do not depend on the order in which
    // the backend lists the gains.
    for (const Json& gain : player["late"]) gains[gain["name"]] = gain["what"];
    return gains;
  };
  Bound("ann");
  User("tablet");
  Sync("tablet", SignIn("tablet", "ann"));
  EXPECT_EQ(save("eve", 99, {{"a", {{"Coin", 9}}}}), 403) << "it never had the player";
  EXPECT_EQ(save("ann", 5, {{"a", {{"Coin", 50}}}}), 200);
  // The save numbered 4 comes after number 5. Its coins from "a" are already in the newer save,
  // but "b" is in none, so "b" alone is kept as late.
  EXPECT_EQ(save("ann", 4, {{"a", {{"Coin", 50}}}, {"b", {{"Coin", 7}}}}), 200) << "an older copy";
  // This is also the tablet's takeover of the player, after which the saves of ann's device get
  // 440.
  EXPECT_EQ(late("tablet"), (Gains{{"b", {{"Coin", 7}}}}));

  // Both devices win the same thing. The one that has lost the account sends everything twice.
  for (int time = 0; time < 2; time++)
    EXPECT_EQ(save("ann", 6, {{"b", {{"Coin", 7}}}, {"c", {{"Exp", INT32_MAX}, {"nothing of ours", 7}}}}), 440);
  EXPECT_EQ(late("tablet"), (Gains{{"b", {{"Coin", 7}}}, {"c", {{"Exp", 1'000'000}}}}));
  // The tablet's save contains "b", so it is no longer late. The backend has to remember the name,
  // or the next request from the old device would bring "b" back and pay it again.
  EXPECT_EQ(save("tablet", 2'000'000, {{"b", {{"Coin", 7}}}}), 200);
  EXPECT_EQ(save("ann", 7, {{"b", {{"Coin", 7}}}}), 440);
  // An entry that is null must neither add a gain nor disturb those that are waiting.
  Ask("ann", "users/save_user_data", R"({"_id":"ann","journal":[null]})");
  EXPECT_EQ(late("tablet"), (Gains{{"c", {{"Exp", 1'000'000}}}}));
  // As many gains as a device lists after months without a network.
  Gains months;
  for (int match = 0; match < 500; match++) months["match " + std::to_string(match)] = {{"Coin", 1}};
  for (int time = 0; time < 2; time++) EXPECT_EQ(save("ann", 8, months), 440);
  // The 500 matches join "c", which still waits from before, so 501 gains must come back although
  // the list was sent twice.
  months["c"] = {{"Exp", 1'000'000}};
  EXPECT_EQ(late("tablet"), months);
  // A journal that is no list, an amount that is too large and a gain without a table of amounts
  // are refused, unlike the single null above.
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
  // The number is ahead of anything the backend has seen, and this device has not shown that it
  // owns the login. It gets 403 and not 440, because its copy may well be the newest.
  EXPECT_EQ(save("tablet", 2'000'007, 70), 403) << "the backend has been set back to before that device had the player";
  // The token proves the login. After that the same save is accepted, while an older number is
  // still refused as out of date.
  Sync("tablet", login);
  EXPECT_EQ(save("tablet", 4, 40), 440) << "an older copy";
  EXPECT_EQ(save("tablet", 2'000'007, 70), 200);
  Json player = Ask("tablet", "users/get_user?userId=ann").json;
  EXPECT_EQ(player["coins"], 70);
  // Taking over the player adds 1,000,000 to the number of the last save, 2,000,007. This puts the
  // new device ahead of whatever the old one may still send.
  EXPECT_EQ(player["saveNumber"], 3'000'007);
  // Ann's device has lost the player. A number ahead of the account gets 403 here too, and one
  // behind it gets 440.
  EXPECT_EQ(save("ann", 10'000'000, 1), 403);
  EXPECT_EQ(save("ann", 5, 1), 440);
}

TEST_F(Backend, NamesTheLoginsThatLeadToAPlayer) {
  const Login login = Bound("ann");
  EXPECT_EQ(User("ann")["logins"], Json{"facebook"});
  EXPECT_EQ(User("eve")["logins"], Json::array());
  Sync("eve", SignIn("eve", "ann"));
  // Eve keeps her own player, so the login moves: ann's list becomes empty and eve's gains the
  // name.
  EXPECT_EQ(Overwrite("eve", "ann", SignIn("eve", "ann")), 200);
  EXPECT_EQ(User("ann")["logins"], Json::array());
  EXPECT_EQ(User("eve")["logins"], Json{"facebook"});
}

// The time is an hour before midnight, and the day is number 20,000.
TEST_F(Backend, CountsADailyGiftAsTodaysUnlessItsClaimIsOfYesterday) {
  // The number at the end of the request id is the day of the claim. The answer is the wait for
  // the next gift in seconds, 3600 until midnight or 0 if today's gift is still free.
  const auto claim = [&](const std::string& name, const char* request) {
    HttpHeaders headers;
    if (*request) headers.emplace_back("ludo-request", request);
    return Ask(name, "users/claimDailyGift", "giftId=1&userId=" + name, headers).json["value"];
  };
  // No id, today's id and one from two days ago all have to count as a claim of today.
  for (const char* request : {"", "gift-20000", "gift-19998"}) {
    SCOPED_TRACE(request);
    // Each round has a player of its own, so a claim from one round cannot use up the gift of the
    // next.
    const std::string name = "ann" + std::string(request);
    User(name);
    // Yesterday's claim arrives late and leaves today's gift free. When it is repeated after
    // today's claim, it reports today's wait.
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
  // The save that contains this gain arrived before the claim did. If the claim were added to the
  // late gains now, the player would be paid twice.
  EXPECT_EQ(claim(R"({"name":"early","what":{"Coin":1}})"), 200) << "the save has overtaken it";
  // The second round is a retry. The gain has the same name, so it is kept once, without the kind
  // that the backend does not know.
  for (int time = 0; time < 2; time++) EXPECT_EQ(claim(R"({"name":"gift","what":{"Coin":350,"nothing of ours":7}})"), 200);
  for (const char* wrong : {"7", R"({"name":"wrong","what":{"Coin":1e10}})", "{", "null"}) EXPECT_EQ(claim(wrong), 400) << wrong;
  EXPECT_EQ(late(), JournalOf({{"gift", {{"Coin", 350}}}}));
  // A save that lists the gain by name shows that the device has it, so nothing is left to hand
  // out.
  save(6, "gift");
  EXPECT_TRUE(late().empty());
}

TEST_F(Backend, NoSaveIsSoNewThatTheNextDeviceCannotSave) {
  const auto save = [&](const char* device, int64_t number, int coins) {
    Ask(device, "users/save_user_data", Json{{"_id", "ann"}, {"coins", coins}, {"saveNumber", number}}.dump());
  };
  Bound("ann");
  // This is the highest number there is. Taken as it stands, it would leave no higher one for any
  // later device.
  save("ann", INT64_MAX, 50);
  User("tablet");
  Sync("tablet", SignIn("tablet", "ann"));
  const Json taken = Ask("tablet", "users/get_user?userId=ann").json;
  EXPECT_EQ(taken["coins"], 50);
  // The tablet counts on from the number it was given. Adding 1 must not overflow, and the save
  // must be accepted as newer, which the 60 coins show.
  save("tablet", taken["saveNumber"].get<int64_t>() + 1, 60);
  EXPECT_EQ(Ask("tablet", "users/get_user?userId=ann").json["coins"], 60);
}

TEST_F(Backend, KeepingTheOwnProfileMovesTheLoginAndNothingElse) {
  const Login old = Bound("ann");
  User("tablet");
  const Login login = SignIn("tablet", "ann");
  EXPECT_EQ(Sync("tablet", login).code, 270);
  // The device has to name the player it turns down. With a name that the login does not lead to,
  // nothing moves.
  EXPECT_EQ(Overwrite("tablet", "somebody", login), 470);
  EXPECT_EQ(Overwrite("tablet", "ann", login), 200);
  // A repeat finds the login already moved and still succeeds, so a device that missed the answer
  // can ask again.
  EXPECT_EQ(Overwrite("tablet", "ann", login), 200);
  EXPECT_EQ(Sync("tablet", login).json["isFirstTime"], 0);
  // The tablet's player already has a login, and a second one from the same provider is refused.
  EXPECT_EQ(Sync("tablet", SignIn("tablet", "another")).code, 470);
  EXPECT_NE(Ask("tablet", "users/get_user?userId=ann").code, 200);
  // Ann's device loses the login but not its player. When it syncs with its old token, it learns
  // that the login leads to the tablet's player.
  EXPECT_EQ(Save("ann", "ann", 1), 200);
  EXPECT_EQ(Sync("ann", old).json["user"]["userId"], "tablet");
}

TEST_F(Backend, OnlyASessionThatALaterOneReplacedIsOver) {
  const auto save = [&](const char* session) { return Save("ann", "ann", 1, {{"ludo-session", session}}); };
  Ask("ann", "users/get_user?userId=ann&sessionId=a-100");
  Ask("ann", "users/get_user?userId=ann&sessionId=b-200");
  EXPECT_EQ(save("a-100"), 440);
  EXPECT_EQ(save("b-200"), 200);
  // The backend has not heard of this session, because it began without a network. It was not
  // replaced by another, so its save counts.
  EXPECT_EQ(save("started-offline-300"), 200);
  // The first request of the older session comes in again. It must not end session b-200, which
  // replaced it.
  Ask("ann", "users/get_user?userId=ann&sessionId=a-100");
  EXPECT_EQ(save("b-200"), 200);
}

TEST_F(Backend, PhrasesCannotBeGuessedQuicklyAndTokensEnd) {
  const Login ann = SignIn("ann", "Ann"), ben = SignIn("ben", "Ben");
  // Ben appears in ann's list exactly as he appears to himself, and ann is not in her own list.
  Json friends = Ask("ann", "login/friends", "", {{"ludo-token", ann.token}}).json["data"];
  EXPECT_EQ(friends, Json::array({Ask("ben", "login/me", "", {{"ludo-token", ben.token}}).json}));
  Ask("ann", "login/sign_out", "-", {{"ludo-token", ann.token}});
  EXPECT_EQ(Ask("ann", "login/me", "", {{"ludo-token", ann.token}}).code, 401);

  for (int i = 0; i < 5; i++) EXPECT_EQ(TrySignIn("eve", "Ann", "a guess").code, 401);
  // This is the right phrase, but after five wrong ones it is not even considered. The block is on
  // the name, and a minute later ann gets the same account as before.
  EXPECT_EQ(TrySignIn("eve", "Ann", "open sesame").code, 429);
  now += 60;
  EXPECT_EQ(SignIn("ann", "Ann").id, ann.id);
}

TEST_F(Backend, AnAccountIsSignedInOnItsLatestDevices) {
  const auto isSignedIn = [&](const std::string& device, const Login& login) {
    return Ask(device, "login/me", "", {{"ludo-token", login.token}}).code == 200;
  };
  SignIn("phone", "Ann");
  // The phone signs in a second time after the tablet, which makes the tablet the oldest of the
  // two.
  const Login tablet = SignIn("tablet", "Ann"), phone = SignIn("phone", "Ann");
  // Phone and tablet are two devices, and each round adds one. The last round begins with
  // MaxDevices signed in, the tablet still among them, and the device it adds pushes the tablet
  // out.
  for (int i = 2; i <= backend::Logins::MaxDevices; i++) {
    EXPECT_TRUE(isSignedIn("tablet", tablet)) << i;
    SignIn(std::to_string(i), "Ann");
  }
  EXPECT_FALSE(isSignedIn("tablet", tablet));
  EXPECT_TRUE(isSignedIn("phone", phone));
}

// The server lets another thread do the slow check of the phrase.
TEST_F(Backend, ASignInGoesByTheCheckThatIsHandedOver) {
  SignIn("ann", "Ann");
  const HttpRequest request{.method = "POST",
                            .url = "/api/login/sign_in?version=1.0",
                            .headers = {{"ludo-device", Secrets::Hash("ann")}},
                            .body = "provider=facebook&name=ann&phrase=open+sesame"};
  // The check is prepared from the request but not run. Its phrase is the right one, so a 401
  // below shows that Handle relies on the check it is given and does not do the slow work itself.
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
  // The time of sending is shown for as long as ann cannot send again, which is until midnight.
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"]["lastSentTime"], now);
  EXPECT_EQ(User("ann")["friendGift"]["remainGifts"], 9);

  // The tests start an hour before midnight, so this is the next day. Ann may send again, hence
  // the 0, but the gift from yesterday still waits for ben.
  now += 3600;
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"]["lastSentTime"], 0);
  EXPECT_EQ(Friends("ben", ann)[0]["receiveGift"]["giftId"], gift);
  // The sender cannot claim her own gift. Ben can, once.
  EXPECT_EQ(ClaimGift("ann", gift), 403);
  EXPECT_EQ(ClaimGift("ben", gift), 200);
  EXPECT_EQ(ClaimGift("ben", gift), 471);
  EXPECT_EQ(Friends("ann", ben)[0]["sentGift"], nullptr);
  EXPECT_EQ(ClaimGift("ben", SendGift("ann", "ben").json["giftId"]), 200);
  // Both claims fall on the new day, so two of the ten are used up.
  EXPECT_EQ(User("ben")["friendGift"]["remainCollectGifts"], 8);
}

TEST_F(Backend, ARetryGetsItsAnswerAgainButOnlyFromItsDeviceAndForAWhile) {
  Invite("ann", "ben");
  const std::string claim = Json{{"giftId", SendGift("ann", "ben").json["giftId"]}}.dump();
  auto ask = [&](const char* device, const char* id) { return Ask(device, "users/claimed_gift", claim, {{"ludo-request", id}}).code; };
  EXPECT_EQ(ask("ben", "first"), 200);
  // The same request id gets the first answer again, not 471. The quota of 9 shows that the gift
  // was claimed just once.
  EXPECT_EQ(ask("ben", "first"), 200);
  EXPECT_EQ(User("ben")["friendGift"]["remainCollectGifts"], 9);
  EXPECT_EQ(ask("ben", "second"), 471);
  // Ann sends the id that ben used. She gets the refusal that is due to her and not his stored
  // answer.
  EXPECT_EQ(ask("ann", "first"), 403);
  // After 91 days the answer has been forgotten, so the same request is judged anew and finds the
  // gift claimed.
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
  // The second round is a retry. Without the stored answer it would find the login bound already
  // and report 0.
  for (int again = 0; again < 2; again++) EXPECT_EQ(bind().json["isFirstTime"], 1);
  ASSERT_EQ(Overwrite("ben", "ann", SignIn("ben", "ann")), 200);
  // The stored answer would now be wrong, as the login leads to ben's player. The retry has to see
  // the conflict instead.
  EXPECT_EQ(bind().code, 270);
}

TEST_F(Backend, FriendsWithWhomAPlayerHasToDoStayInTheListWhoeverElseSignsIn) {
  std::map<std::string, Login> logins;
  for (const char* name : {"ann", "given", "giver", "inviter", "idle", "waiting", "eve"}) logins[name] = Bound(name);
  // Ann's dealings differ: she was invited by one, gave to another, claimed from a third, and two
  // have gifts waiting for her. "idle" has nothing to do with her.
  Invite("inviter", "ann");
  SendGift("ann", "given");
  ClaimGift("ann", SendGift("giver", "ann").json["giftId"]);
  SendGift("waiting", "ann");
  SendGift("eve", "ann");  // ann has never asked for gifts from eve
  now += Day;
  SendGift("waiting", "ann");  // which is still the same gift
  now += 60;
  // These new logins alone could fill the list, and they are more recent than all of ann's
  // friends. Sorted by sign-in alone, it would not contain any of the names below.
  for (int i = 0; i < backend::Logins::MaxFriends; i++) SignIn("eve", "made up " + std::to_string(i));
  const Json friends = Ask("ann", "login/friends", "", {{"ludo-token", logins["ann"].token}}).json["data"];
  ASSERT_EQ(friends.size(), static_cast<size_t>(backend::Logins::MaxFriends));
  // A set is used because the order among these three does not matter here. They only have to come
  // before those whose gifts are waiting.
  std::set<std::string> first;
  for (size_t i = 0; i < 3; i++) first.insert(friends[i]["name"]);
  EXPECT_EQ(first, (std::set<std::string>{"given", "giver", "inviter"}));
  EXPECT_EQ(friends[3]["name"], "waiting");
  EXPECT_EQ(friends[4]["name"], "eve");
  // The places that are left go to the latest sign-ins, so "idle" no longer comes next.
  EXPECT_TRUE(friends[5]["name"].get<std::string>().starts_with("made up"));
}

TEST_F(Backend, GiftsEndWithTheDaysQuotas) {
  Json lastGift;
  for (int i = 1; i <= 11; i++) {
    const std::string name = "friend" + std::to_string(i);
    Invite("ann", name);
    // Ann sends to and claims from ten friends, which uses up both quotas. The eleventh of each is
    // refused.
    EXPECT_EQ(SendGift("ann", name).code, i <= 10 ? 200 : 470);
    lastGift = SendGift(name, "ann").json["giftId"];
    EXPECT_EQ(ClaimGift("ann", lastGift), i <= 10 ? 200 : 470);
  }
  now += Day;
  // A claim refused for the quota does not use up the gift, so the same id works on the next day.
  EXPECT_EQ(ClaimGift("ann", lastGift), 200);
}

TEST_F(Backend, AnInvitationPaysTheFirstInviterOnceAtTheLevel) {
  const auto claim = [&](const char* name, std::vector<std::string> ids) {
    return Ask(name, "users/invitation_claimed", Json{{"targetUserId", ids}}.dump()).code;
  };
  EXPECT_EQ(Invite("ann", "ann"), 470);
  EXPECT_EQ(Invite("ann", "ben"), 200);
  // The second invitation is answered like the first but changes nothing: eve cannot claim for ben
  // further down, and ann can.
  EXPECT_EQ(Invite("eve", "ben"), 200);
  EXPECT_EQ(claim("ann", {"ben"}), 470);
  Ask("ben", "users/save_user_level", "level=4&userId=ben");
  EXPECT_EQ(claim("eve", {"ben"}), 403);
  // One of the two ids is not due, so the whole claim is refused. Ben must not be marked as paid,
  // or the next claim would fail.
  EXPECT_EQ(claim("ann", {"ben", "eve"}), 470);
  EXPECT_EQ(claim("ann", {"ben"}), 200);
  EXPECT_EQ(claim("ann", {"ben"}), 471);
  Json invited = Ask("ann", "users/get_invited_users?userId=ann").json["invitedUsers"];
  ASSERT_EQ(invited.size(), 1U);
  EXPECT_EQ(invited[0]["claimed"], 1);
}

TEST_F(Backend, EachFriendWhoReachesTheLevelIsPaidForHoweverManyStrangersFollow) {
  constexpr int strangers = 200, friends = 205;  // a list has room for 200
  // Everybody below follows with ann's code, which is how strangers and friends come to compete
  // for places in the same list.
  const Json code = User("ann")["referral"]["referralCode"];
  const auto follow = [&](const std::string& name, int level) {
    User(name);
    Ask(name, "users/submit_invitation", Json{{"userId", name}, {"referralCode", code}}.dump());
    Ask(name, "users/save_user_level", "userId=" + name + "&level=" + std::to_string(level));
  };
  // The strangers stay at level 1 and are enough to fill the list. A list by order of arrival
  // would have no room for the friends.
  for (int i = 0; i < strangers; i++) follow("stranger" + std::to_string(i), 1);
  // The friends reach levels 4, 5 and 6 in turn, so those above the required level are covered as
  // well.
  for (int i = 0; i < friends; i++) follow("friend" + std::to_string(i), 4 + i % 3);

  std::set<std::string> paid;
  // One list cannot hold all 205 friends. Those who are paid have to make room, so that the others
  // appear on a later visit.
  for (int visit = 0; visit < 3; visit++) {
    const Json list = Ask("ann", "users/get_invited_users?userId=ann").json["invitedUsers"];
    for (const Json& invited : list) {
      if (invited["level"] < 4 || invited["claimed"] == 1) continue;
      const Json claim{{"targetUserId", Json::array({invited["userId"]})}};
      EXPECT_EQ(Ask("ann", "users/invitation_claimed", claim.dump()).code, 200);
      EXPECT_EQ(Ask("ann", "users/invitation_claimed", claim.dump()).code, 471);
      paid.insert(invited["userId"]);
    }
  }
  EXPECT_EQ(paid.size(), static_cast<size_t>(friends));
}

TEST_F(Backend, ANewConfigurationNeedsNoRestart) {
  Save("ann", "ann", 70);
  const auto config = ReadConfigDocument();
  config->Chests = config->Chests.Empty();
  // The backend takes the new content while it is running. It has no chests now, and the player
  // saved before the change keeps her 70 coins.
  core->Use(std::make_shared<BackendContent>(*config, Resources::Packaged()));
  EXPECT_EQ(Ask("ann", "data/getConfigData").json["chests"], Json::array());
  EXPECT_EQ(Ask("ann", "data/get_chests").json, Json::array());
  EXPECT_EQ(User("ann")["coins"], 70);
}

TEST_F(Backend, AClockThatWasAheadTakesNoGift) {
  User("ann");
  now += 400 * Day;
  Ask("ann", "users/claimDailyGift", "giftId=g&userId=ann");
  // The name is new, so the first phrase, "open sesame0", creates the login. The other six are
  // wrong guesses, more than the five that block a name.
  for (int i = 0; i < 7; i++) TrySignIn("ann", "ann", "open sesame" + std::to_string(i));
  now -= 400 * Day;
  // The claim now lies 400 days in the future. If it counted, ann would wait more than a year for
  // her next gift.
  EXPECT_EQ(User("ann")["dailyGiftRemainingTime"], 0);
  // The block from those wrong guesses also lies in the future and must not hold. Otherwise this
  // right phrase would get 429.
  EXPECT_EQ(TrySignIn("ann", "ann", "open sesame0").code, 200);
}

TEST_F(Backend, GarbageIsRefusedAndChangesNothing) {
  const Json before = User("ann");
  // This is valid JSON for a save, but with 300 members that mean nothing to the backend.
  std::string wide = R"({"_id":"ann")";
  for (int i = 0; i < 300; i++) wide += ",\"m" + std::to_string(i) + "\":0";
  // Among the cases are nesting 100,000 deep, a byte order mark before the JSON, a name that is
  // blank once decoded and a byte that is not valid UTF-8. The 300,000 blanks are refused for
  // their size, before their content matters.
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
  // Each of these is well formed, so a single changed character often gets past the first checks
  // and into the code behind them.
  const std::pair<std::string, std::string> sound[] = {
      {"users/get_user?userId=ann&userPublicId=public-ann&sessionId=a-1", ""},
      {"users/save_user_data",
       R"({"_id":"ann","name":"Änn","level":3,"keyDatas":[{"id":"k"}],"userAnalyticsData":{"finishedGameModes":{"Quick":1}}})"},
      {"users/setLastUncompleteRoomId", "userId=ann&lastUncompleteRoomId=%C3%84%F0%9F%8E%B2"},
      {"users/invitation_claimed", R"({"targetUserId":["ben"]})"},
      {"users/send_gift", R"({"sender":"ann","receiver":"ben"})"},
      {"data/getLocalizationData?langs=XX,YY", ""},
  };
  // The fixed seed gives the same requests on each run, so a failure can be repeated.
  std::mt19937 random(1);
  for (int i = 0; i < 1500; i++) {
    // The pair is copied, so each round damages a sound request by one character and changes do
    // not pile up. The body is the target if there is one, otherwise the address.
    auto [path, body] = sound[i % std::size(sound)];
    std::string& text = body.empty() ? path : body;
    // Half of the characters come from the text itself, which puts quotes, brackets and separators
    // in the wrong places. The others can be any byte.
    const char character = random() % 2 ? text[random() % text.size()] : static_cast<char>(random());
    text[random() % text.size()] = character;
    ASSERT_NE(Ask("ann", path, body).code, 500) << path << " " << body;
  }
}

// On a slow connection, the uncompressed configuration would take twenty times longer than the game waits for it.
TEST_F(Backend, LongAnswersComeCompressedToWhoeverTakesThat) {
  // The 500 rooms make ann's answer long enough to compress. Ben has none, so his stays short.
  Ask("ann", "users/save_user_data", Json{{"_id", "ann"}, {"unlockedRooms", std::vector<std::string>(500, "a city")}}.dump());
  for (const char* path : {"data/getConfigData", "data/getLocalizationData?langs=EN,XX,AR",
                           "data/getLocalizationData?langs=", "users/get_user?userId=ann", "users/get_user?userId=ben"}) {
    const std::string device = std::string(path).ends_with("ben") ? "ben" : "ann";
    HttpRequest request{.url = std::string("/api/") + path, .headers = {{"ludo-device", Secrets::Hash(device)}}};
    const std::string plain = core->Handle(request).body;
    request.headers.emplace_back("Accept-Encoding", "deflate, gzip");
    const HttpResponse packed = core->Handle(request);
    // An answer may come uncompressed even to a client that takes gzip, but just if it is shorter
    // than 1024 bytes.
    if (packed.Header("Content-Encoding").empty()) {
      EXPECT_EQ(packed.body, plain);
      EXPECT_LT(plain.size(), 1024U);
      continue;
    }
    EXPECT_LT(packed.body.size(), 40'000U);
    const std::vector<uint8_t> bytes(packed.body.begin(), packed.body.end());
    // Unpacking has to give exactly the plain answer. The limit of 10 << 20 bytes is 10 MiB.
    EXPECT_EQ(DecompressGzip(bytes, 10 << 20), plain) << path;
  }
}

TEST_F(Backend, PublishesPicturesAndNothingElseOfItsFolder) {
  Open(scratch.path);
  ReplaceFile(scratch.path / "pictures/a b.png", "picture");
  // This file exists outside the folder of pictures, so a 404 for it comes from its place and not
  // from its absence.
  ReplaceFile(scratch.path / "private.png", "private");
  // The name is decoded, so %20 finds the file with a blank, and the query after it plays no part
  // in the search.
  const HttpResponse picture = core->Handle({.url = "/pictures/a%20b.png?v=2"});
  EXPECT_EQ(picture.body, "picture");
  EXPECT_EQ(picture.Header("Content-Type"), "image/png");
  // The names try to leave the folder by a parent path, by the same path encoded, by a full path
  // and by a zero byte that hides the real ending. The empty name asks for the folder itself.
  for (const std::string& name :
       std::vector<std::string>{"../private.png", "%2e%2e/private.png", scratch.path / "private.png", "../backend.db%00.png", ""})
    EXPECT_EQ(core->Handle({.url = "/pictures/" + name}).code, 404) << name;
}
}  // namespace
}  // namespace ludo
