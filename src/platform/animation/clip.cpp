/*
 * Turns the JSON fields of a clip into tracks and timed events, and works out how a track changes
 * a part at a moment. `Clip::Read` takes the default ease first, then sends each part through
 * `ReadPart`, `ReadKeys` and `ReadValue`, and event times through `ReadTimes`. These helpers throw
 * on bad values; the error is noted with its field, and reading goes on. `Track::Apply` relies on
 * the result: a track has at least one key, and its keys are in the order of time.
 */
#include "platform/animation/clip.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/animation/file_problems.h"
#include "platform/base/errors.h"

namespace ludo {
namespace {

using Json = JsonTree;
using Property = Track::Property;

// The names of the properties in files, in the order of the enumeration.
constexpr std::string_view propertyNames[] = {"move", "x",     "y",     "turn", "scale", "scaleX", "scaleY", "size",
                                              "tint", "alpha", "color", "fade", "fill",  "value",  "active", "picture"};

// Rounds, so that 0.35 seconds are 350000 even if the product comes out slightly lower.
int64_t ReadMicros(const Json& seconds) { return std::llround(seconds.get<double>() * 1e6); }

bool IsStepped(Property property) { return property == Property::Active || property == Property::Picture; }

void ReadValue(const Json& json, Property property, Track::Key& key) {
  switch (property) {
    case Property::Active:
      key.value[0] = json.get<bool>() ? 1 : 0;
      return;
    case Property::Picture:
      key.picture = json.get<std::string>();
      return;
    case Property::Tint:
    case Property::Color: {
      std::optional<Color> color = Color::Parse(json.get<std::string>());
      if (!color) throw DataError("\"" + json.get<std::string>() + "\" is no colour");
      key.value[0] = color->r, key.value[1] = color->g, key.value[2] = color->b, key.value[3] = color->a;
      return;
    }
    case Property::Move:
    case Property::Size:
    case Property::Scale:
      // Scale alone may be one number for both axes: 2 means the same as [2, 2]. For move and
      // size, a single number has size 1 and is refused.
      if (property != Property::Scale || json.is_array()) {
        if (json.size() != 2) throw DataError("two numbers are needed");
        key.value[0] = json.at(0), key.value[1] = json.at(1);
        return;
      }
      key.value[0] = key.value[1] = json.get<float>();
      return;
    default:
      key.value[0] = json.get<float>();
  }
}

// Keys are `[time, value]` or `[time, value, ease]`; anything else is one value for the whole clip.
void ReadKeys(const Json& json, Ease ease, Track& track) {
  // For move, [3, 4] is one value because its first element is no array, while [[0, [3, 4]], [1,
  // [5, 6]]] holds two keys. The single value keeps time 0.
  if (!json.is_array() || json.empty() || !json[0].is_array()) {
    ReadValue(json, track.property, track.keys.emplace_back());
    return;
  }
  for (const Json& one : json) {
    Track::Key& key = track.keys.emplace_back();
    key.time = one.at(0);
    ReadValue(one.at(1), track.property, key);
    key.ease = ease;
    if (one.size() < 3) continue;
    std::optional<Ease> own = FindEase(one[2].get<std::string>());
    if (!own) throw DataError("\"" + one[2].get<std::string>() + "\" is no ease");
    key.ease = *own;
  }
  // `Track::Apply` stops at the first later key, so order matters. Keys of equal time stay as in
  // the file and the last one wins, which allows a jump.
  std::stable_sort(track.keys.begin(), track.keys.end(), [](const Track::Key& a, const Track::Key& b) { return a.time < b.time; });
}

void ReadTimes(const Json& json, const std::string& name, ClipEvent::Kind kind, std::vector<ClipEvent>& events) {
  if (!json.is_array()) {
    events.push_back({std::max<int64_t>(0, ReadMicros(json)), name, kind});
    return;
  }
  for (const Json& one : json) events.push_back({std::max<int64_t>(0, ReadMicros(one)), name, kind});
}

// A track joins the clip only after all its keys were read, so one bad key costs the whole track
// but no other.
void ReadPart(const std::string& part, const Json& json, Ease ease, const std::string& where, Clip& clip, FileProblems& problems) {
  if (!json.is_object()) return problems.Add(where, "properties are needed");
  for (const auto& [name, value] : json.items()) {
    const std::string field = where + "." + name;
    if (name == "play") {
      problems.Try(field, [&, &value = value] { ReadTimes(value, part, ClipEvent::Kind::PlayParticles, clip.events); });
      continue;
    }
    Track track;
    track.part = part;
    size_t dot = name.find('.');
    auto found = std::find(std::begin(propertyNames), std::end(propertyNames), std::string_view(name).substr(0, dot));
    // The place in `propertyNames` becomes the enumeration value. A name not found gives a number
    // outside the enumeration, which the next check refuses.
    track.property = static_cast<Property>(found - std::begin(propertyNames));
    // Only `value` takes a name after a dot, and it needs one: "value.glow" passes, while "value"
    // and "move.x" are refused.
    if (found == std::end(propertyNames) || (dot == std::string::npos) == (track.property == Property::Value)) {
      problems.Add(field, "there is no such property");
      continue;
    }
    if (dot != std::string::npos) track.name = name.substr(dot + 1);
    try {
      ReadKeys(value, ease, track);
      clip.tracks.push_back(std::move(track));
    } catch (const std::exception& error) {
      problems.Add(field, error.what());
    }
  }
}

}  // namespace

// Moves, turns and sizes add up and scales and tints multiply, so tracks can share a part: move
// (1, 2) and x 3 give (4, 2). Colour, fade, fill, active and picture are replaced, so the last
// track applied wins. The pose gets pointers to strings of this track, which must outlive it.
void Track::Apply(float time, PartPose& pose) const {
  size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) next++;
  // Before the first key, a switch or picture changes nothing. All other properties have the value of the first key there.
  if (next == 0 && IsStepped(property) && keys[0].time > 0) return;
  // With keys at 0 and 1 s, time 0.25 leads from the first to the second with a share of 0.25
  // before easing. Before the first key and after the last, both are the same key, and the share
  // is 1 without a division by 0.
  const Key& to = keys[std::min(next, keys.size() - 1)];
  const Key& from = keys[next > 0 ? next - 1 : 0];
  if (property == Property::Active) {
    pose.active = from.value[0] != 0;
    return;
  }
  if (property == Property::Picture) {
    pose.picture = &from.picture;
    return;
  }
  float share = to.time > from.time ? Evaluate(to.ease, (time - from.time) / (to.time - from.time)) : 1;
  auto at = [&](int i) { return Lerp(from.value[i], to.value[i], share); };
  switch (property) {
    case Property::Move:
      pose.move += {at(0), at(1)};
      return;
    case Property::X:
      pose.move.x += at(0);
      return;
    case Property::Y:
      pose.move.y += at(0);
      return;
    case Property::Turn:
      pose.turn += at(0);
      return;
    case Property::Scale:
      pose.scale = pose.scale * Vec2{at(0), at(1)};
      return;
    case Property::ScaleX:
      pose.scale.x *= at(0);
      return;
    case Property::ScaleY:
      pose.scale.y *= at(0);
      return;
    case Property::Size:
      pose.size += {at(0), at(1)};
      return;
    case Property::Tint:
      pose.tint = pose.tint * Color{at(0), at(1), at(2), at(3)};
      return;
    case Property::Alpha:
      // Back and elastic eases leave 0..1 on their way, so the blended value is clamped here.
      pose.tint.a *= Clamp01(at(0));
      return;
    case Property::Color:
      pose.color = Color{at(0), at(1), at(2), at(3)};
      return;
    case Property::Fade:
      pose.fade = Clamp01(at(0));
      return;
    case Property::Fill:
      pose.fill = Clamp01(at(0));
      return;
    case Property::Value:
      pose.values.emplace_back(&name, at(0));
      return;
    default:
      return;
  }
}

bool Clip::HasField(std::string_view name) {
  return name == "length" || name == "loop" || name == "ease" || name == "tracks" || name == "events";
}

Clip Clip::Read(const Json& fields, const std::string& where, FileProblems& problems) {
  Clip clip;
  const std::string prefix = where.empty() ? "" : where + ".";
  problems.Try(prefix + "loop", [&] { clip.loop = fields.value("loop", false); });
  Ease ease = Ease::Smooth;
  // Must come before the tracks, whose keys take it when they name none. A bad ease leaves
  // `Smooth`, because the assignment comes last.
  problems.Try(prefix + "ease", [&] {
    if (!fields.contains("ease")) return;
    std::optional<Ease> own = FindEase(fields["ease"].get<std::string>());
    if (!own) throw DataError("there is no such ease");
    ease = *own;
  });
  if (fields.contains("tracks"))
    for (const auto& [part, json] : fields["tracks"].items()) ReadPart(part, json, ease, prefix + "tracks." + part, clip, problems);
  if (fields.contains("events"))
    for (const auto& [name, times] : fields["events"].items())
      problems.Try(prefix + "events." + name,
                   [&, &name = name, &times = times] { ReadTimes(times, name, ClipEvent::Kind::Call, clip.events); });
  // `Skeleton` walks through the events with one index, and the length below takes the last as the
  // latest. At equal times, `play` events come first, since tracks are read before named events.
  std::stable_sort(clip.events.begin(), clip.events.end(), [](const ClipEvent& a, const ClipEvent& b) { return a.micros < b.micros; });

  int64_t lastKey = clip.events.empty() ? 0 : clip.events.back().micros;
  for (const Track& track : clip.tracks) lastKey = std::max(lastKey, static_cast<int64_t>(std::llround(track.keys.back().time * 1e6)));
  // Keys up to 0.5 s and an event at 0.8 s give 800000. If everything lies at 0, the default
  // length stays.
  if (lastKey > 0) clip.micros = lastKey;
  // A refused length leaves the one worked out above. An event exactly at the end is allowed, and
  // keys may lie behind it.
  problems.Try(prefix + "length", [&] {
    if (!fields.contains("length")) return;
    int64_t length = ReadMicros(fields["length"]);
    if (length <= 0) throw DataError("it must be above 0");
    // An event behind the end would never come, and code that waits for it would wait for ever.
    if (!clip.events.empty() && clip.events.back().micros > length) throw DataError("an event lies behind the end");
    clip.micros = length;
  });
  return clip;
}

}  // namespace ludo
