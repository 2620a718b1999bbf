#pragma once

#include "core/theme/theme.h"
#include "core/ui/dialog.h"

namespace ludo {

// UNBUILT accounts
class SettingDialog : public ADialog {
 public:
  static SettingDialog& Build(SceneObject& parent) {
    SceneObject& object = theme::Fill(parent, "SettingDialog");
    return object.Add<SettingDialog>([&](SettingDialog& dialog) { dialog.container = theme::Fill(object, "Container"); });
  }
  void SetParameters(const ADialogParameters&) override {}
};

}  // namespace ludo
