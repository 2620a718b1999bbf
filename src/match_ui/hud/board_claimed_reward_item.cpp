/*
 * Shows a reward's picture at a point of the board, then lets it rise and fade out. `Init` chooses
 * the picture and the starting place and starts the routine `Rise`, which moves the item frame by
 * frame. The item stays in the scene when it has faded.
 */
#include "match_ui/hud/board_claimed_reward_item.h"

#include <cmath>

#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"

namespace ludo {

BoardClaimedRewardItem& BoardClaimedRewardItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "ClaimedReward");
  return object.Add<BoardClaimedRewardItem>([&](BoardClaimedRewardItem& item) {
    item.canvasGroup = object.Add<CanvasGroup>();
    item.currencyContainer = theme::Fill(object, "Currency");
    item.currencyIcon = theme::Picture(*item.currencyContainer, "Icon", "icons/coin", {84, 84});
    item.bagContainer = theme::Fill(object, "Bag");
    item.bagIcon = theme::Picture(*item.bagContainer, "Icon", "icons/coin_bag", {110, 110});
  });
}

void BoardClaimedRewardItem::Init(Vec2 worldPosition, const RewardData& reward, bool isBagReward) {
  if (isBagReward)
    bagIcon->SetSprite(reward.bagIcon);
  else
    currencyIcon->SetSprite(reward.icon);
  bagContainer->SetActive(isBagReward);
  currencyContainer->SetActive(!isBagReward);
  // If the point cannot be converted, the item rises from where it already is.
  if (const auto place = Object().Parent()->Rect().ScreenToLocal(Camera::WorldToScreen(worldPosition)))
    Object().Rect().SetAnchoredPosition(*place);
  canvasGroup->alpha = 1;
  SceneCoroutineRunner::Instance()->StartRoutine(Rise());
}

Routine BoardClaimedRewardItem::Rise() {
  // The routine runs on the scene's runner, so the item may be removed before it ends. The check
  // of `self` after each wait must come before any use of a member.
  const Ref<BoardClaimedRewardItem> self = this;
  const Vec2 start = Object().Rect().AnchoredPosition();
  const auto show = [&](float share) {
    Object().Rect().SetAnchoredPosition(start + Vec2{0, animationPositionOffset * share});
    canvasGroup->alpha = 1 - share;
  };
  // Ends when at most one unit of the way is left. With 160 units that is at a share of about
  // 0.994, after about 0.8 seconds at the default speed.
  for (float share = 0; std::abs(animationPositionOffset) * (1 - share) > 1;) {
    co_yield NextFrame();
    if (!self) co_return;
    share = Clamp01(share + Time::Delta() * animationSpeedCoef);
    show(share);
  }
  // Goes the rest of the way, so that the item ends fully transparent.
  show(1);
}

}  // namespace ludo
