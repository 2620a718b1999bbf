/*
 * Builds controllers and clips from packaged JSON files and caches them by name, including those
 * that failed. `Get` reads a file, and `ReadState` makes its states, fetching clips from other
 * files through `GetClip`. Only then are the names in `then`, triggers and bools turned into state
 * indexes by `Require`. Mistakes are collected in `FileProblems` under the path of the field, and
 * reading goes on where it can. A controller without any readable state gets a single lost one, so
 * there is a state at index 0 in every case.
 */
#include "platform/animation/animator_controller.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/animation/file_problems.h"
#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/storage/resources.h"

namespace ludo {
namespace {

using Json = JsonTree;

AppStatic<std::map<std::string, std::shared_ptr<const AnimatorController>, std::less<>>> controllers;
AppStatic<std::map<std::string, ClipPtr>> clips;

// Reads a file of clips. If that fails, adds the reason to `problems` and returns none.
std::optional<Json> ReadFile(const std::string& name, FileProblems& problems) {
  std::optional<std::string> text = Resources::Packaged().ReadText("clips/" + name + ".json");
  if (!text) {
    problems.Add("", "there is no such file");
    return std::nullopt;
  }
  try {
    Json file = Json::parse(*text);
    if (file.is_object()) return file;
    problems.Add("", "an object is needed");
  } catch (const std::exception& error) {
    problems.Add("", error.what());
  }
  return std::nullopt;
}

ClipPtr LostClip() {
  auto clip = std::make_shared<Clip>();
  clip->isLost = true;
  return clip;
}

ClipPtr GetClip(const std::string& name) {
  // Adds an empty entry if the name is new. Each path below fills it, also after a failure, so a
  // missing file is read and reported only once.
  ClipPtr& clip = (*clips)[name];
  if (clip) return clip;
  FileProblems problems("The clip " + name);
  std::optional<Json> file = ReadFile(name, problems);
  if (!file) return clip = LostClip();
  clip = std::make_shared<Clip>(Clip::Read(*file, "", problems));
  for (const auto& [field, value] : file->items())
    if (!Clip::HasField(field)) problems.Add(field, "a clip has no such field");
  return clip;
}

}  // namespace

std::shared_ptr<const AnimatorController> AnimatorController::Get(std::string_view name) {
  if (auto known = controllers->find(name); known != controllers->end()) return known->second;
  auto made = std::make_shared<AnimatorController>();
  made->name = name;
  // Without a name no file is read. One state with an empty clip gives an animator something to
  // play until it gets a controller.
  if (name.empty()) {
    made->states.push_back({"", std::make_shared<Clip>()});
  } else {
    FileProblems problems("The clip " + std::string(name));
    if (std::optional<Json> file = ReadFile(made->name, problems)) made->Read(*file, problems);
    // This covers a file that can't be read as well as one that yields no states.
    if (made->states.empty()) {
      made->isLost = true;
      made->states.push_back({"", LostClip()});
    }
  }
  return (*controllers)[std::string(name)] = made;
}

void AnimatorController::Read(const Json& file, FileProblems& problems) {
  if (!file.contains("states")) {
    // A file without `states` is a single clip and becomes one state, named after the last part of
    // the path: `pets/cat` gives `cat`. Without a slash, `rfind` returns `npos`, and adding 1
    // wraps to 0, which keeps the whole name.
    ReadState(name.substr(name.rfind('/') + 1), file, "", problems);
    return;
  }
  for (const auto& [field, value] : file.items())
    if (field != "states" && field != "triggers" && field != "bools") problems.Add(field, "a controller has no such field");
  if (!file["states"].is_object()) return problems.Add("states", "an object is needed");
  for (const auto& [state, fields] : file["states"].items()) ReadState(state, fields, "states." + state, problems);
  // A second pass, because `then` may name a state that comes later in the file.
  for (State& state : states) {
    const Json& fields = file["states"][state.name];
    if (fields.is_object() && fields.contains("then"))
      problems.Try("states." + state.name + ".then", [&] { state.next = Require(fields["then"]); });
  }
  ReadMoves(file, problems);
}

void AnimatorController::ReadState(const std::string& stateName, const Json& fields, const std::string& where, FileProblems& problems) {
  // The state is added before its fields are read, so other states can refer to it even if these
  // have mistakes. The reference holds only as long as nothing else is added to `states`.
  State& state = states.emplace_back(State{stateName});
  // A clip name without a slash is taken from the controller's own folder: in `pets/cat`, `run`
  // means `pets/run`, while `common/run` is used as it stands.
  auto fileOf = [this](const std::string& clip) {
    return clip.find('/') != std::string::npos ? clip : name.substr(0, name.rfind('/') + 1) + clip;
  };
  if (fields.is_string()) {
    state.clip = GetClip(fileOf(fields));
    return;
  }
  if (!fields.is_object()) {
    if (!fields.is_null()) problems.Add(where, "a clip is needed");
  } else {
    for (const auto& [field, value] : fields.items())
      if (!Clip::HasField(field) && field != "clip" && field != "then" && field != "speed")
        problems.Add(where + (where.empty() ? "" : ".") + field, "there is no such field");
    problems.Try(where + ".speed", [&] {
      float speed = fields.value("speed", 1.F);
      // `PassTime` divides by this speed, and with a speed of 0 or less a clip would never reach
      // its end. Throwing here skips the assignment, so the default speed remains.
      if (speed <= 0) throw DataError("it must be above 0");
      state.speed = speed;
    });
    problems.Try(where + ".clip", [&] {
      if (fields.contains("clip")) state.clip = GetClip(fileOf(fields["clip"]));
    });
  }
  // Without a clip from another file, the fields of the state itself describe the clip, and a null
  // state gets an empty one. The animator uses `clip` without a check, so no state may be left
  // without it.
  if (!state.clip) state.clip = std::make_shared<Clip>(fields.is_object() ? Clip::Read(fields, where, problems) : Clip());
}

void AnimatorController::ReadMoves(const Json& file, FileProblems& problems) {
  if (file.contains("triggers"))
    for (const auto& [trigger, moves] : file["triggers"].items())
      problems.Try("triggers." + trigger, [&, &trigger = trigger, &moves = moves] {
        // Added before its moves are read, so that `SetTrigger` knows the name even if a move is
        // faulty. The moves before the faulty one remain.
        Trigger& made = triggers.emplace_back(Trigger{trigger});
        if (!moves.is_object()) {
          // A plain state name instead of an object means a move from any state, written as -1.
          made.moves.emplace_back(-1, Require(moves));
          return;
        }
        for (const auto& [from, to] : moves.items()) made.moves.emplace_back(Require(from), Require(to));
      });
  if (file.contains("bools"))
    for (const auto& [one, ends] : file["bools"].items())
      problems.Try("bools." + one, [&, &one = one, &ends = ends] {
        // A missing or unknown end throws before anything is added, so a switch in the list has
        // both its states.
        switches.push_back({one, Require(ends.at("off")), Require(ends.at("on"))});
      });
}

// Throws instead of returning -1, because the animator later uses these indexes on the list of
// states without checking them.
int AnimatorController::Require(const Json& state) const {
  int index = Find(state.get<std::string>());
  if (index < 0) throw DataError("there is no state \"" + state.get<std::string>() + "\"");
  return index;
}

int AnimatorController::Find(std::string_view state) const {
  auto found = std::find_if(states.begin(), states.end(), [&](const State& one) { return one.name == state; });
  if (found != states.end()) return static_cast<int>(found - states.begin());
  // In a lost controller every name leads to its only state, so `Play` works there without logging
  // an error.
  return isLost ? 0 : -1;
}

bool AnimatorController::Calls(std::string_view event) const {
  // Compares names alone, whatever the kind of the event.
  return std::any_of(states.begin(), states.end(), [&](const State& state) {
    return std::any_of(state.clip->events.begin(), state.clip->events.end(), [&](const ClipEvent& one) { return one.name == event; });
  });
}

}  // namespace ludo
