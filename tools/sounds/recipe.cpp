/*
 * Turns the JSON text of a recipe into a Recipe, or throws RecipeError with the path of the field
 * at fault. ReadRecipe parses, ReadFields takes the top level and hands each entry of "layers" to
 * ReadLayer, and nested objects such as "filter" get a Fields of their own. A Fields notes the
 * names it was asked for, so an object must be read completely before its RefuseOthers is called.
 * Phrases are read before the layers, whose notes may call them.
 */
#include "recipe.h"

#include <cmath>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <set>

#include "notation.h"

namespace ludo {
namespace {

using Json = nlohmann::json;

constexpr double Least = -1e9, Most = 1e9;

// One object of a recipe. Remembers which fields were read, so that a misspelt one is reported as an error and not ignored.
class Fields {
 public:
  // Keeps only a reference to `object`, which must outlive it. `path` is the place within the
  // recipe, such as "layers[1].filter", and is empty at the top.
  Fields(const Json& object, std::string path) : object(object), path(std::move(path)) {
    if (!object.is_object()) Fail("", "must be an object");
  }

  [[noreturn]] void Fail(const std::string& field, const std::string& why) const {
    std::string where = path.empty() || field.empty() ? path + field : path + "." + field;
    throw RecipeError(where.empty() ? why : where + ": " + why);
  }

  // Gives null for a missing field. The name is noted even then: looking a field up is what makes
  // it known to RefuseOthers.
  const Json* Find(const std::string& field) {
    asked.insert(field);
    auto found = object.find(field);
    return found == object.end() ? nullptr : &*found;
  }

  // Both bounds are allowed values. The fallback is not held against them.
  double Number(const std::string& field, double fallback, double least = Least, double most = Most) {
    const Json* value = Find(field);
    return value ? Check(field, *value, least, most) : fallback;
  }

  std::string Text(const std::string& field, const std::string& fallback) {
    const Json* value = Find(field);
    if (!value) return fallback;
    if (!value->is_string()) Fail(field, "must be a text");
    return value->get<std::string>();
  }

  bool Flag(const std::string& field) {
    const Json* value = Find(field);
    if (value && !value->is_boolean()) Fail(field, "must be true or false");
    return value && value->get<bool>();
  }

  // A number, or a list of [seconds, value] points.
  Curve Moving(const std::string& field, double fallback, double least = Least, double most = Most) {
    // A missing field or a plain number becomes a single point at 0, for which Curve::Moves is
    // false.
    const Json* value = Find(field);
    if (!value) return {{{0, fallback}}};
    if (!value->is_array()) return {{{0, Check(field, *value, least, most)}}};
    Curve curve;
    for (const Json& point : *value) {
      if (!point.is_array() || point.size() != 2) Fail(field, "must be a number or a list of [seconds, value] points");
      double seconds = Check(field, point[0], 0, 1000);
      // Equal times are refused too, since Curve::At divides by the time between two neighbours.
      if (!curve.points.empty() && seconds <= curve.points.back().first) Fail(field, "its points must follow each other in time");
      curve.points.emplace_back(seconds, Check(field, point[1], least, most));
    }
    if (curve.points.empty()) Fail(field, "has no points");
    return curve;
  }

  // A missing field and an empty text count as the same: they give the fallback or, without one,
  // the error that lists the names. The map keeps these sorted, so the list starts with "block,
  // coin, fm" for timbres.
  template <class Value>
  Value Choice(const std::string& field, const std::map<std::string, Value>& choices, std::optional<Value> fallback = {}) {
    std::string text = Text(field, "");
    if (text.empty() && fallback) return *fallback;
    if (auto found = choices.find(text); found != choices.end()) return found->second;
    std::string names;
    for (const auto& [name, value] : choices) names += (names.empty() ? "" : ", ") + name;
    Fail(field, "must be one of " + names);
  }

  // The nested object keeps its own record of names, so the caller must call RefuseOthers on it as
  // well.
  std::optional<Fields> Object(const std::string& field) {
    const Json* value = Find(field);
    if (!value) return {};
    return Fields(*value, path.empty() ? field : path + "." + field);
  }

  // Reports all fields that haven't been read. Must be called last.
  void RefuseOthers() const {
    // Fail throws, so the message names the first unknown field only.
    for (const auto& [field, value] : object.items()) {
      if (!asked.contains(field)) Fail(field, "is not a field that is known here");
    }
  }

 private:
  double Check(const std::string& field, const Json& value, double least, double most) const {
    if (!value.is_number()) Fail(field, "must be a number");
    double number = value.get<double>();
    if (number < least || number > most) {
      Fail(field, "must lie between " + Json(least).dump() + " and " + Json(most).dump() + ", not at " + value.dump());
    }
    return number;
  }

  const Json& object;
  std::string path;
  std::set<std::string> asked;
};

const std::map<std::string, Timbre> Timbres{
    {"sine", Timbre::Sine}, {"triangle", Timbre::Triangle}, {"saw", Timbre::Saw},      {"noise", Timbre::Noise}, {"fm", Timbre::Fm},
    {"wood", Timbre::Wood}, {"block", Timbre::Block},       {"tine", Timbre::Tine},    {"glass", Timbre::Glass}, {"metal", Timbre::Metal},
    {"coin", Timbre::Coin}, {"skin", Timbre::Skin},         {"string", Timbre::String}};

using Phrases = std::map<std::string, std::string>;

// Leaves at least one note in the layer or throws; ReadFields relies on that when it takes the
// last one. Without "notes" the layer plays a single stroke of one beat. The lines of a list are
// joined with spaces, so the time and the note length run on from one line to the next.
void ReadLayerNotes(Fields& fields, const Phrases& phrases, Layer& layer) {
  std::string text = "x";
  if (const Json* notes = fields.Find("notes")) {
    if (!notes->is_string() && !notes->is_array()) fields.Fail("notes", "must be a text or a list of texts");
    text.clear();
    for (const Json& line : notes->is_array() ? *notes : Json::array({*notes})) {
      if (!line.is_string()) fields.Fail("notes", "must be a text or a list of texts");
      text += line.get<std::string>() + " ";
    }
  }
  double beat = fields.Number("at", 0, 0, 10000);
  try {
    layer.notes = ReadNotes(text, phrases, beat);
  } catch (const std::invalid_argument& error) {
    // The notation knows nothing of fields, so its reason gets the path here.
    fields.Fail("notes", error.what());
  }
  if (layer.notes.empty()) fields.Fail("notes", "has no note");
}

// A number is a frequency in hertz: 440 gives 69, and 220 gives 69 + 12 * -1 = 57. A text is a
// note name. The fallback of 440 never applies, as the field is known to exist by then.
double ReadLayerPitch(Fields& fields) {
  const Json* pitch = fields.Find("pitch");
  if (!pitch) return 60;
  if (pitch->is_number()) return 69 + 12 * std::log2(fields.Number("pitch", 440, 10, 20000) / 440);
  try {
    return ReadPitch(fields.Text("pitch", ""));
  } catch (const std::invalid_argument& error) {
    fields.Fail("pitch", error.what());
  }
}

std::optional<Filter> ReadFilter(Fields& layer) {
  auto fields = layer.Object("filter");
  if (!fields) return {};
  Filter filter;
  filter.kind = fields->Choice<FilterKind>("kind", {{"low", FilterKind::Low}, {"high", FilterKind::High}, {"band", FilterKind::Band}});
  filter.cutoff = fields->Moving("cutoff", 1000, 10, 20000);
  // Done after the range check, which is in hertz. Curve::At then moves evenly in octaves: halfway
  // between 200 and 800 lies 400, not 500.
  for (auto& [seconds, value] : filter.cutoff.points) value = std::log2(value);
  filter.resonance = fields->Number("resonance", 0.7, 0.3, 50);
  fields->RefuseOthers();
  return filter;
}

Layer ReadLayer(Fields fields, const Phrases& phrases) {
  Layer layer;
  layer.timbre = fields.Choice<Timbre>("timbre", Timbres);
  // Looked up only so that RefuseOthers accepts it; the text is dropped.
  fields.Text("about", "");
  ReadLayerNotes(fields, phrases, layer);
  layer.pitch = ReadLayerPitch(fields);
  layer.glide = fields.Moving("glide", 0, -96, 96);
  layer.gain = fields.Moving("gain", 0, -100, 40);
  layer.mix = fields.Number("mix", 0, -60, 20);
  layer.attack = fields.Number("attack", 0, 0, 60);
  // Relies on the order of the enum: Wood and everything after it counts as struck. A new timbre
  // must be put on the right side of it.
  bool struck = layer.timbre >= Timbre::Wood;
  layer.decay = fields.Number("decay", struck ? 0.5 : 0, 0, 60);
  if (struck && layer.decay <= 0) fields.Fail("decay", "must be more than 0 for a struck body");
  // Depends on the decay read above. A layer that decays falls to nothing unless told otherwise,
  // and one without decay holds its full level.
  layer.sustain = fields.Number("sustain", layer.decay > 0 ? 0 : 1, 0, 1);
  // Asked for first, so that a missing field leaves the optional empty and not at 0. "knock" below
  // works the same way.
  if (fields.Find("release")) layer.release = fields.Number("release", 0, 0.001, 60);
  layer.hardness = fields.Number("hardness", 0.5, 0, 1);
  if (fields.Find("knock")) layer.knock = fields.Number("knock", 0, 0, 10);
  layer.color = fields.Choice<NoiseColor>("color", {{"white", NoiseColor::White}, {"pink", NoiseColor::Pink}}, NoiseColor::White);
  // Other timbres may have this object too, but Fm cannot do without it.
  if (auto fm = fields.Object("fm")) {
    layer.fmRatio = fm->Number("ratio", 1, 0.01, 50);
    layer.fmIndex = fm->Moving("index", 1, 0, 50);
    fm->RefuseOthers();
  } else if (layer.timbre == Timbre::Fm) {
    fields.Fail("fm", "is missing");
  }
  if (auto vibrato = fields.Object("vibrato")) {
    layer.vibratoRate = vibrato->Number("rate", 5, 0.01, 50);
    layer.vibratoDepth = vibrato->Number("depth", 0.2, 0, 24);
    vibrato->RefuseOthers();
  }
  layer.filter = ReadFilter(fields);
  layer.pan = fields.Number("pan", 0, -1, 1);
  layer.spread = fields.Number("spread", 0, 0, 1);
  // Fractions are cut off: 2.9 gives 2 voices.
  layer.voices = static_cast<int>(fields.Number("voices", 1, 1, 8));
  layer.detune = fields.Number("detune", 0, 0, 100);
  if (auto loose = fields.Object("loose")) {
    layer.looseTime = loose->Number("time", 0, 0, 10);
    layer.loosePitch = loose->Number("pitch", 0, 0, 24);
    layer.looseGain = loose->Number("gain", 0, 0, 40);
    loose->RefuseOthers();
  }
  fields.RefuseOthers();
  return layer;
}

Phrases ReadPhrases(Fields& fields) {
  Phrases phrases;
  const Json* written = fields.Find("phrases");
  if (!written) return phrases;
  if (!written->is_object()) fields.Fail("phrases", "must be an object");
  for (const auto& [name, notes] : written->items()) {
    if (!notes.is_string()) fields.Fail("phrases." + name, "must be a text");
    phrases[name] = notes.get<std::string>();
  }
  return phrases;
}

Recipe ReadFields(Fields fields) {
  Recipe recipe;
  fields.Text("about", "");
  recipe.tempo = fields.Number("tempo", 60, 10, 400);
  recipe.length = fields.Number("length", 0, 0, 1000);
  recipe.loop = fields.Flag("loop");
  // Besides having no end to return from, a loop of length 0 would make CloseLoop in render.cpp
  // divide by zero.
  if (recipe.loop && recipe.length <= 0) fields.Fail("length", "is missing; a loop needs one");
  // The level has no default; the -20 in the next call is never used.
  if (!fields.Find("level")) fields.Fail("level", "is missing");
  recipe.level = fields.Number("level", -20, -60, -5);
  recipe.drive = fields.Number("drive", 0, 0, 40);
  recipe.takes = {0};
  if (const Json* takes = fields.Find("takes")) {
    if (!takes->is_array() || takes->empty()) fields.Fail("takes", "must be a list of semitones");
    recipe.takes.clear();
    for (const Json& take : *takes) {
      if (!take.is_number()) fields.Fail("takes", "must be a list of semitones");
      recipe.takes.push_back(take.get<double>());
    }
  }
  if (auto room = fields.Object("room")) {
    recipe.room = {room->Number("seconds", 0.5, 0.05, 10), room->Number("mix", 0.2, 0, 2), room->Number("tone", 0.5, 0, 1)};
    room->RefuseOthers();
  }
  const Phrases phrases = ReadPhrases(fields);
  const Json* layers = fields.Find("layers");
  if (!layers || !layers->is_array() || layers->empty()) fields.Fail("layers", "must be a list of at least one layer");
  for (size_t i = 0; i < layers->size(); ++i) {
    Fields layer((*layers)[i], "layers[" + std::to_string(i) + "]");
    // ReadLayer gets a copy and notes the names in that. The `layer` here still serves to report
    // an error with the right path.
    recipe.layers.push_back(ReadLayer(layer, phrases));
    // Beats only grow, so the last note is the latest. It must start before the end, though it may
    // sound beyond it: with length 2, "C4 E4 G4" starts G4 at beat 2 and is refused. The small
    // margin absorbs rounding in summed lengths.
    bool isTooLong = recipe.loop && recipe.layers.back().notes.back().beat > recipe.length - 1e-6;
    if (isTooLong) layer.Fail("notes", "go on after the end of the loop");
  }
  fields.RefuseOthers();
  return recipe;
}

}  // namespace

// Holds the first value before the first point and the last value after the last one. Between (0,
// 0) and (2, -6), the value at 0.5 is 0 + -6 * 0.5 / 2 = -1.5. Without points it is 0.
double Curve::At(double seconds) const {
  if (points.empty()) return 0;
  if (seconds <= points.front().first) return points.front().second;
  for (size_t i = 1; i < points.size(); ++i) {
    auto [from, start] = points[i - 1];
    auto [to, end] = points[i];
    if (seconds < to) return start + (end - start) * (seconds - from) / (to - from);
  }
  return points.back().second;
}

Recipe ReadRecipe(const std::string& file, const std::string& text) {
  try {
    // Must stay alive until ReadFields returns, because each Fields refers into it.
    Json json = Json::parse(text);
    Recipe recipe = ReadFields(Fields(json, ""));
    recipe.file = file;
    recipe.name = std::filesystem::path(file).stem().string();
    return recipe;
  } catch (const Json::parse_error& error) {
    throw RecipeError(file + ": " + error.what());
  } catch (const RecipeError& error) {
    // Fields knows only the path within the recipe, so the file is put in front here:
    // "folder/bell.json: level: is missing".
    throw RecipeError(file + ": " + error.what());
  }
}

}  // namespace ludo
