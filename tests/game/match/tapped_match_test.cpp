/*
 * Plays matches through a TappingPlayer, which taps what the game offers and counts its taps by
 * kind. The first test repeats whole matches in each mode and then judges the counts, while the
 * second keeps tapping the die's place and judges by the turns that have passed.
 */
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/scene/camera.h"
#include "platform/ui/rect_transform.h"
#include "support/game_stage.h"
#include "support/match_setup.h"
#include "support/tapping_player.h"

namespace ludo {
namespace {

struct TappedKind {
  const char* gameMode;
  int playersCount;
  bool hasTwoDice;
};

class TappedMatchTest : public GameStage, public testing::WithParamInterface<TappedKind> {};

TEST_P(TappedMatchTest, IsPlayedFromTheFirstRollToTheChestAndBackToTheLobby) {
  StartInLobby({.coins = 5000});
  TappingPlayer player(*this);
  player.rerolls = 3;
  // Only winners get a chest.
  for (uint64_t seed = 1; seed < 20 && player.taps["chest"] == 0; seed++) {
    // Each attempt has another seed, so a lost match isn't just repeated. The player's counts add
    // up over the attempts.
    StartMatch({.gameMode = GetParam().gameMode, .playersCount = GetParam().playersCount, .seed = seed});
    ASSERT_TRUE(player.PlayToLobby());
  }
  for (const char* kind : {"die", "token", "reroll", "result", "chest", "bonus card"}) EXPECT_GT(player.taps[kind], 0) << kind;
  // Works both ways: a mode with two dice must have asked for a value, and one without them must
  // not.
  EXPECT_EQ(player.taps["value"] > 0, GetParam().hasTwoDice);
  EXPECT_EQ(errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Modes, TappedMatchTest,
                         testing::Values(TappedKind{"Quick", 4, false}, TappedKind{"Classic", 2, false}, TappedKind{"Zumvek", 4, true}),
                         [](const auto& info) { return std::string(info.param.gameMode); });

// Three times a second, the player taps the place where the die is or will be. So the die rolls as soon as it may, and is never seen
// waiting.
TEST_F(GameStage, ForAnImpatientPlayerTheDieNeverWaits) {
  StartInLobby();
  StartMatch({.playersCount = 2});
  TappingPlayer player(*this);
  ASSERT_TRUE(player.PlayUntil("die"));
  // The place is kept from the one moment when the die is known to be on offer.
  const Vec2 die = Find("PlayerPanels/OwnDice/Tray")->Rect().BoundsIn(Camera::View()).Center();
  const LudoPlayer& user = *dynamic_cast<LudoGameController&>(*GameController::Instance()).OwnerPlayer();
  const int before = user.PlayerTurnNumber;
  for (double seconds = 0; seconds < 60; seconds += 0.3) {
    Wait(0.3);
    const std::string offer = player.TapOffer();
    EXPECT_NE(offer, "die") << "after " << seconds;
    // Other offers come first, or the match would stall at a choice of token.
    if (offer.empty()) TapAt(die);
  }
  EXPECT_GT(user.PlayerTurnNumber, before + 5);
}

}  // namespace
}  // namespace ludo
