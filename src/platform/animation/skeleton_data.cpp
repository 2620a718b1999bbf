/*
 * Turns the JSON text of a figure into parts, skins and animations and answers lookups by name.
 * `Get` takes a known figure from the shared map or has `Read` fill a new one. The steps of `Read`
 * build on each other: the part list comes first, `SortParts` needs the parents, and animations
 * refer to parts by index. Bad entries are reported through `FileProblems`, so that the rest of
 * the figure stays usable.
 */
#include "platform/animation/skeleton_data.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/animation/file_problems.h"
#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/storage/resources.h"

namespace ludo {
namespace {

using Json = JsonTree;

AppStatic<std::map<std::string, std::shared_ptr<const SkeletonData>, std::less<>>> knownFigures;

Vec2 ReadPoint(const Json& json) {
  if (!json.is_array() || json.size() != 2) throw DataError("two numbers are needed");
  return {json[0].get<float>(), json[1].get<float>()};
}

// The search goes on behind the inserted text, so a star within `by` is not replaced again and the
// loop ends. `roll*` with `3` gives `roll3`.
std::string Replaced(std::string text, const std::string& by) {
  for (size_t star = 0; (star = text.find('*', star)) != std::string::npos; star += by.size()) text.replace(star, 1, by);
  return text;
}

// Figures like dice have many animations that differ only in a number. `"for"` lists values and makes one animation for each, with the
// value in place of "*". `"like"` begins with a copy of another animation. A second animation of the same name changes the first.
Json WriteOut(const Json& animations, FileProblems& problems) {
  Json all = Json::object();
  auto add = [&](const std::string& name, Json fields) {
    Json base = all.contains(name) ? all[name] : Json::object();
    if (fields.is_object() && fields.contains("like")) {
      // The copy replaces what this name had so far. `at` throws for an unknown name, so the other
      // animation must have been added earlier.
      base = all.at(fields["like"].get<std::string>());
      fields.erase("like");
    }
    // A merge patch goes into nested objects, replaces arrays whole and removes fields that are
    // null in the patch. If `fields` is no object, it replaces `base`, and `ReadAnimation` reports
    // it.
    base.merge_patch(fields);
    all[name] = std::move(base);
  };
  for (const auto& [name, fields] : animations.items())
    problems.Try("animations." + name, [&, &name = name, &fields = fields] {
      if (!fields.is_object() || !fields.contains("for")) return add(name, fields);
      Json plan = fields;
      plan.erase("for");
      for (const Json& value : fields["for"]) {
        std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        // Working on the text of the plan reaches names and strings at any depth. With the values
        // 1 and 2, `roll*` becomes `roll1` and `roll2`; a star in quotes stays a string.
        add(Replaced(name, text), Json::parse(Replaced(plan.dump(), text)));
      }
    });
  return all;
}

// Gives the first match or null. The pointer leads into the list, so it holds only until the list
// changes.
template <class List>
auto* FindByName(List& list, std::string_view name) {
  auto found = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.name == name; });
  return found != list.end() ? &*found : nullptr;
}

}  // namespace

std::string SkeletonData::Skin::PictureOf(const std::string& picture) const {
  auto found = pictures.find(picture);
  if (found == pictures.end() && !picture.empty() && picture.find('/') == std::string::npos) found = pictures.find("*");
  return found != pictures.end() ? Replaced(found->second, picture) : picture;
}

std::shared_ptr<const SkeletonData> SkeletonData::Get(std::string_view name) {
  if (auto known = knownFigures->find(name); known != knownFigures->end()) return known->second;
  auto made = std::make_shared<SkeletonData>();
  made->name = name;
  if (!name.empty()) {
    FileProblems problems("The skeleton " + made->name);
    problems.Try("", [&] {
      std::optional<std::string> text = Resources::Packaged().ReadText("skeletons/" + made->name + ".json");
      if (!text) throw DataError("there is no such file");
      made->Read(Json::parse(*text), problems);
    });
  }
  // The figure is kept even when its file is absent or broken, so later calls do not read the file
  // again. The empty name gives a figure without parts.
  return (*knownFigures)[std::string(name)] = made;
}

void SkeletonData::Read(const Json& file, FileProblems& problems) {
  for (const auto& [field, value] : file.items())
    if (field != "parts" && field != "skins" && field != "animations") problems.Add(field, "there is no such field");
  if (file.contains("parts")) {
    // The names go in before any fields are read, because `on` may name a part further down.
    // `ReadPart` then holds a reference into a list that no longer grows.
    for (const auto& [part, fields] : file["parts"].items()) parts.push_back({part});
    for (Part& part : parts) ReadPart(file["parts"][part.name], "parts." + part.name, part, problems);
  }
  SortParts(problems);
  if (file.contains("skins"))
    for (const auto& [skin, fields] : file["skins"].items())
      problems.Try("skins." + skin, [&, &skin = skin, &fields = fields] {
        Skin made{skin};
        if (fields.is_string())
          made.pictures["*"] = fields.get<std::string>();
        else
          for (const auto& [picture, id] : fields.items()) made.pictures[picture] = id.get<std::string>();
        skins.push_back(std::move(made));
      });
  const Json writtenOut = file.contains("animations") ? WriteOut(file["animations"], problems) : Json::object();
  for (const auto& [animation, fields] : writtenOut.items()) ReadAnimation(animation, fields, problems);
}

void SkeletonData::ReadPart(const Json& fields, const std::string& where, Part& part, FileProblems& problems) {
  if (fields.is_string()) {
    part.picture = fields.get<std::string>();
    return;
  }
  for (const auto& [field, value] : fields.items())
    problems.Try(where + "." + field, [&, &field = field, &value = value] {
      if (field == "on") {
        part.parent = FindPart(value.get<std::string>());
        // The parent is -1 by now, so the part is left as a root.
        if (part.parent < 0) throw DataError("there is no such part");
      } else if (field == "picture") {
        part.picture = value.get<std::string>();
      } else if (field == "at") {
        part.place = ReadPoint(value);
      } else if (field == "offset") {
        part.pictureOffset = ReadPoint(value);
      } else if (field == "scale") {
        part.scale = value.is_array() ? ReadPoint(value) : Vec2{value.get<float>(), value.get<float>()};
      } else if (field == "turn") {
        part.turn = value.get<float>();
      } else if (field == "color") {
        std::optional<Color> color = Color::Parse(value.get<std::string>());
        if (!color) throw DataError("it is no colour");
        part.color = *color;
      } else if (field == "glows") {
        part.blend = value.get<bool>() ? Blend::Additive : Blend::Normal;
      } else if (field == "active") {
        part.isShown = value.get<bool>();
      } else {
        throw DataError("there is no such field");
      }
    });
}

// Goes through the list repeatedly and places the parts whose parent is already placed. If part 0
// hangs on part 1, the first pass places 1 and the second 0, so `fromRoot` is {1, 0}. `parts`
// keeps its drawing order.
void SkeletonData::SortParts(FileProblems& problems) {
  std::vector<bool> isPlaced(parts.size());
  while (fromRoot.size() < parts.size()) {
    size_t before = fromRoot.size();
    for (size_t i = 0; i < parts.size(); i++) {
      if (isPlaced[i] || (parts[i].parent >= 0 && !isPlaced[static_cast<size_t>(parts[i].parent)])) continue;
      isPlaced[i] = true;
      fromRoot.push_back(static_cast<int>(i));
    }
    if (fromRoot.size() > before) continue;
    // A pass that places nothing means a ring. The first part still waiting becomes a root, so the
    // next pass can go on. If 0 and 1 hang on each other, 0 is cut loose and 1 stays on it.
    size_t caught = static_cast<size_t>(std::find(isPlaced.begin(), isPlaced.end(), false) - isPlaced.begin());
    problems.Add("parts." + parts[caught].name + ".on", "the part hangs on itself");
    parts[caught].parent = -1;
  }
}

void SkeletonData::ReadAnimation(const std::string& animationName, const Json& fields, FileProblems& problems) {
  const std::string where = "animations." + animationName;
  if (!fields.is_object()) return problems.Add(where, "an object is needed");
  for (const auto& [field, value] : fields.items())
    if (!Clip::HasField(field)) problems.Add(where + "." + field, "there is no such field");
  Animation made{animationName, Clip::Read(fields, where, problems)};
  // Tracks must be dropped before `trackParts` is filled, because entry i there belongs to track
  // i. The clip's events and `made.events` are paired in the same way.
  std::erase_if(made.clip.tracks, [&](const Track& track) {
    if (FindPart(track.part) >= 0) return false;
    problems.Add(where + ".tracks." + track.part, "there is no such part");
    return true;
  });
  std::erase_if(made.clip.events, [&](const ClipEvent& event) {
    if (event.kind == ClipEvent::Kind::Call) return false;
    problems.Add(where + ".tracks." + event.name + ".play", "parts have no particles");
    return true;
  });
  for (const Track& track : made.clip.tracks) made.trackParts.push_back(FindPart(track.part));
  for (const ClipEvent& event : made.clip.events) {
    // Animations share the event object of a name. Each object has its own allocation, so the
    // addresses in `made.events` stay valid while the list grows.
    if (!FindEvent(event.name)) events.push_back(std::make_unique<SkeletonEvent>(SkeletonEvent{event.name}));
    made.events.push_back(FindEvent(event.name));
  }
  animations.push_back(std::move(made));
}

const SkeletonData::Animation* SkeletonData::FindAnimation(std::string_view animation) const { return FindByName(animations, animation); }

const SkeletonData::Skin* SkeletonData::FindSkin(std::string_view skin) const { return FindByName(skins, skin); }

const SkeletonEvent* SkeletonData::FindEvent(std::string_view event) const {
  auto found = std::find_if(events.begin(), events.end(), [&](const auto& one) { return one->name == event; });
  return found != events.end() ? found->get() : nullptr;
}

float SkeletonData::Duration(std::string_view animation) const {
  const Animation* found = FindAnimation(animation);
  return found ? found->clip.Seconds() : 0;
}

int SkeletonData::FindPart(std::string_view part) const {
  const Part* found = FindByName(parts, part);
  return found ? static_cast<int>(found - parts.data()) : -1;
}

}  // namespace ludo
