/*
 * Checks three small decorations of the board: the picture of the chest, the gestures of a token
 * and the claimed reward that floats up. Each is built or found on the stage, started with one
 * call and then watched while Wait lets time pass.
 */
#include "data/enums/rewards.h"
#include "data/records/rewards.h"
#include "game/seats/seat_stage.h"
#include "match/board/board_chest_icon_show.h"
#include "match/board/token_accent_launcher.h"
#include "match_ui/hud/board_claimed_reward_item.h"

namespace ludo {
namespace {

using BoardDressingTest = SeatStage;

TEST_F(BoardDressingTest, TheChestLooksLikeItsStake) {
  BoardChestIconShow& chest = BoardChestIconShow::Build(board->Object());
  chest.Object().SetActive(true);
  // A stake of 7 gets the same picture as 10, so royal doesn't belong to the stake of 10 alone.
  for (const auto& [stake, picture] : {std::pair{2, "copper"}, {10, "royal"}, {7, "royal"}}) {
    chest.Init({}, stake);
    EXPECT_EQ(chest.icon->sprite->name, "chests/" + std::string(picture) + "_closed") << stake;
  }
}

TEST_F(BoardDressingTest, AGestureEndsByItselfButNotTheOneAfterIt) {
  Token& token = Put(0, 0, OnTrack, 5);
  // The animator is enabled only while a gesture plays. The 0.5 below delays the jump: the
  // animator is still off after 0.4 seconds and on after 1.0.
  const Animator& gestures = *token.Object().Get<TokenAccentLauncher>()->tokenAccentAnimator;
  token.ActivateAccent(0.5F);
  Wait(0.4);
  EXPECT_FALSE(gestures.IsEnabled());
  Wait(0.6);
  EXPECT_TRUE(gestures.IsEnabled());
  token.ActivateCapturedAnimation(colors::White);
  Wait(TokenAccentLauncher::StepDeylay - 0.1);
  EXPECT_TRUE(gestures.IsEnabled()) << "the jump's time is over, the trembling's is not";
  EXPECT_EQ(gestures.State(), "Shaking");
  Wait(0.2);
  EXPECT_FALSE(gestures.IsEnabled());
}

TEST_F(BoardDressingTest, AClaimedRewardRisesFromItsPlaceAndFades) {
  RewardData reward;
  reward.Init(RewardType::Gem, 3);
  SceneObject& parent = *GameViewController::Instance()->boardClaimedRewardsParent;
  BoardClaimedRewardItem &item = BoardClaimedRewardItem::Build(parent), &removed = BoardClaimedRewardItem::Build(parent);
  item.Init({2, -1}, reward, true);
  removed.Init({}, reward, false);
  // Destroyed while its animation is under way. The empty error list at the end shows that the
  // animation copes with that.
  removed.Object().Destroy();
  EXPECT_LT((item.Object().Position() - Vec2{2, -1}).Length(), 0.01F);
  const float start = item.Object().Rect().AnchoredPosition().y;
  // The whole animation takes 1 / animationSpeedCoef seconds, so after half of that about half of
  // the opacity is left.
  Wait(0.5 / item.animationSpeedCoef);
  EXPECT_NEAR(item.Object().Get<CanvasGroup>()->alpha, 0.5F, 0.05F);
  Wait(1);
  EXPECT_FLOAT_EQ(item.Object().Rect().AnchoredPosition().y, start + item.animationPositionOffset);
  EXPECT_EQ(item.Object().Get<CanvasGroup>()->alpha, 0);
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace
}  // namespace ludo
