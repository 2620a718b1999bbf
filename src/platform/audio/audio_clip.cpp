/*
 * Turns a packaged WAV file into 16-bit stereo samples when they are first asked for, and keeps
 * them for later calls. Length also goes through Samples, so asking for a duration can trigger the
 * load. A DataError on this path ends in a short silence instead of reaching the caller.
 */
#include "platform/audio/audio_clip.h"

#include <SDL_audio.h>
#include <SDL_error.h>
#include <SDL_rwops.h>

#include <memory>
#include <optional>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/storage/resources.h"

namespace ludo {
namespace {

std::vector<uint8_t> Decode(const std::vector<uint8_t>& file) {
  SDL_AudioSpec spec{};
  uint8_t* buffer = nullptr;
  uint32_t length = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, &spec, &buffer, &length)) {
    throw DataError(SDL_GetError());
  }
  std::unique_ptr<uint8_t, void (*)(uint8_t*)> owner(buffer, SDL_FreeWAV);

  SDL_AudioCVT conversion;
  if (SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, 2, AudioClip::SampleRate) < 0) {
    throw DataError(SDL_GetError());
  }
  // SDL converts in place, and the data may grow up to len_mult times on the way, so the buffer
  // needs that room from the start.
  std::vector<uint8_t> samples(static_cast<size_t>(length) * static_cast<size_t>(conversion.len_mult));
  std::copy(buffer, buffer + length, samples.begin());
  conversion.buf = samples.data();
  conversion.len = static_cast<int>(length);
  if (conversion.needed && SDL_ConvertAudio(&conversion) < 0) throw DataError(SDL_GetError());
  // Cuts an incomplete last frame: 4,003 bytes become 4,000. len_cvt counts only if a conversion
  // ran.
  samples.resize(static_cast<size_t>(conversion.needed ? conversion.len_cvt : conversion.len) / AudioClip::BytesPerFrame *
                 AudioClip::BytesPerFrame);
  if (samples.empty()) throw DataError("it holds no sound");
  samples.shrink_to_fit();
  return samples;
}

}  // namespace

int64_t AudioClip::Length() { return static_cast<int64_t>(Samples().size()) / BytesPerFrame * 1'000'000 / SampleRate; }

const std::vector<uint8_t>& AudioClip::Samples() {
  if (!samples.empty()) return samples;
  try {
    std::optional<std::vector<uint8_t>> file = Resources::Packaged().ReadBytes(path);
    if (!file || file->empty()) throw DataError("there is no such file, or it is empty");
    samples = Decode(*file);
  } catch (const DataError& error) {
    Log::Error("The sound " + path + " cannot be played: " + error.what());
    // A tenth of a second: 4,410 frames, 17,640 bytes. As the vector is no longer empty, the file
    // isn't tried again.
    samples.assign(SampleRate / 10 * BytesPerFrame, 0);
  }
  return samples;
}

}  // namespace ludo
