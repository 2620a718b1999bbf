#pragma once

#include "core/theme/theme.h"

namespace ludo {

// What the common dialogs are built in: a titled panel with a picture (optional), a text and a row of buttons below each other, as high as
// these want it. In languages written from the right the row begins there.
struct MessageFrame {
  SceneObject& container;
  SceneObject& panel;
  Label& title;
  SceneObject* picture;  // none when no height was given for it
  Label& description;
  SceneObject& buttons;

  // `dialog` is the object that the dialog is going to sit on.
  static MessageFrame Build(SceneObject& dialog, float pictureHeight = 0);
  // A button of the row; its label is `theme::Caption`.
  Button& AddButton(std::string name, Tone tone);
};

}  // namespace ludo
