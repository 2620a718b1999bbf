/*
 * Lays out the pack offer from top to bottom: a stage with the large picture and the discount, a
 * row with the amount, and the buy button. The texts stay empty here and the pictures are
 * placeholders until SetParameters fills them.
 */
#include "screens/shop/purchase_preview.h"

#include "screens/shop/shop_parts.h"

namespace ludo {

PurchasePreview& PurchasePreview::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "PurchasePreview");
  const DialogFrame frame = Dialog(object, {800, 940});
  // This function has to set close and buy, because OnCreate adds its handlers to them.
  return object.Add<PurchasePreview>([&](PurchasePreview& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.info = frame.title;
    SceneObject& stage = Hang(Box(frame.panel, "Stage"), {680, 480}, {0, 106});
    Backing(stage, "shop/card_gems");
    shop::Halo(stage, 480, colors::White.WithAlpha(0.55F), {0, 220});
    dialog.icon = Hang(Icon(stage, "Icon", "ui/shop"), {360, 360}, {0, 24});
    dialog.rewardDesription = Hang(Shrinking(Heading(stage, "Discount", "", 48)), {600, 72}, {0, 386});

    SceneObject& amount = Hang(Row(frame.panel, "Amount", {}, 14), {680, 120}, {0, 602}).Object();
    dialog.descriptionIcon = Icon(amount, "Icon", "ui/shop", 110);
    dialog.rewardAmount = Text(amount, "Text", "", 80);
    FitWidth(dialog.rewardAmount->Object());

    dialog.buy = Hang(TextButton(frame.panel, "BuyPack", Tone::Green), {480, 140}, {0, 740});
    // The price is the button's own caption, so SetParameters writes straight onto the button.
    dialog.price = Caption(*dialog.buy);
    dialog.close = CloseButton(frame.panel);
  });
}

}  // namespace ludo
