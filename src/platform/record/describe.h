#pragma once

#include "platform/record/field_type.h"

namespace ludo {

// One row of a record's table of fields. Only .cpp files with such tables include this; record.h has an example.
//
//   FIELD(Price, "price")            a member and its name in JSON; without the second argument, JSON has the member's own name
//   COMPUTED(IsClaimed, "isClaimed") what a method without arguments returns: written to JSON, and ignored when reading
//     .TakesUnknown()                a map of JSON values: keeps the members of a JSON object that have no field, and writes them back
//     .NotInJson()                   left out of the JSON
//     .NotStored()                   left out of the database: has no column, or no rows when it holds nested records
//     .PrimaryKey()                  the column is the table's key; a second row of the same key replaces the first
//     .AtMost(100)                   a longer list is refused when it is read from JSON: only an attacker sends one
//     .Marker("IsFixed")             for lists that share one table: this flag of the nested record marks the rows of this list
//     .SortedBy("Order")             nested rows come back in ascending order of this field, equal ones in stored order
//     .Picture()                     its texts are names of pictures, which the content check looks for
//     .Signed()                      a number that may be below 0; the content check reports all others that are
//     .Needed()                      without these records no game can be played; the content check reports when there are none
//     .Keys({"a", "b"})              a map with no other keys than these; the content check reports all others
//     .Log("Name")                   its name in log texts
//     .NotInLog()                    left out of log texts
struct Field {
  template <auto Member>
  static Field Of(const char* name, const char* key = nullptr) {
    using Split = MemberOf<decltype(Member)>;
    Field field{name, key ? key : name, name};
    field.type = &TypeOf<typename Split::Type>();
    field.member = [](Record& record) -> void* { return &(static_cast<typename Split::Class&>(record).*Member); };
    return field;
  }
  static Field OfComputed(Scalar (*get)(const Record&), const char* name, const char* key = nullptr) {
    Field field{name, key ? key : name, nullptr};
    field.computed = get;
    field.isColumn = false;
    return field;
  }

  Field& NotInJson() { return key = nullptr, *this; }
  Field& TakesUnknown() { return takesUnknown = true, NotInJson(); }
  Field& NotStored() { return isColumn = false, *this; }
  Field& AtMost(size_t items) { return longest = items, *this; }
  Field& PrimaryKey() { return isPrimaryKey = true, *this; }
  Field& Marker(const char* flag) { return marker = flag, *this; }
  Field& SortedBy(const char* field) { return sortKey = field, *this; }
  Field& Keys(std::vector<std::string_view> all) { return keys = std::move(all), *this; }
  Field& Picture() { return isPicture = true, *this; }
  Field& Signed() { return isSigned = true, *this; }
  Field& Needed() { return isNeeded = true, *this; }
  Field& Log(const char* text) { return logName = text, *this; }
  Field& NotInLog() { return logName = nullptr, *this; }

  void* In(Record& record) const { return member(record); }
  const void* In(const Record& record) const { return member(const_cast<Record&>(record)); }

  const char* name;
  const char* key;      // null: not in JSON
  const char* logName;  // null: not in log texts
  const FieldType* type = nullptr;
  void* (*member)(Record&) = nullptr;
  Scalar (*computed)(const Record&) = nullptr;  // for computed fields, instead of `type` and `member`
  bool isColumn = true, isPrimaryKey = false, takesUnknown = false, isPicture = false, isSigned = false, isNeeded = false;
  size_t longest = SIZE_MAX;           // the most items of a list or map, or bytes of a text, that are read from JSON
  std::vector<std::string_view> keys;  // the keys that a map may have; empty: any
  const char* marker = nullptr;
  const char* sortKey = nullptr;
  const Field* jsonText = nullptr;  // the text member that holds this list, map or record in the database

 private:
  template <class M>
  struct MemberOf;
  template <class C, class T>
  struct MemberOf<T C::*> {
    using Class = C;
    using Type = T;
  };
};

#define LUDO_FIELDS(Name, Base)                                                                               \
  const ::ludo::RecordClass& Name::Class() {                                                                  \
    static const ::ludo::RecordClass description(#Name, &Base::Class(), ::ludo::FactoryOf<Name>(), Fields()); \
    return description;                                                                                       \
  }                                                                                                           \
  const ::ludo::RecordClass& Name::GetClass() const { return Class(); }                                       \
  static const ::ludo::RecordClass::Registration registered##Name(#Name, &Name::Class);                       \
  std::vector<::ludo::Field> Name::Fields()
#define FIELD(Member, ...) ::ludo::Field::Of<&Self::Member>(#Member __VA_OPT__(, ) __VA_ARGS__)
#define COMPUTED(Method, ...)                                                                                                         \
  ::ludo::Field::OfComputed([](const ::ludo::Record& record) -> ::ludo::Scalar { return static_cast<const Self&>(record).Method(); }, \
                            #Method __VA_OPT__(, ) __VA_ARGS__)

template <class T>
RecordClass::Factory FactoryOf() {
  if constexpr (std::is_abstract_v<T>)
    return nullptr;
  else
    return []() -> std::shared_ptr<Record> { return std::make_shared<T>(); };
}

}  // namespace ludo
