#include "platform/scene/effect_file.h"

#include <map>
#include <nlohmann/json.hpp>

#include "platform/animation/file_problems.h"
#include "platform/base/app_static.h"
#include "platform/base/errors.h"
#include "platform/record/json_tree.h"
#include "platform/storage/resources.h"

namespace ludo {
namespace {

using Json = JsonTree;

AppStatic<std::map<std::string, EffectFile, std::less<>>> files;

Color ReadColor(const Json& json) {
  std::optional<Color> color = Color::Parse(json.get<std::string>());
  if (!color) throw DataError("\"" + json.get<std::string>() + "\" is no colour");
  return *color;
}

void Read(const Json& json, std::array<Color, 2>& color) {
  color[0] = ReadColor(json.is_array() ? json.at(0) : json);
  color[1] = ReadColor(json.is_array() ? json.at(1) : json);
}

void Read(const Json& json, ParticleSettings::Range& range) {
  range.min = json.is_array() ? json.at(0).get<float>() : json.get<float>();
  range.max = json.is_array() ? json.at(1).get<float>() : range.min;
}

void Read(const Json& json, AnimationCurve& curve) {
  std::vector<Vec2> points;
  for (const Json& point : json) points.push_back({point.at(0), point.at(1)});
  if (points.empty()) throw DataError("points are needed");
  curve = AnimationCurve::Through(std::move(points));
}

void Read(const Json& json, std::vector<std::string>& pictures) {
  if (json.is_array())
    pictures = json.get<std::vector<std::string>>();
  else
    pictures = {json.get<std::string>()};
}

// Reads `{"circle": radius}`, `{"edge": length}` or `{"box": [width, height]}`.
void ReadShape(const Json& json, ParticleSettings& settings) {
  if (!json.is_object() || json.size() != 1) throw DataError("a circle, an edge or a box is needed");
  const std::string name = json.begin().key();
  const Json& size = json.begin().value();
  if (name == "circle") {
    settings.shape = ParticleSettings::Shape::Circle;
    settings.shapeSize = {size.get<float>(), 0};
  } else if (name == "edge") {
    settings.shape = ParticleSettings::Shape::Edge;
    settings.shapeSize = {size.get<float>(), 0};
  } else if (name == "box") {
    settings.shape = ParticleSettings::Shape::Box;
    settings.shapeSize = {size.at(0).get<float>(), size.at(1).get<float>()};
  } else {
    throw DataError("there is no shape \"" + name + "\"");
  }
}

void ReadField(const std::string& field, const Json& value, ParticleSettings& settings) {
  if (field == "picture") return Read(value, settings.pictures);
  if (field == "color") return Read(value, settings.color);
  if (field == "size") return Read(value, settings.size);
  if (field == "lifetime") return Read(value, settings.lifetime);
  if (field == "speed") return Read(value, settings.speed);
  if (field == "angle") return Read(value, settings.angle);
  if (field == "turn") return Read(value, settings.turn);
  if (field == "spin") return Read(value, settings.spin);
  if (field == "sizeOverLife") return Read(value, settings.sizeOverLife);
  if (field == "alphaOverLife") return Read(value, settings.alphaOverLife);
  if (field == "shape") return ReadShape(value, settings);
  if (field == "gravity") {
    settings.gravity = {0, -value.get<float>()};
  } else if (field == "drag") {
    settings.drag = value.get<float>();
  } else if (field == "stretch") {
    settings.stretch = value.get<float>();
  } else if (field == "burst") {
    settings.burst = value.get<int>();
  } else if (field == "rate") {
    settings.rate = value.get<float>();
  } else if (field == "delay") {
    settings.delay = value.get<float>();
  } else if (field == "duration") {
    settings.duration = value.get<float>();
  } else if (field == "loop") {
    settings.loop = value.get<bool>();
  } else if (field == "playsOnShow") {
    settings.playsOnShow = value.get<bool>();
  } else if (field == "glows") {
    settings.blend = value.get<bool>() ? Blend::Additive : Blend::Normal;
  } else if (field == "staysInWorld") {
    settings.staysInWorld = value.get<bool>();
  } else if (field == "order") {
    settings.order = value.get<int>();
  } else if (field == "layer") {
    std::optional<SortingLayer> layer = FindSortingLayer(value.get<std::string>());
    if (!layer) throw DataError("there is no such layer");
    settings.layer = *layer;
  } else {
    throw DataError("there is no such field");
  }
}

ParticleSettings ReadSystem(const Json& json, const std::string& where, FileProblems& problems) {
  ParticleSettings settings;
  if (!json.is_object()) problems.Add(where, "an object is needed");
  if (json.is_object())
    for (const auto& [field, value] : json.items())
      problems.Try(where + field, [&, &field = field, &value = value] { ReadField(field, value, settings); });
  return settings;
}

}  // namespace

const EffectFile& EffectFile::Get(std::string_view name) {
  if (auto known = files->find(name); known != files->end()) return known->second;
  EffectFile& file = (*files)[std::string(name)];
  FileProblems problems("The effect " + std::string(name));
  problems.Try("", [&] {
    std::optional<std::string> text = Resources::Packaged().ReadText("effects/" + std::string(name) + ".json");
    if (!text) throw DataError("there is no such file");
    const Json json = Json::parse(*text);
    if (json.is_object() && json.contains("systems"))
      for (const auto& [system, fields] : json["systems"].items())
        file.systems.emplace_back(system, ReadSystem(fields, "systems." + system + ".", problems));
    else
      file.systems.emplace_back("", ReadSystem(json, "", problems));
  });
  if (file.systems.empty()) file.systems.emplace_back();
  return file;
}

}  // namespace ludo
