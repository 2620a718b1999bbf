/*
 * Turns the packaged sound list into two tables, one for music and one for all other sounds, both
 * in the order of the list.
 */
#include "services/sound/sound_manager_repository.h"

#include "core/managers/packaged_table.h"

namespace ludo {

static SoundTable ReadSounds(const PackagedJson& list) {
  SoundTable table;
  for (const PackagedJson& entry : list) {
    SoundClipInfo info{entry.at("id"), {}};
    // Each path gets its own `AudioClip`, even if another id names the same path.
    for (const std::string path : entry.at("soundClips")) info.soundClips.push_back(std::make_shared<AudioClip>(path));
    table.push_back(std::move(info));
  }
  return table;
}

SoundManagerRepository SoundManagerRepository::Load() {
  SoundManagerRepository repository;
  ReadPackagedTable("managers_data/sounds_data", [&](const PackagedJson& json) {
    repository.Sounds = ReadSounds(json.at("sounds"));
    repository.Music = ReadSounds(json.at("music"));
  });
  return repository;
}

}  // namespace ludo
