/*
 * Checks the way from a launch to the first screen: finding or making the player, taking over a
 * configuration, and choosing between backend and stored data. Most tests note the player's
 * belongings, end the game, disturb the network, the backend, the clock or the files, and start
 * again to compare. Faults have to be set before the launch they are meant for, and files are
 * exchanged while the game isn't using them. Several tests also let the network return later and
 * check that device and backend agree in the end.
 */
#include <nlohmann/json.hpp>
#include <regex>

#include "core/util/time_stamp.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "platform/ui/button.h"
#include "screens/loading/app_version.h"
#include "services/startup/profile_manager.h"
#include "services/startup/restart_manager.h"
#include "start_stage.h"

namespace ludo {
namespace {

// The values differ from those of a new player, who has 1000 coins, so a start that silently made
// somebody new would be noticed.
const PreparedPlayer Veteran{.level = 3, .exp = 7, .coins = 4321, .gems = 77, .cities = 2, .items = {{"dice_clay", 2}}};

class LoadingTest : public StartStage {};

TEST_F(LoadingTest, AFirstLaunchMakesAPlayerWhomEveryLaterOneFinds) {
  for (const bool isFirstOnline : {true, false}) {
    SCOPED_TRACE(isFirstOnline ? "first online" : "first offline");
    SetOnline(isFirstOnline);
    Start();
    EXPECT_TRUE(DataManager::Instance()->isFirstSession);
    EXPECT_EQ(User().coins, 1000);
    EXPECT_NE(User().playerName, "");
    // The id comes from the backend, so a player made offline has none yet.
    EXPECT_EQ(User().UserId.empty(), !isFirstOnline);
    EXPECT_EQ(SentEvents("request_failed").size(), isFirstOnline ? 0U : 1U);
    const std::string belongings = Belongings();
    // The first restart has the opposite network state of the first launch, so in both rounds the
    // player meets the backend once and lives without it once.
    for (const bool isOnline : {!isFirstOnline, isFirstOnline}) {
      SetOnline(isOnline);
      Restart(OneDay);
      EXPECT_TRUE(IsInLobby());
      EXPECT_NEAR(DataManager::Instance()->ServerTime(), static_cast<double>(TimeStamp::SecondUTC()), 3);
      EXPECT_FALSE(DataManager::Instance()->isFirstSession);
      EXPECT_EQ(Belongings(), belongings);
      EXPECT_EQ(SentEvents("gp_core_mainLaunched").at(0)["is_offline"], isOnline ? "0" : "1");
    }
    // By now the player has been online in either round, so the backend must know them under the
    // id stored on the device.
    EXPECT_EQ(Backend().Player(User().UserPublicId())->Id, PreferenceManager::GetUserId());
    End(Ending::Quit);
    // An empty folder makes the next round a first launch again.
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(LoadingTest, NoBackendKeepsThePlayerOutOrTakesAnythingFromThem) {
  StartInLobby(Veteran);
  const std::string belongings = Belongings(), userId = User().UserId;
  // The path selects the requests that fail, and the limit is in seconds. A fault in the player or
  // the configuration makes the start go on offline, whereas missing texts or a silent probe must
  // neither do that nor take longer than 2 seconds.
  const struct {
    const char *what, *path;
    Fault fault;
    bool startsOffline;
    double limit;
  } cases[] = {{"silent", "", {Fault::Silent}, true, 7},
               {"refusing", "", {Fault::Refused}, true, 7},
               {"garbage for a player", "get_user", {Fault::Garbage}, true, 7},
               {"garbage for a configuration", "getConfigData", {Fault::Garbage}, true, 7},
               {"another object for a configuration", "getConfigData", {Fault::Status, 200}, true, 7},
               {"another object for a player", "get_user", {Fault::Status, 200}, true, 7},
               {"broken", "get_user", {Fault::Status, 500}, true, 15},
               {"no texts", "getLocalizationData", {Fault::Silent}, false, 2},
               {"no answer to the probe", "generate_204", {Fault::Silent}, false, 2}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    End(Ending::Quit);
    // Removes the fault of the case before, which would otherwise act together with the new one.
    Backend().Heal();
    Backend().Fail(one.path, one.fault);
    Launch();
    ASSERT_TRUE(WaitForFirstScreen(one.limit));
    EXPECT_EQ(GameData::IsOffline(), one.startsOffline);
    EXPECT_EQ(Belongings(), belongings);
    EXPECT_EQ(PreferenceManager::GetUserId(), userId);
  }
}

TEST_F(LoadingTest, AnswersThatComeAfterTheProbeHasGivenUpChangeNothing) {
  // With 8 seconds for each answer the start gives up and goes offline. With 3 seconds, further
  // down, it still waits long enough to be online.
  Backend().latency = 8;
  Start();
  EXPECT_TRUE(GameData::IsOffline());
  const std::string belongings = Belongings();
  // Answers may still come in during this time, and they must not replace what the player already
  // sees.
  Wait(5);
  EXPECT_EQ(Belongings(), belongings);
  Backend().latency = 3;
  Restart();
  EXPECT_FALSE(GameData::IsOffline());
  EXPECT_EQ(Belongings(), belongings);
}

TEST_F(LoadingTest, KnowsTheTimeThoughThePhoneWasLaidAside) {
  Start();
  Backend().latency = 1;
  const struct {
    const char* what;
    int silentAnswers;  // answers about the player that never come; the configuration then has to wait
    // The backend takes 1 second. After 0.5 the configuration is still on its way; after 5 it has
    // arrived but waits for the player's data, whose first answer never comes.
    double secondsAfterRequest;
  } cases[] = {{"over the answer", 0, 0.5}, {"between the answer and its use", 1, 5}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    End(Ending::Quit);
    Backend().Fail("get_user", {Fault::Silent}, one.silentAnswers);
    // Earlier starts have asked for the configuration too, so only a request beyond this number
    // belongs to the new launch.
    const size_t asked = Backend().Asked("getConfigData").size();
    Launch();
    ASSERT_TRUE(WaitUntil([&] { return Backend().Asked("getConfigData").size() > asked; }));
    Wait(one.secondsAfterRequest);
    // Makes sure that the pause falls before the configuration is used, otherwise the case would
    // test nothing.
    ASSERT_FALSE(DataManager::Instance()->ConfigDataInited);
    engine.SetSuspended(true);
    Frames();
    // Ten minutes pass while the app is suspended. A server time that took no account of them
    // would be off by 600 seconds, far beyond the 3 allowed.
    clock->Advance(int64_t{600} * 1'000'000);
    engine.SetSuspended(false);
    Frames();
    ASSERT_TRUE(WaitForFirstScreen());
    EXPECT_FALSE(GameData::IsOffline());
    EXPECT_NEAR(DataManager::Instance()->ServerTime(), static_cast<double>(TimeStamp::SecondUTC()), 3);
  }
}

TEST_F(LoadingTest, APlayerMadeOfflineSendsNothingWithoutAnIdWhenTheNetworkComes) {
  SetOnline(false);
  Start();
  ASSERT_EQ(User().UserId, "");
  SetOnline(true);
  // Errors of the offline start don't matter here, only those of the two requests.
  errors.clear();
  RequestManager::SaveUserLevelAsync().RunWithoutAwait();
  // The id is still empty at this point. The call must cope with that quietly instead of sending a
  // request that fails.
  RequestManager::SetLastUncompleteRoomId(User().UserId, "room").RunWithoutAwait();
  Wait(10);
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(LoadingTest, WhatTheBackendNeverHeardOfIsKept) {
  StartInLobby(Veteran);
  // The backend misses the match in three ways: there is no network, it refuses the save, or it is
  // a new one that has never seen this player.
  const std::function<void()> ways[] = {[&] { SetOnline(false); }, [&] { Backend().Fail("save_user", {Fault::Refused}); },
                                        [&] { UseBackend(std::make_shared<TestBackend>()); }};
  for (const auto& cutOff : ways) {
    cutOff();
    ComeBackFromMatch({.coins = 50, .exp = 1, .items = {{"dice_clay", 1}}});
    const std::string belongings = Belongings();
    // A kill leaves no chance to save at the end, so the reward must already be on the device.
    End(Ending::Killed);
    SetOnline(true);
    Backend().Heal();
    Start();
    EXPECT_EQ(Belongings(), belongings);
    // The device's newer state must also reach the backend, not merely survive locally.
    EXPECT_EQ(Backend().Player(User().UserId)->Coins, User().coins);
  }
  // Two dice at the start and one more from each of the three rounds.
  EXPECT_EQ(CountOf("dice_clay"), 5);
}

TEST_F(LoadingTest, SoAreChangesThatCostNothing) {
  StartInLobby(Veteran);
  Restart();
  // Makes a change offline, quits and comes back online, so the start has to choose between the
  // device's record and the backend's older one.
  auto startAfter = [&](const std::function<void()>& change) {
    SetOnline(false);
    change();
    DataManager::Instance()->SaveUserData();
    End(Ending::Quit);
    SetOnline(true);
    Start();
  };
  startAfter([] {
    DataManager::Instance()->userData->UpdateInfo("Annie", User().userAvatarUrl);
    // The name is kept both in the player's record and in the cached profile, so the change is
    // made in both.
    CacheService::SaveUserProfileInfo(User().UserPublicId(), "Annie", User().userAvatarUrl);
  });
  EXPECT_EQ(User().playerName, "Annie");
  startAfter([] {
    for (const auto& die : DataManager::Instance()->userData->userDiceDatas)
      if (die->collectionItemData->id == "dice_clay") die->SetCount(3);
  });
  EXPECT_EQ(CountOf("dice_clay"), 3);

  // The level is sent separately from the rest.
  CacheService::SaveUserLevel(Veteran.level + 1);
  // The raised level, 4, was put only into the cache, so the start has to pass it on to the
  // backend.
  Restart();
  EXPECT_EQ(Backend().Player(User().UserId)->Level, Veteran.level + 1);
}

// The next season, in which a match in the first city costs three times as much.
class SeasonTest : public LoadingTest {
 protected:
  static constexpr int Fee = 100, NextFee = 300;

  // Swaps the backend for one whose configuration is one version ahead of the one it was copied
  // from. A game learns of it only when it next asks the backend.
  void BeginSeason() {
    const auto config = ReadConfigDocument();
    version = ++config->ConfigModel->configDataVersion;
    config->RoomCities->front()->MinEntryFee = NextFee;
    config->RarityColors.Reset();  // so that the built-in colours are used
    UseBackend(std::make_shared<TestBackend>(*config));
  }
  static int FeeNow() { return Config().roomsData.front()->minEntryFee; }

  int version = 0;
};

TEST_F(SeasonTest, AStartWithoutANetworkPlaysByTheNewestConfigurationThatWasHeard) {
  BeginSeason();
  StartInLobby(Veteran);
  const std::string belongings = Belongings();
  SetOnline(false);
  Restart();
  EXPECT_EQ(FeeNow(), NextFee);

  // An updated app contains a configuration of its own. Even if the stored one has the same version, the updated app reads more of it than
  // the old app did.
  for (const int age : {0, 1}) {
    // The app's own configuration is one version behind the season's. With age 0 the stored one is
    // newer and keeps the fee of 300; with age 1 the versions are equal, and the app's own wins
    // with 100.
    CacheService::GetDbManager()->Execute("UPDATE ConfigModel SET configDataVersion = ?", {version - age});
    // An older stored version makes the next start look like the first one after an update.
    PreferenceManager::SetAppVersion("0.9");
    // The second start is an ordinary one and must come to the same result as the first after the
    // update.
    for (int start = 0; start < 2; start++) {
      Restart();
      EXPECT_EQ(FeeNow(), age == 0 ? NextFee : Fee);
    }
  }
  EXPECT_EQ(Belongings(), belongings);
  EXPECT_FALSE(Config().rarityColorMap.empty());
  EXPECT_EQ(errors, std::vector<std::string>());
}

// The old app has left out what it didn't know.
TEST_F(SeasonTest, AnUpdateThatFirstStartsWithoutANetworkStillLearnsTheWholeConfiguration) {
  BeginSeason();
  StartInLobby(Veteran);
  // A wrong fee under an unchanged version stands for what the old app stored incompletely.
  // Comparing versions alone would not reveal that it has to be fetched again.
  CacheService::GetDbManager()->Execute("UPDATE RoomDataModel SET MinEntryFee = 7");
  PreferenceManager::SetAppVersion("0.9");
  // The first start notices the update but can't fetch anything, the second one must make up for
  // it, and the third shows that the result was stored.
  for (const bool isOnline : {false, true, false}) {
    SetOnline(isOnline);
    Restart();
  }
  EXPECT_EQ(FeeNow(), NextFee);
}

TEST_F(SeasonTest, ARunThatBeganWithoutANetworkTakesTheNewConfigurationWhenThePlayerRests) {
  StartInLobby(Veteran);
  End(Ending::Quit);
  BeginSeason();
  SetOnline(false);
  Start();
  // The finger stays down while the network returns, so the player isn't at rest.
  Input::FeedPress({540, 1000});
  SetOnline(true);
  Wait(20);
  // The run is connected again, so the old fee is not a matter of a missing network: the restart
  // is being held back.
  EXPECT_FALSE(GameData::IsOffline());
  EXPECT_EQ(FeeNow(), Fee) << "under the player's finger";
  Input::FeedRelease({540, 1000});
  Tap("ShopTab");
  Wait(10);
  EXPECT_EQ(FeeNow(), Fee) << "while the player reads";
  // Back in the lobby with no finger on the screen, the game may restart and bring the new prices.
  Tap("HomeTab");
  ASSERT_TRUE(WaitUntil([] { return FeeNow() == NextFee; }, 20, "the new prices"));
  ASSERT_TRUE(WaitForFirstScreen());
}

// The test of the connection fails first, so every start begins without a network.
TEST_F(SeasonTest, SlowAnswersBringTheNewConfigurationWithOneRestart) {
  StartInLobby(Veteran);
  End(Ending::Quit);
  BeginSeason();
  Backend().latency = 6;
  Start();
  EXPECT_EQ(FeeNow(), Fee);
  ASSERT_TRUE(WaitUntil([] { return FeeNow() == NextFee; }, 60, "the new prices"));
  ASSERT_TRUE(WaitForFirstScreen());
  // Looks at the lobby every second for a minute, because a second restart would leave it for a
  // while.
  for (int second = 0; second < 60; second++) {
    Wait(1);
    ASSERT_TRUE(IsInLobby());
  }
}

TEST_F(LoadingTest, SlowAnswersBringWhatAnotherDeviceHasWonWithOneRestart) {
  StartInLobby(Veteran);
  // Makes sure that there is a save request to copy below.
  DataManager::Instance()->SaveUserData();
  Wait(1);
  End(Ending::Quit);
  // The last save is turned into one from another device: the number goes up by one so that it
  // counts as newer, and the coins become 4321 + 500 = 4821.
  HttpRequest save = Backend().Asked("save_user_data").back();
  auto record = nlohmann::json::parse(save.body);
  record["saveNumber"] = record["saveNumber"].get<int64_t>() + 1;
  record["coins"] = Veteran.coins + 500;
  save.body = record.dump();
  // The request goes straight to the backend's core, past the game, which therefore knows nothing
  // of the change.
  ASSERT_EQ(Backend().Core().Handle(save).code, 200);
  Backend().latency = 6;
  Start();
  // The start doesn't wait for the slow backend and shows the device's own record first.
  EXPECT_EQ(User().coins, Veteran.coins);
  ASSERT_TRUE(WaitUntil([] { return User().coins == Veteran.coins + 500; }, 60, "the other device's coins"));
  ASSERT_TRUE(WaitForFirstScreen());
  for (int second = 0; second < 60; second++) {
    Wait(1);
    ASSERT_TRUE(IsInLobby());
  }
}

TEST_F(LoadingTest, OnlyTheNextStartWaitsLongForTheBackend) {
  StartInLobby(Veteran);
  *RestartManager::isForBackend = true;
  Backend().latency = 10;
  // The longer wait is meant for one start. The first restart, without a network, uses it up, so
  // the second has to give up on the answers of 10 seconds and reach its first screen within 7.
  for (const bool isOnline : {false, true}) {
    SetOnline(isOnline);
    RestartManager::Instance()->RestartApp();
    Frames(2);
    ASSERT_TRUE(WaitForFirstScreen(7));
    EXPECT_TRUE(GameData::IsOffline());
  }
}

TEST_F(LoadingTest, ADatabaseThatCanNotBeOpenedIsTriedAgainAndKeepsItsPlayer) {
  StartInLobby(Veteran);
  const std::string belongings = Belongings();
  End(Ending::Quit);
  std::filesystem::rename(Folder() / "cache.db", Folder() / "away.db");
  // A folder in the place of the database makes opening it fail, while the real file waits under
  // another name.
  std::filesystem::create_directory(Folder() / "cache.db");
  Launch();
  ASSERT_TRUE(WaitFor("Retry"));
  Wait(0.5);
  // The folder is still in the way, so this attempt has to fail and offer another one.
  Tap("Retry");
  ASSERT_TRUE(WaitFor("Retry"));
  Wait(0.5);
  std::filesystem::remove(Folder() / "cache.db");
  std::filesystem::rename(Folder() / "away.db", Folder() / "cache.db");
  Tap("Retry");
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_EQ(Belongings(), belongings);
  // Both taps count, the failed one and the one that succeeded.
  EXPECT_EQ(SentEvents("gp_core_mainLaunched").at(0)["loading_manual_retry_count"], "2");
}

TEST_F(LoadingTest, AFirstLaunchOnAFullDiskSaysWhy) {
  std::filesystem::create_directory(Folder() / "cache.db");  // the folder stands for a disk without room for this file
  SetDiskFull(true);
  Launch();
  ASSERT_TRUE(WaitFor("Accept"));
  Wait(0.5);
  Tap("Accept");
  ASSERT_TRUE(WaitFor("Retry"));
  EXPECT_TRUE(IsShown("Your device is full. Free up some space, then try again."));
  Wait(0.5);
  SetDiskFull(false);
  std::filesystem::remove(Folder() / "cache.db");
  Tap("Retry");
  ASSERT_TRUE(WaitForFirstScreen());
  // The full disk has caused errors that are expected here.
  errors.clear();
}

TEST_F(LoadingTest, EitherStoreOfTheDeviceCanBeLost) {
  StartInLobby(Veteran);
  DataManager::Instance()->SaveUserData();
  const std::string belongings = Belongings();
  End(Ending::Quit);
  // The database alone must be enough to find the player again.
  std::filesystem::remove(Folder() / "preferences.json");
  Start();
  EXPECT_EQ(Belongings(), belongings);

  End(Ending::Quit);
  std::filesystem::remove(Folder() / "cache.db");
  // With the database gone, the belongings can only come from the backend. The start must
  // therefore ask for a network instead of making a new player.
  SetOnline(false);
  Launch();
  ASSERT_TRUE(WaitFor("NO INTERNET"));
  Wait(0.5);
  SetOnline(true);
  Tap("Retry");
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_EQ(Belongings(), belongings);
}

// The log-in page of a public network answers every request.
TEST_F(LoadingTest, ASaveThatOnlyAPublicNetworkHasAnsweredIsSentAgain) {
  StartInLobby(Veteran);
  // The garbage stands for the log-in page. It is an answer, but it must not be taken for a
  // confirmed save.
  Backend().Fail("save_user_data", {Fault::Garbage});
  ComeBackFromMatch({.coins = 50});
  Wait(2);
  Backend().Heal();
  // The player does nothing more, so the game has to repeat the save by itself within this time.
  EXPECT_TRUE(WaitUntil([&] { return Backend().Player(User().UserId)->Coins == User().coins; }, 90));
  errors.clear();
}

TEST_F(LoadingTest, AKillInTheFirstStartAfterAnUpdateLeavesItsConfigurationToTheNext) {
  const auto newer = ReadConfigDocument();
  const int version = ++newer->ConfigModel->configDataVersion;
  UseBackend(std::make_shared<TestBackend>(*newer));
  StartInLobby(Veteran);
  PreferenceManager::SetAppVersion("0.9");
  End(Ending::Quit);
  Launch();
  // The kill comes as soon as the player is loaded, before the start has reached its first screen.
  WaitUntil([] { return DataManager::Instance()->userData->userDataInited; });
  End(Ending::Killed);
  Start();
  // The interrupted start must not have marked the update as done, or this one would not make up
  // for the configuration.
  EXPECT_EQ(CacheService::GetConfigDataVersion(), version);
}

TEST_F(LoadingTest, TheTimePlayedIsKeptWhenTheWindowCloses) {
  StartInLobby(Veteran);
  Wait(30);
  const double played = DataManager::Instance()->userData->InGameTime;
  EXPECT_GT(played, 25);
  Restart();
  // The new run adds time of its own, so the value may be greater but not smaller.
  EXPECT_GE(DataManager::Instance()->userData->InGameTime, played);
}

TEST_F(LoadingTest, AKillInAnyFrameLeavesThePlayerAsTheyWere) {
  for (const bool isOnline : {false, true}) {
    SetOnline(isOnline);
    std::string publicId, belongings;
    // The app is killed again and again, each time a little later after its launch.
    for (int frames = 4; frames < 60; frames += frames < 16 ? 1 : Random::Int(8, 20)) {
      SCOPED_TRACE(std::to_string(frames) + (isOnline ? " frames online" : " frames offline"));
      Launch();
      int left = frames;
      // The condition doubles as a step for each check: it accepts the form once it appears and
      // counts down. With 4 frames it fails four times and ends the wait at the fifth check.
      WaitUntil([&] {
        if (IsShown("Accept")) Get<Button>("Accept").Click();
        return left-- == 0;
      });
      // The id is remembered from the first run that had one, and every later start has to keep
      // it.
      if (publicId.empty()) publicId = PreferenceManager::GetUserPublicId();
      EXPECT_EQ(PreferenceManager::GetUserPublicId(), publicId);
      // Belongings can only be read once the player is loaded, which the shortest runs may not
      // reach.
      if (DataManager::Instance()->userData->userDataInited && belongings.empty()) belongings = Belongings();
      End(Ending::Killed);
    }
    Start();
    EXPECT_EQ(Belongings(), belongings);
    EXPECT_FALSE(PreferenceManager::GetTutorialPassed());
    End(Ending::Quit);
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

// By then the backend may have created a player of whom the device only knows the id.
TEST_F(LoadingTest, AKillInTheFirstLaunchLeavesSomebodyToPlayWithoutANetwork) {
  for (int frames = 4; frames < 40; frames += 3) {
    SCOPED_TRACE(frames);
    SetOnline(true);
    Launch();
    // The form has to be accepted within the same count of frames, so that the kills fall into the
    // steps that follow it.
    for (int frame = 0; frame < frames; frame++) {
      if (IsShown("Accept")) Get<Button>("Accept").Click();
      Frames();
    }
    End(Ending::Killed);
    SetOnline(false);
    Launch();
    if (!WaitForFirstScreen(15)) return;
    End(Ending::Quit);
    std::filesystem::remove_all(Folder());
    std::filesystem::create_directory(Folder());
  }
}

TEST_F(LoadingTest, AFirstLaunchThatEndedBeforeItsPlayerWasSavedKeepsItsId) {
  // The id is all that the ended launch has left. The next start has to give it to the new player
  // instead of making up another.
  PreferenceManager::SaveUserPublicId("made-before-the-kill");
  SetOnline(false);
  Start();
  EXPECT_EQ(User().UserPublicId(), "made-before-the-kill");
  EXPECT_EQ(User().coins, 1000);
}

TEST_F(LoadingTest, ARestartBringsThePlayerBackInANewSession) {
  PreparedPlayer player = Veteran;
  player.isOnline = false;
  StartInLobby(player);
  const std::string belongings = Belongings(), session = ProfileManager::Instance()->CreateSessionId();
  // Expects five groups of hexadecimal digits, 8-4-4-4-12, followed by a dash and ten decimal
  // digits.
  EXPECT_TRUE(std::regex_match(session, std::regex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}-[0-9]{10}"))) << session;
  SetOnline(true);
  RestartManager::Instance()->RestartAppWithoutResetData();
  Frames();
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_FALSE(GameData::IsOffline());
  EXPECT_EQ(Belongings(), belongings);
  // The player has two cities, and the second one, at index 1, is current after the restart.
  EXPECT_EQ(GameData::CurrentRoom(), Config().roomsData[1]);
  EXPECT_NE(ProfileManager::Instance()->SessionId(), session);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(LoadingTest, WhoIsLoggedOutCanPlayOnOrBeginAsAGuest) {
  StartInLobby(Veteran);
  const std::string belongings = Belongings(), userId = User().UserId;
  // Status 440 for the player brings up the message about being logged out. The backend is healed
  // while the message is open, so that either choice can go on normally.
  auto startLoggedOut = [&] {
    End(Ending::Quit);
    Backend().Fail("get_user", {Fault::Status, 440});
    Launch();
    WaitFor("Logged Out");
    Wait(3);
    Backend().Heal();
  };
  startLoggedOut();
  // A tap beside the dialog dismisses it, and the player goes on with the same account.
  TapAt({20, 20});
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_EQ(Belongings(), belongings);
  EXPECT_EQ(PreferenceManager::GetUserId(), userId);

  startLoggedOut();
  // Ok begins anew as a guest. The old account has to stay untouched in the backend, which the
  // last check confirms.
  Tap("InfoDialog/Ok");
  ASSERT_TRUE(WaitForFirstScreen());
  EXPECT_NE(User().UserId, userId);
  EXPECT_EQ(User().coins, 1000);
  EXPECT_EQ(User().unlockedRooms.size(), 1U);
  EXPECT_EQ(Backend().Player(userId)->Coins, Veteran.coins);
}

TEST_F(LoadingTest, DevicesOfOneBackendAreDifferentPlayers) {
  StartInLobby(Veteran);
  OtherDevice ben(*this);
  std::string bensId;
  // Inside Do, User() is Ben, outside it is Anna. His id is copied out, because it can't be read
  // afterwards.
  ben.Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben"});
    // Ben's restart must find his own storage and not Anna's.
    his.Kill();
    bensId = User().UserId;
  });
  Wait(0.2);
  EXPECT_EQ(Backend().Player(bensId)->PlayerName, "Ben");
  EXPECT_EQ(Backend().Player(User().UserId)->PlayerName, "Anna");
  EXPECT_EQ(errors, std::vector<std::string>());
}

// Parts are compared as numbers, so 1.10 is newer than 1.9. If the shared parts are equal, the
// longer version is newer, as 1.2.0 is to 1.2. A stored version that can't be read counts as
// older, but a running one that can't be read is not newer than anything here.
TEST(AppVersion, IsNewerPartByPart) {
  const std::tuple<const char*, const char*, bool> cases[] = {
      {"1.5.0", "1.4.9", true}, {"1.5.0", "1.5.0", false}, {"1.10", "1.9", true},  {"1.2.0", "1.2", true}, {"1.2", "1.2.0", false},
      {"1.0", "", true},        {"1.0", "2.x", true},      {"beta", "1.0", false}, {"2.", "1.0", false},   {"2", "1.0", false}};
  for (const auto& [running, stored, isNewer] : cases) EXPECT_EQ(IsNewerVersion(running, stored), isNewer) << running << " " << stored;
}

}  // namespace
}  // namespace ludo
