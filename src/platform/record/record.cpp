/*
 * Builds the description of each record class from its table of fields and offers the operations
 * that work on any record through it: clone, log, and reach nested records. Registrations only
 * store a getter under the class name; a description is built when its getter is first called,
 * after that of its base class, whose fields it takes over. For the database, `FillJsonTexts`
 * turns nested members into their text members, and `ReadJsonTexts` turns them back.
 */
#include "platform/record/record.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "platform/base/log.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// All record classes by name. Filled before `main`, when the tables of fields register themselves, and only read afterwards.
std::map<std::string_view, RecordClass::Getter>& Registry() {
  // A static inside the function exists as soon as the first registration needs it, whatever order
  // the files are initialized in.
  static std::map<std::string_view, RecordClass::Getter> registry;
  return registry;
}

std::string ScalarLogText(const ScalarType& type, const void* value, bool enumsByName) {
  Scalar scalar = type.Get(value);
  if (scalar.IsFlag()) return scalar.AsFlag() ? "True" : "False";
  if (enumsByName && !type.members.empty()) return EnumNumberName(type.members, scalar.AsInteger());
  // The Scalar holds a wider number. Turned back to float, 0.1f can be written as 0.1 and not as
  // 0.10000000149011612.
  if (type.scalar == ScalarKind::Float) return NumberText(static_cast<float>(scalar.AsNumber()));
  return scalar.AsText().value_or("");
}

std::string AnyLogText(const FieldType& type, const void* value, std::string (*recordText)(const Record&)) {
  // `recordText` also chooses the style of enums: names in ValueText, numbers in LogText. It is
  // passed down, so nested records look like the outer one.
  if (type.kind == FieldKind::Scalar) return ScalarLogText(static_cast<const ScalarType&>(type), value, recordText == ValueText);
  if (type.kind == FieldKind::Json) return static_cast<const JsonValue*>(value)->Text();
  if (type.kind == FieldKind::Record) {
    auto record = static_cast<const RecordType&>(type).Get(value);
    return record ? recordText(*record) : "";
  }
  // Maps have no log text: the field's name is written with nothing after the equals sign.
  if (type.kind != FieldKind::List) return "";
  auto& list = static_cast<const ListType&>(type);
  std::string text = "[";
  for (size_t i = 0; i < list.Size(value); i++) text += (i ? ", " : "") + AnyLogText(list.element, list.At(value, i), recordText);
  return text + "]";
}

std::string JoinFields(const Record& record, const char* between, const char* equals, std::string (*recordText)(const Record&)) {
  std::string text;
  for (const Field& field : record.GetClass().Fields()) {
    // Computed fields have no type and are left out, like those marked NotInLog.
    if (!field.logName || !field.type) continue;
    if (!text.empty()) text += between;
    text += field.logName + std::string(equals) + AnyLogText(*field.type, field.In(record), recordText);
  }
  return text;
}

}  // namespace

const RecordClass& Record::Class() {
  static const RecordClass description("Record", nullptr, FactoryOf<Record>(), {});
  return description;
}

RecordClass::Registration::Registration(std::string_view name, Getter getter) {
  // The registry keeps only a view of the name, so the characters must live as long as the
  // program; the macro passes a literal. A duplicate name throws during static initialization,
  // which ends the program before `main`.
  if (!Registry().emplace(name, getter).second) throw std::logic_error("Two records are named " + std::string(name));
}

RecordClass::RecordClass(std::string_view name, const RecordClass* base, Factory factory, std::vector<Field> ownFields)
    : name(name), base(base), factory(factory) {
  if (base) fields = base->fields;
  // The base's fields come first and keep their indexes. `fields` must not grow after this line,
  // because the lists below hold pointers into it.
  fields.insert(fields.end(), ownFields.begin(), ownFields.end());

  // Takes over the base's list except for fields that this class declares again. The same member
  // name replaces a field in both lists, the same key only in the JSON. If the base has Id and
  // Name and this class declares Name again, the list gets Id here and the new Name in the loop
  // below. The subtraction finds the field's index in the base, which is also its index here.
  auto inherit = [&](std::vector<const Field*>& list, const std::vector<const Field*>& inherited, bool byKey) {
    for (const Field* field : inherited) {
      bool isReplaced = std::ranges::any_of(ownFields, [&](const Field& own) {
        return std::string_view(own.name) == field->name || (byKey && own.key && std::string_view(own.key) == field->key);
      });
      if (!isReplaced) list.push_back(&fields[static_cast<size_t>(field - base->fields.data())]);
    }
  };
  if (base) {
    inherit(jsonFields, base->jsonFields, true);
    inherit(columns, base->columns, false);
  }
  for (size_t i = fields.size() - ownFields.size(); i < fields.size(); i++) {
    const Field& field = fields[i];
    if (field.key) jsonFields.push_back(&field);
    // `isColumn` is tested first because computed fields have no type; it is false for them.
    if (field.isColumn && field.type->kind == FieldKind::Scalar) columns.push_back(&field);
  }
  for (Field& field : fields) {
    if (field.takesUnknown) unknownMembers = &field;
    // Pairs a member such as Items with a text member ItemsJson, if there is one. This is done
    // anew for inherited fields: their copied pointers refer to the base's table, and this class
    // may add the text member.
    if (field.type && field.type->kind != FieldKind::Scalar) field.jsonText = FindField(std::string(field.name) + "Json");
  }
}

RecordClass::~RecordClass() = default;

const RecordClass* RecordClass::FindByName(std::string_view name) {
  auto found = Registry().find(name);
  return found == Registry().end() ? nullptr : &found->second();
}

std::vector<const RecordClass*> RecordClass::All() {
  std::vector<const RecordClass*> classes;
  for (auto& [name, getter] : Registry()) classes.push_back(&getter());
  return classes;
}

bool RecordClass::IsA(const RecordClass& other) const {
  // Comparing addresses is enough, as each class has a single description. A class also counts as
  // its own kind.
  for (const RecordClass* it = this; it; it = it->base)
    if (it == &other) return true;
  return false;
}

std::shared_ptr<Record> RecordClass::Create() const {
  // FactoryOf gives abstract classes no factory.
  if (!factory) throw InvalidOperationError(std::string(name) + " is abstract");
  return factory();
}

const Field* RecordClass::FindField(std::string_view name) const {
  // Searches from the back, so that a field declared again in a derived class is found before the
  // base's field of that name.
  auto found = std::find_if(fields.rbegin(), fields.rend(), [&](const Field& field) { return field.name == name; });
  return found == fields.rend() ? nullptr : &*found;
}

// Null pointers are skipped, so the result can be shorter than the list. Computed fields, maps and
// lists of other things give no records.
std::vector<std::shared_ptr<Record>> NestedRecords(const Record& record, const Field& field) {
  std::vector<std::shared_ptr<Record>> nested;
  if (!field.type) return nested;
  auto add = [&](const FieldType& type, const void* value) {
    if (auto found = static_cast<const RecordType&>(type).Get(value)) nested.push_back(std::move(found));
  };
  const void* value = field.In(record);
  if (field.type->kind == FieldKind::Record) add(*field.type, value);
  if (field.type->kind == FieldKind::List) {
    auto& list = static_cast<const ListType&>(*field.type);
    if (list.element.kind == FieldKind::Record)
      for (size_t i = 0; i < list.Size(value); i++) add(list.element, list.At(value, i));
  }
  return nested;
}

// The field must hold a record or a list of records. A single record takes the first item, or null
// if there is none. A list becomes present even without items, so an absent one comes back empty.
void SetNestedRecords(Record& record, const Field& field, const std::vector<std::shared_ptr<Record>>& nested) {
  void* value = field.In(record);
  if (field.type->kind == FieldKind::Record) {
    static_cast<const RecordType&>(*field.type).Set(value, nested.empty() ? nullptr : nested[0]);
    return;
  }
  auto& list = static_cast<const ListType&>(*field.type);
  list.Reset(value, true);
  for (auto& one : nested) static_cast<const RecordType&>(list.element).Set(list.Append(value), one);
}

// Creates the same class as the original, not just the declared one, and copies each member that
// has a field, including those left out of JSON and the database. Members without a field keep
// their default. Nested records come back here through `RecordType::Copy`.
std::shared_ptr<Record> CloneRecord(const Record& record) {
  auto copy = record.GetClass().Create();
  for (const Field& field : record.GetClass().Fields())
    if (field.type) field.type->Copy(field.In(*copy), field.In(record));
  return copy;
}

// Compact form, such as (Id=3,Name=Box).
std::string LogText(const Record& record) { return "(" + JoinFields(record, ",", "=", LogText) + ")"; }

// Form with the class name, such as Item { Id = 3, Name = Box }, or Item { } without fields to
// show.
std::string ValueText(const Record& record) {
  std::string fields = JoinFields(record, ", ", " = ", ValueText);
  return std::string(record.GetClass().Name()) + (fields.empty() ? " { }" : " { " + fields + " }");
}

// Has to run before the columns are stored, since the database keeps these members only as their
// texts. It overwrites what the text members held.
void FillJsonTexts(Record& record) {
  for (const Field& field : record.GetClass().Fields()) {
    if (!field.jsonText) continue;
    auto& text = static_cast<const ScalarType&>(*field.jsonText->type);
    text.Set(field.jsonText->In(record), WriteJson(*field.type, field.In(record), JsonForm::Keyed));
  }
}

void ReadJsonTexts(Record& record) {
  const Field* unknown = record.GetClass().UnknownMembers();
  const auto read = [&](const Field& field) {
    std::string text = static_cast<const ScalarType&>(*field.jsonText->type).Get(field.jsonText->In(record)).AsText().value_or("");
    // Without a text, the member keeps the value it has.
    if (text.empty()) return;
    try {
      // This text is read as JSON of the record itself and not of the map, so that members which
      // have a field by now reach that field.
      if (&field == unknown)
        ReadJson(record, text);
      else
        ReadJson(*field.type, field.In(record), text, JsonForm::Keyed);
    } catch (const DataError& error) {
      // Goes on with the other fields. Otherwise one damaged text would make the whole stored player or configuration unreadable.
      Log::Warning(std::string(record.GetClass().Name()) + "." + field.jsonText->name + " can't be read: " + error.what());
    }
  };
  for (const Field& field : record.GetClass().Fields())
    if (field.jsonText && &field != unknown) read(field);
  // Read last: the members that an older version of the app didn't know, and kept in one text. This version may have columns for some of
  // them. The older version didn't write these columns, so the values in the text are newer.
  if (unknown && unknown->jsonText) read(*unknown);
}

}  // namespace ludo
