#include "lobby/level_up/level_up_dialog.h"

#include "core/theme/theme.h"

namespace ludo {

LevelUpDialog::LevelUpDialogParameters LevelUpDialog::ConstructParameters(Callback<void()> onClaimedRewards,
                                                                          std::shared_ptr<LevelUpData> levelUpData) {
  LevelUpDialogParameters parameters;
  parameters.onClaimedRewards = std::move(onClaimedRewards);
  parameters.levelUpData = std::move(levelUpData);
  return parameters;
}

// UNBUILT tutorial
void LevelUpDialog::SetParameters(const ADialogParameters&) { CallLater(1, {this, &LevelUpDialog::Hide}); }

LevelUpDialog& LevelUpDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LevelUpDialog");
  return object.Add<LevelUpDialog>([&](LevelUpDialog& dialog) { dialog.container = theme::Fill(object, "Container"); });
}

}  // namespace ludo
