#pragma once

#include "core/ui/dialog.h"
#include "data/records/social_records.h"

namespace ludo {

// Celebrates one level gained. It credits nothing: it leaves the rewards in `GameData::UserClaimedRewards`, calls `onClaimedRewards`, and
// hides.
class LevelUpDialog : public ADialog {
 public:
  struct LevelUpDialogParameters : ADialogParameters {
    Callback<void()> onClaimedRewards;
    std::shared_ptr<LevelUpData> levelUpData;  // of the level reached
  };
  static LevelUpDialogParameters ConstructParameters(Callback<void()> onClaimedRewards, std::shared_ptr<LevelUpData> levelUpData);

  static LevelUpDialog& Build(SceneObject& parent);

  void SetParameters(const ADialogParameters& parameters) override;
};

}  // namespace ludo
