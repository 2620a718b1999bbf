#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/ease.h"
#include "platform/animation/part_pose.h"
#include "platform/record/json_value.h"

namespace ludo {

class FileProblems;

// One property of one part over time.
struct Track {
  enum class Property : uint8_t { Move, X, Y, Turn, Scale, ScaleX, ScaleY, Size, Tint, Alpha, Color, Fade, Fill, Value, Active, Picture };
  struct Key {
    float time = 0;
    float value[4]{};
    std::string picture;
    Ease ease = Ease::Smooth;  // how the value gets here from the key before
  };

  std::string part;  // path of the child; empty: the animated object itself
  Property property = Property::Move;
  std::string name;  // for `Property::Value`: the name of the component's value
  std::vector<Key> keys;

  // Writes the value at `time` (seconds) into `pose`.
  void Apply(float time, PartPose& pose) const;
};

// Something that happens at a moment of a clip.
struct ClipEvent {
  enum class Kind : uint8_t { Call, PlayParticles };
  int64_t micros = 0;
  std::string name;  // the operation to call, or the path of the child whose particles start
  Kind kind = Kind::Call;
};

// A short animation as data: parts that move, turn, scale, tint and swap, and named events in the order of time. It never changes once it
// is read, so all animators that play it share it. Reading never fails: a broken part of the file is logged with its field, and everything
// else still works. This matters most for the events, because the game waits for them.
class Clip {
 public:
  int64_t micros = 100'000;  // length, never 0
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<ClipEvent> events;
  // Whether nothing of the clip could be read. Its events are unknown then.
  bool isLost = false;

  float Seconds() const { return static_cast<float>(micros) / 1e6F; }

  // Whether a clip has a field of that name.
  static bool HasField(std::string_view name);
  // Reads the fields of a clip out of an object that may have other fields too; `where` names the object in `problems`.
  static Clip Read(const JsonTree& fields, const std::string& where, FileProblems& problems);
};

using ClipPtr = std::shared_ptr<const Clip>;

}  // namespace ludo
