#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match_stage.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

struct Kind {
  const char* gameMode;
  int playersCount;
  EGameType gameType;
};

class WholeMatchTest : public testing::TestWithParam<Kind> {};

// From the first frame of the scene to the lobby, with everything that lies between.
TEST_P(WholeMatchTest, IsPlayedToItsEnd) {
  const Kind& kind = GetParam();
  for (uint64_t seed = 1; seed <= 3; seed++) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    WholeMatch match({.gameType = kind.gameType, .gameMode = kind.gameMode, .playersCount = kind.playersCount, .seed = seed});
    ASSERT_TRUE(match.PlayToEnd());
    // The match may go on without the user, who is done.
    EXPECT_GT(match.Match().OwnerPlayer()->Place, 0) << match.Places();
    match.WaitUntil([] { return DialogManager::Instance()->Get<GameFinishDialog>() != nullptr; }, 5, "the result");
    match.Wait(10);
    match.SavePicture("/tmp/ctl/finish_" + std::string(kind.gameMode) + std::to_string(kind.playersCount) + ".png");
    EXPECT_EQ(match.errors, std::vector<std::string>());
  }
}

INSTANTIATE_TEST_SUITE_P(Modes, WholeMatchTest,
                         testing::Values(Kind{"Quick", 2, EGameType::MultiplayerLocal}, Kind{"Quick", 4, EGameType::MultiplayerLocal},
                                         Kind{"Classic", 2, EGameType::MultiplayerLocal}, Kind{"Classic", 4, EGameType::VersusAI},
                                         Kind{"Zumvek", 2, EGameType::Training}, Kind{"Zumvek", 4, EGameType::MultiplayerLocal}),
                         [](const auto& info) { return std::string(info.param.gameMode) + std::to_string(info.param.playersCount); });

}  // namespace
}  // namespace ludo
