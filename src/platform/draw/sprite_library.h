#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/sprite.h"

namespace ludo {

class Resources;

// The pictures that come with the program, by id: "group/name", the path below assets/pictures without extension. A group's table is read
// when one of its pictures is first asked for. A texture page is decoded when it is first drawn, so never in a run without a screen. For
// the main thread. The pictures never change, so `Packaged` stays when the app restarts within its process.
class SpriteLibrary {
 public:
  explicit SpriteLibrary(const Resources& resources) : resources(resources) {}
  // The library of the packaged resources.
  static SpriteLibrary& Packaged();

  // The picture. An unknown id gives one log line and the placeholder.
  SpritePtr Get(std::string_view id);
  // The picture, or none.
  SpritePtr Find(std::string_view id);
  // The ids below a folder ("tokens/red"), sorted.
  std::vector<std::string> List(std::string_view folder);

 private:
  using Group = std::map<std::string, SpritePtr, std::less<>>;
  const Group& LoadGroup(std::string_view name);

  const Resources& resources;
  std::map<std::string, Group, std::less<>> groups;
  std::map<std::string, SpritePtr, std::less<>> missing;  // unknown ids that have been logged
};

// A picture that comes with the program.
inline SpritePtr PackagedSprite(std::string_view id) { return SpriteLibrary::Packaged().Get(id); }

}  // namespace ludo
