#pragma once

#include <memory>
#include <vector>

#include "platform/audio/audio_device.h"

namespace ludo {

// Plays one clip, which can loop, and any number of single sounds over it. Volume and mute apply to all of them. They all end when the
// source is destroyed.
class AudioSource {
 public:
  explicit AudioSource(std::shared_ptr<AudioDevice> device = AudioDevice::Current()) : device(std::move(device)) {}
  ~AudioSource() { Stop(); }
  AudioSource(const AudioSource&) = delete;

  // Changes the clip and stops the former one.
  void SetClip(std::shared_ptr<AudioClip> clip);
  const std::shared_ptr<AudioClip>& Clip() const { return clip; }
  // Whether the clip starts again at its end. Takes effect with the next `Play`.
  void SetLoop(bool isLooped) { loop = isLooped; }
  bool Loop() const { return loop; }
  // 0 to 1.
  void SetVolume(float newVolume);
  float Volume() const { return volume; }
  // Muted sounds play on, but can't be heard.
  void SetMute(bool isMuted);
  bool Mute() const { return mute; }

  // Plays the clip from its start.
  void Play();
  // Plays a clip once, over all other sounds. The source keeps its own clip.
  void PlayOneShot(std::shared_ptr<AudioClip> shot);
  // Silences the clip and every single sound.
  void Stop();
  // Whether the source's own clip is playing; single sounds don't count.
  bool IsPlaying() const { return device->IsPlaying(voice); }

 private:
  float Heard() const { return mute ? 0 : volume; }
  void ApplyVolume();

  std::shared_ptr<AudioDevice> device;
  std::shared_ptr<AudioClip> clip;
  bool loop = false, mute = false;
  float volume = 1;
  AudioDevice::Voice voice = 0;
  std::vector<AudioDevice::Voice> shots;
};

}  // namespace ludo
