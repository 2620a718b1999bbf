#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/audio/audio_clip.h"

namespace ludo {

// The clips of a sound id.
struct SoundClipInfo {
  std::string id;
  std::vector<std::shared_ptr<AudioClip>> soundClips;
};
using SoundTable = std::vector<SoundClipInfo>;

// The packaged table of all sounds.
struct SoundManagerRepository {
  SoundTable Sounds, Music;

  // Reads the table. When it can't be read, logs that and returns an empty one.
  static SoundManagerRepository Load();
};

}  // namespace ludo
