/*
 * Plays the user's own seat and checks which steps it publishes and when. A test places tokens,
 * begins a turn with BeginTurn, perhaps with dice already thrown, and lets the match ask through
 * AskForMove. The seat then waits for taps, or acts by itself when there is nothing to choose or
 * the time is up. Published() gives the resulting steps as text, and the recorded analytics tell
 * how each decision was counted. Many tests wait for a while after the last step, because a
 * second, unwanted step would come late.
 */
#include "core/ui/popup_manager.h"
#include "data/enums/match.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "match/board/board_surroundings.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "platform/scene/camera.h"
#include "platform/scene/particles.h"
#include "platform/ui/interface.h"
#include "seat_stage.h"

namespace ludo {
namespace {

class HumanTurnTest : public SeatStage {
 protected:
  using SeatStage::SeatStage;
  // The user's panel is expected to be the first one.
  PlayerPanelBase& Panel() { return *GameViewController::Instance()->PlayerPanels().front(); }
  void TapDice() {
    // Tap finds its target by name, so the button is given a known one just before.
    Panel().ownerPlayerDiceContainer->diceRollButton->Object().SetName("Roll");
    Tap("Roll");
  }
  void TapReroll() {
    Panel().playerDiceReroll->diceRerollButton->Object().SetName("Reroll");
    Tap("Reroll");
  }
  // Joins the values of the chosen parameters over all events of that name, in the order in which
  // they were reported. A space follows each value, so the expected texts end with one, as in
  // "NewRoll False ".
  std::string Reported(std::string_view name) {
    std::string text;
    for (const auto& event : analytics->events) {
      if (event.name != name) continue;
      for (const auto& [key, value] : event.parameters)
        if (key == "action_type" || key == "result" || key == "options" || key == "turn_type" || key == "automated") text += value + " ";
    }
    return text;
  }
  // A tile counts as highlighted when a particle system hangs below its holder.
  bool IsHighlighted(int id) { return !Holder(OnTrack, id).Object().GetAllInChildren<ParticleSystem>(false).empty(); }
  template <class T>
  bool IsOpen() {
    return PopupManager::Instance()->Get<T>(0)->IsOpen();
  }
};

class TwoDiceTurnTest : public HumanTurnTest {
 protected:
  TwoDiceTurnTest() : HumanTurnTest(true) {}
};

TEST_F(HumanTurnTest, TheUserRollsAndChoosesAToken) {
  Place(0, 0, OnTrack, 5);
  Place(0, 1, OnTrack, 20);
  BeginTurn(0);
  AskForMove(4);
  TapDice();
  ASSERT_TRUE(WaitUntil([&] { return IsOffered(0, 0); }, 10, "the tokens are offered"));
  EXPECT_TRUE(IsOffered(0, 1));
  EXPECT_FALSE(IsOffered(0, 2)) << "it needs a six";
  TapToken(0, 1);
  ASSERT_TRUE(WaitUntil([&] { return turnHolder->TurnEnded && !IsGameStepPlaying(); }, 20, "the turn is over"));
  EXPECT_EQ(Published(), "throw 4, move 1 by 4, end");
  EXPECT_EQ(TokenOf(0, 1).TokenHolder->Id, 24);
  EXPECT_FALSE(IsOffered(0, 0)) << "an offer ends with the decision";
  EXPECT_EQ(Reported("gp_action_player_turnStart"), "NewRoll False ");
  // One decision for each published step: the throw, the move and the end. Only the first of them
  // was a roll.
  EXPECT_EQ(Seat(0).PlayerActionNumber, 3);
  EXPECT_EQ(Seat(0).PlayerDiceRollNumber, 1);
}

TEST_F(TwoDiceTurnTest, TheUserChoosesTheDieForAToken) {
  Place(0, 0, OnTrack, 5);
  Place(0, 1, OnTrack, 20);
  BeginTurn(0, {3, 5});
  goesOn = false;
  AskForMove();
  TapToken(0, 0);
  // Both 3 and 5 could move the token, so the tap on it asks for the die and publishes nothing
  // yet.
  ASSERT_TRUE(IsOpen<DiceChoosePopup>());
  EXPECT_EQ(Published(), "");
  // A tap beside the popup closes it without a decision. The token can then be tapped again and
  // the choice starts anew.
  TapAt({540, 1900});
  Frames(2);
  EXPECT_FALSE(IsOpen<DiceChoosePopup>());
  TapToken(0, 0);
  Wait(0.5);
  Tap("5");
  ASSERT_TRUE(WaitUntil([&] { return !IsGameStepPlaying(); }, 10, "the token has arrived"));
  EXPECT_EQ(Published(), "move 0 by 5");
  EXPECT_EQ(TokenOf(0, 0).TokenHolder->Id, 10);
  // Each opening is reported with both dice and followed by its closing, also when a die was
  // chosen. The confirmation comes last and names just the chosen die, which took the token from 5
  // to 10.
  EXPECT_EQ(Reported("gp_alert_move_shown"), "3, 5 Opened Closed 3, 5 Opened Closed 5 Confirmed ");
}

TEST_F(HumanTurnTest, TheOnlyMovePlaysItself) {
  Place(0, 0, OnTrack, 14);
  Place(1, 0, OnTrack, 14);  // lies on top of the user's token
  BeginTurn(0, {4});
  AskForMove();
  // With nothing to choose, the token isn't offered. It moves by itself between 0.2 and 0.4
  // seconds after the question.
  EXPECT_FALSE(IsOffered(0, 0));
  Wait(0.2);
  EXPECT_EQ(Published(), "");
  Wait(0.2);
  EXPECT_EQ(Published(), "move 0 by 4");
}

// All tokens are in the yard, which they can't leave with a 3.
TEST_F(HumanTurnTest, WithoutAMoveTheTurnEnds) {
  BeginTurn(0, {3});
  AskForMove();
  Wait(1);
  EXPECT_EQ(Published(), "end");
}

TEST_F(HumanTurnTest, AnUnusedRerollOfferLetsTheOnlyMoveWait) {
  Place(0, 0, OnTrack, 5);
  BeginTurn(0);
  AskForMove(4);
  TapDice();
  ASSERT_TRUE(WaitUntil([&] { return IsOffered(0, 0); }, 10, "the token is offered"));
  ASSERT_TRUE(Panel().RerollTimerActive());
  // Without the offer the only move would have played itself within 0.4 seconds. It has to wait
  // here, because moving would take away the chance to reroll.
  Wait(3);
  EXPECT_EQ(Published(), "throw 4");
  ASSERT_TRUE(WaitUntil([&] { return turnHolder->TurnEnded; }, 10, "the move has played itself"));
  EXPECT_EQ(Published(), "throw 4, move 0 by 4, end");
}

TEST_F(HumanTurnTest, ATapOnTheOnlyTokenMovesItOnce) {
  Place(0, 0, OnTrack, 5);
  BeginTurn(0);
  AskForMove(4);
  TapDice();
  ASSERT_TRUE(WaitUntil([&] { return IsOffered(0, 0); }, 10, "the token is offered"));
  TapToken(0, 0);
  // Long enough for the move that would have played itself. The tap must have cancelled it, or the
  // token would move twice.
  Wait(10);
  EXPECT_EQ(Published(), "throw 4, move 0 by 4, end");
}

// After the die has shown its number, it takes some time until the match accepts a move.
TEST_F(HumanTurnTest, ATokenTappedBeforeItIsOfferedMovesAsSoonAsItMay) {
  struct Case {
    double after;  // seconds after the tap on the die
    int token;
    const char* published;
  };
  // With a 4 on the die, token 1 can go from 20 to 24, but token 2 is in the yard. A tap 0.6
  // seconds after the die was tapped is remembered and becomes the move. A tap after 0.2 seconds
  // comes too early and is forgotten, and a tap on the token in the yard has no effect.
  for (const Case& one : {Case{0.6, 1, "throw 4, move 1 by 4"}, Case{0.2, 1, "throw 4"}, Case{0.6, 2, "throw 4"}}) {
    goesOn = true;
    published.clear();
    // Another seat's turn in between makes the user's turn begin afresh in each case.
    BeginTurn(1);
    Place(0, 0, OnTrack, 5);
    Place(0, 1, OnTrack, 20);
    BeginTurn(0);
    AskForMove(4);
    TapDice();
    Wait(one.after);
    ASSERT_FALSE(IsOffered(0, one.token));
    TapToken(0, one.token);
    EXPECT_EQ(Published(), "throw 4");
    // A remembered tap can become a move before the offer is ever seen, so a second published step
    // ends the wait as well.
    ASSERT_TRUE(WaitUntil([&] { return IsOffered(0, 0) || published.size() > 1; }, 2, "the match asks"));
    goesOn = false;
    Frames(2);
    EXPECT_EQ(Published(), one.published) << one.after << ", token " << one.token;
    Seat(0).Reset();
    Wait(3);
  }
}

TEST_F(HumanTurnTest, ATapWhereTheDieIsAboutToLieRollsIt) {
  BeginTurn(0);
  AskForMove(4);
  // The place of the die on the screen is taken during the user's turn, since the taps below fall
  // into another seat's turn, when the user's dice aren't active.
  const Vec2 die = Camera::WorldToScreen(Panel().PlayerLastDiceContainerTransform()->Position());
  Seat(0).Reset();
  BeginTurn(1);
  published.clear();
  ASSERT_FALSE(Panel().ownerPlayerDiceContainer->IsActive());
  TapAt(die);
  // Two seconds are too long for the tap to count. The 0.4 seconds further down are short enough,
  // and the die rolls as soon as the match asks.
  Wait(2);
  BeginTurn(0);
  AskForMove(4);
  EXPECT_EQ(Published(), "") << "that was long ago";
  Seat(0).Reset();
  BeginTurn(1);
  TapAt(die);
  Wait(0.4);
  BeginTurn(0);
  AskForMove(4);
  EXPECT_EQ(Published(), "throw 4");
}

TEST_F(HumanTurnTest, ARerollTakesThePlaceOfTheThrow) {
  Place(0, 0, OnTrack, 5);
  BeginTurn(0);
  AskForMove(4);
  TapDice();
  ASSERT_TRUE(WaitUntil([&] { return Panel().RerollTimerActive(); }, 10, "the offer is open"));
  TapReroll();
  // The tokens are withdrawn at once, before the reroll is published, so no token can be moved
  // with the number that is being given up.
  EXPECT_FALSE(IsOffered(0, 0));
  ASSERT_TRUE(WaitUntil([&] { return published.size() == 2; }, 1, "the reroll"));
  EXPECT_TRUE(std::static_pointer_cast<DiceThrowStep>(published[1])->Rerolled);
  EXPECT_EQ(DataManager::Instance()->Profile().gems, 97);
  EXPECT_EQ(states[0]->RerollPrice, 6);
  // The new die replaces the first. If both stayed, the user could move twice.
  EXPECT_EQ(turnHolder->UnusedDices.size(), 1U);
  EXPECT_EQ(Reported("gp_action_player_turnStart"), "NewRoll False Reroll False ");
  ASSERT_TRUE(WaitUntil([&] { return turnHolder->TurnEnded || turnHolder->DiceRolls.size() == 1; }, 30, "the match goes on"));
}

TEST_F(HumanTurnTest, WhoTakesTooLongIsPlayedUntilTheyTakeTheSeatBack) {
  Place(0, 0, OnTrack, 5);
  Place(0, 1, OnTrack, 20);
  BeginTurn(0);
  AskForMove();
  EXPECT_FALSE(Seat(0).IsAuto());
  // Half a second more than the seat's time for a turn.
  Wait(Seat(0).GetPlayerTurnTime() + 0.5);
  EXPECT_TRUE(Seat(0).IsAuto());
  EXPECT_EQ(published.size(), 1U) << "the automatic player rolls at once";
  EXPECT_EQ(Seat(0).PlayerDiceRollNumber, 1) << "it is still the same roll";
  // The second report is the same roll, now marked as automated. The roll number above stays at 1,
  // so the change of player isn't counted as another roll.
  EXPECT_EQ(Reported("gp_action_player_turnStart"), "NewRoll False NewRoll True ");
  ASSERT_TRUE(WaitUntil([&] { return turnHolder->TurnEnded && !IsGameStepPlaying(); }, 60, "the turn has been played"));

  BeginTurn(1);
  published.clear();
  BeginTurn(0, {4});
  goesOn = false;
  // Nobody asks for a move here. Taking the seat back must itself offer the tokens for the 4 that
  // is already thrown.
  Panel().onPlayerTakeOver.Raise();
  EXPECT_FALSE(Seat(0).IsAuto());
  EXPECT_TRUE(IsOffered(0, 0) || IsOffered(0, 1));
  EXPECT_EQ(Published(), "") << "now the user decides again";
}

TEST_F(HumanTurnTest, AutoplayGoesByTheRoomOfARejoin) {
  // A room of fixed answers. Its turn holder is what matters: it has a roll after a capture, while
  // the stage's own turn begins with a new roll. The reported type therefore tells which of the
  // two rooms the seat reads.
  struct NewRoom : RoomInMemory {
    bool GetPlayerIsLeftStatus(int) override { return false; }
    bool GetPlayerIsActiveStatus(int) override { return true; }
    bool GetTurnIsActive(int) override { return true; }
    std::shared_ptr<PlayerStaticData> GetPlayerStatic(int) override { return nullptr; }
    bool IsGameStepPlaying() override { return false; }
    bool IsTrainingMatch() override { return false; }
    bool IsPlayWithBotsMatch() override { return false; }
    std::string GetRoomConnectionType() override { return {}; }
    int GetGameRound() override { return 0; }
    std::vector<int> GetActivePlayersSlotsIndices() override { return {}; }
    bool IsRubberBandingEnabled() override { return false; }
    int GetGameCaptureCount() override { return 0; }
    void UpdateTurnHolder() override {}
    void UpdateTokens() override {}
    void UpdatePlayerDynamic() override {}
    ELudoMoveType GetMoveType(int, int) override { return {}; }
  } room;
  room.turnHolder = std::make_shared<TurnHolderPlayerData>(0);
  room.turnHolder->DiceRolls.push_back(std::make_shared<DiceData>(DiceType::Default, ERollType::AfterCapture));
  Seat(0).AiTakeOver();
  BeginTurn(0);
  Seat(0).InitializeSources(*this, *this, *this, room, *this, *this, generator, *this);
  AskForMove();
  EXPECT_EQ(Reported("gp_action_player_turnStart"), "AfterCapture True ");
  // The room is a local object of this test, so the seat is cleared before that object goes out of
  // scope.
  Seat(0).ClearPlayer();
}

TEST_F(HumanTurnTest, TheRollIsReported) {
  BeginTurn(0);
  AskForMove(4);
  TapDice();
  const auto roll = std::ranges::find_if(analytics->events, [](const auto& event) { return event.name == "gp_action_player_diceroll"; });
  ASSERT_NE(roll, analytics->events.end());
  std::string dice;
  for (const auto& [key, value] : roll->parameters)
    if (key.starts_with("die")) dice += key + "=" + value;
  EXPECT_EQ(dice, "die_1=4");
}

TEST_F(HumanTurnTest, ATokenIsChosenOnATurnedBoard) {
  hostIndex = 1;
  for (auto [token, tile] : {std::pair{0, 5}, {1, 20}}) {
    Place(0, token, OnTrack, tile);
    // Place uses the numbers of the room. On this turned board the same tile lies 13 further, so
    // the token at 5 stands on the holder 18. After the move the room has 5 + 4 = 9 and the board
    // 9 + 13 = 22.
    Put(0, token, OnTrack, tile + 13);
  }
  BeginTurn(0, {4});
  AskForMove();
  TapToken(0, 0);
  Wait(3);
  EXPECT_EQ(GetPlayerToken(0, 0)->PositionId, 9);
  EXPECT_EQ(TokenOf(0, 0).TokenHolder->Id, 22);
}

TEST_F(HumanTurnTest, ATrainingMatchScriptsOneRollOfATurn) {
  isTraining = true;
  goesOn = false;
  auto& training = DataManager::Instance()->configData->trainingMatchesConfig = std::make_shared<TrainingMatchesConfig>();
  // This value replaces the 2 of the first throw. The second throw of the same turn keeps its 2.
  training->TrainingMatchesDiceValuesConfig[6][1] = 6;
  BeginTurn(0);
  for (int roll = 0; roll < 2; roll++) {
    AskForMove(2);
    TapDice();
    Wait(3);
    // Without this the second question would be about moving with the 6 instead of rolling.
    turnHolder->UnusedDices.clear();
  }
  EXPECT_EQ(Published(), "throw 6, throw 2");
}

TEST_F(HumanTurnTest, TheTutorialOffersOneTokenAndWaitsForEver) {
  isTutorial = true;
  Place(0, 0, OnTrack, 5);
  Place(0, 1, OnTrack, 20);
  BeginTurn(0, {4});
  // Token 0 could move by 4 as well, but the tutorial names token 1. The 40 seconds show that
  // neither the only offered move nor the end of the time acts for the user.
  Seat(0).DoNextMove(0, 1, false);
  Wait(40);
  EXPECT_FALSE(IsOffered(0, 0));
  EXPECT_TRUE(IsOffered(0, 1));
  EXPECT_EQ(Published(), "");
}

TEST_F(HumanTurnTest, HintsShowTheBestMoveUntilTheUserDecides) {
  Place(0, 0, OnTrack, 6);
  Place(0, 1, OnTrack, 23);
  Place(1, 0, OnTrack, 10);
  BeginTurn(0, {4});
  AskForMove();
  EXPECT_TRUE(IsOpen<BoardBubbleHintPopUp>()) << "a capture";
  // Gives the four tiles from 7 to 10 time to light up. Token 0 would capture on 10, so 11 must
  // stay dark.
  Wait(0.13 * 4);
  EXPECT_TRUE(IsHighlighted(7) && IsHighlighted(10)) << "the way there";
  EXPECT_FALSE(IsHighlighted(11));
  TapToken(0, 0);
  EXPECT_FALSE(IsOpen<BoardBubbleHintPopUp>());
  ASSERT_TRUE(
      WaitUntil([&] { return !IsGameStepPlaying() && turnHolder->DiceRolls.size() + turnHolder->TurnEnded > 0; }, 20, "it is done"));
  EXPECT_EQ(Published(), "move 0 by 4, capture 1/0");
  EXPECT_TRUE(TokenOf(1, 0).IsInYard());
}

// The hint at the first token's capture hides the second one.
TEST_F(HumanTurnTest, ATapOnAHintMovesItsTokenButNotWhereItHidesAnother) {
  // The board ignores touches while the pointer is over the interface, so a tap on the hint
  // reaches the hint alone.
  BoardSurroundings::Current().allowsTouches = [] { return !Interface::IsPointerOver(); };
  goesOn = false;
  for (const bool meansHint : {false, true}) {
    Place(0, 0, OnTrack, 6);
    Place(0, 1, OnTrack, 18);
    Place(1, 0, OnTrack, 10);
    BeginTurn(0, {4});
    AskForMove();
    Wait(0.5);
    const Rect hint = Find("BoardBubbleHintPopUp/Bubble")->Rect().BoundsIn(Camera::View());
    const Vec2 hidden = Camera::WorldToScreen(TokenOf(0, 1).GetPositionForPointing());
    // The test depends on the hint of token 0 really covering token 1.
    ASSERT_TRUE(hint.Contains(hidden));
    published.clear();
    if (!meansHint) {
      TapAt(hidden);
      EXPECT_EQ(Published(), "") << "the player could mean either token";
      // The same tap counts after this pause: the first one was ambiguous and published nothing,
      // the second one moves token 1.
      Wait(0.3);
    }
    // The corner of the hint, ten units inside, is away from the hidden token, so a tap there
    // clearly means token 0.
    TapAt(meansHint ? hint.Max() - Vec2{10, 10} : hidden);
    EXPECT_TRUE(Published().starts_with(meansHint ? "move 0 by 4" : "move 1 by 4")) << Published();
    ASSERT_TRUE(WaitUntil([&] { return !IsGameStepPlaying(); }, 10, "it is done"));
  }
}

TEST_F(HumanTurnTest, AHandPointsWhenNothingSpeaksForAMove) {
  Place(0, 0, OnTrack, 9);  // both are safe now, and would come within reach of an opponent
  Place(0, 1, OnTrack, 22);
  Place(1, 0, OnTrack, 7);
  Place(2, 0, OnTrack, 20);
  auto training = std::make_shared<TrainingMatchesConfig>();
  training->HandHintShowDelay = 3;
  DataManager::Instance()->configData->trainingMatchesConfig = training;
  // A step of 1 brings the tokens to 10 and 23, each three tiles in front of an opponent. Neither
  // move is better than the other, so no hint for a best move applies and the hand comes after its
  // delay of three seconds.
  BeginTurn(0, {1});
  AskForMove();
  Wait(2);
  EXPECT_FALSE(IsShown("Hand"));
  Wait(1.1);
  EXPECT_TRUE(IsShown("Hand"));
  TapToken(0, 1);
  EXPECT_FALSE(IsShown("Hand"));
}

// A device that was away for a while must not make a move for the player whose turn it is now.
TEST_F(HumanTurnTest, AnOldOfferMovesNobody) {
  Place(0, 0, OnTrack, 5);
  Place(0, 1, OnTrack, 20);
  BeginTurn(0, {4});
  AskForMove();
  // The turn passes on without the seat being told, so its offer is out of date when the token is
  // tapped.
  turnHolder = std::make_shared<TurnHolderPlayerData>(1);
  TapToken(0, 0);
  EXPECT_EQ(Published(), "");

  BeginTurn(0, {4});
  AskForMove();
  ASSERT_TRUE(IsOffered(0, 0));
  // Reset withdraws the offer and also whatever would act by itself later, which the 30 seconds
  // below would reveal.
  Seat(0).Reset();
  EXPECT_FALSE(IsOffered(0, 0));
  Wait(30);
  EXPECT_EQ(Published(), "");
}

// Online, the room still names the user's seat until the next player's device has begun that player's turn.
TEST_F(HumanTurnTest, TakingTheSeatBackAfterTheTurnEndsNobodysTurn) {
  goesOn = false;
  // Once without dice and once with a 3 that no token in the yard can use. In both cases a seat
  // that is asked for a move could wrongly publish the end of a turn that is already over.
  for (const std::vector<int>& unplayable : {std::vector<int>{}, {3}}) {
    BeginTurn(0, unplayable);
    turnHolder->DiceRolls.clear();
    turnHolder->TurnEnded = true;
    Panel().onPlayerTakeOver.Raise();
    Wait(1);
    EXPECT_EQ(Published(), "");
  }
  // An answer that comes after the turn has passed on must not end a turn either.
  BeginTurn(0, {3});
  AskForMove();
  turnHolder = std::make_shared<TurnHolderPlayerData>(1);
  Wait(1);
  EXPECT_EQ(Published(), "");
}

// The match may ask for a decision twice when new tiles are added at the beginning of a turn.
TEST_F(HumanTurnTest, AskedTwiceTheUserStillRollsOnce) {
  BeginTurn(0);
  AskForMove();
  // The second question must not count as a new decision. Its 3 is the number that the die then
  // shows.
  AskForMove(3);
  EXPECT_EQ(Seat(0).PlayerActionNumber, 1);
  TapDice();
  Wait(20);
  EXPECT_EQ(Published(), "throw 3, end");
  EXPECT_EQ(Reported("gp_action_player_turnStart"), "NewRoll False ");
}

TEST_F(TwoDiceTurnTest, ThreeSixesInARowDontCount) {
  Place(0, 0, OnTrack, 5);
  BeginTurn(0, {6, 6, 6, 6, 6, 6});
  // Three throws of two sixes each.
  turnHolder->SixDiceCount = 3;
  AskForMove();
  EXPECT_EQ(turnHolder->UnusedDices.size(), 6U) << "the user may still reroll";
  Wait(2);
  // The dice are taken away after the time for a reroll, and the turn ends although the token on 5
  // could have used a six.
  EXPECT_TRUE(turnHolder->UnusedDices.empty());
  EXPECT_EQ(Published(), "end");
}

TEST_F(TwoDiceTurnTest, ThreeSixesCostNoDiceOfEarlierThrows) {
  Place(0, 0, OnTrack, 5);
  BeginTurn(0, {6, 3, 6, 6, 6, 6, 6, 6});
  turnHolder->SixDiceCount = 3;
  AskForMove();
  Wait(2);
  // The last six dice belong to the three throws that don't count. The 6 and the 3 before them
  // stay.
  EXPECT_EQ(turnHolder->UnusedDices.size(), 2U);
  // The count of sixes is still 3 when the match asks again. The dice of the earlier throw must
  // not be taken as well, and the turn must go on because they can still be played.
  AskForMove();
  Wait(2);
  EXPECT_EQ(turnHolder->UnusedDices.size(), 2U);
  EXPECT_EQ(Published(), "");
}

TEST_F(TwoDiceTurnTest, WhoComesBackMayRollAgainOnlyWhatNobodyHasUsed) {
  Panel().ShowRerollIfNeeded();
  // Tells whether the reroll is offered again for the given unused dice after a last throw of 3
  // and 4. Both numbers must still be unused: with {4} the 3 has been played, and with {6, 6, 3}
  // the 4. Older dice such as the two sixes don't matter.
  const auto isOffered = [&](const std::vector<int>& unused) {
    BeginTurn(0, unused);
    turnHolder->LastRolledDice.clear();
    for (int value : {3, 4})
      turnHolder->LastRolledDice.push_back(std::make_shared<DiceResultData>(DiceType::Default, value, ERollType::NewRoll));
    Seat(0).OfferRerollAgain();
    const bool isOpen = Panel().RerollTimerActive();
    // Closes the offer, or the next case would find it still open.
    Panel().StopWaitingReroll();
    return isOpen;
  };
  EXPECT_TRUE(isOffered({3, 4}));
  EXPECT_TRUE(isOffered({6, 6, 3, 4}));
  EXPECT_FALSE(isOffered({4}));
  EXPECT_FALSE(isOffered({6, 6, 3}));
}

}  // namespace
}  // namespace ludo
