#pragma once

#include <memory>
#include <vector>

#include "core/ui/dialog.h"
#include "platform/ui/button.h"

namespace ludo {

class LoginRewardItem;
struct SocialRewardConfigData;

// Shows the rewards for the first log-in with Facebook. The player has already received them.
class LoginRewardDialog : public ADialog {
 public:
  struct LoginRewardDialogParameters : ADialogParameters {
    std::shared_ptr<SocialRewardConfigData> Rewards;
  };
  static LoginRewardDialogParameters ConstructParameters(std::shared_ptr<SocialRewardConfigData> rewards);
  static LoginRewardDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;

 private:
  void OnClose() { Hide(); }

  Ref<Button> closeBtn;
  std::vector<Ref<LoginRewardItem>> rewardItems;
  std::shared_ptr<SocialRewardConfigData> rewardConfig;
};

}  // namespace ludo
