#include "remote_match.h"

namespace ludo {
namespace {

TEST(ServerMatchTest, TwoGamesPlayAndChatToTheEndThoughOneIsKilled) {
  ServerProcess server;
  RemoteMatch match(server.Url());
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.steps > 20 && seat.heard; }));
  const size_t room = match.table->seats[1].room;
  match.Kill(0);
  match.Start(0);
  match.ExpectAFirstAndASecond();
  EXPECT_EQ(match.table->seats[0].room, room);
  EXPECT_EQ(server->End(SIGTERM), 0) << server->Output();
}

TEST(ServerMatchTest, PlayersWhoseServerDiesAreToldAndPlayOnWhenItIsBack) {
  ServerProcess server;
  RemoteMatch match(server.Url());
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.steps > 5; }));
  const size_t room = match.table->seats[0].room;
  server->End(SIGKILL);
  ASSERT_TRUE(match.WaitUntil([](auto& seat) { return seat.problems > 0; }));
  server.Start();
  match.table->mayRetry = true;
  EXPECT_TRUE(match.WaitUntil([&](auto& seat) { return seat.room != room && seat.steps > 5; }));
}

}  // namespace
}  // namespace ludo
