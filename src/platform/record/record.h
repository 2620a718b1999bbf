#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/record/maybe.h"

namespace ludo {

struct Field;
class RecordClass;

// Base of everything that is stored, sent or copied by its description: wire models, match records, database rows. A class lists
// its fields once, in a table beside it, and record_json.h, Database, Clone and the log texts below all work from that table.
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
// describe.h tells what else a field can say. Two rules follow from the table: a text member `XJson` beside a list, map or record `X`
// holds its JSON text in the database, and a member that has the name or the JSON name of one of the base takes its place there.
struct Record {
  virtual ~Record() = default;
  static const RecordClass& Class();
  virtual const RecordClass& GetClass() const { return Class(); }
  // Whether copies of other records go on referring to this very record, instead of to a copy of it.
  virtual bool IsSharedByCopies() const { return false; }
};

// GetClass is defined with the fields, so that the compiler puts the class's virtual table there and not into every user.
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
  // A new record as its constructor without arguments leaves it. Abstract classes have none and throw.
  std::shared_ptr<Record> Create() const;

  // All fields, those of the base first.
  const std::vector<Field>& Fields() const { return fields; }
  // The members of its JSON objects and the columns of its table.
  const std::vector<const Field*>& JsonFields() const { return jsonFields; }
  const std::vector<const Field*>& Columns() const { return columns; }
  // The field that keeps the members which no other field has; null when they are ignored.
  const Field* UnknownMembers() const { return unknownMembers; }
  // The field of this name, the most derived one first; null when there is none.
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

// The records that a field of `record` holds, by itself or in a list. Absent ones are left out.
std::vector<std::shared_ptr<Record>> NestedRecords(const Record& record, const Field& field);
// Makes a field hold these records, which must be of its class: a list all of them, any other field the first or none.
void SetNestedRecords(Record& record, const Field& field, const std::vector<std::shared_ptr<Record>>& nested);

// A new record of the same class with copies of all described fields, nested records included; the others are as in a new record.
std::shared_ptr<Record> CloneRecord(const Record& record);
template <class T>
std::shared_ptr<T> Clone(const T& record) {
  return std::static_pointer_cast<T>(CloneRecord(record));
}

// Texts for log lines: "(PositionId=5,TileType=0)" and "DiceResult { Value = 6, Type = Golden }".
std::string LogText(const Record& record);
std::string ValueText(const Record& record);

// In the database, texts hold the lists and maps of a record (`ColorsJson` those of `Colors`). The first function fills these texts before
// writing, the second one reads them.
void FillJsonTexts(Record& record);
void ReadJsonTexts(Record& record);

}  // namespace ludo
