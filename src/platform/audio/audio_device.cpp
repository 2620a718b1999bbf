/*
 * Keeps the one current output device, feeds it the time of each frame, and implements the silent
 * device. The silent device keeps a list of voices and adds the frame time to each, so sounds end
 * on schedule though nothing is heard.
 */
#include "platform/audio/audio_device.h"

#include <algorithm>

#include "platform/loop/engine.h"
#include "platform/loop/time.h"

namespace ludo {
namespace {

std::shared_ptr<AudioDevice>& TheDevice() {
  static std::shared_ptr<AudioDevice> device = std::make_shared<NullAudioDevice>();
  return device;
}

}  // namespace

const std::shared_ptr<AudioDevice>& AudioDevice::Current() { return TheDevice(); }

// Null selects a new silent device, so Current never returns null.
void AudioDevice::Use(std::shared_ptr<AudioDevice> device) {
  TheDevice() = device ? std::move(device) : std::make_shared<NullAudioDevice>();
}

void AudioDevice::Follow(Engine& engine) {
  // This runs at the start of the frame, because while the app is suspended, a frame goes no further than that.
  engine.AddHook(FrameStep::Input, [&engine, last = Time::UnscaledMicros()]() mutable {
    const int64_t now = Time::UnscaledMicros();
    // The suspended state is set before the time is passed on, so the silent device skips a
    // suspended frame. `last` still moves on, so the pause isn't added later.
    TheDevice()->SetSuspended(engine.IsSuspended());
    TheDevice()->Advance(now - std::exchange(last, now));
  });
}

AudioDevice::Voice AudioDevice::NextVoice() {
  static Voice last = 0;
  // Counts from 1, because 0 means no voice. The devices share the counter, so an old number can't
  // match a voice on another device.
  return ++last;
}

AudioDevice::Voice NullAudioDevice::Start(std::shared_ptr<AudioClip> clip, bool loop, float volume) {
  voices.push_back({NextVoice(), std::move(clip), loop, volume, 0});
  return voices.back().voice;
}

void NullAudioDevice::Stop(Voice voice) {
  std::erase_if(voices, [voice](const Playing& playing) { return playing.voice == voice; });
}

void NullAudioDevice::SetVolume(Voice voice, float volume) {
  for (Playing& playing : voices) {
    if (playing.voice == voice) playing.volume = volume;
  }
}

bool NullAudioDevice::IsPlaying(Voice voice) const {
  return std::any_of(voices.begin(), voices.end(), [voice](const Playing& playing) { return playing.voice == voice; });
}

void NullAudioDevice::Advance(int64_t micros) {
  if (isSuspended) return;
  for (Playing& playing : voices) playing.elapsed += micros;
  // A looping voice stays until Stop. A clip of 1,000,000 microseconds goes in the frame where its
  // elapsed time reaches that.
  std::erase_if(voices, [](const Playing& playing) { return !playing.loop && playing.elapsed >= playing.clip->Length(); });
}

}  // namespace ludo
