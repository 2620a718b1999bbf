#include <gtest/gtest.h>

#include "persistence/cache/cache_service.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

TEST(Death, BeforeAWriteLeavesWhatTheDiskHeldUntilThen) {
  GameStage game;
  game.StartInLobby({.coins = 100});
  game.Frames(2);
  game.DieBeforeWrite(1);
  game.User().coins = 5000;
  CacheService::SaveUserResources(game.User());
  game.Frames(2);
  ASSERT_TRUE(game.HasDied());
  game.Kill();
  EXPECT_FALSE(game.HasDied());
  EXPECT_EQ(game.User().coins, 100);
}

}  // namespace
}  // namespace ludo
