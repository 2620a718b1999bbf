#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/record/maybe.h"

namespace ludo {

struct Field;
class RecordClass;

// Base of everything that is stored, sent or copied by its description: wire models, match records, database rows. A class lists its fields
// once, in a table beside it. record_json.h, `Database`, `Clone` and the log texts below all work from that table.
// Records are shared (std::shared_ptr) and compared by identity. An example to copy:
//
//   // wheel.h                                    // wheel.cpp, with platform/record/describe.h
//   struct Wheel : Part {                         LUDO_FIELDS(Wheel, Part) {
//     LUDO_RECORD(Wheel)                            return {
//     MaybeText Name;  // texts can be absent           FIELD(Name, "name"),  // member, then its name in JSON
//     int Size = 0;                                     FIELD(Size, "size").Log("Inches"),
//     MaybeList<std::string> Colors;                    FIELD(Colors, "colors"),
//     MaybeText ColorsJson;                             FIELD(ColorsJson),  // no other name: "ColorsJson"
//     RecordList<Spoke> Spokes;                         FIELD(Spokes, "spokes").SortedBy("Order"),
//     std::shared_ptr<Tyre> Cover;  // can be null      FIELD(Cover, "tyre"),
//     bool IsBig() const { return Size > 20; }          COMPUTED(IsBig, "isBig"),  // written, never read
//   };                                              };
//                                                 }
//   auto wheel = ReadRecord<Wheel>(text);
//   std::string text = WriteJson(*wheel);
//
// describe.h tells what else a field can say. Two rules concern names. A text member `XJson` beside a list, map or record `X` holds the
// JSON text of `X` in the database. A member with the name or the JSON name of a member of the base class replaces that one.
struct Record {
  virtual ~Record() = default;
  static const RecordClass& Class();
  virtual const RecordClass& GetClass() const { return Class(); }
  // Whether this record is shared when a record that points at it is copied. Otherwise the copy gets its own copy of this record.
  virtual bool IsSharedByCopies() const { return false; }
};

// `GetClass` is defined in the .cpp file with the fields. So the compiler puts the virtual table of the class there, and not into every
// file that uses the class.
#define LUDO_RECORD(Name)                     \
  using Self = Name;                          \
  static const ::ludo::RecordClass& Class();  \
  static std::vector<::ludo::Field> Fields(); \
  const ::ludo::RecordClass& GetClass() const override;

template <class T>
using RecordList = MaybeList<std::shared_ptr<T>>;

// The description of one record class at run time. Descriptions are made at first use and live as long as the program.
class RecordClass {
 public:
  using Getter = const RecordClass& (*)();
  using Factory = std::shared_ptr<Record> (*)();
  RecordClass(std::string_view name, const RecordClass* base, Factory factory, std::vector<Field> ownFields);
  ~RecordClass();
  RecordClass(const RecordClass&) = delete;

  // The class of this name without namespace; null when there is none.
  static const RecordClass* FindByName(std::string_view name);
  // All classes of the program, by name.
  static std::vector<const RecordClass*> All();
  std::string_view Name() const { return name; }
  const RecordClass* Base() const { return base; }
  // Whether this class is `other` or derived from it.
  bool IsA(const RecordClass& other) const;
  // Makes a new record with the constructor that has no arguments. Throws when the class is abstract.
  std::shared_ptr<Record> Create() const;

  // All fields, those of the base first.
  const std::vector<Field>& Fields() const { return fields; }
  // `JsonFields` are the fields that the JSON of this class has, `Columns` those that its table in the database has.
  const std::vector<const Field*>& JsonFields() const { return jsonFields; }
  const std::vector<const Field*>& Columns() const { return columns; }
  // The field that keeps the JSON members for which there is no other field; null when such members are ignored.
  const Field* UnknownMembers() const { return unknownMembers; }
  // The field of this name; null when there is none. If a derived class has replaced a field of its base, this is the one of the derived
  // class.
  const Field* FindField(std::string_view name) const;

  struct Registration {
    Registration(std::string_view name, Getter getter);
  };

 private:
  std::string_view name;
  const RecordClass* base;
  Factory factory;
  std::vector<Field> fields;
  std::vector<const Field*> jsonFields, columns;
  const Field* unknownMembers = nullptr;
};

// `record` as a T, or null when it is of another class.
template <class T>
std::shared_ptr<T> RecordCast(std::shared_ptr<Record> record) {
  return std::dynamic_pointer_cast<T>(std::move(record));
}

// The records that a field of `record` holds: a single one, or all of a list. Absent ones are left out.
std::vector<std::shared_ptr<Record>> NestedRecords(const Record& record, const Field& field);
// Makes a field hold these records, which must be of its class. A list takes all of them, a field for a single record the first one, or
// null when there is none.
void SetNestedRecords(Record& record, const Field& field, const std::vector<std::shared_ptr<Record>>& nested);

// A new record of the same class with copies of all described fields, nested records included. Members without a field have the values of a
// new record.
std::shared_ptr<Record> CloneRecord(const Record& record);
template <class T>
std::shared_ptr<T> Clone(const T& record) {
  return std::static_pointer_cast<T>(CloneRecord(record));
}

// Texts for log lines: "(PositionId=5,TileType=0)" and "DiceResult { Value = 6, Type = Golden }".
std::string LogText(const Record& record);
std::string ValueText(const Record& record);

// In the database, the lists and maps of a record are JSON texts: the member `ColorsJson` holds the text of `Colors`. `FillJsonTexts` makes
// these texts before a record is written. `ReadJsonTexts` fills the lists and maps from them after a record was read.
void FillJsonTexts(Record& record);
void ReadJsonTexts(Record& record);

}  // namespace ludo
