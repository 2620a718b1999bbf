/*
 * Plays the weekly race against a virtual clock: joining, scoring, the end, the claim or the
 * automatic payment, and the race that follows. The tests drive the real lobby by taps and jump
 * over hours or weeks, either with the app open or through a restart, and then compare coins,
 * points and the current race. Most of them guard one rule: a prize is paid exactly once, whatever
 * happens to the clock, the configuration, the network or the process. RaceMatchTest adds whole
 * matches, in which items on the board bring the points and the room decides which of them count.
 */
#include <set>

#include "../lobby/lobby_stage.h"
#include "../match/app_match_stage.h"
#include "accounts/social_handle_manager.h"
#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/models/config_document.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leader_board_dialog.h"
#include "lobby/race/leader_board_tutorial_dialog.h"
#include "lobby/race/slot_view_item.h"
#include "match/board/board_item.h"
#include "match/board/token.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/object/scenes.h"
#include "platform/record/record_json.h"
#include "race/leader_board_manager.h"
#include "race/race_opponents.h"
#include "server/backend/data_limit.h"
#include "services/startup/restart_manager.h"
#include "services/util/util.h"
#include "support/tapping_player.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

// The packaged race runs from each Monday for six days.
constexpr int64_t FirstMonday = 1'767'571'200, Hour = 3600, Day = 24 * Hour, Week = 7 * Day, Length = 6 * Day;
// What a player starts with, and what the first and the last rank of the packaged race pay.
constexpr int StartCoins = 1000, WinnersCoins = 150'000, LastCoins = 1500;
constexpr int WinnersPoints = 1000;  // more than any opponent gets

class RaceTest : public LobbyStage {
 public:
  // Asked for anew at each use, because the tests restart the app and the current race changes
  // from week to week.
  static LeaderBoardManager& Races() { return *LeaderBoardManager::Instance(); }
  // A race must exist. Below the level that opens races there may be none, and the pointer is then
  // empty.
  static LeaderBoardData& Race() { return *Races().CurrentLeaderBoard; }

  // When the prize of the joined race can no longer be claimed, and comes by itself.
  static int64_t EndOfClaim() { return Race().schedule->StartTime() + Length + Race().LeaderBoardConfig->timeWaitToClaimReward; }
  // The clock counts microseconds, the tests count seconds.
  int64_t Now() const { return clock->Utc() / 1'000'000; }
  // Gives the start of the following week, even for a time that is itself a Monday's start.
  // Wednesday at midnight is 2 days into the week, so 7 - 2 = 5 days are added. The time must not
  // lie before FirstMonday, or the remainder is negative and the result a week too late.
  static int64_t MondayAfter(int64_t time) { return time + Week - (time - FirstMonday) % Week; }

  // Races open at level 5, so the default player can join one. Tests of the opening pass level 4.
  void StartAt(int64_t time, int level = 6) {
    clock->SetUtc(time * 1'000'000);
    StartInLobby({.level = level, .coins = StartCoins});
  }
  // Both times become doubles first, so the fraction of the current second is kept.
  double SecondsUntil(int64_t time) const { return static_cast<double>(time) - static_cast<double>(clock->Utc()) / 1e6; }
  // The app stays open all the time.
  void SkipTo(int64_t time) {
    clock->Advance(static_cast<int64_t>(SecondsUntil(time) * 1e6));
    // Gives the open app time to notice the jump and act on it.
    Wait(2.5);
  }
  void Join() {
    // A failed assertion leaves only this helper, and the calling test goes on.
    ASSERT_TRUE(WaitFor("JoinRace"));
    Wait(0.5);
    Tap("JoinRace");
    ASSERT_EQ(ViewName(), "SelectModeView");
  }
  void JoinAndScore(int points) {
    Join();
    Tap("SelectModeView/Close");
    // Scoring must come after joining, since points from before are ignored.
    Races().UpdateOwnerScore(points);
    DataManager::Instance()->SaveUserData();
    Wait(1.5);
  }
  // Removes the prize for the players in the lower half.
  static void TakeAwayConsolation() {
    // A tier's Rank is the last rank it covers, so this one reaches down to the end of the table.
    std::erase_if(Race().LeaderBoardConfig->rewardDatas, [](const auto& tier) { return tier.Rank == 100; });
  }
  void PressMainButton(const std::string& caption) {
    ASSERT_TRUE(WaitFor("RacePlay"));
    // While PreventTouch is shown, taps don't reach the button.
    WaitUntil([this] { return !IsShown("PreventTouch"); });
    Wait(0.5);
    EXPECT_EQ(TextOf("RacePlay"), caption);
    Tap("RacePlay");
  }
};

// The table uses a length of 1000 and a highest target of 100. With share 0.25 and time 0.2, a
// target of 100 has 25 points at 200. At 600, half of the remaining time is over, so half of the
// other 75 points are added: 62.5, which gives 62. A target of 50 gets its quarter, 12, by 200 and
// then no more.
TEST(RaceOpponentsTest, TheOneWithTheHighestTargetReachesItAndTheOneWithTheLowestStopsEarly) {
  struct Case {
    float share, time;
    int target;
    float elapsed;
    int points;
  };
  for (const auto& [share, time, target, elapsed, points] :
       {Case{0.25F, 0.2F, 100, 0, 0}, Case{0.25F, 0.2F, 100, 100, 12}, Case{0.25F, 0.2F, 100, 200, 25}, Case{0.25F, 0.2F, 100, 600, 62},
        Case{0.25F, 0.2F, 100, 1000, 100}, Case{0.25F, 0.2F, 75, 1000, 38}, Case{0.25F, 0.2F, 50, 200, 12}, Case{0.25F, 0.2F, 50, 1000, 12},
        Case{0.5F, 0, 100, 500, 75}, Case{0.5F, 1, 100, 500, 25}, Case{0.5F, 0, 100, 0, 0}}) {
    LeaderBoardConfig definition;
    definition.maxBotPoint = 100;
    definition.fasterProgressRequirementShare = share;
    definition.fasterProgressTime = time;
    EXPECT_EQ(race_opponents::PointsOnSchedule(definition, target, elapsed, 1000), points) << target << " " << elapsed;
  }
}

// If the player opens something just before the invitation comes, the invitation must not cover it.
TEST_F(RaceTest, TheInvitationOpensOverTheLobbyOrNotAtAll) {
  // Each entry names what the player taps and what must then be on the screen.
  const struct {
    const char *opens, *shows;
  } ways[] = {{"LobbyMainView/Play", "SelectModeView"}, {"ShopTab", "ShopView"}, {"KeyBar", "CityUnlockKeyPopup"}};
  StartAt(FirstMonday + Hour);
  for (const auto& way : ways)
    for (double after : {0.3, 0.8, 1.2}) {
      SCOPED_TRACE(std::string(way.shows) + " after " + std::to_string(after) + " s");
      ASSERT_TRUE(WaitFor("JoinRace"));
      Wait(0.5);
      Tap("LeaderBoardTutorialDialog/Close");
      // The jump makes the next invitation due. The waits that follow place the tap at different
      // moments around its arrival.
      clock->Advance(static_cast<int64_t>(LobbyMainView::RaceInvitationPause * 1e6));
      Wait(after);
      // The invitation was faster than the tap, so there is nothing to check. The next round finds
      // it open and closes it.
      if (IsDialogOpen<LeaderBoardTutorialDialog>()) continue;
      Tap(way.opens);
      for (int i = 0; i < 30; i++) {
        Wait(0.1);
        // For about the first half second, an invitation that was already on its way may show, as
        // long as the opened view isn't visible. From the seventh look on, it must be gone.
        ASSERT_FALSE(IsDialogOpen<LeaderBoardTutorialDialog>() && (i > 5 || IsShown(std::string(way.shows) + "/Container")));
      }
      EXPECT_TRUE(IsShown(std::string(way.shows) + "/Container"));
      // The key popup lies over the lobby and is closed by a tap beside it. The other two are
      // views that have to be changed back.
      if (way.opens == std::string("KeyBar"))
        TapAt({12, 1500});
      else
        ViewManager::Instance()->Change<LobbyMainView>();
    }
}

// Closing the invitation is the only way to decline it.
TEST_F(RaceTest, WhoClosesTheInvitationHasTheLobbyForThemselves) {
  StartAt(FirstMonday + Hour);
  ASSERT_TRUE(WaitFor("JoinRace"));
  Wait(0.5);
  Tap("LeaderBoardTutorialDialog/Close");
  // The second tab brings the lobby back, which is where an invitation could appear again.
  for (const char* tab : {"ShopTab", "HomeTab"}) {
    Wait(5);
    EXPECT_FALSE(IsDialogOpen<LeaderBoardTutorialDialog>());
    Tap(tab);
  }
  Wait(5);
  EXPECT_FALSE(IsDialogOpen<LeaderBoardTutorialDialog>());
  ComeBackFromMatch({});
  Wait(5);
  EXPECT_FALSE(IsDialogOpen<LeaderBoardTutorialDialog>()) << "another scene was only a short visit";
  // The refusal holds only for this pause; after it, the player is asked again.
  clock->Advance(static_cast<int64_t>(LobbyMainView::RaceInvitationPause * 1e6));
  Frames(2);
  EXPECT_TRUE(WaitFor("JoinRace"));
}

TEST_F(RaceTest, OpponentsStayTheSameThroughRestartsAndNeverLosePoints) {
  StartAt(FirstMonday + Hour);
  Races().UpdateOwnerScore(5);
  EXPECT_EQ(Races().GetUserScore(), 0) << "before joining";
  JoinAndScore(10);
  const auto standings = [] {
    // The names serve as keys, so the size of 21 also shows that no two players share a name.
    std::map<std::string, int> points;
    for (const auto& row : Race().listPlayers) points[row->PlayerName] = row->Point;
    return points;
  };
  auto before = standings();
  ASSERT_EQ(before.size(), 21U);
  EXPECT_EQ(Race().GetUserRankInLeaderBoard(), 1);

  for (int64_t day = 1; day < 3; day++) {
    // The first day passes with the app open, the second with the app killed. Opponents must go on
    // in both cases.
    day % 2 ? SkipTo(FirstMonday + day * Day) : Kill(SecondsUntil(FirstMonday + day * Day));
    const auto now = standings();
    // If an opponent had been replaced, at would throw for the missing name.
    for (const auto& [name, points] : before) EXPECT_GE(now.at(name), points) << name << " on day " << day;
    before = now;
  }
  EXPECT_EQ(Races().GetUserScore(), 10);
  EXPECT_GT(Race().GetUserRankInLeaderBoard(), 15);
  EXPECT_EQ(std::ranges::count_if(Race().listPlayers, [](const auto& row) { return row->IsChasingBot; }), 3);
  // An opponent's target lies from 500 to 999, so WinnersPoints beats them all. Its points never
  // exceed the target.
  for (const auto& row : Race().listPlayers)
    EXPECT_TRUE(row->IsUser || (row->MaxPoint >= WinnersPoints / 2 && row->MaxPoint < WinnersPoints && row->Point <= row->MaxPoint));
}

TEST_F(RaceTest, OpponentsLookDifferentWhileThereAreFaces) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(1);
  std::map<std::string, int> faces;
  for (const auto& row : Race().listPlayers)
    if (!row->IsUser) faces[row->AvatarUrl]++;
  // One face fewer than configured, because the player's own is left to the player.
  EXPECT_EQ(faces.size(), DataManager::Instance()->configData->avatarUrls.size() - 1);
  EXPECT_FALSE(faces.contains(DataManager::Instance()->Profile().userAvatarUrl));
  for (const auto& [face, count] : faces) EXPECT_LE(count, 2) << face;
}

// When the player comes back, the next race already runs. They enter it with the opponents that everybody else meets at that time.
TEST_F(RaceTest, AResultWaitsThroughTheNextWeekAndThenTheRunningRaceIsOffered) {
  StartAt(FirstMonday + Hour);
  int coins = StartCoins;
  for (const int64_t daysLater : {1, 3, 6}) {
    SCOPED_TRACE(std::to_string(daysLater) + " days later");
    JoinAndScore(WinnersPoints);
    const int64_t end = Race().schedule->StartTime() + Length;
    // A race ends when Sunday begins. One day and 12 hours later is Monday noon, just into the
    // next race; six days and 12 hours later is noon on its last day.
    Kill(SecondsUntil(end + daysLater * Day + 12 * Hour));
    // The old prize hasn't been paid by itself yet: the player still has to claim it.
    EXPECT_EQ(User().coins, coins);
    EXPECT_EQ(Races().GetUserScore(), WinnersPoints);
    PressMainButton("Claim");
    ASSERT_TRUE(WaitFor("ChestRewardOpenDialog/ContinueCTA"));
    TapThrough();
    ASSERT_TRUE(WaitFor("JoinRace", 15));
    EXPECT_EQ(User().coins, coins += WinnersCoins);

    const int64_t monday = end + Day;
    EXPECT_EQ(Race().schedule->StartTime(), monday);
    EXPECT_NEAR(Races().RemainingTimeLeaderBoard(), SecondsUntil(monday + Length), 2);
    EXPECT_EQ(Races().GetUserScore(), 0);
    // Opponents must stand where the schedule puts them at this moment, as if the player had been
    // there since Monday. Chasing ones are left out of the comparison. One point of tolerance
    // covers the time that passes between the two calculations.
    for (const auto& row : Race().listPlayers)
      if (!row->IsUser && !row->IsChasingBot)
        EXPECT_NEAR(row->Point, race_opponents::PointsOnSchedule(*Race().LeaderBoardConfig, row->MaxPoint, Now() - monday, Length), 1);
  }
  // The last prize must also have been stored, not just shown.
  Kill();
  EXPECT_EQ(User().coins, coins);
}

// Each week, the race ends in another way.
TEST_F(RaceTest, EveryWeekPaysItsPrizeExactlyOnce) {
  // Each ending gets the time at which the race ends, and must leave the prize paid when it
  // returns.
  const std::function<void(int64_t)> endings[] = {
      [this](int64_t end) {  // claimed
        SkipTo(end);
        PressMainButton("Claim");
        TapThrough();
      },
      [this](int64_t end) {  // claimed after a restart, and killed before the chest is open
        Restart(SecondsUntil(end + Hour));
        PressMainButton("Claim");
        // Half a second is too short for the chest, yet the coins must be there after the kill. So
        // they can't depend on the animation.
        Wait(0.5);
        Kill();
      },
      [this](int64_t /*end*/) { Kill(SecondsUntil(EndOfClaim() + Hour)); },  // away until it is too late to claim
      [this](int64_t /*end*/) {                                              // the countdown runs out under the open dialog
        // SkipTo itself waits 2.5 seconds, so about 3.5 are left on the countdown when the dialog
        // is checked.
        SkipTo(EndOfClaim() - 6);
        EXPECT_TRUE(IsDialogOpen<LeaderBoardDialog>());
        Wait(16);
      }};

  StartAt(FirstMonday + Hour);
  int coins = StartCoins;
  int64_t monday = FirstMonday;
  std::set<std::string> races;
  for (const auto& ending : endings) {
    SCOPED_TRACE("week " + std::to_string(races.size() + 1));
    // insert reports false for an id that was there before, so each week must have a new one.
    EXPECT_TRUE(races.insert(Race().idLeaderBoard).second);
    EXPECT_EQ(Race().schedule->StartTime(), monday);
    EXPECT_EQ(Races().GetUserScore(), 0);
    JoinAndScore(WinnersPoints);
    ending(monday + Length);
    coins += WinnersCoins;
    EXPECT_EQ(User().coins, coins);

    // Taken from the current time, since some endings stay in the race's own week and others run
    // past the end of the claim.
    monday = MondayAfter(Now());
    SkipTo(monday + 2 * Hour);
    // The same sum again: the start of a new race must not pay the old prize a second time.
    EXPECT_EQ(User().coins, coins);
    // The paid race has been removed, and only the new one is kept.
    EXPECT_EQ(LeaderBoardManager::ListLeaderBoardDatas().size(), 1U);
  }
  Kill();
  EXPECT_EQ(User().coins, coins);
  // The first prize also holds one crown key, so four weeks give four.
  EXPECT_EQ(CountOf("key_crown"), 4);
}

// The result must be the same whether or not the player opens the game during the race.
TEST_F(RaceTest, EndsWithThePointsThatEverybodyHadAtItsEnd) {
  StartAt(FirstMonday + Hour);
  for (const bool looksIn : {false, true}) {
    SCOPED_TRACE(looksIn ? "looks in on Wednesday" : "stays away");
    JoinAndScore(5);
    const int64_t monday = Race().schedule->StartTime();
    if (looksIn) Kill(SecondsUntil(monday + 2 * Day));
    Kill(SecondsUntil(monday + Length + Hour));
    // With 5 points the player is last in both rounds, behind all 20 opponents.
    EXPECT_EQ(Race().GetUserRankInLeaderBoard(), 21);
    Races().UpdateOwnerScore(WinnersPoints);  // the points of a match that ended after the race
    EXPECT_EQ(Races().GetUserScore(), 5);
    // Nobody claims, so the prize has come by itself when the app starts in a later week.
    Kill(SecondsUntil(MondayAfter(EndOfClaim()) + Hour));
    // The sum grows by 1500 in each round: 2500 after the first, 4000 after the second.
    EXPECT_EQ(User().coins, StartCoins + (looksIn ? 2 : 1) * LastCoins);
  }
}

TEST_F(RaceTest, APrizeThatWaitsIsPaidByTheTermsUnderWhichItWasWon) {
  using Content = ConfigDataModel;
  // Each change takes away something that the payment needs: the whole definition, its id, its
  // prizes, the time for claiming, or an item that is part of the prize.
  const std::function<void(Content&)> changes[] = {
      [](Content& config) { config.LeaderBoardConfigModels.Edit().clear(); },
      [](Content& config) { config.LeaderBoardConfigModels->front()->Id = "race_of_the_next_season"; },
      [](Content& config) { config.LeaderBoardConfigModels->front()->RewardDatas.Edit().clear(); },
      [](Content& config) { config.LeaderBoardConfigModels->front()->TimeWaitToClaimReward = 0; },
      [](Content& config) { std::erase_if(config.CollectionItems.Edit(), [](const auto& item) { return item->Id == "key_crown"; }); }};
  StartAt(FirstMonday + Hour);
  int coins = StartCoins, crownKeys = 0;
  int64_t monday = FirstMonday;
  for (const auto& change : changes) {
    SCOPED_TRACE("week " + std::to_string((monday - FirstMonday) / Week + 1));
    JoinAndScore(WinnersPoints);
    // The app ends in the middle of the race, and the next life starts with the changed
    // configuration.
    End(Ending::Quit, SecondsUntil(monday + 3 * Day));
    const auto config = ReadConfigDocument();
    change(*config);
    UseBackend(std::make_shared<TestBackend>(*config));
    Start();
    EXPECT_EQ(RaceTest::Races().GetUserScore(), WinnersPoints);
    SkipTo(monday + Length + Hour);
    // Also when the new configuration allows no time to claim, the joined race keeps its own term.
    EXPECT_EQ(User().coins, coins) << "before the player can have claimed it";
    // The end is computed from the definition that the race carries with it, not from the new
    // configuration.
    SkipTo(EndOfClaim() + Hour);
    Wait(15);
    EXPECT_EQ(User().coins, coins += WinnersCoins);
    monday = MondayAfter(Now());
    End(Ending::Quit, SecondsUntil(monday + Hour));
    // The ordinary configuration returns before the keys are counted, because one of the changed
    // ones doesn't know the crown key. It also supplies the next race to join.
    UseBackend(std::make_shared<TestBackend>());
    Start();
    EXPECT_EQ(User().coins, coins);
    EXPECT_EQ(CountOf("key_crown"), ++crownKeys);
    ASSERT_TRUE(WaitFor("JoinRace"));
  }
}

// A race takes up half of a save. The next race can begin before the prize of the last one has been claimed, so there can be two.
TEST_F(RaceTest, TwoRacesFitIntoTheSaveThatAFullBackendTakesFromEverybody) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(70);
  const auto save = DataManager::GetUserDataModel(*DataManager::Instance()->userData);
  // The same race is entered twice, which stands for an unclaimed race beside a running one.
  save->QuickLeaderBoardDataModels.push_back(save->QuickLeaderBoardDataModels[0]);
  EXPECT_LT(WriteJson(*save).size(), backend::DataLimit::OrdinaryRecordBytes);
}

TEST_F(RaceTest, TheOpenLobbyShowsAPrizeThatIsPaidByItself) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(WinnersPoints);
  SkipTo(EndOfClaim() + 10);
  ASSERT_TRUE(WaitUntil([] { return User().coins == StartCoins + WinnersCoins; }));
  Wait(1);
  // Compares what the screen says, as the balance alone could be right while the label still shows
  // the old sum.
  EXPECT_EQ(TextOf("Coins/Amount"), Util::NumberToFormattedTextWithSpace(User().coins));
}

TEST_F(RaceTest, ADialogLeftOpenDoesNotPayWhatWasPaidBehindIt) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(WinnersPoints);
  SkipTo(FirstMonday + Length);
  ASSERT_TRUE(WaitFor("RacePlay"));
  // Otherwise the lobby would close the dialog.
  Races().onKnockoutRaceTimeChanged.Clear();
  SkipTo(EndOfClaim() + Hour);
  // The prize has already come by itself, so this press on the old dialog must add nothing. It
  // must not mark the race that has since begun as claimed either.
  PressMainButton("Claim");
  Wait(1);
  EXPECT_EQ(User().coins, StartCoins + WinnersCoins);
  EXPECT_FALSE(Race().IsClaimedReward) << "the next race";
}

TEST_F(RaceTest, PointsAndAClaimThatTheBackendNeverHeardOfCount) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(1);
  // From here on the backend knows only the first point. The other 999 and the later claim exist
  // on the device alone.
  Backend().Fail("save_user_data", {Fault::Refused});
  Races().UpdateOwnerScore(WinnersPoints - 1);
  DataManager::Instance()->SaveUserData();
  Kill();
  SkipTo(FirstMonday + Length);
  PressMainButton("Claim");
  ASSERT_TRUE(WaitUntil([] { return User().coins == StartCoins + WinnersCoins; }));
  End(Ending::Killed);
  Backend().Heal();
  // The backend now answers again with its older record. It must not win over the device, or the
  // claim would be forgotten and paid twice.
  Start();
  SkipTo(FirstMonday + Week + Hour);
  EXPECT_EQ(User().coins, StartCoins + WinnersCoins);
  // The refused saves were caused on purpose, so their messages are taken out of the list of
  // errors.
  std::erase_if(errors, [](const std::string& error) { return error.find("save_user_data") != error.npos; });
}

TEST_F(RaceTest, AGuestDoesNotInheritTheRaceOfWhoLoggedOut) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(WinnersPoints);
  SetOnline(false);
  SocialHandleManager::Instance()->LoginBackToGuestAccount();
  Frames();
  ASSERT_TRUE(WaitForFirstScreen());
  // After a restart the data comes from storage, so a race that had merely been hidden would show
  // up here.
  Restart();
  EXPECT_TRUE(DataManager::Instance()->userData->leaderBoardDatas.empty());
}

TEST_F(RaceTest, ARankWithoutAPrizeGetsNothingAndAClaimWaitsForTheNetwork) {
  StartAt(FirstMonday + 2 * Day);
  JoinAndScore(1);
  // One point gives a rank in the lower half, which now has no prize. The button therefore says
  // "Continue".
  TakeAwayConsolation();
  SkipTo(FirstMonday + Length);
  ASSERT_TRUE(WaitFor("RacePlay"));
  EXPECT_EQ(SentEvents("app_specialevent").size(), 1U);
  EXPECT_EQ(TextOf("LeaderBoardDialog/Timer"), "Finished");
  // The finished race can't be closed away at first. Once the claim has failed for lack of a
  // network, the player gets the way out.
  EXPECT_FALSE(IsShown("LeaderBoardDialog/Close"));

  SetOnline(false);
  PressMainButton("Continue");
  Wait(1.5);
  EXPECT_TRUE(IsShown("LeaderBoardDialog/Close"));
  Tap("ProblemExplanationDialog/Ok");
  // A failed attempt leaves the race open, so the same button works when the network is back.
  EXPECT_FALSE(Race().IsClaimedReward);

  SetOnline(true);
  PressMainButton("Continue");
  Wait(12);
  EXPECT_TRUE(IsIdle());
  EXPECT_FALSE(IsShown("Race"));
  EXPECT_EQ(User().coins, StartCoins);
  // The race ended as Sunday began and the next starts on Monday, a day later. The tolerance
  // covers the waits above.
  EXPECT_NEAR(Races().PreDurationTime(), Day, 30);
}

TEST_F(RaceTest, TheLevelThatOpensTheRaceStartsOneAtOnce) {
  // Level 4 on a Sunday: the player is too low for races, and the calendar has none running.
  StartAt(FirstMonday + Length + Hour, 4);
  EXPECT_FALSE(Races().CurrentLeaderBoard);
  // Exactly the experience that is missing for level 5.
  ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(5) - User().exp});
  TapThrough([] { return IsDialogOpen<LeaderBoardTutorialDialog>(); });
  ASSERT_TRUE(WaitFor("JoinRace"));
  // The new race counts as begun about ten minutes ago, so that much of its six days is already
  // gone.
  EXPECT_NEAR(Races().RemainingTimeLeaderBoard(), Length - 600, 20);
  Press(Key::Escape);
  EXPECT_FALSE(IsDialogOpen<LeaderBoardTutorialDialog>());
  EXPECT_FALSE(Race().IsUserJoinLeaderBoard);
  Restart(Hour);
  EXPECT_EQ(Race().name, "race_weekly");
  // The restart must find the race again and not make a second one beside it.
  EXPECT_EQ(LeaderBoardManager::ListLeaderBoardDatas().size(), 1U);
}

// It runs from Saturday to Friday, across the beginning of the calendar's.
TEST_F(RaceTest, TheFirstRaceLeavesTheCalendarAsItIs) {
  StartAt(FirstMonday + 5 * Day + 12 * Hour, 4);
  OpenTheRace();
  Restart(Hour);
  // The first race began on Saturday at noon and ended on Friday at noon. An hour later the
  // calendar's race of that week is still running, so the player is invited to it.
  SkipTo(FirstMonday + Week + 4 * Day + 13 * Hour);
  ASSERT_TRUE(WaitFor("JoinRace", 15));
  for (const int64_t start : {Week, 2 * Week, 3 * Week}) {
    SkipTo(FirstMonday + start + 5 * Day);
    Wait(12);
    EXPECT_TRUE(Races().HasActiveLeaderBoard());
    // From then on each race starts on a Monday, with no trace of the odd first one.
    EXPECT_EQ(Race().schedule->StartTime(), FirstMonday + start);
  }
}

TEST_F(RaceTest, RacesNobodyJoinsPayNothingAndTakeTurnsThroughTheArtwork) {
  StartAt(FirstMonday + Hour);
  for (int week = 1; week <= 5; week++) {
    SkipTo(FirstMonday + week * Week + Hour);
    ASSERT_TRUE(WaitFor("JoinRace"));
    // There are five themes and each new race moves on by one, so week 5 is back at 0.
    EXPECT_EQ(static_cast<int>(PreferenceManager::GetLeaderBoardType()), week % 5);
    EXPECT_EQ(Get<Image>("LeaderBoardTutorialDialog/Scenery").Sprite(), RaceTheme::Current().Scenery());
  }
  EXPECT_EQ(User().coins, StartCoins);
}

TEST_F(RaceTest, ADefinitionThatIsOverForGoodMakesNoMoreRaces) {
  StartAt(FirstMonday + Hour);
  // The schedule is cloned, changed and put back whole. With an end at the close of the first
  // race, no later one can begin.
  auto once = Clone(*Config().leaderBoardConfigs.front()->schedule->RawSchedule());
  once->End = FirstMonday + Length;
  Config().leaderBoardConfigs.front()->schedule = std::make_shared<Schedule>(once);
  SkipTo(FirstMonday + Week + Hour);
  const ELeaderBoardType theme = PreferenceManager::GetLeaderBoardType();
  // If the theme moved on with each vain attempt to make a race, this wait would show it.
  Wait(25);
  EXPECT_TRUE(LeaderBoardManager::ListLeaderBoardDatas().empty());
  EXPECT_EQ(PreferenceManager::GetLeaderBoardType(), theme);
}

TEST_F(RaceTest, TheClockGoesOnAfterTheAppHasRestartedItself) {
  StartAt(FirstMonday + Hour);
  JoinAndScore(WinnersPoints);
  RestartManager::Instance()->RestartApp();
  Frames(2);
  WaitForFirstScreen();
  // Nobody claims here. Only a race clock that still runs after the restart can bring the prize.
  SkipTo(EndOfClaim() + Hour);
  EXPECT_EQ(User().coins, StartCoins + WinnersCoins);
}

TEST_F(RaceTest, AStartWithAnotherDateEndsNoRace) {
  StartAt(FirstMonday + Hour);
  const auto startElsewhen = [this](int64_t days) {
    // The first start has the wrong date and the second has the right one again. What the first
    // did to the race would show in the second.
    for (const int64_t shift : {days, -days}) {
      End(Ending::Quit, 60);
      clock->SetUtc(clock->Utc() + shift * Day * 1'000'000);
      Start();
      Wait(1);
    }
  };
  for (const int64_t days : {9, 60, 400}) {
    startElsewhen(days);
    EXPECT_TRUE(Races().HasActiveLeaderBoard()) << days;
  }
  EXPECT_EQ(LeaderBoardManager::ListLeaderBoardDatas().size(), 1U);
  JoinAndScore(70);
  // A joined race is tried only with a date in the past, since a date far ahead would end it and
  // pay its prize.
  startElsewhen(-400);
  EXPECT_EQ(Races().GetUserScore(), 70);
}

// This race began when the player reached its level. So the regular race and that of the next season both began earlier.
TEST_F(RaceTest, TheJoinedRaceGoesOnWhateverElseBegins) {
  StartAt(FirstMonday + 2 * Day, 4);
  ComeBackFromMatch({.exp = DataManager::Instance()->GetExpSumToReachLevel(5) - User().exp});
  TapThrough([] { return IsDialogOpen<LeaderBoardTutorialDialog>(); });
  JoinAndScore(WinnersPoints);
  const std::string joined = Race().idLeaderBoard;
  // Four days back lies before the regular race of this week began, and four days ahead restores
  // the date.
  for (const int64_t shift : {-4 * Day, 4 * Day}) {
    End(Ending::Quit, 60);
    clock->SetUtc(clock->Utc() + shift * 1'000'000);
    Start();
    Wait(1);
  }
  EXPECT_EQ(Race().idLeaderBoard, joined) << "after a start with a date four days too early";

  End(Ending::Quit, Day);
  const auto season = ReadConfigDocument();
  // New ids make these definitions a different season, in which the joined race has no definition
  // of its own.
  for (const auto& definition : season->LeaderBoardConfigModels.Edit()) definition->Id = "next_" + *definition->Id;
  UseBackend(std::make_shared<TestBackend>(*season));
  Start();
  Wait(1);
  EXPECT_EQ(Race().idLeaderBoard, joined) << "in the next season";
  EXPECT_EQ(Races().GetUserScore(), WinnersPoints);
  // The race began about two days after the Monday, so it also ends two days after the regular
  // one.
  SkipTo(FirstMonday + 2 * Day + Length + Hour);
  PressMainButton("Claim");
  TapThrough();
  Wait(12);
  EXPECT_EQ(Race().name, "next_race_weekly");
}

// In plain `./play` the game has only the phone's own date.
TEST_F(RaceTest, ARaceThatAWrongDateHasEndedDoesNotBeginAnew) {
  StartAt(FirstMonday + Hour);
  int coins = StartCoins;
  for (const bool isClaimed : {false, true}) {
    SCOPED_TRACE(isClaimed ? "claimed" : "paid by itself");
    JoinAndScore(WinnersPoints);
    // For a claim, a week ahead is enough: the race is over and its prize still waits. To be paid
    // by itself, the jump must pass the end of the claim, here by a day.
    const int64_t monday = Race().schedule->StartTime(), ahead = isClaimed ? Week : EndOfClaim() + Day - Now();
    coins += WinnersCoins;
    for (const int64_t shift : {ahead, -ahead}) {
      End(Ending::Killed, 60);
      clock->SetUtc(clock->Utc() + shift * 1'000'000);
      Start();
      if (isClaimed && shift > 0) PressMainButton("Claim");
      Wait(1);
      // Checked after the jump ahead and again after the return, when the same race could
      // otherwise run and pay once more.
      EXPECT_EQ(User().coins, coins);
    }
    Restart(SecondsUntil(monday + 2 * Day));
    // The date is right again and the week isn't over, but its race has been paid and stays
    // finished.
    EXPECT_FALSE(Races().HasActiveLeaderBoard());
    SkipTo(monday + Week + Hour);
    Wait(12);
    EXPECT_EQ(Race().schedule->StartTime(), monday + Week);
    EXPECT_TRUE(WaitFor("JoinRace"));
  }
}

TEST_F(RaceTest, ARaceThatHasNotBegunPaysNothing) {
  StartAt(FirstMonday + Length + Hour);
  // It is Sunday and the next race starts on Monday. The lobby offers no way to join yet, so the
  // test calls the manager and opens the dialog itself.
  Races().JoinLeaderBoard();
  DialogManager::Instance()->Show<LeaderBoardDialog>(LeaderBoardDialog::ConstructParameters());
  Wait(1);
  Tap("RacePlay");
  EXPECT_EQ(User().coins, StartCoins);
  EXPECT_FALSE(Race().IsClaimedReward);
}

TEST_F(RaceTest, ARowShowsAChestExactlyWhenItsRankHasAPrize) {
  StartAt(FirstMonday + Day);
  TakeAwayConsolation();
  SlotViewItem& row = SlotViewItem::Build(*Find("LobbyMainView"));
  // The ranks lie at the edges of the prize tiers. The same row is used for all of them, so the
  // chest of rank 10 must disappear again for rank 11.
  for (const auto& [rank, skin] : {std::pair(1, "royal"), {3, "silver"}, {4, "copper"}, {10, "copper"}, {11, ""}, {21, ""}}) {
    row.SetReward(rank);
    const SceneObject& chest = *row.Object().Find("Card")->Find("Chest");
    // A hidden chest may still carry the skin of an earlier rank, so it is read only while the
    // chest is active.
    EXPECT_EQ(chest.IsActiveSelf() ? chest.Get<Skeleton>()->initialSkin : "", skin) << rank;
  }
}

TEST_F(RaceTest, ThePlayersRowClimbsOnceAndStaysInSight) {
  StartAt(FirstMonday + 2 * Day);
  JoinAndScore(WinnersPoints);
  // Counts the rows labelled as the player's own. The climb moves a row through the list, and a
  // leftover copy would make it two.
  const auto ownRows = [this] {
    return std::ranges::count(Find("Standings")->GetAllInChildren<Label>(false), "YOU", [](const Label* label) { return label->Text(); });
  };
  Tap("Race");
  Wait(2);
  EXPECT_TRUE(IsShown("Climbing") && IsShown("PreventTouch"));
  Wait(2.5);
  // The flag must be reset too, or the climb would play again at the next opening.
  EXPECT_FALSE(IsShown("Climbing") || IsShown("PreventTouch") || IsShown("PinnedTop") ||
               DataManager::Instance()->userData->playRankUpInLeaderBoard);
  EXPECT_EQ(ownRows(), 1);
  // Scrolls the player's row out of the view, which is when its pinned copy has to appear at the
  // top.
  Drag("Standings", {0, 480}, 0.05);
  Wait(2);
  EXPECT_TRUE(IsShown("PinnedTop"));

  // When opponents move during a climb, the climb ends.
  Tap("LeaderBoardDialog/Close");
  DataManager::Instance()->userData->playRankUpInLeaderBoard = true;
  Tap("Race");
  Wait(1.5);
  // Ten minutes pass at once in the middle of the climb, enough for opponents to gain points.
  clock->Advance(600'000'000);
  Wait(0.2);
  EXPECT_FALSE(IsShown("Climbing") || IsShown("PreventTouch"));
  Wait(4);
  EXPECT_EQ(ownRows(), 1);
  EXPECT_EQ(Get<LeaderBoardDialog>("LeaderBoardDialog").GetNumberOfCells(Get<RecyclingList>("Standings")), 21);
}

class RaceMatchTest : public RaceTest {
 protected:
  // The stake multiplies race points by three.
  void PlayUntilAnItemIsTaken() {
    StartAt(FirstMonday + Hour);
    LeaderboardObjectiveData& items = *Config().leaderBoardConfigs.front()->leaderboardObjectiveData;
    // Each item is worth 2, and the stake makes that 6. Later checks count on this sum.
    items.MinValue = items.MaxValue = 2;
    // Many items on the board, so that one is soon taken.
    items.InitialSpawnCount = 20;
    Join();
    Wait(0.5);
    Tap("Stakes/Plus");
    Tap("Stakes/Plus");
    Tap("Start");
    WaitUntil([] { return Scenes::ActiveName() == "Ludo"; });
    ASSERT_TRUE(player.PlayUntil("die"));
    EXPECT_FALSE(Scenes::Root().GetAllInChildren<LBGameBoardItem>(false).empty());
    ASSERT_TRUE(player.PlayUntil([] { return Races().CollectedObjectivePerGame > 0; }));
    Frames(2);  // until the room has confirmed it
    EXPECT_EQ(Races().GetUserScore(), 6);
  }

  TappingPlayer player{*this};
};

TEST_F(RaceMatchTest, WhatWasTakenSurvivesACrash) {
  // The helper's assertions end only the helper, so this stops the test if the match never got
  // that far.
  ASSERT_NO_FATAL_FAILURE(PlayUntilAnItemIsTaken());
  Kill();
  EXPECT_EQ(Races().GetUserScore(), 6);
}

TEST_F(RaceMatchTest, GoesOnWhenTheConfigurationHasItNoMore) {
  ASSERT_NO_FATAL_FAILURE(PlayUntilAnItemIsTaken());
  const auto season = ReadConfigDocument();
  season->LeaderBoardConfigModels.Edit().clear();
  // The backend now offers no race at all, yet the match that was interrupted must still give
  // points for the joined one.
  Backend().configuration = std::make_shared<BackendContent>(*season, Resources::Packaged());
  Kill();
  ASSERT_TRUE(player.PlayUntil([] { return Races().CollectedObjectivePerGame > 0; }));
  Frames(2);
  EXPECT_GT(Races().GetUserScore(), 6);
}

// The phone notices a broken connection only later: after some seconds in a tunnel, or some frames after a night.
TEST_F(RaceMatchTest, WhatTheRoomNeverHearsOfCountsForNothing) {
  ASSERT_NO_FATAL_FAILURE(PlayUntilAnItemIsTaken());
  // Works out the points from the room's own record, with the stake of three, as the measure for
  // what the manager reports.
  const auto pointsInRoom = [] {
    int points = 0;
    for (const auto& claimed : AppMatchStage::Room()->GetPlayerClaimedData(AppMatchStage::Match().OwnerPlayer()->SlotIndex))
      if (claimed->TypeId == RewardType::EventCurrency) points += 3 * claimed->Value;
    return points;
  };
  int takenInVain = 0;
  // Whether an item is taken inside a tunnel depends on the dice, so there are four tries. The
  // check after the loop makes sure that at least one was taken.
  for (int tunnel = 0; tunnel < 4; tunnel++) {
    Backend().rooms->LoseConnection(User().UserPublicId(), LocalRooms::Notice::Nobody);
    const int taken = Races().CollectedObjectivePerGame;
    // Up to 40 steps of 0.2 seconds, about 8 seconds of playing on without a connection.
    for (int i = 0; i < 40 && AppMatchStage::IsStarted(); i++) {
      player.TapOffer();
      Wait(0.2);
    }
    takenInVain += Races().CollectedObjectivePerGame - taken;
    ASSERT_TRUE(WaitUntil([] { return !AppMatchStage::IsStarted(); }, 10, "the news"));
    ASSERT_TRUE(WaitUntil(AppMatchStage::IsStarted, 10, "the match"));
    Wait(1);
    // Back in the room, the points of unheard moves must be gone and those of confirmed ones kept.
    EXPECT_EQ(Races().GetUserScore(), pointsInRoom());
    player.PlayUntil("die");
  }
  EXPECT_GT(takenInVain, 0);

  const auto isMoveOffered = [] {
    return std::ranges::any_of(AppMatchStage::Match().OwnerPlayer()->Tokens, [](const Ref<Token>& token) {
      return token && token->TokenHolder && token->TokenHolder->TakesTapAt(token->TokenHolder->Object().Position());
    });
  };
  ASSERT_TRUE(player.PlayUntil(isMoveOffered));
  // With three kinds of places and 52 tiles each, the next move takes an item wherever it leads.
  std::vector<std::shared_ptr<DynamicTileData>> items;  // on all tiles that she can reach
  for (const ETokenHolderType type : {ETokenHolderType::Normal, ETokenHolderType::Home, ETokenHolderType::Finish})
    for (int tile = 0; tile < 52; tile++)
      items.push_back(std::make_shared<LeaderboardRewardTileData>(tile, type, BoardTileActionType::LeaderboardReward, 0,
                                                                  EObjectiveType::LeaderBoardReward));
  AppMatchStage::Room()->UpdateDynamicTiles(items);
  const int points = Races().GetUserScore(), taken = Races().CollectedObjectivePerGame;
  clock->Advance(12 * Hour * 1'000'000);
  player.TapOffer();
  // The phone doesn't know yet that the connection is gone, so it counts the item at first. The
  // score must still be the old one after the news.
  EXPECT_EQ(Races().CollectedObjectivePerGame, taken + 1);
  Wait(5);
  EXPECT_EQ(Races().GetUserScore(), points);
}

TEST_F(RaceMatchTest, WhatIsTakenAfterItsEndIsNotShownAsPointsEither) {
  ASSERT_NO_FATAL_FAILURE(PlayUntilAnItemIsTaken());
  const int taken = Races().CollectedObjectivePerGame;
  // Moves the race six days back. It started about an hour before the match, so it is now over
  // while the match goes on.
  Race().schedule->SetStartTime(Race().schedule->StartTime() - Length);
  ASSERT_TRUE(player.PlayUntil([&] { return Races().CollectedObjectivePerGame > taken; }));
  ASSERT_TRUE(player.PlayToLobby());
  EXPECT_EQ(Races().GetUserScore(), 6);
  // The lobby shows points from this value, so the late item must be missing here as well.
  EXPECT_EQ(DataManager::Instance()->userData->lastEventCurrency, 6);
}

TEST_F(RaceMatchTest, ItemsLieOnTheBoardAndCountTimesTheStake) {
  ASSERT_NO_FATAL_FAILURE(PlayUntilAnItemIsTaken());
  EXPECT_TRUE(DataManager::Instance()->userData->LeaderboardFirstObjectiveClaimed);

  ASSERT_TRUE(player.PlayToLobby());
  // Each item counts 2 times 3, however many were taken by the end of the match.
  const int points = 6 * Races().CollectedObjectivePerGame;
  TapThrough([] { return IsDialogOpen<LeaderBoardDialog>(); });
  EXPECT_TRUE(IsDialogOpen<LeaderBoardDialog>()) << "the first points are shown";
  Kill();
  EXPECT_EQ(Races().GetUserScore(), points);
}

}  // namespace
}  // namespace ludo
