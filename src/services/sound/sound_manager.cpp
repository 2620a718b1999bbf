/*
 * Plays effects, ambience and music through three audio sources, with clips found by id in two
 * tables that are loaded when the instance is created. The overloads that take an id first look up
 * a clip, and a lookup without a result gives an empty clip, which the playing code ignores.
 * Stopping by id compares clips, because the id isn't kept once a sound plays. The two switches
 * set mute flags and stop nothing.
 */
#include "services/sound/sound_manager.h"

#include <algorithm>

#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "platform/loop/time.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {

void SoundManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  SoundManagerRepository repository = SoundManagerRepository::Load();
  sounds = std::move(repository.Sounds);
  music = std::move(repository.Music);
  isMusicOn = PreferenceManager::IsMusicOn();
  isSoundsOn = PreferenceManager::IsSoundsOn();
  // The setters return early when a value doesn't change, so the loaded switches have to be
  // applied here. Otherwise music that was switched off in an earlier run would be heard.
  ApplySwitches();
}

void SoundManager::OnDestroy() {
  StopAllSounds();
  // `StopAllSounds` leaves the ambience alone, so it needs a stop of its own.
  ambientEffectsSource.Stop();
}

// The first entry with the id wins, so a later duplicate is never reached. The pointer leads into
// the table and is valid only while the table stays unchanged.
static const SoundClipInfo* FindSound(const SoundTable& table, std::string_view id) {
  auto found = std::find_if(table.begin(), table.end(), [&](const SoundClipInfo& entry) { return entry.id == id; });
  if (found != table.end()) return &*found;
  ErrorReportingService::Notify("Error - No sound with id: " + std::string(id));
  return nullptr;
}

SoundManager::Clip SoundManager::GetClip(const SoundTable& table, std::string_view id) {
  const SoundClipInfo* sound = FindSound(table, id);
  if (!sound) return nullptr;
  if (!sound->soundClips.empty()) return Random::Pick(sound->soundClips);
  ErrorReportingService::Notify("Error - No sound clip for sound with id: " + std::string(id));
  return nullptr;
}

SoundManager::Clip SoundManager::GetClip(const SoundTable& table, std::string_view id, int index) {
  const SoundClipInfo* sound = FindSound(table, id);
  if (!sound) return nullptr;
  // With three clips, the indexes 0 to 2 are valid, while -1 and 3 are reported and give no clip.
  if (index >= 0 && index < static_cast<int>(sound->soundClips.size())) return sound->soundClips[static_cast<size_t>(index)];
  ErrorReportingService::Notify("Error - No sound clip for sound with id: " + std::string(id) + " and index: " + std::to_string(index));
  return nullptr;
}

// Clips are compared by pointer, so two clips loaded from the same path still differ. An empty
// clip belongs to no id.
bool SoundManager::IsClipOf(const SoundTable& table, std::string_view id, const Clip& clip) {
  const SoundClipInfo* sound = FindSound(table, id);
  return clip && sound && std::find(sound->soundClips.begin(), sound->soundClips.end(), clip) != sound->soundClips.end();
}

void SoundManager::PlayOn(AudioSource& source, Clip clip, bool loop) {
  if (!clip) return;
  // A one-shot leaves without `SetClip`. The looped path below sets the source's clip, which is
  // what stopping by id compares with.
  if (!loop) return source.PlayOneShot(std::move(clip));
  source.SetClip(std::move(clip));
  source.SetLoop(true);
  source.Play();
}

void SoundManager::Play(std::string_view id, bool loop) { PlayOn(effectsSource, GetClip(sounds, id), loop); }
void SoundManager::Play(std::string_view id, int index, bool loop) { PlayOn(effectsSource, GetClip(sounds, id, index), loop); }

void SoundManager::StopEffectSound(std::string_view id) {
  if (IsClipOf(sounds, id, effectsSource.Clip())) StopEffectSound();
}

void SoundManager::FadeInAmbientSound(std::string_view id, bool loop, float fadeInDuration) {
  Clip clip = GetClip(sounds, id);
  if (!clip) return;
  PlayOn(ambientEffectsSource, clip, loop);
  Fade(1, fadeInDuration, nullptr);
}

void SoundManager::FadeOutAmbientSound(std::string_view id, float fadeOutDuration) {
  if (IsClipOf(sounds, id, ambientEffectsSource.Clip())) Fade(0, fadeOutDuration, ambientEffectsSource.Clip());
}

void SoundManager::Fade(float toVolume, float duration, Clip clipToStop) {
  // Two fades at once would pull the volume to and fro.
  StopRoutine(fading);
  fading = StartRoutine(FadeVolume(toVolume, duration, std::move(clipToStop)));
}

Routine SoundManager::FadeVolume(float toVolume, float duration, Clip clipToStop) {
  // Starting from the present volume avoids a jump: a fade-in that interrupts a fade-out at 0.4
  // climbs from 0.4 to 1.
  const float fromVolume = ambientEffectsSource.Volume();
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += Time::Delta();
    // The last frame usually overshoots. With a duration of 0.5 and 0.6 elapsed, the ratio 1.2 is
    // clamped to 1, so the fade ends exactly on its target. A duration of zero never gets here, so
    // nothing is divided by it.
    ambientEffectsSource.SetVolume(Lerp(fromVolume, toVolume, Clamp01(elapsed / duration)));
    co_yield NextFrame();
  }
  // Checks the clip again, so that another one set in the meantime isn't cut off.
  if (clipToStop && ambientEffectsSource.Clip() == clipToStop) ambientEffectsSource.Stop();
}

void SoundManager::PlayMusic(std::string_view id, bool loop) { PlayMusic(GetClip(music, id), loop); }
void SoundManager::PlayMusic(std::string_view id, int index, bool loop) { PlayMusic(GetClip(music, id, index), loop); }

void SoundManager::PlayMusic(std::shared_ptr<AudioClip> clip, bool loop) {
  // A failed lookup ends here, and the music that is already playing goes on.
  if (!clip) return;
  musicSource.SetClip(std::move(clip));
  musicSource.SetLoop(loop);
  musicSource.Play();
}

void SoundManager::StopMusic(std::string_view id) {
  if (IsClipOf(music, id, musicSource.Clip())) StopMusic();
}

void SoundManager::StopAllSounds() {
  StopMusic();
  StopEffectSound();
}

void SoundManager::SetMusicOn(bool isOn) {
  if (isMusicOn == isOn) return;
  isMusicOn = isOn;
  PreferenceManager::SetMusicOn(isOn);
  ApplySwitches();
}

void SoundManager::SetSoundsOn(bool isOn) {
  if (isSoundsOn == isOn) return;
  isSoundsOn = isOn;
  PreferenceManager::SetSoundsOn(isOn);
  ApplySwitches();
}

void SoundManager::ApplySwitches() {
  musicSource.SetMute(!isMusicOn);
  effectsSource.SetMute(!isSoundsOn);
  ambientEffectsSource.SetMute(!isSoundsOn);
}

}  // namespace ludo
