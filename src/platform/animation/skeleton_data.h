#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/clip.h"
#include "platform/draw/draw_list.h"

namespace ludo {

// An event that a figure's animations raise. There is one object for each name, so that listeners compare addresses.
struct SkeletonEvent {
  std::string name;
};

// A figure of parts with its skins and animations, read from `assets/skeletons/<name>.json`. Shared by all skeletons that show it; never
// changes. Broken files cost one log line and give a figure without what was broken.
class SkeletonData {
 public:
  struct Part {
    std::string name;
    int parent = -1;      // the part it hangs on
    std::string picture;  // looked up through the skin; empty: a joint without a picture
    Vec2 place, scale{1, 1};
    Vec2 pictureOffset;  // distance of the picture's pivot from the joint
    float turn = 0;
    Color color;
    Blend blend = Blend::Normal;
    bool isShown = true;
  };
  struct Skin {
    std::string name;
    // From the name by which parts ask for a picture to the picture's id. The name "*" stands for all others; in its id, the name that was
    // asked for replaces the "*".
    std::map<std::string, std::string, std::less<>> pictures;
    // The id of the picture that a part asks for. A name with a folder is an id itself, so this picture is the same in every skin.
    std::string PictureOf(const std::string& picture) const;
  };
  struct Animation {
    std::string name;
    Clip clip;
    std::vector<int> trackParts;               // for each track, the part that it moves
    std::vector<const SkeletonEvent*> events;  // the data object of each event of the clip
  };

  // The figure of that name ("chest", "cities/lagos").
  static std::shared_ptr<const SkeletonData> Get(std::string_view name);

  const std::string& Name() const { return name; }
  // In drawing order, the backmost first.
  const std::vector<Part>& Parts() const { return parts; }
  // Indices of the parts, each one after its parent.
  const std::vector<int>& FromRoot() const { return fromRoot; }
  const std::vector<Skin>& Skins() const { return skins; }
  const std::vector<Animation>& Animations() const { return animations; }
  // None when there is no such animation, skin or event.
  const Animation* FindAnimation(std::string_view animation) const;
  const Skin* FindSkin(std::string_view skin) const;
  const SkeletonEvent* FindEvent(std::string_view event) const;
  // Seconds that an animation lasts; 0 when there is none of that name.
  float Duration(std::string_view animation) const;

 private:
  void Read(const JsonTree& file, FileProblems& problems);
  void ReadPart(const JsonTree& fields, const std::string& where, Part& part, FileProblems& problems);
  void ReadAnimation(const std::string& animationName, const JsonTree& fields, FileProblems& problems);
  void SortParts(FileProblems& problems);
  int FindPart(std::string_view part) const;

  std::string name;
  std::vector<Part> parts;
  std::vector<int> fromRoot;
  std::vector<Skin> skins;
  std::vector<Animation> animations;
  std::vector<std::unique_ptr<const SkeletonEvent>> events;
};

}  // namespace ludo
