/*
 * Plays whole matches from the lobby on one or two more devices and checks that rules, city, price
 * and coins stay those of the match that was begun. The tests usually set a trap first, such as
 * another last choice, other remote values or a changed record, then start, end or move the match
 * to another phone and compare. Conditions such as `IsStarted` read the singletons of the current
 * device, so questions about another one go through its `Do` or `Ask`. Coins are compared with the
 * sum before the match, which reveals a second charge.
 */
#include "app_match_stage.h"
#include "core/localisation/localization_service.h"
#include "data/enums/game_types.h"
#include "data/enums/rewards.h"
#include "data/enums/rules.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "match/board/board_chest_icon_show.h"
#include "match/logic/ludo_game_logic.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "persistence/cache/cache_service.h"
#include "platform/record/record_json.h"
#include "support/account_steps.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

// A match has the rules and the price that the button showed, whatever the player had chosen before. This stays so for all players who
// join, and after a restart of the app.

namespace ludo {
namespace {

class PlayedMatchTest : public AppMatchStage {
 protected:
  // From the lobby into a match for two with two dice and one token to bring home.
  static void PlayByOwnRules(GameStage& device, const std::string& kind) {
    // Works on the device it is given, so Anna and her guests can take the same path. The pause
    // lets the sandbox open before its boxes are tapped.
    device.Tap("Sandbox");
    device.Wait(0.5);
    device.Tap("Two Dice/Check");
    device.Tap("One Token/Check");
    device.Tap("Player 2/Check");
    device.Tap(kind + "/Check");
    device.Tap("SettingsView/Play");
  }
  // Makes this choice on the set-up screen and closes it, so that it is the player's last choice.
  static void ChooseAndClose(GameStage& device, const MatchChoice& choice) {
    Choose(device, choice);
    device.Tap("SelectModeView/Close");
    device.Wait(1);
  }
  static bool GoesByOwnRules() {
    // Checks the rules stored for the match as well as the running logic and its seats, since
    // either could be right alone. The cast to a reference throws if the setup is of another type.
    const auto& rules = dynamic_cast<const LudoGameLogicSetup&>(*GameData::Match().logicSetup);
    return rules.twoDice && rules.earlyVictoryType == EarlyVictoryRuleType::OneToken && Match().LudoGameLogic()->DiceCount() == 2 &&
           Match().LudoPlayers().size() == 2;
  }
};

TEST_F(PlayedMatchTest, OwnRulesAreForThoseWhoChoseTheSame) {
  StartInLobby({.level = 12});
  // Anna's last choice equals Ben's. If it leaked into her own rules, she would end up in his
  // room.
  ChooseAndClose(*this, {.gameMode = "Classic"});
  OtherDevice ben(*this), cleo(*this);
  ben.Do([](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 12});
    Choose(his, {.gameMode = "Classic"});
    his.Tap("Start");
  });
  // Gives Ben's search time to open a room before Anna starts hers, so that there is a wrong room
  // to find.
  Wait(1);
  PlayByOwnRules(*this, "Multiplayer");
  cleo.Do([](GameStage& hers) {
    hers.StartInLobby({.name = "Cleo", .level = 12});
    PlayByOwnRules(hers, "Multiplayer");
  });
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  // Cleo came last but chose the same rules, so she has the second seat and not Ben.
  EXPECT_EQ(Match().LudoPlayers()[1]->PlayerName, "Cleo");
  Wait(2);
  EXPECT_TRUE(GoesByOwnRules() && cleo.Ask(GoesByOwnRules));
  EXPECT_FALSE(Match().boardChest->Object().IsActive()) << "there is none to win";

  cleo.Do([](GameStage& hers) {
    // Cleo comes back to a match that she joined but didn't open, so its rules must have reached
    // her own record.
    hers.Kill();
    hers.WaitUntil(IsStarted, 30, "the way back");
    EXPECT_EQ(User().coins, 1000);
  });
  EXPECT_TRUE(cleo.Ask(GoesByOwnRules));
  // The same name shows that she returned to Anna's room and wasn't given a new one with equal
  // rules.
  EXPECT_EQ(cleo.Ask([] { return Room()->Name(); }), Room()->Name());
  EXPECT_EQ(User().coins, 1000);
}

// The parameter is the kind of match that is ticked in the sandbox.
class OwnRulesTest : public PlayedMatchTest, public testing::WithParamInterface<const char*> {};

TEST_P(OwnRulesTest, CostNothingAlsoTheSecondTimeAndAfterTheEndOfTheApp) {
  StartInLobby({.level = 12, .coins = 250, .abValues = {{"gameLooping", 1}}});
  // The last choice is for four players at a raised stake. Were it used, the match would have four
  // seats or the 250 coins would shrink.
  ChooseAndClose(*this, {.playersCount = 4, .stakeSteps = 2});
  PlayByOwnRules(*this, GetParam());
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  EXPECT_TRUE(GoesByOwnRules());
  EXPECT_EQ(User().coins, 250);
  Tap("Exit");
  ASSERT_TRUE(WaitFor("InfoDialog/Description"));
  // The text for quitting shows whether the match is treated as paid, which the coins alone
  // wouldn't reveal.
  EXPECT_EQ(TextOf("InfoDialog/Description"), LocalizationService::RoomQuitDescription) << "there is no fee to lose";
  Tap("Stay");

  ASSERT_NO_FATAL_FAILURE(Lose());
  EXPECT_EQ(TextOf("GameFinishDialog/Price"), "Entry Fee : Free");
  Tap("GameFinishDialog/PlayAgain");
  // The first match still counts as started after the tap. Without this wait the next one would be
  // met at once by the old match.
  WaitUntil([] { return !IsStarted(); }, 10, "the end of the first match");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  EXPECT_TRUE(GoesByOwnRules());
  // The second match came from the finish dialog and not from the sandbox, so its restart is
  // tested separately.
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  EXPECT_EQ(User().coins, 250);
}

INSTANTIATE_TEST_SUITE_P(Kinds, OwnRulesTest, testing::Values("Local", "Multiplayer"),
                         [](const auto& info) { return std::string(info.param); });

// A remote value that changes a game mode, and differs between two phones.
struct RemoteRule {
  // `name` becomes part of the test's name, and `key` is the remote value that gets `annas` on one
  // phone and `bens` on the other.
  const char *name, *key;
  Scalar annas, bens;
  const char* gameMode;
};

class RemoteRulesTest : public PlayedMatchTest, public testing::WithParamInterface<RemoteRule> {};

TEST_P(RemoteRulesTest, EverybodyPlaysByThoseOfWhoeverOpenedTheRoom) {
  const auto rules = [] { return GameData::Match().Rules(); };
  const auto [name, key, annas, bens, gameMode] = GetParam();
  StartInLobby({.level = 9, .abValues = {{key, annas}}});
  // Read after Anna's start, when her remote value is in the configuration, and before anything of
  // Ben's could play a part. Both devices are compared with this text.
  const std::string own = FindFirst(Config().gameModesData, [&](const GameModeData& mode) {
                            return mode.displayName == GetParam().gameMode;
                          })->GameLogicSetup->AllRules();
  Choose(*this, {.gameMode = gameMode});
  OtherDevice ben(*this);
  ben.Do([&](GameStage& his) {
    his.StartInLobby({.name = "Ben", .level = 9, .abValues = {{GetParam().key, GetParam().bens}}});
    Choose(his, {.gameMode = GetParam().gameMode});
  });
  Tap("Start");
  // Anna searches a second ahead, so the room is hers and Ben joins it. The other way round, his
  // rules would be the right ones.
  Wait(1);
  ben.Do([](GameStage& his) { his.Tap("Start"); });
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  Wait(1);
  ASSERT_EQ(Room()->GetRealPlayersCount(), 2);
  EXPECT_EQ(rules(), own);
  // Ben's own configuration gives other rules for this mode, so equal ones can only have come with
  // the room.
  EXPECT_EQ(ben.Ask(rules), own);
  // The next start reads Ben's value on Anna's phone. Rules built anew from the configuration
  // would now differ from `own`.
  SetAbValues({{key, bens}});
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  EXPECT_EQ(rules(), own) << "after a start with other remote values";
  // One stake of 100 from 1000, not charged again by the restart.
  EXPECT_EQ(User().coins, 900);
}

// One case changes a flag and the other a number, each with the game mode in which both players
// meet.
INSTANTIATE_TEST_SUITE_P(All, RemoteRulesTest,
                         testing::Values(RemoteRule{"Blockers", "hasZumvekModeBlocker", true, false, "Quick"},
                                         RemoteRule{"AutomaticDice", "skipTutorial", 2, 1, "Classic"}),
                         [](const auto& info) { return std::string(info.param.name); });

// The room was created by a friend whose configuration is newer.
class NewerFriendTest : public PlayedMatchTest {
 protected:
  // Changes only Anna's configuration, after her start and before her room is opened, so the room
  // carries the changed mode. Ben starts with the usual one.
  void LetBenJoin(const std::function<void(GameModeData&)>& change) {
    StartInLobby({.level = 9});
    const auto quick = FindFirst(Config().gameModesData, [](const GameModeData& mode) { return mode.displayName == "Quick"; });
    change(*quick);
    const std::string code = OpenFriendsRoom(*this);
    ben.Do([&](GameStage& his) {
      his.StartInLobby({.name = "Ben", .level = 9});
      JoinFriendsRoom(his, code);
      // Only waits and checks nothing, since one test expects him in the room and the other
      // expects a refusal.
      his.Wait(2);
    });
  }
  // Adds to each test that `errors` is still empty at its end, also where a mode or a rule was
  // unknown.
  void TearDown() override { EXPECT_EQ(errors, std::vector<std::string>{}); }

  // Declared in the fixture so that Ben lives on between the helper and the test body. As a member
  // he is destroyed before the base that he was made with.
  OtherDevice ben{*this};
};

TEST_F(NewerFriendTest, AGameModeThatIsUnknownHereIsPlayedByTheRoomsRules) {
  ASSERT_NO_FATAL_FAILURE(LetBenJoin([](GameModeData& mode) {
    mode.id = "mode_of_tomorrow";
    // The changed count tells the room's rules from those of Ben's own "Quick", which he might
    // fall back on for an unknown id.
    mode.GameLogicSetup->rocketSpotsCount = 3;
  }));
  Tap("RoomCodeDialog/Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  Wait(1);
  ben.Do([](GameStage&) { EXPECT_TRUE(IsStarted()); });
  // Ben's rules are compared with Anna's, and hers with the 3 set above, so together the checks
  // prove the 3 for both.
  EXPECT_EQ(ben.Ask([] { return GameData::Match().Rules(); }), GameData::Match().Rules());
  EXPECT_EQ(dynamic_cast<const LudoGameLogicSetup&>(*GameData::Match().logicSetup).rocketSpotsCount, 3);
}

TEST_F(NewerFriendTest, RulesThatCannotBePlayedHereAreExplainedAndLeadToTheLobby) {
  ASSERT_NO_FATAL_FAILURE(LetBenJoin([](GameModeData& mode) { mode.GameLogicSetup->legTilesCount = 5; }));
  ben.Do([](GameStage& his) {
    EXPECT_TRUE(his.IsShown("This match is played by rules that your version of the game doesn’t know yet. Update the game to join."));
    his.Tap("InfoDialog/Ok");
    ASSERT_TRUE(his.WaitUntil(IsInLobby));
    // A refused room must not be kept as an unfinished match, or this start would lead back to it.
    // The 1000 coins show that no stake was taken.
    his.Kill();
    EXPECT_TRUE(IsInLobby());
    EXPECT_EQ(User().coins, 1000);
  });
  // Ben's seat is free again, and Anna's room still stands.
  EXPECT_EQ(Room()->GetRealPlayersCount(), 1);
}

// A later version of the game, on this phone or another, has stored rules that this one doesn't know for an unfinished match.
class LaterVersionsRulesTest : public PlayedMatchTest, public testing::WithParamInterface<const char*> {};

TEST_P(LaterVersionsRulesTest, AreNoReasonToLoseTheMatch) {
  StartInLobby({.level = 12});
  PlayByOwnRules(*this, "Local");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  // The rules are a string inside the JSON of the match. Writing them as JSON gives the quoted and
  // escaped form in which they can be found there.
  const std::string rules = WriteJson(GameData::Match().Rules());
  std::string& match = User().unfinishedMatch;
  // Must stop the test here, since `replace` throws when the text isn't found.
  ASSERT_NE(match.find(rules), match.npos);
  match.replace(match.find(rules), rules.size(), WriteJson(std::string(GetParam())));
  // The record of the user and the cache get the same changed text, so that no copy with the
  // former rules is left to return to.
  CacheService::SaveLastUncompleteRoomId(User().lastUncompleteRoomId, match);
  Wait(1);
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the way back"));
  EXPECT_TRUE(GoesByOwnRules());
}

// Both texts keep `twoDice` and `earlyVictoryType`, which `GoesByOwnRules` looks at. Around them
// stand values such as "often" for `withArrows`, which must not spoil the readable ones.
INSTANTIATE_TEST_SUITE_P(
    All, LaterVersionsRulesTest,
    testing::Values(
        R"({"legTilesCount":6,"twoDice":true,"earlyVictoryType":1,"dicePlayType":1,"doubleSixes":true,"teams":[1,2]})",
        R"({"legTilesCount":6,"twoDice":true,"earlyVictoryType":1,"tileRespawnType":9,"withArrows":"often","goldenDiceCount":50})"));

TEST_F(PlayedMatchTest, ThisPhoneGoesOnWithTheSameMatch) {
  StartInLobby({.level = 9, .coins = 5000, .cities = 2, .city = "lagos"});
  ASSERT_TRUE(Play({.gameMode = "Classic", .playersCount = 4, .stakeSteps = 1}));
  const std::string room = Room()->Name();
  // Taken from the match before the first restart, so that the later checks compare with what was
  // really charged.
  const int price = GameData::GetGamePrice();
  // The second return depends on what the first one stored, so a record that loses something on
  // the way shows up here.
  for (int life = 0; life < 2; life++) {
    Wait(1);
    Kill();
    ASSERT_TRUE(WaitUntil(IsStarted, 30, "the match"));
    EXPECT_EQ(Room()->Name(), room);
    EXPECT_EQ(GameData::Match().city->roomName, "lagos");
    EXPECT_EQ(GameData::Match().GameModeName(), "Classic");
    EXPECT_EQ(GameData::GetGamePrice(), price);
    EXPECT_EQ(User().coins, 5000 - price);
    // The record has to remain after a return, because the app can end again before the match
    // does.
    EXPECT_FALSE(User().unfinishedMatch.empty());
  }
}

// The stake, the number of players and the city of the match differ from those last played on the other phone.
TEST_F(PlayedMatchTest, AnotherPhoneGoesOnWithTheSameMatch) {
  namespace steps = account_steps;
  StartInLobby({.level = 9, .coins = 5000, .cities = 2});
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(Play({.gameMode = "Classic", .playersCount = 4, .stakeSteps = 1}));
  const std::string room = Room()->Name();
  // Noted on this phone, to be compared with the reward multiplier that the tablet builds from the
  // restored match.
  const int prize = GameData::Match().feeMultiplier->multiplierCoef;
  EXPECT_EQ(User().coins, 4600);
  Wait(1);
  // `End` leaves this phone off, whereas `Kill` starts the app again. The tablet must find the
  // match without help from it.
  End(Ending::Killed);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    // The tablet first has a guest of its own, with other last choices, and gets Anna's account
    // only by the restore.
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 60, "the match"));
    EXPECT_EQ(Room()->Name(), room);
    EXPECT_EQ(Match().LudoPlayers().size(), 4U);
    EXPECT_EQ(GameData::Match().city->roomName, "accra");
    EXPECT_EQ(GameData::Match().GameModeName(), "Classic");
    EXPECT_EQ(GameData::RewardData()->rewardMultiplier, prize);
    // The second city asks 200 and the stake doubles it, so 400. The 4600 coins show that the
    // tablet didn't pay again.
    EXPECT_EQ(GameData::GetGamePrice(), 400);
    EXPECT_EQ(User().coins, 4600);
  });
}

TEST_F(PlayedMatchTest, WhoGoesOnWithTheMatchOnAnotherPhoneLearnsOnThisOneThatItIsLoggedOut) {
  namespace steps = account_steps;
  StartInLobby({.level = 9});
  steps::LogIn(*this, "Google", "Anna");
  // Kept for the end, where a different id proves that the phone now belongs to another user.
  const std::string account = User().UserId;
  ASSERT_TRUE(Play());
  // This phone is not ended, so both devices hold the same account at once when the tablet
  // restores it.
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 60, "the match"));
  });
  ASSERT_TRUE(WaitFor("Logged Out"));
  Wait(2);
  Tap("InfoDialog/Ok");
  // Being in the lobby isn't enough, as the phone could still be logged in there. The id must have
  // changed too.
  EXPECT_TRUE(WaitUntil([&] { return IsInLobby() && User().UserId != account; }, 30, "a guest"));
}

// The other phone hasn't even asked the player about the tutorial yet.
TEST_F(PlayedMatchTest, WhoHasHardlyBegunGoesOnWithTheMatchOnAnotherPhone) {
  namespace steps = account_steps;
  StartInLobby();
  // With no match on record, Anna counts as a beginner at the moment when her match is stored.
  User().totalMatchesCount = 0;
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(Play());
  const std::string room = Room()->Name();
  Wait(1);
  End(Ending::Killed);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    // A plain `Start` instead of `StartInLobby` leaves the tablet at its very first steps. The
    // settings button must be there before the account can be restored.
    other.Start();
    ASSERT_TRUE(other.WaitFor("TopBar/Settings"));
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 60, "the match"));
    EXPECT_EQ(Room()->Name(), room);
    EXPECT_EQ(User().coins, 900);
  });
}

// A match against the computer is only on the phone where it was begun.
TEST_F(PlayedMatchTest, AnotherPhoneFindsTheMatchThatWaitsForTheEndOfOneOnThis) {
  namespace steps = account_steps;
  StartInLobby({.level = 9});
  steps::LogIn(*this, "Google", "Anna");
  ASSERT_TRUE(Play({.playersCount = 4}));
  const std::string room = Room()->Name();
  // Leaves the online match unfinished while its room can't be reached. The rooms are made
  // reachable again before the next match, so that nothing but that match keeps it waiting.
  ASSERT_TRUE(LeaveUnreachableMatch());
  Rooms().isReachable = true;
  StartMatch({.playersCount = 2, .gameType = EGameType::VersusAI});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against the computer"));
  // With two unfinished matches, a restart of this phone must lead to the later one, against the
  // computer.
  Kill();
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the same match"));
  EXPECT_TRUE(Match().IsPlayWithBots());
  End(Ending::Killed);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    ASSERT_TRUE(other.WaitUntil(IsStarted, 60, "the match that waits"));
    EXPECT_EQ(Room()->Name(), room);
    // Four seats tell the waiting match from the one against the computer, which has two.
    EXPECT_EQ(Match().LudoPlayers().size(), 4U);
    EXPECT_EQ(User().coins, 900);
  });
}

TEST_F(PlayedMatchTest, AnotherPhoneTellsTheAccountThatItLacksAMatchAgainstTheComputer) {
  namespace steps = account_steps;
  StartInLobby({.level = 9});
  steps::LogIn(*this, "Google", "Anna");
  StartMatch({.playersCount = 2, .gameType = EGameType::VersusAI});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against the computer"));
  Wait(1);
  const std::string account = User().UserId;
  // The account names the match although its room is on this phone alone, so the tablet will look
  // for something it can't find.
  EXPECT_EQ(Backend().Player(account)->LastUncompleteRoomId, Room()->Name());
  End(Ending::Killed);
  OtherDevice tablet(*this);
  tablet.Do([&](GameStage& other) {
    other.StartInLobby({.name = "Guest"});
    steps::Restore(other, "Anna");
    // The tablet's guest is already in the lobby, so the account's id has to be part of the
    // condition. Otherwise the wait could end before the restore does.
    ASSERT_TRUE(other.WaitUntil([&] { return IsInLobby() && User().UserId == account; }, 60, "the lobby"));
    other.Wait(2);
    // A missing id and an empty one both mean that no match is noted.
    EXPECT_EQ(Backend().Player(account)->LastUncompleteRoomId.value_or(""), "");
  });
}

// The player's record already names the waiting match again, while the table of the match against the computer is still changed and stored.
TEST_F(PlayedMatchTest, AMatchAgainstTheComputerBeginsAnewThoughThePhoneDiedAtTheEndOfTheLast) {
  StartInLobby({.level = 9});
  ASSERT_TRUE(Play());
  ASSERT_TRUE(LeaveUnreachableMatch());
  StartMatch({.playersCount = 2, .gameType = EGameType::VersusAI});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "a match against the computer"));
  // Ends the match through the room at once, without playing it out.
  Room()->AddFinishedPlayer(Match().OwnerPlayer()->SlotIndex);
  const std::string room = Room()->Name();
  // Waits only until the record no longer names this match. The kill then falls between that
  // change and the clean-up of the table, and a later kill would miss the case.
  ASSERT_TRUE(WaitUntil([&] { return User().lastUncompleteRoomId != room; }, 10, "the end of the match"));
  Kill();
  ASSERT_TRUE(WaitFor("Later"));
  // The restart asks about the waiting online match. Putting it off leads to the lobby, where a
  // new match against the computer can begin.
  Tap("Later");
  ASSERT_TRUE(WaitUntil(IsInLobby));
  StartMatch({.playersCount = 2, .gameType = EGameType::VersusAI});
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "another one"));
  // A table left over from the last match would still count as finished. The new one must be open
  // and have its four tokens.
  EXPECT_FALSE(Room()->GameFinished());
  EXPECT_EQ(Room()->GetPlayerTokens(Match().OwnerPlayer()->SlotIndex).size(), 4U);
}

TEST_F(PlayedMatchTest, ALockedCityCannotBePlayedThroughTheRace) {
  // The clock counts microseconds, so the second part adds one hour to the start of the day. It is
  // set before the app starts, which then finds the race open.
  clock->SetUtc(1'767'571'200LL * 1'000'000 + 3'600'000'000LL);  // a Monday, on which a race begins
  StartInLobby({.level = 6, .cities = 1});
  ASSERT_TRUE(WaitFor("JoinRace"));
  Wait(0.5);
  Tap("JoinRace");
  Wait(0.5);
  Tap("SelectModeView/Close");
  Wait(1.5);
  // Each round first brings the locked city into view and then opens a set-up screen by another
  // way. The city chosen there must be the unlocked one, whatever the lobby shows.
  for (const char* way : {"the standings", "the sandbox", "friends and bots"}) {
    Drag("RoomSelection/Scroll", {0, -840}, 3);
    Wait(1);
    // Proves that the drag reached the locked city. Without this the checks below could pass with
    // the open city in view.
    ASSERT_TRUE(IsShown("PlayToUnlock")) << way;
    // A `string_view` compares the characters. Two plain `const char*` would compare addresses.
    if (way == std::string_view("the sandbox")) {
      Tap("Sandbox");
      Wait(0.5);
      EXPECT_EQ(GameData::CurrentRoom()->roomName, "lagos");
      Tap("SettingsView/Close");
    } else if (way == std::string_view("friends and bots")) {
      Tap("FriendsAndLocal");
      Wait(0.5);
      EXPECT_EQ(GameData::CurrentRoom()->roomName, "lagos");
      Tap("LocalMultiplayerView/Close");
    } else {
      Tap("Race");
      ASSERT_TRUE(WaitFor("RacePlay"));
      Wait(1);
      Tap("RacePlay");
      Wait(0.5);
      // The race's own screen is checked by its price, which is the 100 of the open city.
      EXPECT_EQ(TextOf("EntryFee/Fee"), "100");
      Tap("SelectModeView/Close");
    }
    Wait(1);
  }
  // After the screens, the same path is taken once more up to a real match, since the city shown
  // and the city played could differ.
  Drag("RoomSelection/Scroll", {0, -840}, 3);
  Wait(1);
  Tap("Race");
  ASSERT_TRUE(WaitFor("RacePlay"));
  Wait(1);
  Tap("RacePlay");
  Wait(0.5);
  Tap("Start");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the start"));
  EXPECT_EQ(GameData::Match().city->roomName, "lagos");
  Kill();
  // The stake was 100 and not that of a dearer city, and the restart didn't take it twice.
  EXPECT_EQ(User().coins, 900);
}

TEST_F(PlayedMatchTest, WhoQuitsASecondMatchSeesTheirCoinsInTheLobby) {
  // 200 coins pay for exactly two matches at 100 each, so what is left at the end can only be the
  // reward added below.
  StartInLobby({.level = 9, .coins = 200, .abValues = {{"gameLooping", 1}}});
  ASSERT_TRUE(Play());
  Room()->AddPlayerReward(Match().OwnerPlayer()->SlotIndex, RewardType::Coin, 25, RewardType::Coin);
  ASSERT_NO_FATAL_FAILURE(Lose());
  Tap("GameFinishDialog/PlayAgain");
  // Waits for the lost match to go, so that the next line can't take it for the second one.
  WaitUntil([] { return !IsStarted(); }, 10, "the end of the first match");
  ASSERT_TRUE(WaitUntil(IsStarted, 30, "the second match"));
  Wait(5);
  Quit();
  ASSERT_TRUE(TappingPlayer(*this).PlayToLobby());
  Wait(0.2);
  // 200 - 100 + 25 - 100 = 25. The lobby's counter is compared as well as the record, as it could
  // still show an earlier sum.
  EXPECT_EQ(TextOf("LobbyMainView/Coins"), "25");
  EXPECT_EQ(User().coins, 25);
}

TEST_F(PlayedMatchTest, AFriendsMatchGivesNoPointsForTheRace) {
  clock->SetUtc(1'767'571'200LL * 1'000'000 + 3'600'000'000LL);
  StartInLobby({.level = 6});
  // So many tiles are asked for that an ordinary board would surely have some. It is set before
  // the room is opened, because the tiles are looked up right after that.
  Config().leaderBoardConfigs.front()->leaderboardObjectiveData->InitialSpawnCount = 20;
  ASSERT_TRUE(WaitFor("JoinRace"));
  Wait(0.5);
  // Anna has to be in the race, or the lack of its tiles would prove nothing about a room for
  // friends.
  Tap("JoinRace");
  Wait(0.5);
  Tap("SelectModeView/Close");
  Wait(1.5);
  OpenFriendsRoom(*this);
  EXPECT_TRUE(Room()->GetDynamicTilesByType(BoardTileActionType::LeaderboardReward).empty());
}

}  // namespace
}  // namespace ludo
