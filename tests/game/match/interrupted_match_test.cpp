#include <algorithm>

#include "app/app_start.h"
#include "board_watch.h"
#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// The whole game, started on a device that has kept these preferences.
class Life : public AppTest {
 public:
  explicit Life(StartOptions options, const Preferences& kept = {}) {
    PreferenceManager::Store() = kept;
    StartApp(std::move(options));
  }
  std::shared_ptr<LudoNetworkGameRoom> Room() const {
    auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
    return match ? match->CurrentRoom() : nullptr;
  }
  bool IsStarted() const { return Room() && Room()->GameStarted(); }
  bool IsOver() const { return DialogManager::InstanceIfAny() && DialogManager::Instance()->Get<GameFinishDialog>(); }

 private:
  void TestBody() override {}
};

struct MatchState {
  std::string seats;
  std::vector<TokenData> tokens;
  int64_t step = 0;
  int round = 0;

  explicit MatchState(LudoNetworkGameRoom& room) : step(room.NextStepId()), round(room.GetGameRound()) {
    for (const auto& seat : *room.PlayersStatics()) seats += seat ? LogText(*seat) : "free";
    for (const auto& token : room.GetAllTokens()) tokens.push_back(*token);
  }
  void ExpectToGoOnAs(const MatchState& next) const {
    EXPECT_EQ(next.seats, seats);
    EXPECT_GE(next.step, step);
    EXPECT_LE(next.round - round, 1);
    // The seat whose turn it is may have gone on at once: with one token, which may send others back to their yards.
    std::string moved;
    for (size_t i = 0; i < tokens.size(); i++)
      if (!next.tokens.at(i).IsSamePlace(tokens[i]) && next.tokens[i].TileType != ETokenHolderType::Yard) moved += LogText(next.tokens[i]);
    EXPECT_LE(std::ranges::count(moved, '('), 1) << moved;
  }
};

class InterruptedMatchTest : public testing::TestWithParam<std::tuple<const char*, int>> {};

// The phone may end the app in any frame. The next life has nothing but what was stored by then.
TEST_P(InterruptedMatchTest, ComesToItsEndInManyShortLives) {
  const auto [gameMode, playersCount] = GetParam();
  StartOptions options{.gameMode = gameMode, .playersCount = playersCount};
  Preferences kept;
  std::optional<MatchState> before;
  BoardWatch watch;
  bool isOver = false;
  int lives = 0;
  for (; !isOver && lives < 300; lives++) {
    SCOPED_TRACE("life " + std::to_string(lives));
    Life life(std::exchange(options, {}), kept);
    Random::Seed(static_cast<uint64_t>(lives));
    if (before) {
      life.WaitUntil([&] { return life.IsStarted(); }, 5, "the match");
      before->ExpectToGoOnAs(MatchState(*life.Room()));
      EXPECT_TRUE(DataManager::Instance()->userData->HasUncompleteGame());
    }
    life.engine.AddHook(FrameStep::End, [&] { watch.Look(); });
    life.Frames(Random::Int(1, 3600));
    isOver = life.IsOver();
    before.reset();
    if (life.IsStarted()) before.emplace(*life.Room());
    kept = PreferenceManager::Store();
    ASSERT_EQ(life.errors, std::vector<std::string>());
  }
  EXPECT_TRUE(isOver);
  EXPECT_GT(lives, 3);
  EXPECT_GT(watch.Looks(), 10);
}

INSTANTIATE_TEST_SUITE_P(Modes, InterruptedMatchTest,
                         testing::Combine(testing::Values("Quick", "Classic", "Zumvek"), testing::Values(2, 4)),
                         [](const auto& info) { return std::get<0>(info.param) + std::to_string(std::get<1>(info.param)); });

TEST(InterruptedMatch, GivesWayToAMatchOfAnotherKind) {
  Preferences kept;
  {
    Life life({.gameMode = "Quick", .playersCount = 4});
    life.Wait(60);
    kept = PreferenceManager::Store();
  }
  Life life({.gameMode = "Classic", .playersCount = 2}, kept);
  life.WaitUntil([&] { return life.IsStarted(); }, 10, "the match");
  EXPECT_EQ(life.Room()->GetAllPlayersCount(), 2);
  EXPECT_EQ(DataManager::Instance()->GetGameModeData(life.Room()->GameModeId())->displayName, "Classic");
}

}  // namespace
}  // namespace ludo
