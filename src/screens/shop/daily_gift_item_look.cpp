/*
 * Builds the wide cell of the daily gift, with the treasure on the left and the texts and button
 * on the right. Parts that belong to one state are grouped under objects that DailyGiftItem
 * switches on and off. The note on the next gift and the timer share almost the same place, which
 * works because only one of them is shown at a time.
 */
#include "screens/shop/daily_gift_item.h"

#include "core/localisation/localize_text.h"
#include "platform/scene/particles.h"
#include "screens/shop/shop_parts.h"

namespace ludo {

DailyGiftItem& DailyGiftItem::Build(SceneObject& parent) {
  using namespace theme;
  constexpr float left = -270, right = 210;  // x of the centres of the treasure and of the texts
  SceneObject& cell = Box(parent, "DailyGiftItem", Size);
  return cell.Add<DailyGiftItem>([&](DailyGiftItem& item) {
    Backing(cell, "shop/card_gift");
    item.freeContainer = shop::Halo(cell, 330, colors::White, {left, 152});
    // Put on the halo, so that the twinkling stops with it once the gift is taken.
    BuildEffect(*item.freeContainer, "shop/twinkle");
    item.icon = Hang(Icon(cell, "Icon", "ui/gift"), {250, 250}, {left, 14});
    Hang(Icon(cell, "Box", "ui/gift"), {128, 128}, {left - 140, 150}).Object().SetLocalRotation(10);
    item.rewardValue = Hang(Shrinking(Heading(cell, "RewardValue", "", 68)), {300, 100}, {left + 20, 204});
    item.checkMark = Hang(Icon(cell, "CheckMark", "ui/check"), {96, 96}, {left + 130, 40}).Object();

    item.infoContiner = Hang(Box(cell, "Info"), {480, 100}, {right, 22});
    // The extra level allows two separate switches: UpdateState hides the outer object for a taken
    // gift, and Init hides this one when there is no next gift.
    item.nextGift = Fill(*item.infoContiner, "NextGift");
    Hang(Localized(Shrinking(Text(*item.nextGift, "Caption", "", 32)), "!!GIFT_GROWS"), {480, 46}, {0, 0});
    // Needs markup for the colour tags that Init puts around the level and the amount.
    item.infoText = Hang(WithMarkup(Shrinking(Text(*item.nextGift, "Text", "", 42))), {480, 60}, {0, 40});
    item.timer = Hang(WithMarkup(Shrinking(Text(cell, "Timer", "", 46))), {480, 80}, {right, 40});

    item.button = Hang(TextButton(cell, "TakeGift", Tone::Green), {440, 136}, {right, 134});
    item.btnText = Caption(*item.button);
    item.notification = Box(item.button->Object(), "Notification");
    item.notification->Rect().Place({1, 1}, {60, 60}, {16, 16});
    // The animation runs on this inner object, so the outer one keeps its place at the button's
    // corner.
    SceneObject& badge = Fill(*item.notification, "Badge");
    Backing(badge, "ui/badge");
    Heading(badge, "Mark", "!", 36).Object().Rect().Stretch();
    Animate(badge, "shop/notification");
  });
}

}  // namespace ludo
