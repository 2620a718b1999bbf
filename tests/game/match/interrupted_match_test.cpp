#include <algorithm>

#include "board_watch.h"
#include "core/ui/dialog_manager.h"
#include "data/enums/match.h"
#include "data/records/user_profile.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/base/random.h"
#include "platform/loop/time.h"
#include "support/game_stage.h"
#include "support/match_setup.h"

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
    // The seat whose turn it is may have made its next move already. That moves one token, and may send others back to their yards.
    std::string moved;
    for (size_t i = 0; i < tokens.size(); i++)
      if (!next.tokens.at(i).IsSamePlace(tokens[i]) && next.tokens[i].TileType != ETokenHolderType::Yard) moved += LogText(next.tokens[i]);
    EXPECT_LE(std::ranges::count(moved, '('), 1) << moved;
  }
};

// The longest kind of match is divided into stretches that are tested in parallel. They are given by how many tokens the leading seat has
// brought home.
struct Stretch {
  static constexpr int End = 5;
  const char* gameMode;
  int playersCount;
  int from = 0, until = End;
};

class InterruptedMatchTest : public GameStage, public testing::WithParamInterface<Stretch> {
 protected:
  static std::shared_ptr<LudoNetworkGameRoom> Room() {
    auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
    return match ? match->CurrentRoom() : nullptr;
  }
  static bool IsStarted() { return Room() && Room()->GameStarted(); }
  static int LeadersTokensAtHome() {
    size_t most = 0;
    for (int slot = 0; slot < 4; slot++) most = std::max(most, Room()->GetPlayerTokensInHome(slot).size());
    return static_cast<int>(most);
  }
  static bool IsOver() { return IsInLobby() || DialogManager::Instance()->Get<GameFinishDialog>(); }
};

// The phone can end the app in any frame. The next life only has what was stored by then.
TEST_P(InterruptedMatchTest, ComesToItsEndInManyShortLives) {
  const auto [gameMode, playersCount, from, until] = GetParam();
  StartInLobby({.isOnline = false});
  StartMatch({.gameMode = gameMode, .playersCount = playersCount});
  WaitUntil(IsStarted, 30, "the match");
  while (LeadersTokensAtHome() < from && Time::Now() < 9000) Wait(5);
  BoardWatch watch;
  int lives = 1;
  for (; lives < 300; lives++) {
    SCOPED_TRACE("life " + std::to_string(lives));
    engine.AddHook(FrameStep::End, [&] { watch.Look(); });
    Frames(Random::Int(1, 3600));
    ASSERT_EQ(errors, std::vector<std::string>());
    if (!User().HasUncompleteGame() || LeadersTokensAtHome() >= until) break;
    const MatchState before(*Room());
    Kill();
    ASSERT_TRUE(WaitUntil(IsStarted, 5, "the match"));
    before.ExpectToGoOnAs(MatchState(*Room()));
  }
  EXPECT_LT(lives, 300);
  if (until == Stretch::End) EXPECT_TRUE(WaitUntil(IsOver));
  EXPECT_GT(lives, 3);
  EXPECT_GT(watch.Looks(), 10);
}

INSTANTIATE_TEST_SUITE_P(Modes, InterruptedMatchTest,
                         testing::Values(Stretch{"Quick", 2}, Stretch{"Quick", 4}, Stretch{"Zumvek", 2}, Stretch{"Zumvek", 4},
                                         Stretch{"Classic", 2}, Stretch{"Classic", 4, 0, 1}, Stretch{"Classic", 4, 1, 3},
                                         Stretch{"Classic", 4, 3}),
                         [](const auto& info) {
                           return info.param.gameMode + std::to_string(info.param.playersCount) + "From" + std::to_string(info.param.from);
                         });

}  // namespace
}  // namespace ludo
