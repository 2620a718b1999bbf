/*
 * Calls RequestManager as the game does and checks what goes out, what comes back and how failures
 * are told. Most tests use a TestBackend, which records requests and can be given faults with Fail
 * until Heal removes them. Await runs frames until a task is done, since answers arrive only while
 * frames run. A failed task throws there, so a test can tell a failure from an answer with an
 * unwelcome status. The last test instead goes from the embedded backend to a real HTTP server,
 * with one data folder for several lives of the app.
 */
#include "net/backend/request_manager.h"
#include "data/models/user_models.h"

#include <gtest/gtest.h>

#include "app/online.h"
#include "core/localisation/localize.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/social_models.h"
#include "data/records/user_data.h"
#include "loopback_server.h"
#include "net/backend/device_secret.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/device/device.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"
#include "services/startup/profile_manager.h"
#include "support/temporary_folder.h"
#include "support/test_backend.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

class BackendClient : protected TemporaryFolder, public AppTest {
 protected:
  BackendClient() { backend->Connect(); }

  template <class T>
  T Await(const Task<T>& task) {
    // An answer inside the call would hide mistakes in callers that don't expect to wait, so each
    // task must still be open when it is returned.
    EXPECT_FALSE(task.IsCompleted()) << "answered inside the call";
    for (int i = 0; i < 20'000 && !task.IsCompleted(); i++) Frames();
    return task.Result();
  }
  std::shared_ptr<UserDataModel> Fetch(const std::string& id = "") { return Await(RequestManager::GetUserDataAsync(id, "", true)); }
  // Unlike NewLife alone, this uses the same folder each time, so the device secret and the
  // embedded database stay.
  void NewLifeInFolder() {
    NewLife();
    Device::SetDataFolder(path);
  }

  const std::shared_ptr<TestBackend> backend = std::make_shared<TestBackend>();
};

TEST_F(BackendClient, RequestsHaveTheirWireFormAndTheLogHasNoSecret) {
  std::string log;
  const int listener = Log::Listen([&](LogLevel, const std::string& line) { log += line; });
  Await(RequestManager::GetUserDataAsync("ann", "P", true));
  // The failed request is recorded too. It is asked[1], which is why the checks below go on with
  // asked[2].
  backend->Fail("get_user", {Fault::Status, 500});
  EXPECT_ANY_THROW(Fetch());
  Await(RequestManager::SetLastUncompleteRoomId("ann", ""));
  Await(RequestManager::GetLocalizeDataAsync({LanguageCode::EN, LanguageCode::AR}));
  // The listener writes to the local `log`, so it must be gone before the test returns.
  Log::StopListening(listener);

  const std::string session = ProfileManager::Instance()->SessionId();
  const std::vector<HttpRequest> asked = backend->Asked("");
  const HttpHeaders personal{{"ludo-client", "1"}, {"ludo-device", DeviceSecret()}};
  EXPECT_EQ(asked[0].url, "/api/users/get_user?userPublicId=P&userId=ann&sessionId=" + session + "&version=" + Device::AppVersion());
  EXPECT_EQ(asked[0].headers, personal);
  EXPECT_EQ(asked[2].url, "/api/users/setLastUncompleteRoomId?version=" + Device::AppVersion());
  EXPECT_EQ(asked[2].body, "userId=ann&lastUncompleteRoomId=");
  // The two personal headers and one more, which the requests without a body don't have.
  EXPECT_EQ(asked[2].headers.size(), 3U);
  EXPECT_EQ(asked[3].url, "/api/data/getLocalizationData?langs=EN,AR&version=" + Device::AppVersion());
  EXPECT_EQ(asked[3].headers, personal);
  // Shows that the log did record the requests. Without this, the next two checks would also pass
  // on an empty log.
  EXPECT_NE(log.find("get_user"), log.npos);
  EXPECT_EQ(log.find(session), log.npos);
  EXPECT_EQ(log.find(DeviceSecret()), log.npos);
}

TEST_F(BackendClient, ARunThatBeganWithoutANetworkLeavesTheAccountsMatchAlone) {
  DataManager::Instance()->userData = DataManager::CreateNewData<UserData>();
  // Runs a few frames instead of awaiting the task, because often nothing may be sent. The number
  // it returns covers all calls so far.
  const auto tell = [&](const char* room) {
    const Task<> told = RequestManager::SetLastUncompleteRoomId("ann", room);
    Frames(3);
    return backend->Asked("setLastUncompleteRoomId").size();
  };
  GameData::IsOffline() = true;
  EXPECT_EQ(tell(""), 0U);
  GameData::IsOffline() = false;
  // Back online, a room that is named still isn't sent. Only the empty one after it is, which
  // brings the count to 1.
  EXPECT_EQ(tell("a match that has ended meanwhile"), 0U);
  EXPECT_EQ(tell(""), 1U);
}

TEST_F(BackendClient, ContentArrivesAsItIsPackaged) {
  const std::shared_ptr<ConfigDataModel> sent = Await(RequestManager::GetConfigDataAsync("")), packaged = ReadConfigDocument();
  // The clock counts microseconds and ServerTime seconds, hence the division. A second's
  // difference is allowed.
  EXPECT_NEAR(sent->ServerTime, static_cast<double>(clock->Utc() / 1'000'000), 1);
  // The time of the answer is the one expected difference, so it is made equal before the whole
  // documents are compared.
  packaged->ServerTime = sent->ServerTime;
  EXPECT_TRUE(WriteJson(*sent) == WriteJson(*packaged));

  EXPECT_EQ(Await(RequestManager::GetFeeMultiplierData()).size(), packaged->FeeMultipliers.size());
  EXPECT_EQ(Await(RequestManager::GetChestsAsync()).size(), packaged->Chests.size());
  EXPECT_EQ(Await(RequestManager::GetPlayerModesAsync()).size(), packaged->PlayerModes.size());
  EXPECT_EQ(Await(RequestManager::GetPlayerModeGameModeRewardsAsync()).size(), packaged->PlayerModeGameModeRewards.size());
  EXPECT_EQ(Await(RequestManager::GetGameboardRewardsDataModelAsync()).size(), packaged->GameBoardRewards.size());
  EXPECT_EQ(Await(RequestManager::GetRoomCitiesAsync()).size(), packaged->RoomCities.size());
  EXPECT_EQ(Await(RequestManager::GetRoomGroupDatasAsync()).size(), packaged->RoomGroups.size());
  EXPECT_EQ(Await(RequestManager::GetCollectionItemsAsync()).size(), packaged->CollectionItems.size());

  Localize::Connect(PreferenceManager::Store(), nullptr);
  const LocalizeRecord texts = Await(RequestManager::GetLocalizeDataAsync({LanguageCode::AR, LanguageCode::NONE}));
  // NONE was requested as well but must not appear in the answer.
  EXPECT_EQ(texts, (LocalizeRecord{{"AR", *Localize::ReadLocalizeFile(LanguageCode::AR)}}));
}

TEST_F(BackendClient, NoUselessAnswerPassesForAPlayerOrAConfiguration) {
  // A status of 200 is among the faults because success alone must not be enough: the answer also
  // has to hold a player or a configuration.
  for (Fault fault : {Fault{Fault::Garbage}, Fault{Fault::Status, 200}, Fault{Fault::Status, 440}, Fault{Fault::Status, 503}}) {
    backend->Heal();
    backend->Fail("/api/", fault);
    EXPECT_ANY_THROW(Fetch()) << fault.status;
    EXPECT_ANY_THROW(Await(RequestManager::GetConfigDataAsync(""))) << fault.status;
  }
}

TEST_F(BackendClient, ABindUnderALostSessionFailsWithoutAnErrorLine) {
  for (int status : {401, 440}) {
    backend->Heal();
    backend->Fail("account/sync", {Fault::Status, status});
    // Must return a result and not throw, so that the caller can read the status.
    const auto result = Await(RequestManager::SyncSocialAccount("a", "google", "s", "token", "id"));
    EXPECT_FALSE(result.succeed) << status;
    EXPECT_EQ(result.code, status);
    EXPECT_TRUE(errors.empty()) << status;
  }
}

TEST_F(BackendClient, OwnStatusesAreAnswersWhereTheEndpointKnowsThem) {
  // Each endpoint gets the same 470. The first four calls hand it on as a result, while
  // ClaimInvitationAsync throws, which is why the error lines are checked before it.
  backend->Fail("/api/", {Fault::Status, 470});
  EXPECT_EQ(Await(RequestManager::SendFriendGiftAsync("a", "b")).ResponseCode, 470);
  EXPECT_EQ(Await(RequestManager::ClaimedFriendGiftAsync("gift", "id")), 470);
  EXPECT_EQ(Await(RequestManager::SyncSocialAccount("a", "google", "s", "token", "id")).code, 470);
  EXPECT_FALSE(Await(RequestManager::OverrideSocialAccount("a", "b", "s", "google", "token")).succeed);
  EXPECT_TRUE(errors.empty());
  EXPECT_ANY_THROW(Await(RequestManager::ClaimInvitationAsync({"b"}, "id")));

  backend->Heal();
  // This fault is set before the general one and so applies to claimed_gift, while the other
  // endpoints get garbage. Then a search for friends gives null, but the last two calls throw.
  backend->Fail("claimed_gift", {Fault::Status, 471});
  backend->Fail("/api/", {Fault::Garbage});
  EXPECT_EQ(Await(RequestManager::ClaimedFriendGiftAsync("gift", "id")), 471);
  EXPECT_EQ(Await(RequestManager::GetSocialUserAsync("google", "a", {"s"})), nullptr);
  EXPECT_ANY_THROW(Await(RequestManager::GetReferralUsersAsync("a")));
  EXPECT_ANY_THROW(Await(RequestManager::OverrideSocialAccount("a", "b", "s", "google", "token")));
}

TEST_F(BackendClient, TheNewestSaveStaysWhateverComesAfterIt) {
  const std::shared_ptr<UserDataModel> player = Fetch();
  // Changes the one shared record for each save, so a save has to keep the values of its own
  // moment.
  auto save = [&](int number, int coins) {
    player->SaveNumber = number;
    player->Coins = coins;
    return RequestManager::SaveUserDataAsync(player);
  };
  auto coins = [&] { return backend->Player(*player->Id)->Coins; };
  Await(save(7, 700));
  Await(save(6, 600));
  // Save 6 was sent after save 7 and is ignored. An equal number is no older, so the second save 7
  // counts.
  EXPECT_EQ(coins(), 700);
  Await(save(7, 701));
  EXPECT_EQ(coins(), 701);
  EXPECT_TRUE(errors.empty());

  // Saves are sent one after the other. The saves between the first and the last one aren't needed any more.
  const size_t before = backend->Asked("save_user_data").size();
  // Only one request goes unanswered. It holds up the queue while the later saves come in.
  backend->Fail("save_user_data", {Fault::Silent}, 1);
  Task<> last;
  for (int number = 8; number < 12; number++) {
    last = save(number, number * 100);
    for (int frame = 0; frame < 3; frame++) engine.RunFrame();  // by then the save is on the disk and is sent
  }
  Await(last);
  EXPECT_EQ(coins(), 1100);
  // Sending all four saves and repeating the unanswered one would take five requests. Without the
  // saves 9 and 10 it is three.
  EXPECT_EQ(backend->Asked("save_user_data").size(), before + 3);
}

TEST_F(BackendClient, APlayerMovesFromTheEmbeddedBackendToAServer) {
  NewLifeInFolder();
  Online::UseEmbedded();
  const std::shared_ptr<UserDataModel> player = Fetch();
  player->Coins = 4321;
  Await(RequestManager::SaveUserDataAsync(player));
  using std::filesystem::perms;
  // The secret is what identifies the device to the backend, so other users of the machine must
  // not be able to read it.
  EXPECT_EQ(std::filesystem::status(path / "device_secret").permissions(), perms::owner_read | perms::owner_write);

  NewLifeInFolder();
  Online::UseEmbedded();
  EXPECT_EQ(Fetch(*player->Id)->Coins, 4321);

  NewLifeInFolder();
  // Damages the database before the backend opens it. The player must still get an answer, here a
  // new record that isn't synced.
  ReplaceFile(path / "backend" / BackendCore::DatabaseName, std::string(5000, 'x'));
  Online::UseEmbedded();
  EXPECT_FALSE(Fetch(*player->Id)->IsUserDataSynced);

  NewLifeInFolder();
  // This core has no folder and has never seen the player, so whatever it knows afterwards came
  // from the save below.
  BackendCore core({.content = TestBackend::PackagedContent(), .clock = [] { return int64_t{0}; }});
  std::mutex mutex;
  LoopbackServer server([&](const HttpRequest& request) {
    // LoopbackServer answers on several threads, and the lock lets one request at a time into the
    // core. The server is declared after the core and the mutex, so its threads end before either
    // is destroyed.
    std::scoped_lock lock(mutex);
    return core.Handle(request);
  });
  // The slash at the end checks that the address works with it too.
  Online::UseServer(server.url + "/");
  EXPECT_TRUE(Await(RequestManager::CheckInternetConnection()));
  // `player` is still the object from the first life. Saving it carries the coins and the public
  // id to the new server.
  Await(RequestManager::SaveUserDataAsync(player));
  const std::shared_ptr<UserDataModel> moved = Fetch(*player->Id);
  EXPECT_EQ(moved->Coins, 4321);
  EXPECT_EQ(moved->UserPublicId, player->UserPublicId);
  EXPECT_TRUE(errors.empty());

  NewLifeInFolder();
  Online::UseNothing();
  // Without any backend the check must still finish, with false, and not wait for an answer.
  EXPECT_FALSE(Await(RequestManager::CheckInternetConnection()));
}

}  // namespace
}  // namespace ludo
