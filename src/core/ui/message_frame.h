#pragma once

#include "core/theme/theme.h"

namespace ludo {

// The frame of the common dialogs: a titled panel that holds, from top to bottom, an optional picture, a text and a row of buttons. The
// panel is as high as its contents need. In languages written from right to left, the row begins on the right.
struct MessageFrame {
  SceneObject& container;
  SceneObject& panel;
  Label& title;
  SceneObject* picture;  // none when no height was given for it
  Label& description;
  SceneObject& buttons;

  // `dialog` is the object to which the dialog's component is added afterwards.
  static MessageFrame Build(SceneObject& dialog, float pictureHeight = 0);
  // A button of the row; its label is `theme::Caption`.
  Button& AddButton(std::string name, Tone tone);
};

}  // namespace ludo
