#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/audio/audio_clip.h"

namespace ludo {

class Engine;

// The output for sound. It plays each clip as a voice of its own; `AudioSource` decides which clip to play. The program opens the speakers
// at its start. Without speakers there is a silent device. For the main thread only.
class AudioDevice {
 public:
  // The number of one playback of a clip. No other playback ever gets the same one, on any device. 0 is none.
  using Voice = uint64_t;

  virtual ~AudioDevice() = default;

  // The device that new sources play on.
  static const std::shared_ptr<AudioDevice>& Current();
  static void Use(std::shared_ptr<AudioDevice> device);
  // Opens the speakers of the machine. If there are none, logs that and returns a `NullAudioDevice`.
  static std::shared_ptr<AudioDevice> OpenSpeakers();
  // Advances the current device with the engine's frames, and pauses it while the app is in the background. Without this call, no sound
  // would ever end in a run without speakers.
  static void Follow(Engine& engine);

  // Plays a clip from its start, once or over and over, with a volume of 0 to 1.
  virtual Voice Start(std::shared_ptr<AudioClip> clip, bool loop, float volume) = 0;
  // Ends a voice. Nothing happens if it has ended already.
  virtual void Stop(Voice voice) = 0;
  virtual void SetVolume(Voice voice, float volume) = 0;
  virtual bool IsPlaying(Voice voice) const = 0;
  // Pauses all sounds while the app is in the background.
  virtual void SetSuspended(bool suspended) = 0;
  // Called once a frame with the time since the last one.
  virtual void Advance(int64_t micros) = 0;

 protected:
  static Voice NextVoice();
};

// A silent device. Its voices end after the length of their clips, by the time that `Advance` is given.
class NullAudioDevice : public AudioDevice {
 public:
  struct Playing {
    Voice voice;
    std::shared_ptr<AudioClip> clip;
    bool loop;
    float volume;
    int64_t elapsed;
  };

  Voice Start(std::shared_ptr<AudioClip> clip, bool loop, float volume) override;
  void Stop(Voice voice) override;
  void SetVolume(Voice voice, float volume) override;
  bool IsPlaying(Voice voice) const override;
  void SetSuspended(bool suspended) override { isSuspended = suspended; }
  void Advance(int64_t micros) override;

  // Everything that sounds now, in the order of starting.
  const std::vector<Playing>& Voices() const { return voices; }

 private:
  std::vector<Playing> voices;
  bool isSuspended = false;
};

}  // namespace ludo
