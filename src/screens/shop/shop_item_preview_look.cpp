/*
 * Builds the preview's frame, the two tinted pictures behind the chest, the chest's own preview
 * and the close button. SetParameters later recolours or hides them.
 */
#include "screens/shop/shop_item_preview.h"

#include "screens/shop/shop_parts.h"

namespace ludo {

ShopItemPreview& ShopItemPreview::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "ShopItemPreview");
  const DialogFrame frame = Dialog(object, {880, 1270});
  return object.Add<ShopItemPreview>([&](ShopItemPreview& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    // The outline is 24 larger than the background each way and starts 12 higher, so 12 of it show
    // all round.
    dialog.rarityOutline = Hang(Picture(frame.panel, "RarityOutline", "ui/card_tint"), {784, 574}, {0, 90});
    dialog.rarityOutline->color.a = 0.4F;
    dialog.background = Hang(Picture(frame.panel, "Background", "ui/card_tint"), {760, 550}, {0, 102});
    // OnCreate remembers this colour as the one for gifts.
    dialog.background->color = Gold;
    dialog.chestPreview = ChestItemPreview::Build(frame.panel);
    dialog.closeButton = CloseButton(frame.panel);
  });
}

}  // namespace ludo
