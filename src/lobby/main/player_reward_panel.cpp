/*
 * Builds one currency counter: a pill with an icon, an amount and a plus, all inside a single
 * button. The currency is used only in Build, to choose names, pictures and the reward effect, and
 * SetValue then works the same for both.
 */
#include "lobby/main/player_reward_panel.h"

#include "core/theme/theme.h"
#include "data/enums/rewards.h"
#include "services/util/util.h"

namespace ludo {

PlayerRewardPanel& PlayerRewardPanel::Build(SceneObject& parent, RewardType currency) {
  using namespace theme;
  // Anything other than Coin gets the gem look.
  const bool isCoins = currency == RewardType::Coin;
  SceneObject& object = Box(parent, isCoins ? "Coins" : "Gems", Size);
  return object.Add<PlayerRewardPanel>([&](PlayerRewardPanel& panel) {
    Backing(object, "lobby/pill").Object().Rect().Stretch({24, 0, 4, 4});
    panel.amountText = Shrinking(Heading(object, "Amount", "0", 40));
    panel.amountText->Object().Rect().Stretch({88, 74, 6, 8});
    SceneObject& icon = Picture(object, "Icon", isCoins ? "icons/coin" : "icons/gem", {92, 92}).Object();
    icon.Rect().SetAnchors({0, 0.5F}, {0, 0.5F});
    icon.Rect().SetAnchoredPosition({40, 0});
    panel.plusObject = Picture(object, "Plus", "ui/round_button_green").Object();
    panel.plusObject->Rect().Place({1, 0.5F}, {60, 60}, {-6, 0});
    Picture(*panel.plusObject, "Glyph", "ui/glyph_plus", {36, 36}).Object().Rect().SetAnchoredPosition({0, 2});
    // The button sits on the whole object, so the plus is only a picture and has no click handler
    // of its own.
    panel.addButton = object.Add<Button>();
    panel.addButton->dimsWhenDisabled = false;
    // Target() looks up this effect on the same object, so it has to be added here.
    GetRewardEffect::AddTo(object, icon, isCoins ? "lobby/receive_coins" : "lobby/receive_gems");
  });
}

void PlayerRewardPanel::SetValue(float rewardValue) { amountText->SetText(Util::NumberToFormattedTextWithSpace(Whole(rewardValue))); }

}  // namespace ludo
