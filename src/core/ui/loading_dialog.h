/*
 * Declares a dialog whose text and panel colour are given anew for each showing. What
 * ConstructParameters returns goes through DialogManager to SetParameters, before the dialog is
 * shown.
 */
#pragma once

#include "core/ui/dialog.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// A coloured panel that says what is being loaded.
class LoadingDialog : public ADialog {
 public:
  struct LoadingDialogParameters : ADialogParameters {
    std::string title;
    Color backgroundColor;
  };
  static LoadingDialogParameters ConstructParameters(std::string title, Color backgroundColor) {
    LoadingDialogParameters parameters;
    parameters.title = std::move(title);
    parameters.backgroundColor = backgroundColor;
    return parameters;
  }
  static LoadingDialog& Build(SceneObject& parent);

  // The backing of the panel, which takes backgroundColor; the darkened area around it keeps its
  // own look.
  Ref<Image> background;
  Ref<Label> title;

  void SetParameters(const ADialogParameters& parameters) override;
};

}  // namespace ludo
