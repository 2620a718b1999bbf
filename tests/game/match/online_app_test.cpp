/*
 * Runs several simulated devices through the lobby, the set-up screens and the start of online
 * matches, all against the same room service. The fixture itself is Anna's device, and code for
 * another device runs in its Do or Ask, where User(), Room() and Match() then mean that device. A
 * test lets the devices choose and start, breaks a line, a region or the service at a chosen
 * moment, and then checks who met whom, what was shown and what was paid. The last two tests first
 * measure in which frame something happens and then repeat the same run to act in that very frame.
 */
#include <deque>
#include <set>

#include "accounts/social_handle_manager.h"
#include "core/localisation/localization_service.h"
#include "core/ui/info_dialog.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_settings.h"
#include "match/board/token.h"
#include "match/controller/match_connection.h"
#include "net/rooms/network_game_service.h"
#include "online_stage.h"
#include "services/startup/restart_manager.h"

// Players find each other through the lobby and its set-up screens, or are told why they don't.

namespace ludo {
namespace {

class OnlineAppTest : public OnlineStage {};

// Of the five strangers, only Eve fits Anna's choice. Ben differs in the city, Cleo in the mode,
// Dan in the number of players and Flo in the version.
TEST_F(OnlineAppTest, StrangersMeetOnlyInTheSameCityModeAndNumber) {
  struct Stranger {
    const char *name, *city;
    MatchChoice choice;
    int versionsAhead = 0;
  };
  // Anna's room is the oldest one, and has a free seat until Eve comes. Players can meet with different stakes.
  const Stranger strangers[] = {{"Ben", "accra", {}},
                                {"Cleo", "lagos", {.gameMode = "Classic"}},
                                {"Dan", "lagos", {.playersCount = 4}},
                                {"Flo", "lagos", {}, 1},
                                {"Eve", "lagos", {.stakeSteps = 1}}};
  StartInLobby({.level = 9, .cities = 2, .city = "lagos"});
  Choose(*this);
  // A deque leaves its elements where they are when more are added at the end, so no device moves
  // in memory while the later ones are set up.
  std::deque<OtherDevice> devices;
  for (const Stranger& one : strangers)
    devices.emplace_back(*this).Do([&](GameStage& device) {
      device.StartInLobby({.name = one.name, .level = 9, .cities = 2, .city = one.city});
      // This raises the version of the stranger's own user, as the code runs in that device's Do.
      // It has to happen before the search starts.
      User().matchMakingVersion += one.versionsAhead;
      Choose(device, one.choice);
    });
  Tap("Start");
  for (OtherDevice& device : devices) {
    // The pauses put the searches in order: Anna's room is there first, and Eve looks for one when
    // all the others have had their chance to enter it.
    Wait(0.5);
    device.Do([](GameStage& own) { own.Tap("Start"); });
  }
  Wait(2);
  ASSERT_TRUE(IsStarted());
  EXPECT_EQ(Match().LudoPlayers()[1]->PlayerName, "Eve");
  // Both began with 1000 coins. Anna pays her own 100, while Eve, whose stake is one step higher,
  // pays 200 and keeps 800.
  EXPECT_EQ(User().coins, 900);
  devices.back().Do([](GameStage&) { EXPECT_EQ(User().coins, 800); });
  // One room is shared by Anna and Eve, and Ben, Cleo, Dan and Flo each wait in their own.
  EXPECT_EQ(Rooms().Core().RoomCount(), 5U);
}

// The match of the player who comes second begins at once. Then the search must not go on and begin to count.
TEST_F(OnlineAppTest, NothingOfTheSearchComesInOverTheMatch) {
  StartInLobby({.level = 9});
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9});
    Choose(his);
  });
  Choose(*this);
  Tap("Start");
  Wait(3);
  ben->Do([](GameStage& his) { his.Tap("Start"); });
  ASSERT_TRUE(WaitUntil([&] { return IsStarted() && ben->Ask(IsStarted); }, 10, "the start"));
  // A part may still be shown if it has moved at least 800 units aside, so one at x = 900 passes
  // and one at x = 0 fails. Find is reached only for parts that are shown.
  const auto expectBareBoard = [](GameStage& device) {
    for (const char* part : {"Header", "Hint/Capture", "Hint/Then", "Hint/Home", "Arrows", "Words", "CountDown", "Searching"})
      EXPECT_FALSE(device.IsShown(part) && std::abs(device.Find(part)->LocalPosition().x) < 800)
          << GameStage::User().playerName << ": " << part;
  };
  Wait(0.3);  // what the first player's screen still shows leaves in this time
  // Looks at both screens after each step, because a leftover of the search might appear only
  // briefly. The loop ends at the first failure, so that one leftover isn't reported up to 120
  // times.
  for (int frame = 0; frame < 120 && !HasFailure(); frame++) {
    Frames();
    expectBareBoard(*this);
    ben->Do(expectBareBoard);
  }
}

// A room closes shortly before its bots come. If it were closed from the start, no people could enter.
TEST_F(OnlineAppTest, TheRoomsOfEveryCityStayOpenForSomeSeconds) {
  StartInLobby();
  const auto settings = LudoNetworkGameSettings::Load();
  EXPECT_GT(settings->EmptyRoomLiveTimeInMilliseconds, 0);
  EXPECT_GT(settings->CountdownTimersUpdateFrequency, 0);
  for (const auto& city : Config().roomsData) {
    // The time between the start of the countdown and the coming of the bots. With invented
    // numbers: a countdown of 30, bots at 20 and a buffer of 5 give 10 seconds until the bots, of
    // which the room is open for 5.
    const auto untilBots = static_cast<float>(DataManager::Instance()->CountDownTime - city->roomGroup->botCountdownTime);
    EXPECT_GE(untilBots - settings->BotInitializationTimeBuffer, 3) << city->id;
  }
}

// Ben makes the same choice and starts a second after Anna, so he would normally land in her room.
// The count of real players at the end shows that he didn't.
TEST_F(OnlineAppTest, WithOnlyBotsAQuickMatchIsNobodyElsesToJoin) {
  StartInLobby();
  Config().onlyBots = true;
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben"});
    Choose(his);
  });
  Tap("Start");
  Wait(1);
  ben->Do([](GameStage& his) { his.Tap("Start"); });
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(Room()->GetRealPlayersCount(), 1);
}

// This happens behind the log-in page of a public network, or when the server is down. The game must not tell the player to check their own
// network then.
TEST_F(OnlineAppTest, WhoReachesNobodyThoughThePhoneHasANetworkIsLedToTheBots) {
  StartInLobby({.level = 4});
  Choose(*this);
  Rooms().latency = 1000;  // no answer ever arrives
  Tap("Start");
  // The same words are expected twice: when the service never answers, and when it goes away
  // during a search that already has a room.
  const std::string told = "The server can’t be reached right now. Your game fee wasn’t taken.";
  ASSERT_TRUE(WaitFor(told, 25));
  Wait(0.5);
  Tap("ProblemExplanationDialog/Ok");
  ASSERT_TRUE(WaitFor("SelectModeView/Start", 10));
  Wait(0.5);

  Rooms().latency = 0;
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Room() != nullptr; }, 10, "a search that goes on when the server is gone"));
  // The service has to be out of reach before it is killed, or the search could find its way back
  // at once.
  Rooms().isReachable = false;
  Rooms().Restart(LocalRooms::Ending::Killed);
  ASSERT_TRUE(WaitFor(told, 70));
  EXPECT_FALSE(IsShown("NO INTERNET"));
  Wait(0.5);
  Tap("ProblemExplanationDialog/AlterOk");
  ASSERT_TRUE(WaitFor("BotsPanel", 10));
  Tap("LocalMultiplayerView/Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against bots"));
  EXPECT_TRUE(Match().IsPlayWithBots());
  // Neither of the two failed searches nor the match against bots has cost anything.
  EXPECT_EQ(User().coins, 1000);
}

TEST_F(OnlineAppTest, FriendsMeetByTheCodeSeeEachOthersSkinsAndComeBackAfterAKill) {
  StartInLobby({.level = 9});
  const std::string code = MeetByCode({.name = "Ben", .level = 9, .equipped = {"dice_kente", "token_parrot"}});
  Wait(1);
  Tap("RoomCodeDialog/Start");
  Wait(5);

  // A token is recognised by its picture: the sprite of the seat's first token must be one of the
  // layers of the expected skin. The dice skin is compared directly.
  const auto isShownAs = [](const std::string& name, const std::string& dice, const std::string& token) {
    const auto skinOf = [](const std::string& id) { return dynamic_cast<SkinnedCollectionItemData&>(*FindConfiguredItem(id)).skin; };
    LudoPlayer& seat = SeatOf(name);
    const auto& layers = skinOf(token)->layers;
    const bool hasToken =
        std::ranges::any_of(layers, [&](const auto& layer) { return layer->Image == seat.Tokens[0]->tokenImage->sprite; });
    return hasToken && seat.PlayerDiceSkin == skinOf(dice);
  };
  // The same checks run before and after the restart. Only the first round ends with a kill, so
  // the second sees the match to which Anna has come back.
  for (const char* when : {"at the start", "after the kill"}) {
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match")) << when;
    EXPECT_EQ(Room()->Name(), code);
    EXPECT_TRUE(isShownAs("Ben", "dice_kente", "token_parrot")) << when;
    EXPECT_TRUE(isShownAs("Anna", "dice_classic", "token_classic")) << when;
    EXPECT_EQ(User().coins, 1000);
    if (when == std::string_view("at the start")) Kill();
  }
  ExpectARoundToBePlayed();
}

// Both states have to survive a restart. The second half shows that unmuting also removes what was
// kept about Ben.
TEST_F(OnlineAppTest, WhoIsMutedStaysSoForAllOfTheMatch) {
  ASSERT_NO_FATAL_FAILURE(Meet({}));
  SeatOf("Ben").Mute();
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  EXPECT_TRUE(SeatOf("Ben").GetIsMuted());
  SeatOf("Ben").Unmute();
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
  EXPECT_FALSE(SeatOf("Ben").GetIsMuted());
}

TEST_F(OnlineAppTest, AFriendsRoomWhoseCodeIsTakenGetsAnother) {
  StartInLobby({.level = 9});
  std::set<std::string> taken;
  Rooms().Core().refuseEntry = [&](auto&, const std::string& code) -> std::optional<RoomsCore::Refusal> {
    // Refuses the first three different codes, each once, and lets everything else in. A game that
    // tried a refused code again would get in with it, and then the last check would fail.
    if (taken.size() == 3 || !taken.insert(code).second) return {};
    return RoomsCore::Refusal{EFailToJoinReason::GameIdAlreadyExists};
  };
  const std::string code = OpenFriendsRoom(*this);
  EXPECT_EQ(taken.size(), 3U);
  EXPECT_FALSE(taken.contains(code));
}

TEST_F(OnlineAppTest, AFriendsRoomComesBackWhenTheLineBreaksInAnyFrameAsItOpens) {
  StartInLobby({.level = 9});
  bool isOpen = false;
  // Each round breaks the line one frame later than the round before. The last round is the first
  // in which the dialog was already open when the line broke, so the whole opening is covered.
  for (int frame = 1; !isOpen; frame++) {
    SCOPED_TRACE(frame);
    TapAndWait("FriendsAndLocal", 0.5);
    Tap("Start");
    Frames(frame);
    isOpen = IsShown("RoomCodeDialog/Number");
    Rooms().LoseConnection(User().UserPublicId());
    Wait(0.1);
    ASSERT_TRUE(WaitFor("RoomCodeDialog/Number", 60));
    // Back to the lobby, so that the next round starts from the same state.
    Quit();
    ASSERT_TRUE(WaitUntil(IsInLobby));
    Wait(0.5);
  }
}

// Their first match against strangers has no way out. But a room for friends must have one, because the friends may never come.
TEST_F(OnlineAppTest, ANewPlayerCanLeaveARoomInWhichTheyWaitForFriends) {
  StartInLobby({.level = 9, .finishedMatches = 0, .abValues = {{"skipTutorial", 0}}});
  OpenFriendsRoom(*this);
  Quit();
  EXPECT_TRUE(WaitUntil(IsInLobby));
}

// The second search must ask for the best region again instead of keeping the one that failed. Of
// the two searches, only the one that led to a match is paid.
TEST_F(OnlineAppTest, ARegionThatFailsIsLeft) {
  StartInLobby();
  Rooms().bestRegion = "elsewhere";
  Choose(*this);
  Tap("Start");
  ASSERT_TRUE(WaitFor("ProblemExplanationDialog/Panel"));
  Rooms().bestRegion = "local";
  Tap("Ok");
  ASSERT_TRUE(WaitFor("SelectModeView/Container"));
  Wait(0.5);
  Tap("Start");
  EXPECT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(User().coins, 900);
}

TEST_F(OnlineAppTest, TheNewsOfAnotherLogInLeavesAWayOutOfARoomThatDoesNotExist) {
  StartInLobby({.level = 9});
  JoinFriendsRoom(*this, "01999999");
  ASSERT_TRUE(WaitFor("InfoDialog/Panel"));
  EXPECT_EQ(TextOf("InfoDialog/Description"), LocalizationService::RoomNotAvailableDescription);
  Backend().Fail("save_user_data", {Fault::Status, 440});
  DataManager::Instance()->SaveUserData();
  ASSERT_TRUE(WaitUntil([this] { return TextOf("InfoDialog/Description") == LocalizationService::MultipleLoginDetected; }));
  Backend().Heal();
  // This point lies beside the dialog, so the message is closed without its button. The exit must
  // still work then, although there is no room to leave.
  TapAt({30, 1890});
  Wait(1);
  ASSERT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  Tap("Exit");
  Tap("Ok");
  EXPECT_TRUE(WaitUntil(IsInLobby));
}

// This happens when the player confirms the message about another log-in. If the device kept its seat, the others would wait for it.
TEST_F(OnlineAppTest, WhoIsLoggedOutInAMatchLeavesTheSeatToTheOthers) {
  Meet({});
  SocialHandleManager::Instance()->LoginBackToGuestAccount();
  ExpectARoundToBePlayed();
  EXPECT_TRUE(ben->Ask([] { return Match().IsMasterClient(); }));
  EXPECT_EQ(errors, std::vector<std::string>());
}

// The player who has made the oldest room stays there, but never gives the others a seat.
TEST_F(OnlineAppTest, ASearchLeavesARoomWhoseMakerIsSilent) {
  StartInLobby({.level = 9});
  Choose(*this);
  ben.emplace(*this);
  ben->Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9});
    // Ben's room is made directly with the runner, without the game's own search. So it exists and
    // can be found, but nothing on his device hands out seats.
    NetworkGameService& service = *NetworkGameService::Instance();
    service.Initialize(User().UserPublicId(), *LudoNetworkGameSettings::Load());
    NetworkGameRunner& runner = service.NetworkGameRunner();
    Task<bool> connecting = runner.ConnectToMaster("local");
    ASSERT_TRUE(his.WaitUntil([&] { return connecting.IsCompleted(); }));
    NetworkGameArgs args;
    args.PlayersCount = 2;
    args.PlayerTtl = -1;
    // These parameters must match what Anna's search asks for: the same room group, two players,
    // Quick and the same version. Otherwise she would never enter Ben's room, and the test would
    // pass without testing anything.
    args.MatchmakingParameters[MatchConnection::GroupNameKey] = GameData::CurrentRoom()->roomGroup->id;
    args.MatchmakingParameters[MatchConnection::PlayerModeKey] = EnumName(PlayerModeType::TwoPlayer);
    args.MatchmakingParameters[MatchConnection::GameModeKey] = Config().gameModesData.front()->id;
    for (const auto& mode : Config().gameModesData)
      if (mode->displayName == "Quick") args.MatchmakingParameters[MatchConnection::GameModeKey] = mode->id;
    if (User().matchMakingVersion > 0)
      args.MatchmakingParameters[MatchConnection::GameVersionKey] = std::to_string(User().matchMakingVersion);
    Task<bool> creating = runner.CreateOrJoinRoom(args);
    ASSERT_TRUE(his.WaitUntil([&] { return creating.IsCompleted(); }));
  });
  Tap("Start");
  ASSERT_TRUE(WaitUntil([] { return Room() != nullptr; }));
  // The time has to cover both the vain wait in Ben's room and the search that follows it.
  EXPECT_TRUE(WaitUntil(IsStarted, 40, "the start"));
  EXPECT_EQ(User().coins, 900);
}

// The first search shows in which frame its connection is there.
TEST(SearchTest, ARestartMayComeInTheFrameInWhichASearchGetsItsConnection) {
  int untilConnected = 0;
  // Round -1 only counts the frames until the connection is there. If that takes 40 frames, the
  // next three rounds restart the app after 40, 39 and 38 frames.
  for (int early = -1; early < 3; early++) {
    GameStage game;
    game.StartInLobby({.level = 9});
    AppMatchStage::Choose(game);
    game.Tap("Start");
    game.WaitUntil([] { return Scenes::ActiveName() == "Ludo"; });
    const auto isConnected = [] { return NetworkGameService::Instance()->NetworkGameRunner().ConnectedToMaster(); };
    if (early < 0) {
      for (; !isConnected(); game.Frames()) ASSERT_LT(++untilConnected, 600);
      continue;
    }
    game.Frames(untilConnected - early);
    RestartManager::Instance()->RestartApp();
    game.Wait(3);
    EXPECT_EQ(game.errors, std::vector<std::string>()) << early;
    EXPECT_EQ(GameStage::User().coins, 1000);
  }
}

// This happens when the player confirms the message about another log-in. The first attempt finds out in which frame the answer comes.
TEST(SearchTest, ARestartMayComeJustBeforeTheAnswerThatARoomIsGone) {
  int untilAnswer = 0;
  for (const bool restarts : {false, true}) {
    GameStage game;
    game.StartInLobby({.level = 9});
    AppMatchStage::JoinFriendsRoom(game, "01999999");
    if (!restarts) {
      for (; !DialogManager::Instance()->Get<InfoDialog>(); game.Frames()) ASSERT_LT(++untilAnswer, 600);
      continue;
    }
    game.Frames(untilAnswer - 1);
    bool hasRestarted = false;
    game.engine.AddHook(FrameStep::InterfaceEvents, [&] {
      // The hook may run again in later frames, so the flag makes sure that the app restarts only
      // once.
      if (!std::exchange(hasRestarted, true)) RestartManager::Instance()->RestartApp();
    });
    // If the answer came after 50 frames in the first attempt, 49 have passed by now. The hook
    // restarts the app within the 50th, in the step for interface events.
    game.Frames();
    EXPECT_TRUE(game.WaitUntil(GameStage::IsInLobby));
    EXPECT_EQ(game.errors, std::vector<std::string>());
  }
}

}  // namespace
}  // namespace ludo
