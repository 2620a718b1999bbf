/*
 * Builds the question dialog on the shared message frame, with a question mark on a round purple
 * badge as its picture, and hands the parts to the component.
 */
#include "core/ui/message_frame.h"
#include "core/ui/question_dialog.h"

namespace ludo {

QuestionDialog& QuestionDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "QuestionDialog");
  MessageFrame frame = MessageFrame::Build(object, 190);
  // Lets the description show the colour tags that a question may contain.
  theme::WithMarkup(frame.description);
  Image& icon = theme::Picture(*frame.picture, "Icon", "ui/round_button_purple", {190, 190});
  theme::Picture(icon.Object(), "Glyph", "ui/glyph_question", {110, 110}).Object().Rect().SetAnchoredPosition({0, 4});
  return object.Add<QuestionDialog>([&](QuestionDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    dialog.description = frame.description;
    dialog.icon = icon;
    dialog.buttonsGrid = frame.buttons;
    dialog.yesButton = frame.AddButton("Yes", Tone::Green);
    dialog.yesButtonText = theme::Caption(*dialog.yesButton);
    dialog.noButton = frame.AddButton("No", Tone::Red);
    dialog.noButtonText = theme::Caption(*dialog.noButton);
    // Has no leading "#", because the question's text writes it before the {0}.
    dialog.highlightedColorHex = "E07A00";
  });
}

}  // namespace ludo
