#pragma once

#include "platform/record/field_type.h"

namespace ludo {

// How records look as JSON. Everything is written, absent values as null, without white space.
//   Keyed       members under their JSON names: what the backend, the scripts and most room properties use
//   Typed       like Keyed, but every object and list also names its type, so that a list of a base class keeps the classes of its elements
//   FieldNames  members under the names of the fields, without computed ones: announcements and chat messages
enum class JsonForm { Keyed, Typed, FieldNames };

std::string WriteJson(const FieldType& type, const void* value, JsonForm form);
std::string WriteJson(const Record& record, JsonForm form);
// Reads JSON into `value`. Members that the JSON lacks keep their value. Members without a field are ignored, and in keyed JSON also
// unknown names of enum members. Throws a DataError when a value doesn't fit its field.
void ReadJson(const FieldType& type, void* value, std::string_view text, JsonForm form);
void ReadJson(const FieldType& type, void* value, const JsonValue& json, JsonForm form);
// Reads the text of a keyed JSON object into an existing record.
void ReadJson(Record& record, std::string_view text);

// The JSON text of a record, or of a list or map of records or plain values.
template <class T>
std::string WriteJson(const T& value, JsonForm form = JsonForm::Keyed) {
  if constexpr (std::is_base_of_v<Record, T>)
    return WriteJson(static_cast<const Record&>(value), form);
  else
    return WriteJson(TypeOf<T>(), &value, form);
}

// Reads a list, a map or a plain value: ReadJson<MaybeList<std::shared_ptr<AStep>>>(text, JsonForm::Typed). `json` is a text or a
// JsonValue.
template <class T, class Json>
T ReadJson(const Json& json, JsonForm form = JsonForm::Keyed) {
  T value{};
  ReadJson(TypeOf<T>(), &value, json, form);
  return value;
}

// Reads one record; null when the JSON is null.
template <class T, class Json>
std::shared_ptr<T> ReadRecord(const Json& json, JsonForm form = JsonForm::Keyed) {
  return ReadJson<std::shared_ptr<T>>(json, form);
}

}  // namespace ludo
