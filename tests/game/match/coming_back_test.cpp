#include "core/ui/problem_explanation_dialog.h"
#include "data/records/user_profile.h"
#include "match/board/token.h"
#include "online_stage.h"

// A player who was away must find the match as the others see it.

namespace ludo {
namespace {

class ComingBackTest : public OnlineStage {
 protected:
  static std::string TokensInRoom() {
    std::string text;
    for (const auto& token : Room()->GetAllTokens()) text += token->ToString();
    return text;
  }
  // The match's events since the last call, as "app_game_connect True, ...". Each has only the parameter that matters here.
  static std::string Reported() {
    std::string text;
    for (const auto& event : std::exchange(SentEvents(), {})) {
      if (!event.name.starts_with("app_m") && !event.name.starts_with("app_game") && !event.name.starts_with("gp_game")) continue;
      text += (text.empty() ? "" : ", ") + event.name;
      for (const char* key : {"is_reconnecting", "failed_reason", "action_type", "users_position", "reconnect_time"})
        if (!event[key].empty()) text += " " + (key == std::string_view("reconnect_time") ? event[key].substr(0, 1) : event[key]);
    }
    return text;
  }
};

enum class Absence { LostConnection, DeadLine, ShortPause, LongPause, Killed };

class AbsenceTest : public ComingBackTest, public testing::WithParamInterface<std::pair<const char*, Absence>> {};

TEST_P(AbsenceTest, TheMasterHandsOverAndFindsTheSameMatchAgain) {
  ASSERT_NO_FATAL_FAILURE(Meet({.playersCount = 4}));
  const std::string name = Room()->Name();
  const Absence absence = GetParam().second;
  const auto isBenMaster = [this] { return ben->Ask([] { return Match().IsMasterClient(); }); };
  switch (absence) {
    case Absence::LostConnection:
    case Absence::DeadLine:
      Rooms().LoseConnection(User().UserPublicId(), absence == Absence::DeadLine ? LocalRooms::Notice::Nobody : LocalRooms::Notice::Both);
      WaitUntil(isBenMaster, 12, "the hand-over");
      break;
    case Absence::ShortPause:
    case Absence::LongPause:
      engine.SetSuspended(true);
      WaitUntil(isBenMaster, 1, "the hand-over");
      absence == Absence::ShortPause ? Wait(5) : ExpectARoundToBePlayed();
      engine.SetSuspended(false);
      break;
    case Absence::Killed:
      End(Ending::Killed);
      Rooms().bestRegion = "elsewhere";  // the room stays in its region
      ExpectARoundToBePlayed();
      Start();
      break;
  }
  Wait(5);
  ASSERT_TRUE(IsStarted());
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_EQ(Match().OwnerPlayer()->PlayerName, "Anna");
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  EXPECT_FALSE(Match().IsMasterClient());
  EXPECT_EQ(ben->Ask([] { return static_cast<IPlayersProvider&>(Match()).GetOwnedPlayers().size(); }), 3U)
      << "his own seat and the bots', but no longer hers";
  EXPECT_EQ(User().coins, 900);
  ExpectARoundToBePlayed();
  WaitUntil([this] { return TokensInRoom() == ben->Ask(TokensInRoom); }, 5, "the same board on both devices");
}

INSTANTIATE_TEST_SUITE_P(After, AbsenceTest,
                         testing::Values(std::pair("LostConnection", Absence::LostConnection), std::pair("DeadLine", Absence::DeadLine),
                                         std::pair("ShortPause", Absence::ShortPause), std::pair("LongPause", Absence::LongPause),
                                         std::pair("Killed", Absence::Killed)),
                         [](const auto& info) { return info.param.first; });

TEST_F(ComingBackTest, EveryAttemptToComeBackIsMadeAndReportedOnce) {
  StartInLobby();
  Reported();
  ASSERT_TRUE(Play());
  EXPECT_EQ(Reported(),
            "app_master_connect False, app_game_connect False, app_multiplayer_start False, gp_game_started, gp_game_leaderboard_started");

  Rooms().isReachable = false;
  Rooms().LoseConnection(User().UserPublicId());
  ASSERT_TRUE(WaitFor("Retry"));
  Wait(0.5);
  Reported();
  Tap("Retry");
  Wait(0.3);
  EXPECT_EQ(Reported(), "app_game_reconnectStart, app_master_connectFail True");
  Rooms().isReachable = true;
  Wait(3);
  EXPECT_EQ(Reported(), "app_game_reconnectStart, app_master_connect True, app_game_connect True, app_multiplayer_start True 0");

  // The connection breaks again while the game is waiting to repeat a refused attempt.
  Rooms().Core().refuseEntry = [](auto&, auto&) { return RoomsCore::Refusal{EFailToJoinReason::FoundActiveJoiner}; };
  Rooms().LoseConnection(User().UserPublicId());
  Wait(2);
  Reported();
  ASSERT_TRUE(WaitUntil([] { return Reported().find("joinFail") != std::string::npos; }));
  Rooms().Core().refuseEntry = nullptr;
  Rooms().LoseConnection(User().UserPublicId());
  Wait(3);
  EXPECT_EQ(Reported(), "app_game_reconnectStart, app_master_connect True, app_game_connect True, app_multiplayer_start True 0");

  Quit();
  Wait(1);
  EXPECT_EQ(Reported(),
            "gp_game_quit quit, app_multiplayer_leave, gp_game_finished 2, gp_game_leaderboard_finished, app_multiplayer_end True");
}

// A phone knows that its network has changed long before the service notices it.
TEST_F(ComingBackTest, FriendsComeBackWhileTheServiceStillHoldsTheirOldLine) {
  StartInLobby({.level = 9});
  const std::string code = MeetByCode({.name = "Ben", .level = 9});
  const auto changeNetwork = [this](const char* when) {
    Wait(1);
    const std::string id = ben->Ask([] { return User().UserPublicId(); });
    Rooms().LoseConnection(id, LocalRooms::Notice::Client);
    Frames(2);
    ASSERT_FALSE(ben->Ask([] { return Room() != nullptr; })) << when;
    EXPECT_TRUE(WaitUntil([this] { return ben->Ask([] { return Room() != nullptr; }); }, 3)) << when;
  };
  changeNetwork("while they wait");
  Wait(1);
  Tap("RoomCodeDialog/Start");
  ASSERT_TRUE(WaitUntil([this] { return ben->Ask(IsStarted); }, 30, "the match"));
  changeNetwork("in the match");
  EXPECT_TRUE(ben->Ask(IsStarted));
  EXPECT_EQ(ben->Ask([] { return Room()->Name(); }), code);
  ExpectARoundToBePlayed();
}

// This happens on a train, for example. The time that one way back has taken must not count for the next one.
TEST_F(ComingBackTest, TheLineMayBreakAnyNumberOfTimes) {
  StartInLobby();
  ASSERT_TRUE(Play({.playersCount = 4}));
  const std::string name = Room()->Name();
  for (int i = 0; i < 6; i++) {
    // The service still believes in the old connection, and refuses the new one for a while.
    Rooms().Core().refuseEntry = [](auto&, auto&) { return RoomsCore::Refusal{EFailToJoinReason::FoundActiveJoiner}; };
    Rooms().LoseConnection(User().UserPublicId(), i % 2 ? LocalRooms::Notice::Client : LocalRooms::Notice::Nobody);
    Wait(17);
    Rooms().Core().refuseEntry = nullptr;
    ASSERT_TRUE(WaitUntil(IsStarted, 5, "the match")) << i;
    Wait(3);
    EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen()) << i;
  }
  EXPECT_EQ(Room()->Name(), name);
  EXPECT_EQ(User().coins, 900);
}

TEST_F(ComingBackTest, ALineThatBreaksEachTimeIsExplained) {
  StartInLobby({.level = 9});
  Choose(*this);
  Rooms().Core().refuseEntry = [this](const std::string& user, auto&) -> std::optional<RoomsCore::Refusal> {
    Rooms().LoseConnection(user);
    return {};
  };
  Tap("Start");
  EXPECT_TRUE(WaitFor("You didn't connect to a match. Your game fee wasn’t taken.", 25));
}

// Until the player is back, a bot plays for them.
TEST_F(ComingBackTest, TheMatchGoesOnAsSoonAsThePhoneHasANetworkAgain) {
  StartInLobby();
  ASSERT_TRUE(Play());
  for (const double secondsWithout : {0.5, 20.0}) {
    SetOnline(false);
    Rooms().isReachable = false;
    Rooms().LoseConnection(User().UserPublicId());
    ASSERT_TRUE(WaitFor("NO INTERNET", 5));
    Wait(secondsWithout);
    Rooms().isReachable = true;
    SetOnline(true);
    EXPECT_TRUE(WaitUntil(IsStarted, 5, "the match"));
    Wait(1);
    EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  }
}

// The connection breaks while the game asks the player whether to quit. The answer must not lead to an error dialog that never ends.
TEST_F(ComingBackTest, WhoQuitsOnTheWayBackIsLetGoOnceTheyAreThere) {
  const auto quitOnTheWayBack = [this](GameStage& device) {
    device.Tap("Exit");
    Rooms().LoseConnection(User().UserPublicId());
    device.Wait(0.4);
    ASSERT_FALSE(Room());
    device.Tap("Quit");
    EXPECT_TRUE(device.WaitUntil(IsInLobby, 6, "the lobby"));
    device.Kill();
    EXPECT_TRUE(IsInLobby());
  };
  Rooms().latency = 0.3;
  StartInLobby({.level = 9});
  MeetByCode({.name = "Ben", .level = 9});
  Wait(1);
  ben->Do(quitOnTheWayBack);
  EXPECT_EQ(Room()->GetAllPlayersCount(), 1);
  Quit();
  ASSERT_TRUE(WaitUntil(IsInLobby));
  Wait(0.5);
  ASSERT_TRUE(Play({.playersCount = 4}));
  Wait(2);
  quitOnTheWayBack(*this);
}

// Meanwhile the other device plays the seat. So the turn can be at any point when the player comes back.
TEST_F(ComingBackTest, WhoComesBackToAMoveSeesWhatWasRolledAndNoDieOnOffer) {
  SetSeed(9);  // a match that is long enough
  ASSERT_NO_FATAL_FAILURE(Meet({.gameMode = "Zumvek"}));
  const auto isDieOffered = [] { return Panel().ownerPlayerDiceContainer->diceRollButton->IsInteractable(); };
  const auto isMoveOffered = [] {
    return IsStarted() && std::ranges::any_of(Match().OwnerPlayer()->Tokens, [](const Ref<Token>& token) {
             return token && token->TokenHolder && token->TokenHolder->TakesTapAt(token->TokenHolder->Object().Position());
           });
  };
  int moves = 0;
  for (int away = 0; away < 6; away++) {
    PlayUntil(isDieOffered);
    engine.SetSuspended(true);
    Rooms().LoseConnection(User().UserPublicId());
    Wait(0.02 + 0.02 * away * away);
    engine.SetSuspended(false);
    for (int frame = 0; frame < 240 && !isMoveOffered(); frame++) Frames();
    if (!isMoveOffered()) continue;
    moves++;
    Frames(2);
    EXPECT_FALSE(isDieOffered()) << away;
    EXPECT_EQ(Panel().Object().GetAllInChildren<DiceResultItem>().size(), Room()->GetTurnHolder()->UnusedDices.size()) << away;
    Panel().onRollDice.Raise();  // the player has tapped the die before the device knew that it was already rolled
    Frames();
    EXPECT_TRUE(isMoveOffered()) << away;
  }
  EXPECT_GT(moves, 2);
}

}  // namespace
}  // namespace ludo
