#include <algorithm>

#include "board_watch.h"
#include "core/ui/dialog_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/base/random.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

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

class InterruptedMatchTest : public GameStage, public testing::WithParamInterface<std::tuple<const char*, int>> {
 protected:
  static std::shared_ptr<LudoNetworkGameRoom> Room() {
    auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
    return match ? match->CurrentRoom() : nullptr;
  }
  static bool IsStarted() { return Room() && Room()->GameStarted(); }
  static bool IsOver() { return IsInLobby() || DialogManager::Instance()->Get<GameFinishDialog>(); }
};

// The phone may end the app in any frame. The next life has nothing but what was stored by then.
TEST_P(InterruptedMatchTest, ComesToItsEndInManyShortLives) {
  const auto [gameMode, playersCount] = GetParam();
  StartInLobby({.isOnline = false});
  StartMatch({.gameMode = gameMode, .playersCount = playersCount});
  WaitUntil(IsStarted, 30, "the match");
  BoardWatch watch;
  int lives = 1;
  for (; lives < 300; lives++) {
    SCOPED_TRACE("life " + std::to_string(lives));
    engine.AddHook(FrameStep::End, [&] { watch.Look(); });
    Frames(Random::Int(1, 3600));
    ASSERT_EQ(errors, std::vector<std::string>());
    if (!User().HasUncompleteGame()) break;
    const MatchState before(*Room());
    Kill();
    ASSERT_TRUE(WaitUntil(IsStarted, 5, "the match"));
    before.ExpectToGoOnAs(MatchState(*Room()));
  }
  EXPECT_TRUE(WaitUntil(IsOver));
  EXPECT_GT(lives, 3);
  EXPECT_GT(watch.Looks(), 10);
}

INSTANTIATE_TEST_SUITE_P(Modes, InterruptedMatchTest,
                         testing::Combine(testing::Values("Quick", "Classic", "Zumvek"), testing::Values(2, 4)),
                         [](const auto& info) { return std::get<0>(info.param) + std::to_string(std::get<1>(info.param)); });

}  // namespace
}  // namespace ludo
