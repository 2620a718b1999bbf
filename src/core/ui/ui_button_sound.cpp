/*
 * Adds a tap sound to interface widgets through the outfit hook of Selectable, leaving out those
 * that sound by themselves. On start, the component listens to its object's button or, failing
 * that, its toggle.
 */
#include "core/ui/ui_button_sound.h"

#include "core/managers/sound_manager.h"
#include "platform/ui/button.h"
#include "platform/ui/toggle.h"

namespace ludo {

void UIButtonSound::GiveToAll() {
  Selectable::Outfit() = [](Selectable& widget) {
    if (!widget.soundsByItself) widget.Object().GetOrAdd<UIButtonSound>();
  };
}

void UIButtonSound::OnStart() {
  if (auto* button = Object().Get<Button>())
    button->onClicked.Add({this, &UIButtonSound::PlayTapSound});
  else if (auto* toggle = Object().Get<Toggle>())
    toggle->onValueChanged.Add({this, &UIButtonSound::PlayToggleTapSound});
}

void UIButtonSound::PlayTapSound() {
  if (SoundManager* sounds = SoundManager::Instance()) sounds->Play(SoundManager::UITapSoundID, false);
}

void UIButtonSound::PlayToggleTapSound(bool isOn) {
  // Switching off is silent, so when choosing one toggle switches another off, the sound plays
  // once.
  if (isOn) PlayTapSound();
}

}  // namespace ludo
