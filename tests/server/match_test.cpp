/*
 * Plays whole matches between two game processes and lets one player, or the server, die on the
 * way, to see that both still end in the same room.
 */
#include "remote_match.h"

namespace ludo {
namespace {

TEST(ServerMatchTest, TwoGamesPlayAndChatToTheEndThoughOneIsKilled) {
  ServerProcess server;
  RemoteMatch match(server.Url());
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.steps > 20 && seat.heard; }));
  const size_t room = match.table->seats[1].room;
  match.Kill(0);
  // The player comes back to the same shared folder, and has to be given its old seat instead of a
  // new match.
  match.Start(0);
  match.ExpectAFirstAndASecond();
  EXPECT_EQ(match.table->seats[0].room, room);
  EXPECT_EQ(server->End(SIGTERM), 0) << server->Output();
}

TEST(ServerMatchTest, AMatchOutlivesItsServer) {
  ServerProcess server;
  RemoteMatch match(server.Url());
  for (const int signal : {SIGKILL, SIGTERM}) {
    const int steps = match.table->seats[0].steps;
    ASSERT_TRUE(match.WaitUntil([&](auto& seat) { return seat.steps > steps + 10; }));
    const size_t room = match.table->seats[0].room;
    const int coins = match.table->seats[0].coins;
    server->End(signal);
    // As by a backup from before the players began.
    if (signal == SIGTERM) ASSERT_TRUE(std::filesystem::remove(server.Folder() / "data/backend.db"));
    server.Start();
    // Taken after the new start, so steps of the former life don't count.
    const int stepsBefore = match.table->seats[0].steps;
    ASSERT_TRUE(match.WaitUntil([&](auto& seat) { return seat.room == room && seat.steps > stepsBefore + 3; })) << server->Output();
    EXPECT_EQ(match.table->seats[0].coins, coins);
  }
  match.ExpectAFirstAndASecond();
}

}  // namespace
}  // namespace ludo
