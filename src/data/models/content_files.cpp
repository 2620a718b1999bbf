/*
 * Walks hand-written JSON beside the record descriptions and collects what doesn't fit, as text
 * with file and line. A file with a "city" object is put into the template first; the result then
 * goes the same way as a plain section, through CheckRecord and CheckValue, which call each other
 * down the nesting. Read must come before both, because PlaceOf needs the lines that it adds to
 * the objects. Findings end in Note, which drops repeats.
 */
#include "data/models/content_files.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>

#include "data/models/api_paths.h"
#include "data/models/city_template.h"
#include "data/models/config_document.h"
#include "platform/base/errors.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"
#include "platform/storage/files.h"

namespace ludo {
namespace {

// While a file is checked, each of its objects has this additional member. It tells in which file and line the other members of the object
// stand. So a mistake can still be located when a city's values have been put into the template.
constexpr const char* Places = "@";

// Adds the member `Places` to every object. `next` goes through the places of all members, in the order of the text.
void AddPlaces(JsonTree& json, std::vector<std::string>::const_iterator& next) {
  JsonTree places = JsonTree::object();
  for (auto& [key, value] : json.items()) {
    if (json.is_object()) places[key] = *next++;
    if (value.is_structured()) AddPlaces(value, next);
  }
  // Added only after the loop, so that the loop neither changes the object it goes through nor
  // takes a place for this member itself.
  if (json.is_object()) json[Places] = std::move(places);
}

constexpr const char* CityTemplate = "config/city_template.json";

// Throws when the object has no `Places` or the member isn't listed there, so it is only for
// objects that began in Read.
std::string PlaceOf(const JsonTree& object, const std::string& member) { return object.at(Places).at(member).get<std::string>(); }

const Field* FindMember(const RecordClass& expected, const std::string& key) {
  const auto& fields = expected.JsonFields();
  const auto found = std::ranges::find(fields, key, [](const Field* field) { return std::string_view(field->key); });
  return found == fields.end() ? nullptr : *found;
}

}  // namespace

// Keeps a reference to `resources`, which must therefore outlive this object. "pictures.txt" holds
// one name per line; without it the set stays empty, and HasPicture knows no picture of the game.
ContentFiles::ContentFiles(const Resources& resources, std::optional<std::filesystem::path> published)
    : resources(resources), published(std::move(published)) {
  std::istringstream names(resources.ReadText("pictures.txt").value_or(""));
  for (std::string name; std::getline(names, name);) pictures.insert(name);
}

void ContentFiles::Note(const std::string& place, const std::string& mistake) {
  std::string line = place + ": " + mistake;
  // A mistake in the template is found again in every city, but must be listed only once.
  if (!noted.insert(line).second) return;
  // Added only after the comparison with `noted`. The same template line found with two cities
  // gives equal text, so the second is dropped and the message names the first city.
  if (place.starts_with(CityTemplate) && !filling.empty()) line += " (found with " + filling + ")";
  mistakes.push_back(std::move(line));
}

// Reads a file, and adds `Places` to its objects. Null when the file is no JSON.
JsonTree ContentFiles::Read(const std::filesystem::path& file) {
  // The name is relative to the root, so that Note can recognise the template by it. A file that
  // can't be read becomes empty text, which the parser rejects, so it is noted as well.
  const std::string name = file.lexically_relative(resources.Root()).string(), text = ReadFile(file).value_or("");
  std::istringstream stream(text);
  std::vector<std::string> places;
  std::vector<std::set<std::string>> open;  // for each object that is being read, the names of its members so far
  bool isSound = true;
  std::ptrdiff_t at = 0, line = 1;
  const auto note = [&](int, JsonTree::parse_event_t event, JsonTree& key) {
    if (event == JsonTree::parse_event_t::object_start) open.emplace_back();
    if (event == JsonTree::parse_event_t::object_end) open.pop_back();
    if (event != JsonTree::parse_event_t::key) return true;
    const std::ptrdiff_t end = stream.rdbuf()->pubseekoff(0, std::ios::cur, std::ios::in);
    line += std::count(text.begin() + std::exchange(at, end), text.begin() + end, '\n');
    places.push_back(name + ":" + std::to_string(line));
    if (open.back().insert(key.get<std::string>()).second) return true;
    Note(places.back(), "\"" + key.get<std::string>() + "\" stands there twice");
    return isSound = false;
  };
  try {
    JsonTree json = JsonTree::parse(stream, note);
    auto next = places.cbegin();
    // AddPlaces pairs places and members one by one. After a member was left out they no longer
    // match, so the caller gets null.
    if (!isSound) return {};
    AddPlaces(json, next);
    return json;
  } catch (const JsonTree::exception& error) {
    Note(name, error.what());
    return {};
  }
}

void ContentFiles::CheckConfiguration() {
  const JsonTree cityTemplate = Read(resources.Root() / CityTemplate);
  for (const std::filesystem::path& file : ConfigFiles(resources)) {
    const JsonTree json = Read(file);
    // HasObject has already noted a "city" that is no object. Such a file must not be checked as a
    // plain section too, hence the second condition.
    if (HasObject(json, "city"))
      CheckCity(cityTemplate, json["city"], file.lexically_relative(resources.Root()).string());
    else if (json.is_object() && !json.contains("city"))
      CheckRecord(ConfigDataModel::Class(), json);
  }
  if (mistakes.empty()) CheckNothingIsMissing();
  // Texts have no record class to compare with. Reading them still finds broken JSON and names
  // that stand twice in one object.
  for (const std::string& texts : resources.List("texts"))
    if (const auto file = resources.Find(texts)) Read(*file);
}

void ContentFiles::CheckNothingIsMissing() {
  const std::string folder = "config/game";
  try {
    const auto config = ReadConfigDocument(resources);
    for (const Field* section : ConfigDataModel::Class().JsonFields())
      if (section->isNeeded && NestedRecords(*config, *section).empty())
        Note(folder, "\"" + std::string(section->key) + "\" is missing or empty, and no game can be played without it");
  } catch (const std::exception& error) {
    // The error concerns the combined configuration, so only the folder can be named as its place.
    Note(folder, error.what());
  }
}

// An absent member is no mistake and gives just false. A member of another kind, null included, is
// noted as well.
bool ContentFiles::HasObject(const JsonTree& json, const std::string& member) {
  if (!json.is_object() || !json.contains(member)) return false;
  if (!json[member].is_object()) Note(PlaceOf(json, member), "\"" + member + "\" is no object");
  return json[member].is_object();
}

void ContentFiles::CheckCity(const JsonTree& cityTemplate, const JsonTree& city, const std::string& file) {
  // Read has already noted why there is no template.
  if (!cityTemplate.is_object()) return;
  const std::string uses = cityTemplate.dump();
  // Searches the template's text for "$" and the name. A letter or digit behind it means a longer
  // name: for "fee", "$feeMax" is passed over, but "$fee" before a closing quote counts.
  const auto isUsed = [&](const std::string& name) {
    for (size_t at = 0; (at = uses.find("$" + name, at)) != uses.npos; at++)
      if (!std::isalnum(static_cast<unsigned char>(uses[at + 1 + name.size()]))) return true;
    return false;
  };
  // Without shared values the city is gone through twice, which does no harm because Note drops
  // the repeats.
  for (const JsonTree* values : {&city, HasObject(cityTemplate, "shared") ? &cityTemplate["shared"] : &city})
    for (auto& [name, value] : values->items())
      if (name != Places && !isUsed(name)) Note(PlaceOf(*values, name), "the template of the cities has no \"" + name + "\"");
  for (auto& [name, value] : cityTemplate.items())
    if (name != Places && name != "shared" && name != "city") Note(PlaceOf(cityTemplate, name), "there is no \"" + name + "\"");
  // The template uses such a number in many places, but the mistake is in the city's file, and only there.
  JsonTree rest = city;
  for (auto& [name, value] : rest.items()) {
    if (!value.is_number() || value >= 0) continue;
    Note(PlaceOf(city, name), "\"" + name + "\" is " + value.dump() + ", which is below 0");
    // Changes only the copy. If a fee of -5 stayed in, CheckValue could report it again at each
    // template line that uses it.
    value = 0;
  }
  // Set only while this city fills the template, so that Note can name it. The catch below makes
  // sure that the reset is reached after an exception, and the next city is still checked.
  filling = file;
  try {
    CheckRecord(ConfigDataModel::Class(), MakeCity(cityTemplate, rest));
  } catch (const std::exception& error) {
    Note(file, error.what());
  }
  filling.clear();
}

// A file that is no JSON needs no message here: Read has noted it, and neither branch takes null.
void ContentFiles::Check(const std::string& file, const RecordClass& expected, const std::string& member) {
  const JsonTree json = Read(resources.Root() / file);
  if (member.empty() && json.is_object()) return CheckRecord(expected, json);
  if (json.is_object() && json.contains(member))
    for (const JsonTree& record : json[member]) CheckRecord(expected, record);
}

void ContentFiles::CheckRecord(const RecordClass& expected, const JsonTree& json) {
  // Only a target for trial reads; its values are dropped at the end.
  const std::shared_ptr<Record> record = expected.Create();
  for (auto& [key, value] : json.items()) {
    if (key == Places) continue;
    const std::string place = PlaceOf(json, key);
    const Field* field = FindMember(expected, key);
    if (!field) {
      Note(place, "there is no \"" + key + "\"");
    } else if (field->type) {
      CheckValue(*field, *field->type, value, place);
      // Only scalars are read on trial, where a DataError shows that the value doesn't fit. The
      // members of nested records get their own trial when CheckValue comes back to CheckRecord.
      if (field->type->kind != FieldKind::Scalar) continue;
      try {
        ReadJson(*field->type, field->In(*record), JsonValue(value), JsonForm::Keyed);
      } catch (const DataError& error) {
        Note(place, "\"" + key + "\": " + error.what());
      }
    }
  }
}

// `field` stays the same on the way into lists and maps, so its rules for pictures and signs hold
// for the items too. List items share the place of their list, because only members have lines of
// their own.
void ContentFiles::CheckValue(const Field& field, const FieldType& type, const JsonTree& json, const std::string& place) {
  if (type.kind == FieldKind::Record && json.is_object()) return CheckRecord(static_cast<const RecordType&>(type).Class(), json);
  if (type.kind == FieldKind::List && json.is_array())
    for (const JsonTree& item : json) CheckValue(field, static_cast<const ListType&>(type).element, item, place);
  if (type.kind == FieldKind::Map && json.is_object()) {
    const auto& map = static_cast<const MapType&>(type);
    for (auto& [key, item] : json.items()) {
      if (key == Places) continue;
      // The field's own list of keys counts only if the map's key type sets no rule; when that
      // list is empty, any key is known. Enum keys must be names of the enum. For integer keys
      // "12" and "-12" pass, and "12a" is noted.
      bool isKnown = field.keys.empty() || std::ranges::find(field.keys, key) != field.keys.end();
      if (!map.key.members.empty())
        isKnown = FindEnumName(map.key.members, key);
      else if (map.key.scalar == ScalarKind::Integer)
        isKnown = key.find_first_not_of("-0123456789") == key.npos;
      if (!isKnown) Note(PlaceOf(json, key), "there is no \"" + key + "\"");
      CheckValue(field, map.element, item, PlaceOf(json, key));
    }
  }
  if (json.is_number() && json < 0 && !field.isSigned) Note(place, json.dump() + " is below 0");
  if (!json.is_string()) return;
  const std::string text = json.get<std::string>();
  // Empty text stands for no picture and passes.
  if (field.isPicture && !text.empty() && !HasPicture(text)) Note(place, "there is no picture \"" + text + "\"");
  if (type.kind == FieldKind::Scalar && !static_cast<const ScalarType&>(type).members.empty() &&
      !FindEnumName(static_cast<const ScalarType&>(type).members, text))
    Note(place, "there is no \"" + text + "\"");
}

bool ContentFiles::HasPicture(const std::string& name) const {
  if (!name.starts_with(api::PublishedPictures)) return pictures.contains(name);
  // Without the folder of published pictures nothing can be looked up, so the picture counts as
  // present. Otherwise the name is searched there without its prefix.
  return !published || Resources(*published).Find(name.substr(api::PublishedPictures.size()));
}

}  // namespace ludo
