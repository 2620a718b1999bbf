#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/audio/audio_clip.h"

namespace ludo {

class Engine;

// Where sound comes out. It plays clips, each as a voice of its own, and knows nothing of who plays them: that is `AudioSource`.
// The program opens the speakers at its start. Without speakers there is a silent device. For the main thread only.
class AudioDevice {
 public:
  // Names one playing of a clip, on whatever device; never used twice. 0 is none.
  using Voice = uint64_t;

  virtual ~AudioDevice() = default;

  // The device that new sources play on.
  static const std::shared_ptr<AudioDevice>& Current();
  static void Use(std::shared_ptr<AudioDevice> device);
  // The speakers of the machine; when there are none, a log line and a `NullAudioDevice`.
  static std::shared_ptr<AudioDevice> OpenSpeakers();
  // Makes the engine's frames move the current device on, and hold it while the app is in the background. Without that nothing that a
  // headless run plays would ever be over.
  static void Follow(Engine& engine);

  // Plays a clip from its start, once or over and over, with a volume of 0 to 1.
  virtual Voice Start(std::shared_ptr<AudioClip> clip, bool loop, float volume) = 0;
  // Ends a voice. Like everything below, does nothing for one that has ended.
  virtual void Stop(Voice voice) = 0;
  virtual void SetVolume(Voice voice, float volume) = 0;
  virtual bool IsPlaying(Voice voice) const = 0;
  // Holds everything that plays while the app is in the background.
  virtual void SetSuspended(bool suspended) = 0;
  // The time since the last frame has passed.
  virtual void Advance(int64_t micros) = 0;

 protected:
  static Voice NextVoice();
};

// A silent device that goes by the time that it is given. So voices end when their clips are over, also in a run without speakers.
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
