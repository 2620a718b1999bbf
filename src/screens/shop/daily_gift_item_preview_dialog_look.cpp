/*
 * Creates the object tree of the daily gift dialog and stores the parts that change later in the
 * dialog's fields. Build makes the frame and the stage with the gift's picture, then BuildOffer
 * and BuildDoubled each add one state of the dialog to the same panel, where the two overlap. The
 * amounts start as empty texts, so they need to be filled in before the dialog is of use.
 */
#include "screens/shop/daily_gift_item_preview_dialog.h"

#include "core/localisation/localize_text.h"
#include "platform/scene/particles.h"
#include "screens/shop/shop_parts.h"

namespace ludo {

// A tilted "x2" on a red disc.
static SceneObject& BuildTimesTwo(SceneObject& parent, float size) {
  SceneObject& disc = theme::Box(parent, "TimesTwo", {size, size});
  theme::Backing(disc, "ui/round_button_red").takesTaps = false;
  // Letters and inset follow the disc's size, so one function serves both signs: 92 gives letters
  // of about 38.6, and 180 gives 75.6.
  theme::Heading(disc, "Text", "x2", size * 0.42F).Object().Rect().Stretch({0, 0, 0, size * 0.06F});
  disc.SetLocalRotation(-12);
  return disc;
}

DailyGiftItemPreviewDialog& DailyGiftItemPreviewDialog::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "DailyGiftDialog");
  const DialogFrame frame = Dialog(object, {860, 1090});
  Localized(frame.title, "!!DAILY_GIFT");
  return object.Add<DailyGiftItemPreviewDialog>([&](DailyGiftItemPreviewDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    SceneObject& stage = Hang(Box(frame.panel, "Stage"), {740, 560}, {0, 110});
    Backing(stage, "shop/card_gems");
    SceneObject& middle = shop::Halo(stage, 560, Color::Hex(0xFFE9A0, 0.75F), {0, 240});
    BuildEffect(middle, "shop/twinkle");
    SceneObject& item = Box(middle, "Item", {380, 380});
    dialog.smallRewardIcon = Icon(item, "Icon", "ui/gift", 380);
    dialog.itemAnimator = Animate(item, "shop/bounce");
    // The listener must sit on the same object as the animator, because it passes on the events of
    // its own object's animation.
    dialog.itemAnimationListener = item.Add<DailyGiftAnimationListener>();
    dialog.BuildOffer(frame.panel);
    dialog.BuildDoubled(frame.panel);
    // Unlike the twinkle, this effect is kept in a field, because PlayFXOnItem switches it on
    // later.
    dialog.doubledRewardExplosionFX = BuildEffect(middle, "shop/doubled");
  });
}

void DailyGiftItemPreviewDialog::BuildOffer(SceneObject& panel) {
  using namespace theme;
  // Only the amount sits in this container. The two buttons hang on the panel itself, so hiding
  // the offer means switching them off as well.
  rewardContainer = Fill(panel, "Reward");
  rewardAmount = Hang(Shrinking(Heading(*rewardContainer, "Amount", "", 100)), {600, 150}, {0, 500});

  adButton = Hang(TextButton(panel, "DoubleGift", Tone::Gold), {740, 164}, {0, 704});
  SceneObject& ad = adButton->Object();
  Icon(ad, "Video", "ui/video_ad").Object().Rect().Place({0, 0.5F}, {108, 108}, {34, 6});
  // The insets leave 20 free on both sides: the video picture ends at 34 + 108 = 142, and the
  // result's plate begins 34 + 210 = 244 from the right edge.
  Localized(Caption(*adButton), "!!DOUBLE_REWARD").Object().Rect().Stretch({162, 264, 8, 16});
  SceneObject& result = Box(ad, "Result");
  result.Rect().Place({1, 0.5F}, {210, 96}, {-34, 5});
  Backing(result, "ui/toast");
  doubledRewardAmount = Shrinking(Heading(result, "Amount", "", 48));
  doubledRewardAmount->Object().Rect().Stretch({18, 18, 2, 8});
  BuildTimesTwo(ad, 92).Rect().Place({1, 1}, {92, 92}, {24, 40});

  claim = Hang(TextButton(panel, "ClaimGift", Tone::Green), {480, 128}, {0, 896});
  Localized(Caption(*claim), "!!CLAIM");
}

void DailyGiftItemPreviewDialog::BuildDoubled(SceneObject& panel) {
  using namespace theme;
  rewardDoubledContainer = Fill(panel, "Doubled");
  // The outer box holds the position, and the animator sits on the disc inside it.
  SceneObject& sign = Hang(Box(*rewardDoubledContainer, "Sign"), {180, 180}, {230, 450});
  smallIconAnimator = Animate(BuildTimesTwo(sign, 180), "shop/bounce");

  SceneObject& plate = Hang(Box(*rewardDoubledContainer, "Plate"), {740, 300}, {0, 712});
  Backing(plate, "shop/card_gift");
  doubledRewardShow = Shrinking(Heading(plate, "Amount", "", 140));
  SceneObject& amount = doubledRewardShow->Object();
  doubledRewardAnimator = Animate(amount, "shop/bounce");
  doubledRewardAnimationListener = amount.Add<DailyGiftAnimationListener>();
}

}  // namespace ludo
