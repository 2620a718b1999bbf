/*
 * Controls one main voice and a list of single sounds through their voice numbers. These numbers
 * may outlast the playback, since the device ignores ended voices. Volume changes reach all of
 * them at once, while Play restarts only the main voice.
 */
#include "platform/audio/audio_source.h"

#include <algorithm>

namespace ludo {

void AudioSource::SetClip(std::shared_ptr<AudioClip> newClip) {
  // Setting the same clip again lets it play on.
  if (clip == newClip) return;
  device->Stop(voice);
  clip = std::move(newClip);
}

void AudioSource::SetVolume(float newVolume) {
  volume = std::clamp(newVolume, 0.0F, 1.0F);
  ApplyVolume();
}

void AudioSource::SetMute(bool isMuted) {
  mute = isMuted;
  ApplyVolume();
}

void AudioSource::ApplyVolume() {
  device->SetVolume(voice, Heard());
  for (AudioDevice::Voice shot : shots) device->SetVolume(shot, Heard());
}

void AudioSource::Play() {
  device->Stop(voice);
  voice = clip ? device->Start(clip, loop, Heard()) : 0;
}

void AudioSource::PlayOneShot(std::shared_ptr<AudioClip> shot) {
  if (!shot) return;
  // Forgets the ended sounds first, so that the list doesn't grow with every shot.
  std::erase_if(shots, [this](AudioDevice::Voice old) { return !device->IsPlaying(old); });
  shots.push_back(device->Start(std::move(shot), false, Heard()));
}

void AudioSource::Stop() {
  device->Stop(voice);
  for (AudioDevice::Voice shot : shots) device->Stop(shot);
  shots.clear();
}

}  // namespace ludo
