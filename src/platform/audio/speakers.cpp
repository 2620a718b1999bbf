#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "platform/audio/audio_device.h"
#include "platform/audio/limiter.h"
#include "platform/base/log.h"

namespace ludo {
namespace {

// Plays through the machine's sound output. Each voice has a channel of the mixer to itself and keeps its clip alive while it sounds.
class Speakers : public AudioDevice {
 public:
  // The mixer's output must be open already.
  Speakers() {
    Mix_AllocateChannels(ChannelCount);
    const auto finish = [](void* limiter, uint8_t* mixed, int bytes) {
      static_cast<Limiter*>(limiter)->Process(reinterpret_cast<int16_t*>(mixed), static_cast<size_t>(bytes / AudioClip::BytesPerFrame));
    };
    Mix_SetPostMix(finish, &limiter);
  }

  ~Speakers() override {
    for (int i = 0; i < ChannelCount; ++i) Free(i);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  Voice Start(std::shared_ptr<AudioClip> clip, bool loop, float volume) override {
    int index = FreeChannel();
    Free(index);
    Channel& channel = channels[static_cast<size_t>(index)];
    // The mixer only reads the samples, although it asks for a pointer that it could write through.
    const std::vector<uint8_t>& samples = clip->Samples();
    channel.chunk = Mix_QuickLoad_RAW(const_cast<uint8_t*>(samples.data()), static_cast<uint32_t>(samples.size()));
    channel.clip = std::move(clip);
    channel.voice = NextVoice();
    channel.loop = loop;
    Mix_Volume(index, ToMixer(volume));
    if (!channel.chunk || Mix_PlayChannel(index, channel.chunk, loop ? -1 : 0) < 0) {
      Log::Warning("The sound " + channel.clip->Path() + " was not played: " + Mix_GetError());
      Free(index);
      return 0;
    }
    if (isSuspended) Mix_Pause(index);
    return channel.voice;
  }

  void Stop(Voice voice) override {
    if (int index = Find(voice); index >= 0) Free(index);
  }
  void SetVolume(Voice voice, float volume) override {
    if (int index = Find(voice); index >= 0) Mix_Volume(index, ToMixer(volume));
  }
  bool IsPlaying(Voice voice) const override {
    int index = Find(voice);
    return index >= 0 && Mix_Playing(index);
  }
  void SetSuspended(bool suspended) override {
    isSuspended = suspended;
    suspended ? Mix_Pause(-1) : Mix_Resume(-1);
  }
  void Advance(int64_t) override {
    for (int i = 0; i < ChannelCount; ++i) {
      if (channels[static_cast<size_t>(i)].voice && !Mix_Playing(i)) Free(i);
    }
  }

 private:
  struct Channel {
    Voice voice = 0;
    std::shared_ptr<AudioClip> clip;
    Mix_Chunk* chunk = nullptr;
    bool loop = false;
  };
  static constexpr int ChannelCount = 32;

  static int ToMixer(float volume) { return static_cast<int>(std::lround(std::clamp(volume, 0.0F, 1.0F) * MIX_MAX_VOLUME)); }

  int Find(Voice voice) const {
    auto found = std::find_if(channels.begin(), channels.end(), [voice](const Channel& channel) { return channel.voice == voice; });
    return voice == 0 || found == channels.end() ? -1 : static_cast<int>(found - channels.begin());
  }

  // A free channel. When all are in use, the one that has played a single sound for longest, because the player will miss that least.
  int FreeChannel() const {
    int oldest = 0;
    for (int i = 0; i < ChannelCount; ++i) {
      const Channel &channel = channels[static_cast<size_t>(i)], &best = channels[static_cast<size_t>(oldest)];
      if (!channel.voice || !Mix_Playing(i)) return i;
      if (!channel.loop && (best.loop || channel.voice < best.voice)) oldest = i;
    }
    return oldest;
  }

  void Free(int index) {
    Channel& channel = channels[static_cast<size_t>(index)];
    if (channel.voice) Mix_HaltChannel(index);
    if (channel.chunk) Mix_FreeChunk(channel.chunk);
    channel = {};
  }

  std::array<Channel, ChannelCount> channels;
  Limiter limiter;  // belongs to the thread of the mixer
  bool isSuspended = false;
};

}  // namespace

std::shared_ptr<AudioDevice> AudioDevice::OpenSpeakers() {
  constexpr int FramesAtOnce = 512;  // 12 ms, so that the player hears a tap when they see it
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
    if (Mix_OpenAudioDevice(AudioClip::SampleRate, AUDIO_S16SYS, 2, FramesAtOnce, nullptr, 0) == 0) return std::make_shared<Speakers>();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Log::Warning(std::string("There is no sound output: ") + SDL_GetError());
  return std::make_shared<NullAudioDevice>();
}

}  // namespace ludo
