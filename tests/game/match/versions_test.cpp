/*
 * Follows a match and its stake when the game's version changes, or when the account moves to
 * another device. A device takes on another version by initializing its network service again,
 * which lasts until its app ends, so the next start is back at the current one. Inside another
 * device's Do, helpers such as User and Room speak of that device. Coins are the main measure: a
 * stake must come back once if the match can't go on, and stay paid if it can.
 */
#include "data/models/user_models.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_settings.h"
#include "game/backend/loopback_server.h"
#include "net/rooms/network_game_service.h"
#include "online_stage.h"
#include "platform/realtime/remote_services.h"
#include "support/account_steps.h"
#include "support/tapping_player.h"

// Devices with different versions of the game meet in the rooms, or the game is updated in the middle of a match.

namespace ludo {
namespace {

namespace steps = account_steps;

class VersionsTest : public OnlineStage {
 protected:
  // Compared with the text on the screen, so it has to match to the letter, with the typographic
  // apostrophe.
  static constexpr const char* CantGoOn = "This match was started in another version of the game and can’t go on. It costs you nothing.";

  // Until its app ends, this device plays as an older or newer version, whose matches other versions can't continue.
  static void PlayAsVersion(const std::string& version) {
    // The user's public id is needed below, so the device has to be started before it can change
    // its version.
    const auto settings = LudoNetworkGameSettings::Load();
    settings->AppVersion = settings->OldestVersion = version;
    NetworkGameService::Instance()->Initialize(User().UserPublicId(), *settings);
  }
};

TEST_F(VersionsTest, AnUpdateInAMatchGivesTheStakeBackOnceWhateverDiesMeanwhile) {
  for (const char* version : {"1", "99"}) {  // the player can also go back to an older version
    SCOPED_TRACE(version);
    StartInLobby({.level = 9, .coins = 1000});
    PlayAsVersion(version);
    ASSERT_TRUE(Play({.playersCount = 4}));
    Wait(2);
    // The stake of 100 must be gone before the app dies, or the 1000 at the end would prove
    // nothing.
    ASSERT_EQ(User().coins, 900);
    End(Ending::Killed);
    int deaths = 0;
    for (bool isDead = true; isDead; deaths++) {
      // The first launch dies before its first write, the second before its second, and so on,
      // until one gets through alive. So each point between two writes is tried.
      DieBeforeWrite(deaths + 1);
      Launch();
      WaitUntil([&] { return HasDied() || IsShown(CantGoOn) || IsInLobby(); }, 30);
      // A write that comes just after the message or the lobby can still kill the app, so isDead
      // is only read after another second.
      Wait(1);
      isDead = HasDied();
      End(Ending::Killed);
    }
    // The launch that survives is counted too: a 3 stands for two deaths and one survivor.
    EXPECT_GT(deaths, 2);
    // A refund that is repeated at every start would show up here as more than 1000 coins, on the
    // device or in the backend.
    for (int start = 0; start < 2; start++) {
      Start();
      Wait(1);
      ASSERT_TRUE(IsInLobby());
      EXPECT_EQ(User().coins, 1000);
      EXPECT_EQ(Backend().Player(User().UserId)->Coins, 1000);
      End(Ending::Killed);
    }
  }
}

// Anna's tablet is told that the match costs nothing. But her phone, which still has the older version, wins it.
TEST_F(VersionsTest, AMatchThatOneDeviceCantPlayIsNotPaidTwice) {
  StartInLobby({.level = 9, .coins = 1000});
  steps::LogIn(*this, "Google", "Anna");
  // Read after the log-in, which can change the coins, and before the stake is paid.
  const int before = User().coins;
  PlayAsVersion("1");
  ASSERT_TRUE(Play({.playersCount = 4}));
  Wait(2);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitFor(CantGoOn));
    other.Wait(0.5);
    other.Tap("Ok");
    ASSERT_TRUE(other.WaitUntil(IsInLobby));
    EXPECT_EQ(User().coins, before);
  });
  // The phone's player finishes first without playing on, while the tablet has already been told
  // that the match is over for it.
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  WaitFor("Logged Out", 30);
  Wait(5);
  // If the phone's prize had been added to the refunded stake, the tablet would load more coins
  // than before at one of these starts.
  for (int start = 0; start < 2; start++)
    tablet.Do([&](GameStage& other) {
      other.Restart();
      other.Wait(2);
      EXPECT_EQ(User().coins, before);
    });
}

TEST_F(VersionsTest, FriendsReadWhoHasToUpdate) {
  StartInLobby({.level = 9});
  ben.emplace(*this);
  ben->Do([](GameStage& his) { his.StartInLobby({.name = "Ben", .level = 9}); });
  struct Case {
    const char *version, *text;
  };
  // One version below that of Ben's game and one above it, as the text depends on which side is
  // behind.
  const Case cases[] = {{"1", "Your friends have an older version of the game. Once they update it, you can play together."},
                        {"99", "This match is played by rules that your version of the game doesn’t know yet. Update the game to join."}};
  for (const Case& one : cases) {
    PlayAsVersion(one.version);
    const std::string code = OpenFriendsRoom(*this);
    ben->Do([&](GameStage& his) {
      JoinFriendsRoom(his, code);
      EXPECT_TRUE(his.WaitFor(one.text)) << one.version;
      his.Wait(0.5);
      his.Tap("Ok");
      ASSERT_TRUE(his.WaitUntil(IsInLobby));
      his.Wait(0.5);
    });
    Quit();
    ASSERT_TRUE(WaitUntil(IsInLobby));
    // Ends the borrowed version, so that the next case doesn't begin with it.
    Restart();
    Wait(1);
  }
}

TEST_F(VersionsTest, AServerOfAnotherTimeIsExplained) {
  for (const auto& [status, text] : {std::pair(426, "Your version of the game is too old to play online. Update the game to go on."),
                                     {400, "Online matches aren’t ready for your new version of the game yet. Try again later."}}) {
    // A request for /generate_204, the usual probe for a working connection, gets its normal
    // answer. All others get the status under test.
    const LoopbackServer server(
        [status = status](const HttpRequest& request) { return HttpResponse{.code = request.url == "/generate_204" ? 204 : status}; });
    // Set before the app starts, so that its first transport already comes from this server. The
    // address is copied, and the factory shares ownership of the services it uses.
    onEveryLife = [url = server.url] {
      const auto services = std::make_shared<RemoteServices>(
          [url] {
            return std::vector<RemoteServices::Region>{{"local", url}};
          },
          [] { return std::string(); });
      *makeRoomsTransport = [services] { return services->MakeRoomsTransport(); };
    };
    StartInLobby({.level = 9});
    Choose(*this);
    Tap("Start");
    const auto isTold = [&, text = text] {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the server uses the real time, not the game's clock
      return IsShown(text);
    };
    ASSERT_TRUE(WaitUntil(isTold, 60, text));
    Wait(0.5);
    Tap("Ok");
    EXPECT_TRUE(WaitUntil([] { return Scenes::ActiveName() == "MainScreen"; }));
    EXPECT_EQ(User().coins, 1000);
    // The app has to end while this round's server still exists, because the next round brings its
    // own.
    End(Ending::Quit);
  }
}

// Any client can create such a room. It must not catch all players who search for this kind of match.
TEST_F(VersionsTest, ASearchGoesOnPastARoomWhoseRulesNobodyKnows) {
  StartInLobby({.level = 9});
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9});
    Choose(his);
    his.Tap("Start");
    ASSERT_TRUE(his.WaitUntil([] { return Room() && Room()->Initialized(); }));
    // Ben's room came from a search like Anna's and would suit her, if it weren't for these ids.
    Room()->SetCustomProperties({{"GameRuleId", "nobody's"}, {"GameModeId", "nobody's"}});
  });
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  // One real player means that Anna plays in a room of her own. In Ben's room there would be two.
  EXPECT_EQ(Room()->GetRealPlayersCount(), 1);
  EXPECT_EQ(User().coins, 900);
}

TEST_F(VersionsTest, AMatchFollowsItsPlayerToAnotherDeviceThoughTheFirstIsStillInIt) {
  StartInLobby({.level = 9});
  steps::LogIn(*this, "Google", "Anna");
  const int before = User().coins;
  ASSERT_TRUE(Play({.playersCount = 4}));
  const std::string room = Room()->Name();
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 5, "the match"));
    EXPECT_EQ(Room()->Name(), room);
    // The stake stays paid: it is neither given back nor taken again on the tablet.
    EXPECT_EQ(User().coins, before - 100);
  });
  EXPECT_TRUE(WaitFor("Logged Out", 5));
  // The phone's log-out must not pull the match away from the tablet, even some seconds later.
  tablet.Do([](GameStage& other) {
    other.Wait(5);
    EXPECT_TRUE(IsStarted());
  });
}

}  // namespace
}  // namespace ludo
