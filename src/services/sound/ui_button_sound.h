#pragma once

#include "platform/object/component.h"

namespace ludo {

// Gives the button or toggle on its object the sound of a tap; a toggle only sounds when it goes on.
class UIButtonSound : public Component {
 public:
  // From now on every new button and toggle gets this component, unless it has a sound of its own. Taps that close a dialog sound, too.
  static void GiveToAll();

  void OnStart() override;

 private:
  static void PlayTapSound();
  void PlayToggleTapSound(bool isOn);
};

}  // namespace ludo
