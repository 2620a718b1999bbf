/*
 * Checks how a seat shows steps that come from another player. The match goes on when a step calls
 * back, so each test counts the calls: one for each step, neither missing nor repeated. That must
 * hold for impossible steps too, and when a seat leaves, a turn ends or the next one begins while
 * something is still moving. The tests play the steps of seat 1 directly, without a decision
 * before them.
 */
#include "core/managers/gameplay_events_manager.h"
#include "data/enums/match.h"
#include "engine/events/gameplay_events.h"
#include "seat_stage.h"

namespace ludo {
namespace {

constexpr auto Home = ETokenHolderType::Home;
constexpr auto YardSlot = ETokenHolderType::Yard;

// The steps of another player's seat, played one by one.
class PlaybackTest : public SeatStage {
 protected:
  PlaybackTest() {
    goesOn = false;
    BeginTurn(1);
  }
  // Adds up all calls, so a step that ends twice shows as 2 and one that never ends as 0.
  Callback<void()> Count() {
    return [this] { ended++; };
  }
  void Throw(std::vector<int> values, bool rerolled = false) {
    Seat(1).PlayDiceThrowStep(DiceThrowStep(1, 1, 0, DiceType::Default, values, rerolled, ERubberBandingType::Off), 1, Count());
  }
  void Move(int tokenId, ETokenHolderType type, int id, ETokenMoveType moveType = ETokenMoveType::Normal) {
    Seat(1).PlayMoveTokenStep(TokenMoveStep(1, 1, 0, tokenId, id, type, 3, moveType, ETokenMoveCause::Choose), 1, finishRule, Count());
  }
  // Seat 0 captures a token of seat 1. The room has already moved that token into its yard.
  void Capture(int tokenId, bool instantNextStep) {
    auto token = GetPlayerToken(1, tokenId);
    token->TileType = YardSlot;
    token->PositionId = Seat(1).TokenSlots[0]->Id;
    Seat(1).PlayMoveCaptureStep(TokenCaptureStep(1, 0, 0, 1, tokenId), 1, instantNextStep, Count());
  }
  int ended = 0;
};

TEST_F(PlaybackTest, EveryStepEndsOnceAndInItsTime) {
  Place(1, 0, OnTrack, 15);
  Place(1, 1, OnTrack, 20);
  Place(1, 2, OnTrack, 30);
  struct Case {
    const char* name;
    std::function<void()> play;
    bool isInstant;
  };
  // The cases build on each other. Token 0 goes from 15 to 18, 24 and 27 and is captured there
  // near the end, so their order matters. A step marked as instant must have called back before
  // its function returns. The tokens and tiles that don't exist are among these, since there is
  // nothing to wait for.
  const Case cases[] = {
      {"a throw", [&] { Throw({5}); }, false},
      {"a reroll", [&] { Throw({2}, true); }, false},
      {"a throw without dice", [&] { Throw({}); }, true},
      {"a move", [&] { Move(0, OnTrack, 18); }, false},
      {"a move around a corner", [&] { Move(0, OnTrack, 24); }, false},
      {"a move with a rocket", [&] { Move(0, OnTrack, 27, ETokenMoveType::Rocket); }, false},
      {"a way home", [&] { Move(1, Home, 1, ETokenMoveType::Straight); }, false},
      {"a token that nobody has", [&] { Move(9, OnTrack, 3); }, true},
      {"a place that the board lacks", [&] { Move(0, OnTrack, 400); }, true},
      {"a capture", [&] { Capture(2, false); }, false},
      {"a capture that the next step doesn't wait for", [&] { Capture(0, true); }, true},
      {"a capture of a token that nobody has", [&] { Seat(1).PlayMoveCaptureStep(TokenCaptureStep(1, 0, 0, 1, 7), 1, false, Count()); },
       true},
      {"the end of a turn", [&] { Seat(1).PlayTurnEndStep(TurnEndStep(1, 1), 1, Count()); }, true},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    ended = 0;
    one.play();
    EXPECT_EQ(ended, one.isInstant ? 1 : 0);
    // Longer than any of the steps takes, and it also catches a second call that comes late.
    Wait(6);
    EXPECT_EQ(ended, 1);
  }
  EXPECT_TRUE(TokenOf(1, 0).IsInYard());
  EXPECT_TRUE(TokenOf(1, 1).IsInHome());
  EXPECT_TRUE(TokenOf(1, 2).IsInYard());
  // One token has reached home, and that is announced once, although many steps were played.
  EXPECT_EQ(happened, std::vector<std::string>{"token home"});
}

TEST_F(PlaybackTest, ATokenThatCannotBeCapturedGetsAShield) {
  Place(1, 0, OnTrack, 15);
  Place(1, 1, OnTrack, 24);
  // On 24 the token joins another one of its own seat, which was placed there. The shield is shown
  // on 22 as well, where the token stands alone, but not on 18 or 25.
  for (auto [tile, isShielded] : {std::pair{18, false}, {22, true}, {24, true}, {25, false}}) {
    ended = 0;
    Move(0, OnTrack, tile);
    ASSERT_TRUE(WaitUntil([&] { return ended > 0; }));
    EXPECT_EQ(IsShown("shield"), isShielded) << tile;
    // Lets the display of this case pass before the next one looks for a shield.
    Wait(3);
  }
}

// The match waits for the end of each step. So a step must end even if the object that shows it disappears.
TEST_F(PlaybackTest, AStepEndsWhenItsSeatLeavesInTheMiddle) {
  struct Case {
    const char* name;
    std::function<void()> play;
  };
  const Case cases[] = {{"a throw", [&] { Throw({5}); }}, {"a move", [&] { Move(0, OnTrack, 20); }}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    ended = 0;
    Place(1, 0, OnTrack, 15);
    one.play();
    Frames(3);
    ASSERT_EQ(ended, 0);
    // Ending the turn is enough to finish a throw. For the move the player also leaves the match,
    // which removes the tokens, including the one that is under way. This case comes last because
    // the seat is empty afterwards.
    Seat(1).TurnEnd();
    if (one.name != std::string("a throw")) {
      leftActors = {2};
      Seat(1).UpdatePlayerDynamicData(*states[1]);
      EXPECT_TRUE(Seat(1).Tokens.empty());
    }
    Frames(3);
    EXPECT_EQ(ended, 1);
    // The animation would have finished by now. It must not call back a second time.
    Wait(5);
    EXPECT_EQ(ended, 1);
  }
}

TEST_F(PlaybackTest, ACaptureEndsWhenItsVictimLeavesTheMatch) {
  Place(1, 0, OnTrack, 15);
  Capture(0, false);
  Frames(3);
  ASSERT_EQ(ended, 0);
  // The victim's token goes away during its way back to the yard, so the end can't depend on its
  // arrival.
  leftActors = {2};
  Seat(1).UpdatePlayerDynamicData(*states[1]);
  Wait(5);
  EXPECT_EQ(ended, 1);
}

// On a slow device the turn can be over before its throw has been shown.
TEST_F(PlaybackTest, AThrowEndsWhenTheNextSeatBegins) {
  Throw({5});
  Frames(3);
  // The start of seat 2 cuts the throw of seat 1 short, and its end is reported within a few
  // frames instead of being lost.
  Seat(2).TurnStart({}, {});
  Frames(3);
  EXPECT_EQ(ended, 1);
  Throw({4});
  Wait(5);
  EXPECT_EQ(ended, 2) << "a throw outside the seat's turn is shown all the same";
}

TEST_F(PlaybackTest, ListenersHearOfAThrowInOrder) {
  struct Listener : Component {
    std::vector<std::string> heard;
    void Hear(const AGameplayEvent& event) { heard.push_back(ClassNameOf(event)); }
  };
  auto& listener = SceneObject::New("Listener").Add<Listener>();
  GameplayEventsManager::Instance()->SubscribeToEvent({&listener, &Listener::Hear});
  Place(1, 0, OnTrack, 15);
  // The token on 15 would reach this one with a 3, as 15 + 3 = 18. That is what makes a capture
  // possible and brings the third event.
  Place(2, 0, OnTrack, 18);
  turnHolder->UnusedDices.push_back(std::make_shared<DiceResultData>(DiceType::Default, 3, ERollType::NewRoll));
  Throw({3});
  // The result is announced at once, while the die is still to be shown. The other two events
  // follow after the die has been shown rolling, and the possible capture comes last.
  EXPECT_EQ(listener.heard, std::vector<std::string>{"DiceResultGameplayEvent"});
  Wait(5);
  const std::vector<std::string> all{"DiceResultGameplayEvent", "DiceRolledGameplayEvent", "PossibleTokenCaptureGameplayEvent"};
  EXPECT_EQ(listener.heard, all);
}

}  // namespace
}  // namespace ludo
