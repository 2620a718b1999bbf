#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace ludo {

// A packaged sound that sources can play. It is read when it is first needed, so that a table of many clips costs nothing; a file that is
// missing or broken is reported once and from then on plays as a moment of silence. Clips are shared and compared by identity.
class AudioClip {
 public:
  static constexpr int SampleRate = 44100, BytesPerFrame = 4;

  // `path` names a packaged resource, such as "sounds/ui_tap.wav".
  explicit AudioClip(std::string path) : path(std::move(path)) {}
  AudioClip(const AudioClip&) = delete;

  const std::string& Path() const { return path; }
  // How long the sound plays, in microseconds.
  int64_t Length();
  // The sound as every device takes it: 16 bits, two channels, 44,100 frames a second.
  const std::vector<uint8_t>& Samples();

 private:
  std::string path;
  std::vector<uint8_t> samples;
};

}  // namespace ludo
