/*
 * Turns described values into JSON text and back by walking their field types at run time. The
 * functions at the end make one `Writer` or `Reader` per call, and its form decides which names
 * and type marks are used in all nested values. `Writer` appends to a single string, whose last
 * character tells whether a comma is due. `Reader` walks a parsed tree and fills values in place,
 * so a DataError can leave an existing record with some of its fields already changed.
 */
#include "platform/record/record_json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/base/base64.h"
#include "platform/base/log.h"
#include "platform/record/describe.h"

namespace ludo {
namespace {

// How typed JSON marks classes and lists. These marks can't change, because other devices and stored matches use them too.
constexpr std::string_view ownLibrary = ", Main", listMark = "[]";

// The type mark of a list. A list of `Wheel` records gives "Wheel[], Main", a list of doubles
// "System.Double[], mscorlib". The reader compares marks with the result of this same method, so a
// change here affects both directions.
std::string ListTypeName(const FieldType& element) {
  if (element.kind == FieldKind::Record)
    return std::string(static_cast<const RecordType&>(element).Class().Name()).append(listMark).append(ownLibrary);
  if (element.kind != FieldKind::Scalar) return std::string("Object").append(listMark).append(ownLibrary);
  auto& scalar = static_cast<const ScalarType&>(element);
  // The width of an integer follows from its maximum: an element type that allows up to 4294967295
  // is already named "Int64".
  const char* name = scalar.scalar == ScalarKind::Integer  ? scalar.maximum > INT32_MAX ? "Int64" : "Int32"
                     : scalar.scalar == ScalarKind::Float  ? "Single"
                     : scalar.scalar == ScalarKind::Double ? "Double"
                                                           : "String";
  return std::string("System.") + name + "[], mscorlib";
}

class Writer {
 public:
  explicit Writer(JsonForm form) : form(form) {}

  void Write(const FieldType& type, const void* value) {
    switch (type.kind) {
      case FieldKind::Scalar:
        return WriteScalar(static_cast<const ScalarType&>(type), value);
      case FieldKind::Json:
        // The text goes in as it is, without quotes or escapes, because it is JSON already.
        out += static_cast<const JsonValue*>(value)->Text();
        return;
      case FieldKind::List:
        return WriteList(static_cast<const ListType&>(type), value);
      case FieldKind::Map:
        return WriteMap(static_cast<const MapType&>(type), value);
      case FieldKind::Record:
        if (auto record = static_cast<const RecordType&>(type).Get(value))
          WriteRecord(*record);
        else
          out += "null";
        return;
      case FieldKind::Other:
        throw InvalidOperationError("A value of this type has no JSON form");
    }
  }

  void WriteRecord(const Record& record) {
    Open('{');
    // Names the class of the record itself, not the one that the field was declared with. From
    // this the reader can make the right derived class again.
    if (form == JsonForm::Typed) WriteMember("$type", std::string(record.GetClass().Name()).append(ownLibrary));
    if (form == JsonForm::FieldNames) {
      // `Fields` also has the fields that aren't part of the JSON, which have no key, and the
      // computed ones, which have no type. Both are skipped here.
      for (const Field& field : record.GetClass().Fields())
        if (field.key && field.type) WriteField(record, field, field.name);
    } else {
      for (const Field* field : record.GetClass().JsonFields()) WriteField(record, *field, field->key);
      // Members that the reader has collected as unknown go back into the same object, beside the
      // known ones. Like the reader, this does so in keyed JSON only.
      if (const Field* unknown = record.GetClass().UnknownMembers(); unknown && form == JsonForm::Keyed)
        WriteEntries(static_cast<const MapType&>(*unknown->type), unknown->In(record));
    }
    Close('}');
  }

  std::string out;

 private:
  void WriteField(const Record& record, const Field& field, const char* key) {
    Key(key);
    // A field without a type is computed: its value comes from a call on the record and not from
    // memory inside it.
    if (field.type)
      Write(*field.type, field.In(record));
    else
      WriteAny(field.computed(record), false);
  }

  void WriteList(const ListType& type, const void* list) {
    if (type.IsAbsent(list)) return void(out += "null");
    // Bytes become one Base64 text in all forms, so typed JSON has no "$values" object around
    // them. An empty list has no first element to point at, hence the null pointer.
    if (type.isBytes) {
      size_t size = type.Size(list);
      return WriteText(EncodeBase64({size ? static_cast<const uint8_t*>(type.At(list, 0)) : nullptr, size}));
    }
    // Typed JSON wraps the array to have a place for its type: {"$type":"System.Int32[],
    // mscorlib","$values":[1,2]}.
    if (form == JsonForm::Typed) {
      Open('{');
      WriteMember("$type", ListTypeName(type.element));
      Key("$values");
    }
    Open('[');
    for (size_t i = 0; i < type.Size(list); i++) {
      Next();
      Write(type.element, type.At(list, i));
    }
    Close(']');
    if (form == JsonForm::Typed) Close('}');
  }

  void WriteMap(const MapType& type, const void* map) {
    if (type.IsAbsent(map)) return void(out += "null");
    Open('{');
    if (form == JsonForm::Typed) WriteMember("$type", std::string("Table").append(ownLibrary));
    WriteEntries(type, map);
    Close('}');
  }

  // Writes no brackets, because `WriteRecord` uses this to add entries to an object that is
  // already open.
  void WriteEntries(const MapType& type, const void* map) {
    for (size_t i = 0; i < type.Size(map); i++) {
      auto [key, value] = type.At(map, i);
      // Keys of an enum type are written as the names of its members, which `ReadKey` turns back
      // into numbers.
      Key(type.key.members.empty() ? key.AsText().value_or("") : EnumNumberName(type.key.members, key.AsInteger()));
      Write(type.element, value);
    }
  }

  void WriteScalar(const ScalarType& type, const void* value) { WriteAny(type.Get(value), type.scalar == ScalarKind::Float); }

  void WriteAny(const Scalar& value, bool isSingle) {
    if (value.IsNone()) {
      out += "null";
    } else if (value.IsFlag()) {
      out += value.AsFlag() ? "true" : "false";
    } else if (value.IsText()) {
      WriteText(*value.AsText());
    } else if (value.IsInteger()) {
      out += std::to_string(value.AsInteger());
    } else if (double number = value.AsNumber(); std::isfinite(number)) {
      // A single is narrowed again before it becomes text. As a double, 0.1F would be
      // 0.10000000149011612.
      std::string text = isSingle ? NumberText(static_cast<float>(number)) : NumberText(number);
      // Writes the fraction 5 as "5.0", so that tables of mixed values read it back as a fraction and not as a whole number.
      out += text.find_first_of(".e") == text.npos ? text + ".0" : text;
    } else {
      // JSON can't express infinity or NaN. When such a null is read back, a number field keeps
      // the value it had.
      out += "null";
    }
  }

  // Plain ASCII is copied directly. Other texts go through the JSON library, which adds the
  // escapes and replaces invalid UTF-8 instead of throwing.
  void WriteText(std::string_view text) {
    if (NeedsEscapes(text)) return void(out += JsonTree(text).dump(-1, ' ', false, JsonTree::error_handler_t::replace));
    out += '"';
    out += text;
    out += '"';
  }
  static bool NeedsEscapes(std::string_view text) {
    // Bytes from 0x80 up are caught whether char is signed or not: they are either negative, and
    // so below the space, or above '~'.
    for (const char c : text)
      if (c < ' ' || c > '~' || c == '"' || c == '\\') return true;
    return false;
  }
  void WriteMember(std::string_view key, std::string_view text) {
    Key(key);
    WriteText(text);
  }
  void Key(std::string_view key) {
    Next();
    WriteText(key);
    out += ':';
  }
  // Puts a comma before every member or element except the first after a bracket. It needs an open
  // bracket in `out`, because it looks at the last character. A text that ends in '{' doesn't
  // confuse it, since the closing quote comes after.
  void Next() {
    if (out.back() != '{' && out.back() != '[') out += ',';
  }
  void Open(char bracket) { out += bracket; }
  void Close(char bracket) { out += bracket; }

  JsonForm form;
};

class Reader {
 public:
  explicit Reader(JsonForm form) : form(form) {}

  void Read(const FieldType& type, void* value, const JsonTree& json) {
    switch (type.kind) {
      case FieldKind::Scalar:
        ReadScalar(static_cast<const ScalarType&>(type), value, json);
        break;
      case FieldKind::Json:
        *static_cast<JsonValue*>(value) = JsonValue(json);
        break;
      case FieldKind::List:
        ReadList(static_cast<const ListType&>(type), value, json);
        break;
      case FieldKind::Map:
        ReadMap(static_cast<const MapType&>(type), value, json);
        break;
      case FieldKind::Record:
        ReadRecordPointer(static_cast<const RecordType&>(type), value, json);
        break;
      case FieldKind::Other:
        throw InvalidOperationError("A value of this type has no JSON form");
    }
  }

  void ReadFields(Record& record, const JsonTree& json) {
    const RecordClass& recordClass = record.GetClass();
    auto& fields = recordClass.JsonFields();
    size_t next = 0;  // where the next search begins, because members mostly come in the order of the fields
    for (auto& [key, member] : json.items()) {
      const Field* field = nullptr;
      if (form == JsonForm::FieldNames) {
        field = recordClass.FindField(key);
        if (field && !field->key) field = nullptr;
      }
      // Starts behind the last match and goes round the fields at most once. With three fields and
      // `next` at 1, an unknown member moves it to 4, which is field 1 again, so the next search
      // starts at the same place.
      for (size_t i = 0; i < fields.size() && !field && form != JsonForm::FieldNames; i++, next++)
        if (const Field* candidate = fields[next % fields.size()]; candidate->key == key) field = candidate;
      if (!field && form == JsonForm::Keyed)
        if (const Field* unknown = recordClass.UnknownMembers()) {
          auto& map = static_cast<const MapType&>(*unknown->type);
          // The limit is checked before the insertion, so the map doesn't grow beyond `longest`
          // through unknown members.
          if (map.Size(unknown->In(record)) >= unknown->longest) Fail("fewer members", key);
          Read(map.element, map.Insert(unknown->In(record), Scalar(key)), member);
        }
      // Ends the work on unknown members, including those just stored in the map, and skips
      // computed fields, which have no place to read into.
      if (!field || !field->type) continue;
      if (ItemsIn(member) > field->longest) throw DataError(std::string(recordClass.Name()) + "." + field->name + ": too long a list");
      try {
        Read(*field->type, field->In(record), member);
      } catch (const DataError& error) {
        // Each level puts its own class and field in front, so the message shows the path:
        // "Wheel.Spokes: Spoke.Order: expected a number, found true".
        throw DataError(std::string(recordClass.Name()) + "." + field->name + ": " + error.what());
      }
    }
  }

 private:
  [[noreturn]] static void Fail(const char* expected, const JsonTree& json) {
    std::string found = json.dump(-1, ' ', false, JsonTree::error_handler_t::replace);
    if (found.size() > 40) found = found.substr(0, 40) + "...";
    throw DataError(std::string("expected ") + expected + ", found " + found);
  }

  void ReadRecordPointer(const RecordType& type, void* value, const JsonTree& json) {
    if (json.is_null()) return type.Set(value, nullptr);
    if (!json.is_object()) Fail("an object", json);
    // Always makes a new record instead of filling the one that is there, so members missing in
    // the JSON get the values of a new record. The pointer is set last: if a member fails, it
    // still holds the earlier record.
    auto record = (form == JsonForm::Typed ? ClassOf(json, type.Class()) : type.Class()).Create();
    ReadFields(*record, json);
    type.Set(value, std::move(record));
  }

  // The number of items in a list, or of bytes in a text. It is checked before any record is made, because an empty record takes two bytes
  // in the JSON, but hundreds in memory.
  size_t ItemsIn(const JsonTree& json) const {
    // Looks inside the typed wrapper. Otherwise a list of any length would count as two, for
    // "$type" and "$values".
    const auto values = form == JsonForm::Typed && json.is_object() ? json.find("$values") : json.end();
    const JsonTree& items = values == json.end() ? json : *values;
    if (items.is_string()) return items.get_ref<const std::string&>().size();
    return items.is_structured() ? items.size() : 0;
  }

  // The class that typed JSON names. Throws when that is not a record class of the expected kind.
  const RecordClass& ClassOf(const JsonTree& json, const RecordClass& expected) {
    auto found = json.find("$type");
    return found == json.end() ? expected : ClassNamed(*found, ownLibrary, expected);
  }
  const RecordClass& ClassNamed(const JsonTree& name, std::string_view ending, const RecordClass& expected) {
    if (!name.is_string()) Fail("the name of a type", name);
    std::string_view text = name.get_ref<const std::string&>();
    // Cuts the ending off before the lookup: "Wheel[], Main" without "[], Main" is "Wheel".
    const RecordClass* found = text.ends_with(ending) ? RecordClass::FindByName(text.substr(0, text.size() - ending.size())) : nullptr;
    // The `IsA` test keeps a record of an unrelated class from being stored behind a pointer to
    // the expected one.
    if (!found || !found->IsA(expected)) Fail(("a " + std::string(expected.Name())).c_str(), name);
    return *found;
  }

  const JsonTree& ListValues(const ListType& type, const JsonTree& json) {
    // A bare array is accepted in typed JSON too; only an object has to show its type.
    if (form != JsonForm::Typed || !json.is_object()) return json;
    auto name = json.find("$type"), values = json.find("$values");
    if (name == json.end() || values == json.end()) Fail("a list with its type", json);
    // For records, the list may name a class derived from the expected one, and the result is
    // dropped because each element names its own class. Lists of other elements must have exactly
    // the expected name.
    if (type.element.kind == FieldKind::Record)
      ClassNamed(*name, std::string(listMark).append(ownLibrary), static_cast<const RecordType&>(type.element).Class());
    else if (*name != ListTypeName(type.element))
      Fail(ListTypeName(type.element).c_str(), *name);
    return *values;
  }

  void ReadList(const ListType& type, void* list, const JsonTree& json) {
    if (json.is_null()) return type.Reset(list, false);
    type.Reset(list, true);
    // A list of bytes can also come as an array of numbers, which then takes the general path
    // below.
    if (type.isBytes && json.is_string()) {
      auto bytes = DecodeBase64(json.get_ref<const std::string&>());
      if (!bytes) Fail("bytes as Base64", json);
      for (uint8_t byte : *bytes) *static_cast<uint8_t*>(type.Append(list)) = byte;
      return;
    }
    const JsonTree& values = ListValues(type, json);
    if (!values.is_array()) Fail("a list", json);
    for (const JsonTree& item : values) Read(type.element, type.Append(list), item);
  }

  void ReadMap(const MapType& type, void* map, const JsonTree& json) {
    if (json.is_null()) return type.Reset(map, false);
    if (!json.is_object()) Fail("an object", json);
    type.Reset(map, true);
    for (auto& [key, item] : json.items()) {
      if (form == JsonForm::Typed && key == "$type") continue;
      // The name is tested before `Insert`, so an unknown one leaves no entry behind.
      if (!IsUnknownName(type.key, key)) Read(type.element, type.Insert(map, ReadKey(type.key, key)), item);
    }
  }

  // In keyed JSON, an unknown name can be a member that a newer version has added to the enum. In typed JSON it is an error, because all
  // devices in a match have the same enums.
  bool IsUnknownName(const ScalarType& type, const JsonTree& json) const {
    if (form != JsonForm::Keyed || type.members.empty() || !json.is_string()) return false;
    const std::string& name = json.get_ref<const std::string&>();
    // Numbers in a text are left to `ReadInteger`, which checks their range. Even "1-2" passes
    // here, and then fails there as a number.
    const bool isNumber = !name.empty() && name.find_first_not_of("-0123456789") == name.npos;
    if (isNumber || FindEnumName(type.members, name)) return false;
    Log::Warning("Left out, because this version doesn't know it: " + name.substr(0, 40));
    return true;
  }

  static Scalar ReadKey(const ScalarType& type, const std::string& key) {
    // The key becomes a JSON text, so `ReadInteger` accepts both the name of an enum member and
    // digits: "7" gives 7.
    return type.scalar == ScalarKind::Integer ? Scalar(ReadInteger(type, key)) : Scalar(key);
  }

  void ReadScalar(const ScalarType& type, void* value, const JsonTree& json) const {
    if (json.is_null()) {
      if (type.scalar == ScalarKind::Text || type.scalar == ScalarKind::Any) type.Set(value, nullptr);
      return;  // numbers and flags keep the value that they have
    }
    switch (type.scalar) {
      case ScalarKind::Flag:
        return type.Set(value, ReadFlag(json));
      case ScalarKind::Integer:
        // The field keeps its value when the name is unknown.
        if (IsUnknownName(type, json)) return;
        return type.Set(value, ReadInteger(type, json));
      case ScalarKind::Float:
      case ScalarKind::Double:
        return type.Set(value, ReadNumber(json));
      case ScalarKind::Text:
        // A number is accepted where a text is expected, but true and false are not.
        if (!json.is_string() && !json.is_number()) Fail("a text", json);
        break;
      case ScalarKind::Any:
        if (json.is_structured()) Fail("a plain value", json);
        break;
    }
    type.Set(value, ToScalar(json));
  }

  static bool ReadFlag(const JsonTree& json) {
    if (json.is_boolean()) return json.get<bool>();
    // Accepts 0 and 1 as numbers and the words as texts. Anything else, such as 2 or the text "1",
    // is an error.
    if (json == 0 || json == "false") return false;
    if (json == 1 || json == "true") return true;
    Fail("true or false", json);
  }

  static double ReadNumber(const JsonTree& json) {
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) {
      const std::string& text = json.get_ref<const std::string&>();
      double number = 0;
      auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
      // The whole text must be used up: "12px" stops after 12 and is refused, as is an empty text.
      if (error == std::errc() && end == text.data() + text.size()) return number;
    }
    Fail("a number", json);
  }

  static int64_t ReadInteger(const ScalarType& type, const JsonTree& json) {
    if (json.is_string())
      if (const EnumMember* member = FindEnumName(type.members, json.get_ref<const std::string&>())) return member->number;
    // Whole numbers are taken directly, because a double isn't exact for all of them beyond 2^53.
    // An unsigned value above INT64_MAX would turn negative, so it goes the way of the fractions
    // and fails at the limit there.
    bool isWhole = json.is_number_integer() && !(json.is_number_unsigned() && json.get<uint64_t>() > INT64_MAX);
    double number = isWhole ? 0 : ReadNumber(json);
    // Lets 5.0 and the text "5" through as 5, but not 5.5. The limit lies just below 2^53, which
    // also keeps the conversion to an integer within range.
    if (!isWhole && (std::trunc(number) != number || std::abs(number) > 9e15)) Fail("a whole number", json);
    int64_t whole = isWhole ? json.get<int64_t>() : static_cast<int64_t>(number);
    if (whole < type.minimum || whole > type.maximum) Fail("a smaller number", json);
    return whole;
  }

  JsonForm form;
};

}  // namespace

std::string WriteJson(const FieldType& type, const void* value, JsonForm form) {
  Writer writer(form);
  writer.Write(type, value);
  // `out` is a member and not a local variable, so without the move the text would be copied.
  return std::move(writer.out);
}

std::string WriteJson(const Record& record, JsonForm form) {
  Writer writer(form);
  writer.WriteRecord(record);
  return std::move(writer.out);
}

void ReadJson(const FieldType& type, void* value, const JsonValue& json, JsonForm form) { Reader(form).Read(type, value, json.Json()); }

void ReadJson(Record& record, std::string_view text) { Reader(JsonForm::Keyed).ReadFields(record, JsonValue::Parse(text).Json()); }

void ReadJson(const FieldType& type, void* value, std::string_view text, JsonForm form) {
  // The whole text is parsed before anything is written to `value`.
  ReadJson(type, value, JsonValue::Parse(text), form);
}

}  // namespace ludo
