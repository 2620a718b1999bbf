#include "core/ui/dialog_manager.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "match_ui/wait/room_code_dialog.h"
#include "online_table.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

template <class T>
bool IsOpen(WholeMatch&) {
  return DialogManager::Instance()->Get<T>() != nullptr;
}
bool IsStarted(WholeMatch& match) { return match.Match().IsGameStarted(); }
// The user's own match may be over while others still play.
bool IsOver(WholeMatch& match) { return Scenes::ActiveName() != "Ludo" || match.Match().OwnerPlayer()->Place > 0; }

// --- friends who meet by the number of their room ---

class FriendsTest : public testing::Test {
 protected:
  OnlineTable::Device& Invite() {
    OnlineTable::Device& host = table.Enter("Anna");
    EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number"));
    table.At(host, [&](WholeMatch& match) { code = match.TextOf("RoomCodeDialog/Number"); });
    return host;
  }
  OnlineTable::Device& Join(const std::string& user, const std::string& typed) {
    return table.Enter(user, [&](WholeMatchOptions& options) { options.friendsRoom = typed; });
  }

  OnlineTable table{{.gameType = EGameType::MultiplayerWithFriends, .gameMode = "Quick"}};
  std::string code;
};

TEST_F(FriendsTest, MeetAndPlay) {
  OnlineTable::Device& host = Invite();
  OnlineTable::Device& guest = Join("Ben", code);
  Join("Cleo", code);
  ASSERT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number"));
  table.Wait(1);
  table.At(guest, [&](WholeMatch& match) {
    EXPECT_EQ(match.TextOf("RoomCodeDialog/Number"), code);
    EXPECT_TRUE(match.IsShown("Wait for Anna to start the match"));
    EXPECT_FALSE(match.IsShown("RoomCodeDialog/Start"));
  });
  table.At(host, [](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(3);
  for (auto& device : table.devices)
    table.At(*device, [](WholeMatch& match) {
      EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
      EXPECT_EQ(match.Room()->GetAllPlayersCount(), 3);
    });
  EXPECT_TRUE(table.WaitUntilSame());
  EXPECT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
  for (auto& device : table.devices) EXPECT_EQ(device->match->errors, std::vector<std::string>());
}

TEST_F(FriendsTest, WhoCantComeInIsToldWhy) {
  OnlineTable::Device& host = Invite();
  std::string nobodys = code;
  nobodys.back() = nobodys.back() == '0' ? '1' : '0';
  const std::string foreign = "99" + code.substr(2);
  struct Case {
    const char* user;
    std::string typed;
    const char* title;
  };
  const auto expect = [&](const std::vector<Case>& cases) {
    for (const Case& one : cases) {
      OnlineTable::Device& device = Join(one.user, one.typed);
      for (int i = 0; i < 600 && !table.On<bool>(device, &IsOpen<InfoDialog>); i++) table.Frames(1);
      table.Wait(1);
      table.At(device, [&](WholeMatch& match) {
        EXPECT_TRUE(match.IsShown(one.title)) << one.user;
        match.Tap("Ok");
      });
      table.Wait(3);
      table.At(device, [&](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen") << one.user; });
      table.Kill(one.user);
    }
  };
  expect({{"nobodys", nobodys, "Room doesn’t exist"}, {"foreign", foreign, "Room doesn’t exist"}, {"letters", "ab12", "Room doesn’t exist"}});
  for (const char* user : {"Ben", "Cleo", "Dan"}) Join(user, code);
  table.Wait(3);
  expect({{"fifth", code, "Game unavailable"}});
  table.Kill("Dan");
  table.Wait(3);
  table.At(host, [](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  table.Wait(3);
  expect({{"late", code, "Game unavailable"}});
}

TEST_F(FriendsTest, TheRoomEndsWithItsHostBeforeTheStart) {
  OnlineTable::Device& host = Invite();
  OnlineTable::Device& guest = Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  table.At(host, [](WholeMatch& match) {
    match.Tap("Exit");
    match.Tap("Quit");
  });
  table.Wait(3);
  table.At(host, [](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
  table.At(guest, [](WholeMatch& match) {
    EXPECT_TRUE(match.IsShown("Game cancelled"));
    match.Tap("Ok");
  });
  table.Wait(3);
  table.At(guest, [](WholeMatch&) { EXPECT_EQ(Scenes::ActiveName(), "MainScreen"); });
}

TEST_F(FriendsTest, WhoDropsOutComesBack) {
  OnlineTable::Device& host = Invite();
  Join("Ben", code);
  table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number");
  table.Wait(1);
  for (const char* user : {"Ben", "Anna"}) {
    table.rooms->LoseConnection(user);
    table.Wait(5);
    EXPECT_TRUE(table.WaitUntil(&IsOpen<RoomCodeDialog>, 10, "the number")) << user;
  }
  table.At(host, [](WholeMatch& match) { match.Tap("RoomCodeDialog/Start"); });
  ASSERT_TRUE(table.WaitUntil(&IsStarted, 10, "the start"));
  table.Wait(10);
  table.rooms->LoseConnection("Anna");
  table.Wait(10);
  EXPECT_TRUE(table.WaitUntilSame());
  EXPECT_TRUE(table.WaitUntil(&IsOver, 3000, "the end"));
}

}  // namespace
}  // namespace ludo
