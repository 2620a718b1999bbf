/*
 * Moves tokens over a board stage and checks how long a move takes, where it ends, what it strikes
 * and which sounds it makes. Move starts the process and hands back a counter of its callbacks;
 * nothing advances until the stage runs frames, through Wait or TimeOf. The strikes counter
 * belongs to the fixture and adds up over all moves of a test.
 */
#include <gtest/gtest.h>

#include "board_stage.h"
#include "data/enums/match.h"
#include "match/seats/token_movement_controller.h"

namespace ludo {
namespace {

class TokenMovementTest : public testing::Test {
 protected:
  using Way = std::vector<std::pair<ETokenHolderType, int>>;

  // Starts a move and returns what counts its callbacks.
  std::shared_ptr<int> Move(int part, int token, const Way& way, ETokenMoveType type, float time) {
    std::vector<Ref<TokenHolder>> holders;
    for (auto [holderType, id] : way) holders.push_back(stage.Holder(holderType, id));
    // Shared between the test and the callback, because the move usually finishes long after this
    // function has returned.
    auto calls = std::make_shared<int>(0);
    // This controller is gone when Move returns, so a move under way can't depend on it. The path
    // must not be empty, since its last entry gives the target type.
    TokenMovementController mover(*stage.seats[static_cast<size_t>(part)], [this] { strikes++; });
    mover.StartMovingProcess(stage.TokenOf(part, token), holders, type, way.back().first, time, [calls] { ++*calls; });
    return calls;
  }
  static Way Track(int from, int to) {
    Way way;
    for (int id = from; id <= to; id++) way.emplace_back(ETokenHolderType::Normal, id);
    return way;
  }
  // Seconds until the move calls back.
  double TimeOf(const std::shared_ptr<int>& calls) {
    // Stops after 600 frames, so a move that never calls back yields 10 seconds instead of hanging
    // the test.
    int frames = 0;
    while (*calls == 0 && frames < 600) stage.Frames(1), frames++;
    return frames / 60.0;
  }

  BoardStage stage;
  int strikes = 0;
};

TEST_F(TokenMovementTest, EveryKindOfMoveEndsOnceOnItsPlace) {
  struct Case {
    const char* name;
    std::pair<ETokenHolderType, int> from;
    Way way;
    ETokenMoveType type;
    float time;
    double seconds;
  };
  // For a Normal move the time counts per tile: Track(2, 4) is three tiles at 0.2, so 0.6 seconds.
  // Corners, the way home from the finish line and the way out of the yard take longer than that
  // sum. For a Straight move the time is the whole duration, and the rocket takes 1 second
  // although 0.2 is passed.
  const Case cases[] = {
      {"straight on", {ETokenHolderType::Normal, 1}, Track(2, 4), ETokenMoveType::Normal, 0.2F, 0.6},
      {"around two corners, the second stretch slower", {ETokenHolderType::Normal, 4}, Track(5, 7), ETokenMoveType::Normal, 0.2F, 0.8},
      {"into the finish line",
       {ETokenHolderType::Normal, 50},
       {{ETokenHolderType::Normal, 51}, {ETokenHolderType::Finish, 0}, {ETokenHolderType::Finish, 1}},
       ETokenMoveType::Normal,
       0.2F,
       0.6},
      {"home from the finish line",
       {ETokenHolderType::Finish, 2},
       {{ETokenHolderType::Finish, 3}, {ETokenHolderType::Finish, 4}, {ETokenHolderType::Home, 0}},
       ETokenMoveType::Normal,
       0.2F,
       0.75},
      {"home from the track", {ETokenHolderType::Normal, 20}, {{ETokenHolderType::Home, 0}}, ETokenMoveType::Straight, 0.8F, 0.8},
      {"out of the yard", {ETokenHolderType::Yard, 0}, {{ETokenHolderType::Normal, 1}}, ETokenMoveType::Normal, 0.2F, 0.42},
      {"back to the yard", {ETokenHolderType::Normal, 30}, {{ETokenHolderType::Yard, 0}}, ETokenMoveType::Straight, 0.9F, 0.9},
      {"by rocket", {ETokenHolderType::Normal, 30}, {{ETokenHolderType::Normal, 34}}, ETokenMoveType::Rocket, 0.2F, 1},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    Token& token = stage.Put(0, 0, one.from.first, one.from.second);
    auto calls = Move(0, 0, one.way, one.type, one.time);
    EXPECT_EQ(*calls, 0);
    // Checked before any frame runs: the token gives up its old place inside the starting call,
    // not on arrival.
    EXPECT_TRUE(stage.Holder(one.from.first, one.from.second).Tokens.empty()) << "it has left";
    EXPECT_NEAR(TimeOf(calls), one.seconds, 0.06);
    TokenHolder& target = stage.Holder(one.way.back().first, one.way.back().second);
    EXPECT_EQ(target.Tokens, std::vector<Ref<Token>>{token});
    // Tokens at home lie beside the holder's own position, at this fixed distance; everywhere else
    // they sit right on it.
    const float reach = one.way.back().first == ETokenHolderType::Home ? HomeTile::TokensOffsetFromBoard : 0;
    EXPECT_NEAR(Distance(token.Object().Position(), target.Object().Position()), reach, 0.001);
    // Two more seconds would bring out a second callback.
    stage.Wait(2);
    EXPECT_EQ(*calls, 1);
    EXPECT_EQ(strikes, 0);
  }
}

TEST_F(TokenMovementTest, NoTwoTokensFlyTheSameLoops) {
  std::vector<Vec2> halfWay;
  for (int token : {0, 1}) {
    stage.Put(0, token, ETokenHolderType::Normal, 30);
    // Start, target and duration are the same for both tokens, so the positions at 0.6 seconds can
    // differ only if the flights themselves do.
    Move(0, token, {{ETokenHolderType::Yard, 0}}, ETokenMoveType::Straight, 1);
    stage.Wait(0.6);
    halfWay.push_back(stage.TokenOf(0, token).Object().Position());
    stage.Wait(1);
  }
  EXPECT_GT(Distance(halfWay[0], halfWay[1]), 0.01);
}

TEST_F(TokenMovementTest, IsDoneInsideTheCallWithoutTime) {
  stage.Put(0, 0, ETokenHolderType::Normal, 5);
  // With a time of 0 the counter is already 1 when Move returns, without a single frame.
  EXPECT_EQ(*Move(0, 0, {{ETokenHolderType::Normal, 20}}, ETokenMoveType::Normal, 0), 1);
  EXPECT_EQ(*Move(0, 1, {{ETokenHolderType::Home, 0}}, ETokenMoveType::Normal, 0), 1);
  EXPECT_EQ(*Move(1, 1, {{ETokenHolderType::Normal, 20}}, ETokenMoveType::Normal, 0), 1);
  EXPECT_EQ(stage.Holder(ETokenHolderType::Normal, 20).Tokens.size(), 2U);
  EXPECT_EQ(strikes, 0) << "a token that is put down strikes nobody";
}

TEST_F(TokenMovementTest, StrikesBeforeItTakesAnOpponentsPlace) {
  stage.Put(0, 0, ETokenHolderType::Normal, 1);
  stage.Put(2, 0, ETokenHolderType::Normal, 4);
  auto calls = Move(0, 0, Track(2, 4), ETokenMoveType::Normal, 0.2F);
  stage.Wait(0.35);
  EXPECT_EQ(strikes, 0);
  // Two free tiles at 0.2 make 0.4, and the last one, with the strike, takes 0.46 instead of 0.2.
  // The 0.35 already waited is added because TimeOf only counts from now.
  EXPECT_NEAR(0.35 + TimeOf(calls), 0.4 + 0.46, 0.06);
  stage.Wait(1);
  EXPECT_EQ(strikes, 1);
  EXPECT_EQ(*calls, 1);
  EXPECT_EQ(stage.Holder(ETokenHolderType::Normal, 4).Tokens.size(), 2U) << "the other one leaves in a step of its own";

  stage.Put(2, 1, ETokenHolderType::Normal, 8);
  stage.Put(0, 1, ETokenHolderType::Normal, 7);
  calls = Move(0, 1, {{ETokenHolderType::Normal, 8}}, ETokenMoveType::Normal, 0.2F);
  EXPECT_NEAR(TimeOf(calls), 0.46, 0.04) << "right beside it";
}

TEST_F(TokenMovementTest, SoundsRiseFromStretchToStretch) {
  using Sounds = std::vector<std::pair<std::string, int>>;
  stage.Put(0, 0, ETokenHolderType::Normal, 1);
  stage.sounds.clear();
  // TimeOf serves here only to run the move to its end. The whole list is compared, so an extra
  // sound or another order fails too.
  TimeOf(Move(0, 0, Track(2, 8), ETokenMoveType::Normal, 0.1F));
  EXPECT_EQ(stage.sounds, (Sounds{{"token_moving", 0}, {"token_moving", 1}, {"token_moving", 3}, {"token_moving", 2}}));
}

TEST_F(TokenMovementTest, EndsQuietlyWithTheToken) {
  for (int token : {0, 1}) {
    stage.Put(1, token, ETokenHolderType::Normal, 20);
    auto calls = Move(1, token, Track(21, 23), ETokenMoveType::Normal, 0.2F);
    stage.Wait(0.1);
    // The move would need 0.6 seconds and is cut off at 0.1, once by stopping the token's routines
    // and once by destroying its object.
    token == 0 ? stage.TokenOf(1, 0).StopTokenRoutines() : stage.TokenOf(1, 1).Object().Destroy();
    stage.Wait(1);
    EXPECT_EQ(*calls, 0);
  }
}

}  // namespace
}  // namespace ludo
