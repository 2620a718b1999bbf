/*
 * Puts the problem dialog together: a shared message frame supplies the panel, texts and button
 * row, and both pictures go into its one picture slot. The component then receives references to
 * these parts, keyed by kind of problem for the pictures.
 */
#include "core/ui/message_frame.h"
#include "core/ui/problem_explanation_dialog.h"

namespace ludo {

ProblemExplanationDialog& ProblemExplanationDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "ProblemExplanationDialog");
  MessageFrame frame = MessageFrame::Build(object, 220);
  // Builds one picture at 220, the size that the frame was given for its picture.
  auto icon = [&](std::string name, std::string_view sprite) -> SceneObject& {
    Image& image = theme::Icon(*frame.picture, std::move(name), sprite, 220);
    return image.Object();
  };
  return object.Add<ProblemExplanationDialog>([&](ProblemExplanationDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    dialog.description = frame.description;
    dialog.okButton = frame.AddButton("Ok", Tone::Green);
    dialog.okButtonText = theme::Caption(*dialog.okButton);
    // The back key sits on the "Ok" button's own object, apart from the component that switches
    // it.
    dialog.okBackKey = dialog.okButton->Object().Add<BackKey>();
    dialog.alterOkButton = frame.AddButton("AlterOk", Tone::Blue);
    dialog.alterOkButtonText = theme::Caption(*dialog.alterOkButton);
    dialog.closeButton = theme::CloseButton(frame.panel);
    // The cross is built inside the panel, so it must be exempted from layout, or the panel would
    // give it a place among the texts and buttons.
    theme::KeepOutOfLayout(dialog.closeButton->Object());
    dialog.unexpectedErrorIcons = {{EUnexpectedProblemType::NoInternet, icon("NoInternet", "icons/no_internet")},
                                   {EUnexpectedProblemType::UnexpectedError, icon("UnexpectedError", "icons/unexpected_error")}};
  });
}

}  // namespace ludo
