#include "core/ui/dialog_manager.h"
#include "data/data_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match_ui/wait/room_code_dialog.h"
#include "online_table.h"

namespace ludo {
namespace {

bool IsStarted(WholeMatch& match) { return match.Match().IsGameStarted(); }
bool IsFinished(WholeMatch& match) { return !match.Room() || match.Room()->GameFinished(); }

TEST(OnlineTableTest, TwoStrangersPlayToTheEnd) {
  OnlineTable table({.gameMode = "Quick", .playersCount = 2});
  table.Enter("Anna");
  table.Enter("Ben");
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 30, "the start"));
  table.Wait(5);
  table.ExpectSameMatch();
  ASSERT_TRUE(table.WaitUntil(&IsFinished, 1200, "the end"));
  for (auto& device : table.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>());
}

}  // namespace
}  // namespace ludo
