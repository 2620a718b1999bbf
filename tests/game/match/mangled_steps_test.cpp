#include <set>

#include "engine/room/ludo_network_game_room.h"
#include "game/room/mangle.h"
#include "match/controller/match_playback.h"
#include "match/seats/ludo_player.h"
#include "match_stage.h"
#include "platform/loop/time.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// The lists of steps that a match publishes in so many seconds, in the form in which they are sent.
std::vector<std::string> RecordSteps(WholeMatch& match, double seconds) {
  std::set<std::string> lists;
  for (const double end = Time::Now() + seconds; Time::Now() < end; match.Frames())
    if (match.Room() && !match.Room()->UnplayedSteps()->empty()) lists.insert(WriteJson(*match.Room()->UnplayedSteps(), JsonForm::Typed));
  return {lists.begin(), lists.end()};
}

// A step that takes no time is followed at once by the next one, and a short text can contain any number of such steps.
TEST(MangledStepsTest, TensOfThousandsAtOnceEndLikeOne) {
  WholeMatch match({.gameMode = "Quick", .playersCount = 2});
  match.WaitUntil([&] { return match.Match().IsGameStarted(); }, 30, "the start");
  Steps steps;
  for (int i = 0; i < 50'000; i++) steps.push_back(std::make_shared<AStep>());
  static_cast<IRoomEventListener&>(match.Match()).NewStepsReceived(steps);
  ASSERT_TRUE(match.PlayToEnd());
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

// Every device plays the steps that other devices send. Whatever these contain, the match must go on.
TEST(MangledStepsTest, DoNoHarm) {
  constexpr int rounds = 100'000, played = 1'000;
  std::vector<std::pair<std::string, Steps>> readable;
  {
    WholeMatch match({.gameMode = "Quick", .playersCount = 4});
    const std::vector<std::string> lists = RecordSteps(match, 200);
    ASSERT_GT(lists.size(), 50U);
    for (int round = 0; round < rounds; round++) {
      std::string text = Random::Pick(lists);
      for (int i = Random::Int(1, 4); i > 0; i--) Mangle(text);
      try {
        Steps steps = ReadJson<Steps>(std::string_view(text), JsonForm::Typed);
        readable.emplace_back(text, std::move(steps));
      } catch (const std::runtime_error&) {
      }
    }
  }
  EXPECT_GT(readable.size(), rounds / 10);
  EXPECT_LT(readable.size(), rounds * 9 / 10);

  readable.resize(played);
  for (uint64_t seed = 1; !readable.empty(); seed++) {
    WholeMatch match({.gameMode = seed % 2 ? "Classic" : "Zumvek", .playersCount = 4, .seed = seed});
    match.WaitUntil([&] { return match.Match().IsGameStarted(); }, 30, "the start");
    const auto isOver = [&] { return !match.Room() || match.Room()->GameFinished() || match.Match().OwnerPlayer()->Place > 0; };
    while (!isOver() && !readable.empty()) {
      const auto [text, steps] = readable.back();
      readable.pop_back();
      static_cast<IRoomEventListener&>(match.Match()).NewStepsReceived(steps);
      // The match makes its next step after all the others have been played.
      const int64_t next = match.Room()->NextStepId();
      const double limit = static_cast<double>(steps.size() + 2) * MatchPlayback::LongestStepPlayDelay;
      ASSERT_TRUE(match.WaitUntil([&] { return isOver() || match.Room()->NextStepId() > next; }, limit, "the end of " + text));
      match.Frames(Random::Int(0, 300));
    }
    ASSERT_TRUE(match.PlayToEnd());
    ASSERT_EQ(match.errors, std::vector<std::string>());
  }
}

}  // namespace
}  // namespace ludo
