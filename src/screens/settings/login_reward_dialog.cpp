/*
 * Shows the player the rewards for a login in a dialog with a row of cells. The rewards travel
 * from `ConstructParameters` through `SetParameters` into `rewardConfig`, and `Show` reads them
 * from there, so the parameters must be set before the dialog is shown. `Build` makes a fixed
 * number of hidden cells, and `Show` turns on those that have a reward.
 */
#include "screens/settings/login_reward_dialog.h"

#include <algorithm>

#include "accounts/dialogs/account_look.h"
#include "core/localisation/localize_keys.h"
#include "core/localisation/localize_text.h"
#include "core/ui/back_key.h"
#include "data/records/social_records.h"
#include "lobby/rewards/reward_item.h"
#include "platform/scene/particles.h"

namespace ludo {

LoginRewardDialog::LoginRewardDialogParameters LoginRewardDialog::ConstructParameters(std::shared_ptr<SocialRewardConfigData> rewards) {
  LoginRewardDialogParameters parameters;
  parameters.Rewards = std::move(rewards);
  return parameters;
}

LoginRewardDialog& LoginRewardDialog::Build(SceneObject& parent) {
  constexpr int cells = 3;
  SceneObject& object = theme::Box(parent, "LoginRewardDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {920, 860});
  Localized(frame.title, LocalizeConstant::YOU_RECEIVED);
  Label& thanks = Localized(theme::Shrinking(theme::Text(frame.panel, "Message", "", 42)), "!!LOGIN_REWARD");
  thanks.Object().Rect().Place({0.5F, 1}, {720, 130}, {0, -116});
  SceneObject& stage = theme::Picture(frame.panel, "Stage", "ui/panel_inset").Object();
  stage.Rect().Place({0.5F, 1}, {800, 360}, {0, -264});
  SceneObject& row = theme::Row(stage, "Rewards", {800, 360}, 16).Object();
  BuildEffect(theme::Box(stage, "Middle"), "accounts/welcome_sparkle");
  return object.Add<LoginRewardDialog>([&](LoginRewardDialog& dialog) {
    dialog.container = frame.container;
    // The cells are made in advance and start inactive, so a cell without a reward doesn't appear
    // in the row.
    for (int i = 0; i < cells; i++) {
      dialog.rewardItems.emplace_back(LoginRewardItem::Build(row));
      dialog.rewardItems.back()->Root().SetActive(false);
    }
    dialog.closeBtn = theme::TextButton(frame.panel, "Ok", Tone::Green);
    dialog.closeBtn->Object().Rect().Place({0.5F, 0}, {420, 132}, {0, 64});
    dialog.closeBtn->Object().Add<BackKey>();
    Localized(theme::Caption(*dialog.closeBtn), LocalizeConstant::OK);
  });
}

void LoginRewardDialog::OnCreate() {
  ADialog::OnCreate();
  closeBtn->onClick.Add({this, &LoginRewardDialog::OnClose});
}

// Shares ownership of the configuration, so the rewards stay alive for `Show` even if the caller
// lets go of them.
void LoginRewardDialog::SetParameters(const ADialogParameters& parameters) {
  rewardConfig = parameters.As<LoginRewardDialogParameters>().Rewards;
}

void LoginRewardDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  const auto& rewards = rewardConfig->fbRewardData;
  // The smaller size limits the loop: with five rewards only the first three are shown, and with
  // two the third cell isn't touched.
  for (size_t i = 0; i < std::min(rewards.size(), rewardItems.size()); i++) {
    // A missing reward is skipped without moving the others up. If the second of three is null,
    // the first and third still fill cells 0 and 2.
    if (!rewards[i]) continue;
    rewardItems[i]->Root().SetActive(true);
    rewardItems[i]->Amount().SetText("+" + std::to_string(rewards[i]->rewardValue));
    rewardItems[i]->Icon().SetSprite(rewards[i]->icon);
  }
}

}  // namespace ludo
