#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/clip.h"

namespace ludo {

// The clips of an animated object and the changes between them, read from `assets/clips/<group>/<name>.json`. A file that is a plain clip
// counts as a controller with one state. Shared by all animators that use it; never changes.
class AnimatorController {
 public:
  struct State {
    std::string name;
    ClipPtr clip;
    int next = -1;  // the state that follows at the clip's end; -1: none, and the last picture stays
    float speed = 1;
  };
  struct Trigger {
    std::string name;
    // Pairs of the state from which the trigger leads (-1: any) and the one to which it leads. The first pair that fits counts.
    std::vector<std::pair<int, int>> moves;
  };
  struct Switch {  // a bool and the two states it changes between
    std::string name;
    int off = -1, on = -1;
  };

  // The controller of that name ("tokens/accent"). Broken or missing files give one log line and a controller that still runs.
  static std::shared_ptr<const AnimatorController> Get(std::string_view name);

  const std::string& Name() const { return name; }
  const std::vector<State>& States() const { return states; }
  const std::vector<Trigger>& Triggers() const { return triggers; }
  const std::vector<Switch>& Switches() const { return switches; }
  int Entry() const { return entry; }
  // The index of a state; -1 when there is none of that name.
  int Find(std::string_view state) const;
  // Whether a clip of this controller raises the event. Clips that could not be read don't count.
  bool Calls(std::string_view event) const;
  // Whether the file could not be read. Then there is only one state, and every trigger leads to it.
  bool IsLost() const { return isLost; }

 private:
  void Read(const JsonTree& file, FileProblems& problems);
  void ReadState(const std::string& stateName, const JsonTree& fields, const std::string& where, FileProblems& problems);
  void ReadMoves(const JsonTree& file, FileProblems& problems);
  int Require(const JsonTree& state) const;

  std::string name;
  std::vector<State> states;
  std::vector<Trigger> triggers;
  std::vector<Switch> switches;
  int entry = 0;
  bool isLost = false;
};

}  // namespace ludo
