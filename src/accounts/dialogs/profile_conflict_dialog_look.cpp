#include "accounts/dialogs/account_look.h"
#include "accounts/dialogs/profile_conflict_dialog.h"
#include "core/theme/pop_in.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

static Label& CardBalance(SceneObject& card, std::string name, std::string_view icon, float y) {
  SceneObject& field = theme::Picture(card, std::move(name), "ui/panel_inset_dark").Object();
  field.Rect().Place({0.5F, 0}, {300, 72}, {10, y});
  theme::Picture(field, "Icon", icon).Object().Rect().Place({0, 0.5F}, {84, 84}, {-24, 0});
  Label& amount = theme::Shrinking(theme::Heading(field, "Amount", "", 38));
  amount.Object().Rect().Stretch({60, 20, 0, 4});
  return amount;
}

ConflictProfileUIItem& ConflictProfileUIItem::Build(SceneObject& parent, std::string name) {
  SceneObject& card = theme::Box(parent, std::move(name), {400, 620});
  card.Add<Button>([](Button& button) { button.pressedScale = 0.97F; });
  return card.Add<ConflictProfileUIItem>([&](ConflictProfileUIItem& item) {
    item.bgUI = theme::Backing(card, "ui/card");
    item.defaultProfileBg = item.bgUI->Sprite();
    item.pickedProfileBg = PackagedSprite("ui/card_selected");
    item.mask = theme::Picture(card, "Light", "ui/glow_tint").Object();
    item.mask->Rect().Place({0.5F, 1}, {380, 320}, {0, 0});

    const auto portrait = account_look::Portrait::Build(card, 220);
    portrait.object.Rect().Place({0.5F, 1}, {220, 220}, {0, -40});
    item.avatarImage = portrait.avatar;
    item.currentLevel = portrait.level;
    item.playerName = theme::Shrinking(theme::Text(card, "Name", "", 44));
    item.playerName->Object().Rect().Place({0.5F, 1}, {356, 76}, {0, -272});
    item.status = theme::Text(card, "Status", "", 30);
    item.status->color = theme::InkSoft;
    item.status->Object().Rect().Place({0.5F, 1}, {370, 48}, {0, -344});
    item.coinAmount = CardBalance(card, "Coins", "icons/coin", 136);
    item.gemAmount = CardBalance(card, "Gems", "icons/gem", 44);

    item.pickedIcon = theme::Picture(card, "Picked", "ui/check").Object();
    item.pickedIcon->Rect().Place({1, 1}, {96, 96}, {14, 18});
    item.pickedIcon->Add<PopIn>();
  });
}

ProfileConflictDialog& ProfileConflictDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "ProfileConflictDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {960, 1190});
  SceneObject& cards = theme::Row(frame.panel, "Cards", {}, 32).Object();
  cards.Rect().Place({0.5F, 1}, {860, 620}, {0, -330});
  return object.Add<ProfileConflictDialog>([&](ProfileConflictDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    dialog.closeButton = theme::CloseButton(frame.panel);
    dialog.description = theme::Shrinking(theme::Text(frame.panel, "Description", "", 40));
    dialog.description->Object().Rect().Place({0.5F, 1}, {800, 190}, {0, -112});
    dialog.currentProfileLeft = ConflictProfileUIItem::Build(cards, "Current");
    dialog.remoteProfileRight = ConflictProfileUIItem::Build(cards, "Remote");
    dialog.confirmButton = theme::TextButton(frame.panel, "Confirm", Tone::Green);
    dialog.confirmButton->Object().Rect().Place({0.5F, 0}, {460, 132}, {0, 64});
    dialog.confirmButton->dimsWhenDisabled = false;  // the button turns grey instead
    dialog.confirmText = theme::Caption(*dialog.confirmButton);
    dialog.confirmButtonBg = dialog.confirmButton->Object().GetInChildren<Image>();
    dialog.pickedBg = dialog.confirmButtonBg->Sprite();
    dialog.defaultBg = PackagedSprite("ui/button_grey");
  });
}

}  // namespace ludo
