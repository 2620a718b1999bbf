/*
 * Plays the tap sound for buttons, toggles and taps outside a dialog, through a component that
 * hooks itself to its widget's event when it starts.
 */
#include "services/sound/ui_button_sound.h"

#include "core/ui/dialog.h"
#include "platform/ui/button.h"
#include "platform/ui/toggle.h"
#include "services/sound/sound_manager.h"

namespace ludo {

void UIButtonSound::GiveToAll() {
  Selectable::Outfit() = [](Selectable& widget) {
    // `GetOrAdd` keeps a widget that already has the component from sounding twice.
    if (!widget.soundsByItself) widget.Object().GetOrAdd<UIButtonSound>();
  };
  ADialog::OnOutsideTap().AddOnce(&UIButtonSound::PlayTapSound);
}

void UIButtonSound::OnStart() {
  if (auto* button = Object().Get<Button>())
    button->onClicked.Add({this, [] { PlayTapSound(); }});
  else if (auto* toggle = Object().Get<Toggle>())
    toggle->onValueChanged.Add({this, &UIButtonSound::PlayToggleTapSound});
}

void UIButtonSound::PlayTapSound() {
  // Without a sound manager, the tap stays silent.
  if (SoundManager* sounds = SoundManager::Instance()) sounds->Play(SoundManager::UITapSoundID, false);
}

void UIButtonSound::PlayToggleTapSound(bool isOn) {
  if (isOn) PlayTapSound();
}

}  // namespace ludo
