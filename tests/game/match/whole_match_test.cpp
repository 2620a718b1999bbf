#include "match_stage.h"

#include "core/ui/dialog_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

struct Kind {
  const char* gameMode;
  int playersCount;
  EGameType gameType;
};

class WholeMatchTest : public testing::TestWithParam<Kind> {};

TEST_P(WholeMatchTest, IsPlayedToItsEnd) {
  const Kind& kind = GetParam();
  WholeMatch match({.gameType = kind.gameType, .gameMode = kind.gameMode, .playersCount = kind.playersCount});
  ASSERT_TRUE(match.PlayToEnd());
  const double seconds = Time::Now();
  for (int place = 1; place <= kind.playersCount; place++)
    EXPECT_EQ(std::ranges::count(match.Match().LudoPlayers(), place, &LudoPlayer::Place), 1) << match.Places();
  match.WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 5, "the result");
  std::printf("%s %d: %.0f s, %s\n", kind.gameMode, kind.playersCount, seconds, match.Places().c_str());
  EXPECT_EQ(match.errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Modes, WholeMatchTest,
                         testing::Values(Kind{"Quick", 2, EGameType::MultiplayerLocal}, Kind{"Quick", 4, EGameType::MultiplayerLocal},
                                         Kind{"Classic", 2, EGameType::MultiplayerLocal}, Kind{"Classic", 4, EGameType::VersusAI},
                                         Kind{"Zumvek", 2, EGameType::Training}, Kind{"Zumvek", 4, EGameType::MultiplayerLocal}),
                         [](const auto& info) { return std::string(info.param.gameMode) + std::to_string(info.param.playersCount); });

}  // namespace
}  // namespace ludo
