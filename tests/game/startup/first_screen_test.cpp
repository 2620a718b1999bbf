/*
 * Checks which screen a start leads to, the lobby or a match, depending on what the last run left
 * behind. The tests begin a match, end the game in the middle of it or after it, sometimes damage
 * what was stored, and start again. They then compare the player's belongings, coins or room with
 * those noted before, so that nothing won is lost and no fee is paid twice.
 */
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_end.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "start_stage.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

class FirstScreenTest : public StartStage {
 protected:
  // The cast to a reference throws if the current controller is of another kind, so a test can't
  // go on with the wrong match.
  static LudoGameController& Match() { return dynamic_cast<LudoGameController&>(*GameController::Instance()); }
  // Returns one second after the match has started, so that whatever ends the game next hits a
  // match under way.
  void BeginMatch(const MatchSetup& setup = {}) {
    StartMatch(setup);
    WaitUntil([] { return Match().IsGameStarted(); }, 60, "the match");
    Wait(1);
  }
};

TEST_F(FirstScreenTest, WhatAMatchGaveIsThereAfterAQuitAndAfterAKill) {
  StartInLobby({.finishedMatches = 0});
  const std::string before = Belongings();
  BeginMatch({.playersCount = 2, .gameType = EGameType::Training});
  TappingPlayer player(*this);
  ASSERT_TRUE(player.PlayToLobby());
  // The test depends on a win, because a match without a reward could leave the belongings as they
  // were.
  ASSERT_GT(player.taps["chest"], 0) << "a first match is won";
  const std::string after = Belongings();
  EXPECT_NE(after, before);
  Kill();
  EXPECT_TRUE(IsInLobby());
  EXPECT_EQ(Belongings(), after);
  // Without a network, what was won has to come from the device's own storage.
  SetOnline(false);
  Restart();
  EXPECT_EQ(Belongings(), after);
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(FirstScreenTest, AnOnlineMatchIsJoinedAgainWithoutASecondFee) {
  StartInLobby();
  BeginMatch({.playersCount = 2, .gameType = EGameType::Multiplayer});
  const std::string room = Match().CurrentRoom()->Name();
  // Read after the fee has been paid. If joining again cost a second fee, the amount after the
  // kill would be lower.
  const int coins = User().coins;
  EXPECT_LT(coins, 1000);
  Kill();
  ASSERT_FALSE(IsInLobby());
  ASSERT_TRUE(WaitUntil([] { return Match().IsGameStarted(); }));
  EXPECT_EQ(Match().CurrentRoom()->Name(), room);
  EXPECT_EQ(User().coins, coins);
}

TEST_F(FirstScreenTest, AMatchOfWhichTooLittleIsLeftGivesWayToTheLobby) {
  StartInLobby();
  // This is a marker and not the key of a preference. Texts listed under it replace the
  // description of the match in the player's record.
  const std::string whatIsPlayed;
  const std::pair<std::string, std::string> damages[] = {
      {"preference_match_state", "@@@"},
      {"preference_match_state", ""},
      {whatIsPlayed, R"({"playersCount":4,"gameModeId":"mode_gone","cityId":"city_lagos"})"},
      {whatIsPlayed, R"({"playersCount":4,"rules":"{\"legTilesCount\":5}","cityId":"city_lagos"})"},
      {whatIsPlayed, "{"},
      {whatIsPlayed, ""}};
  for (const auto& [key, text] : damages) {
    SCOPED_TRACE(key + " = " + text);
    // Noted before the match takes its fee. As long as the price can still be read, a match that
    // can't be resumed has to give the fee back.
    std::string belongings = Belongings();
    BeginMatch();
    if (key == whatIsPlayed) {
      belongings = Belongings();  // without the unfinished match, its price isn't known either
      User().unfinishedMatch = text;
      DataManager::Instance()->SaveUserData();
      // The cached copy gets the same text, so that the match can't be restored from there.
      CacheService::SaveLastUncompleteRoomId(User().lastUncompleteRoomId, text);
      Wait(1);
    }
    End(Ending::Quit);
    // Preferences are damaged after the game has ended, so that the running game can't overwrite
    // the damage.
    if (key != whatIsPlayed) PreferenceManager::Store().SetText(key, text);
    Start();
    ASSERT_TRUE(IsInLobby());
    EXPECT_EQ(Belongings(), belongings);
    EXPECT_FALSE(User().HasUncompleteGame());
    EXPECT_FALSE(PreferenceManager::GetLastMatchState());
  }
}

TEST_F(FirstScreenTest, TheTutorialMatchComesFirstUnlessItIsSkipped) {
  SetAbValues({{"skipTutorial", 0}});
  Start();
  ASSERT_FALSE(IsInLobby());
  EXPECT_TRUE(Match().IsTutorialGame());
  // A tutorial match that has begun is played to its end, whatever the test's value is later.
  SetAbValues({{"skipTutorial", 1}});
  Restart();
  ASSERT_FALSE(IsInLobby());
  EXPECT_TRUE(Match().IsTutorialGame());
}

TEST_F(FirstScreenTest, PlayingAgainWithoutANetworkLeadsToTheLobby) {
  StartInLobby({.isOnline = false});
  BeginMatch({.gameType = EGameType::VersusAI});
  // This is the balance after the first match has begun. A replay that can't start must not cost
  // anything.
  const int coins = User().coins;
  Match().End().PlayAgain();
  ASSERT_TRUE(WaitFor("NO INTERNET", 2));
  Tap("ProblemExplanationDialog/Ok");
  EXPECT_TRUE(WaitUntil(IsInLobby, 2));
  EXPECT_EQ(User().coins, coins);
}

}  // namespace
}  // namespace ludo
