/*
 * Gives generic code access to members through untyped pointers. `TypeOf<T>()` picks one static
 * object for each C++ type, which knows how to copy such a value and, for the listed kinds, how to
 * read and change it. Callers look at `kind`, cast to the matching class, and go down through
 * `element` with the addresses that `At`, `Append` and `Insert` return. The templates in
 * field_types implement these interfaces, and treat a Maybe like its container, except that it can
 * be absent. Nothing checks the pointers: each must point at exactly the type that the object was
 * made for.
 */
#pragma once

#include <concepts>
#include <limits>
#include <memory>
#include <span>
#include <type_traits>

#include "platform/base/enum_names.h"
#include "platform/base/errors.h"
#include "platform/base/scalar.h"
#include "platform/record/json_value.h"
#include "platform/record/record.h"

namespace ludo {

// Tells to which subclass a FieldType can be cast. Json and Other have no subclass with further
// methods: a Json value is used directly as a JsonValue, and an Other value can only be copied.
enum class FieldKind { Scalar, Json, Record, List, Map, Other };

// Reads, writes and copies members of one C++ type for code that doesn't know the type. There is one such object for each C++ type, and the
// fields point at it. Keep the templates below small, because they are compiled for every member type of every record.
class FieldType {
 public:
  explicit FieldType(FieldKind kind) : kind(kind) {}
  virtual ~FieldType() = default;
  virtual void Copy(void* to, const void* from) const = 0;
  const FieldKind kind;
};

// Declared before its definition because the constructors of ListOf and MapOf call it for their
// elements.
template <class T>
const FieldType& TypeOf();

enum class ScalarKind { Flag, Integer, Float, Double, Text, Any };

class ScalarType : public FieldType {
 public:
  explicit ScalarType(ScalarKind scalar) : FieldType(FieldKind::Scalar), scalar(scalar) {}
  virtual Scalar Get(const void* value) const = 0;
  virtual void Set(void* value, const Scalar& from) const = 0;
  const ScalarKind scalar;
  // Both stay 0 for floating-point numbers, texts and Scalar members. An enum has the range of its
  // underlying type, not that of its named members.
  int64_t minimum = 0, maximum = 0;     // the range of an integer type
  std::span<const EnumMember> members;  // the members of an enum
};

class RecordType : public FieldType {
 public:
  RecordType() : FieldType(FieldKind::Record) {}
  virtual const RecordClass& Class() const = 0;
  virtual std::shared_ptr<Record> Get(const void* value) const = 0;
  virtual void Set(void* value, std::shared_ptr<Record> record) const = 0;
  void Copy(void* to, const void* from) const override;
};

class ListType : public FieldType {
 public:
  explicit ListType(const FieldType& element) : FieldType(FieldKind::List), element(element) {}
  virtual bool IsAbsent(const void* list) const = 0;
  // Removes all items. With `present` false, a Maybe becomes absent; a plain container has no such
  // state and is just empty.
  virtual void Reset(void* list, bool present) const = 0;
  virtual size_t Size(const void* list) const = 0;
  virtual const void* At(const void* list, size_t index) const = 0;
  // Adds a default element and returns its address. Fill it before the next call, because a
  // growing vector moves its elements.
  virtual void* Append(void* list) const = 0;
  void Copy(void* to, const void* from) const override;
  const FieldType& element;
  bool isBytes = false;  // written to JSON as Base64 text
};

class MapType : public FieldType {
 public:
  MapType(const ScalarType& key, const FieldType& element) : FieldType(FieldKind::Map), key(key), element(element) {}
  virtual bool IsAbsent(const void* map) const = 0;
  virtual void Reset(void* map, bool present) const = 0;
  virtual size_t Size(const void* map) const = 0;
  // The key comes as a converted copy, the value as an address inside the map.
  virtual std::pair<Scalar, const void*> At(const void* map, size_t index) const = 0;
  virtual void* Insert(void* map, const Scalar& key) const = 0;
  void Copy(void* to, const void* from) const override;
  const ScalarType& key;
  const FieldType& element;
};

namespace field_types {

template <class T>
constexpr bool isScalar = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> || std::is_same_v<T, MaybeText> ||
                          std::is_same_v<T, Scalar>;

// Sorts a type into list, map, record or none of these. The specializations derive from
// Plain<void>, so that they only set the flag that differs.
template <class T>
struct Plain {
  static constexpr bool isList = false, isMap = false, isRecord = false;
};
template <class T>
struct Plain<std::vector<T>> : Plain<void> {
  static constexpr bool isList = true;
  using Element = T;
};
template <class K, class V>
struct Plain<OrderedMap<K, V>> : Plain<void> {
  static constexpr bool isMap = isScalar<K>;  // maps with other keys, such as objects, are only copied
  using Key = K;
  using Element = V;
};
template <class T>
struct Plain<std::shared_ptr<T>> : Plain<void> {
  // A pointer to a class that isn't a Record leaves this false. Its type is then Other, and
  // copying it copies the pointer, not the object.
  static constexpr bool isRecord = std::is_base_of_v<Record, std::remove_const_t<T>>;
};
// A Maybe has the flags and elements of its container, so that TypeOf chooses ListOf or MapOf for
// it too.
template <class C>
struct Plain<Maybe<C>> : Plain<C> {};

template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}
template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}

// Copies by plain assignment. RecordOf and ContainerOf don't use it, because assigning them would
// share the records inside instead of cloning them.
template <class T, class Base>
class Typed : public Base {
 public:
  using Base::Base;
  void Copy(void* to, const void* from) const override { As<T>(to) = As<T>(from); }
};

template <class T>
constexpr ScalarKind KindOf() {
  // This test has to come before the next one, since bool is an integral type as well.
  if constexpr (std::is_same_v<T, bool>)
    return ScalarKind::Flag;
  else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
    return ScalarKind::Integer;
  else if constexpr (std::is_same_v<T, float>)
    return ScalarKind::Float;
  else if constexpr (std::is_same_v<T, double>)
    return ScalarKind::Double;
  else if constexpr (std::is_same_v<T, Scalar>)
    return ScalarKind::Any;
  else
    return ScalarKind::Text;
}

template <class T>
class ScalarOf : public Typed<T, ScalarType> {
 public:
  ScalarOf() : Typed<T, ScalarType>(KindOf<T>()) {
    if constexpr (std::is_enum_v<T>) {
      SetRange<std::underlying_type_t<T>>();
      static_assert(NamedEnum<T>, "What is stored needs names: include the header in which the enum has its members.");
      this->members = EnumMembers<T>();
    } else if constexpr (std::is_integral_v<T>) {
      SetRange<T>();
    }
  }
  Scalar Get(const void* value) const override {
    if constexpr (std::is_enum_v<T>)
      return static_cast<int64_t>(As<T>(value));
    else
      return As<T>(value);
  }
  void Set(void* value, const Scalar& from) const override {
    if constexpr (std::is_same_v<T, bool>)
      As<T>(value) = from.AsFlag();
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
      As<T>(value) = static_cast<T>(from.AsInteger());
    else if constexpr (std::is_floating_point_v<T>)
      As<T>(value) = static_cast<T>(from.AsNumber());
    else if constexpr (std::is_same_v<T, std::string>)
      As<T>(value) = from.AsText().value_or("");
    else if constexpr (std::is_same_v<T, MaybeText>)
      As<T>(value) = from.AsText();
    else
      As<T>(value) = from;
  }

 private:
  template <class I>
  void SetRange() {
    this->minimum = static_cast<int64_t>(std::numeric_limits<I>::min());
    // The greatest uint64_t would become -1 in an int64_t, and the range would be empty. So it
    // ends at the greatest int64_t.
    this->maximum = std::is_same_v<I, uint64_t> ? std::numeric_limits<int64_t>::max() : static_cast<int64_t>(std::numeric_limits<I>::max());
  }
};

template <class T>
class RecordOf : public RecordType {
 public:
  using Pointer = std::shared_ptr<T>;
  // Called on demand and not in the constructor. `T::Class()` builds the table of fields, which
  // calls TypeOf for each member; a record that holds records of its own class would otherwise
  // enter the initialization of the same static twice.
  const RecordClass& Class() const override { return T::Class(); }
  std::shared_ptr<Record> Get(const void* value) const override {
    // Members may point to const records. The interface has only one pointer type, so const is
    // removed here.
    return std::const_pointer_cast<std::remove_const_t<T>>(As<Pointer>(value));
  }
  // A static cast without a check: the record must be a T or derived from it, or null.
  void Set(void* value, std::shared_ptr<Record> record) const override { As<Pointer>(value) = std::static_pointer_cast<T>(record); }
};

// What lists and maps have in common: `C` is a container or a Maybe of one.
template <class C, class Base>
class ContainerOf : public Base {
 public:
  using Base::Base;
  bool IsAbsent(const void* value) const override {
    // Recognizes a Maybe by its methods. Plain containers lack them and are never absent.
    if constexpr (requires(const C& c) { c.IsAbsent(); })
      return As<C>(value).IsAbsent();
    else
      return false;
  }
  void Reset(void* value, bool present) const override {
    // For an absent Maybe, `Edit` first creates the container. So with `present` true an absent
    // list ends up present and empty, and with false the next lines remove it again.
    Edit(value).clear();
    if constexpr (requires(C & c) { c.Reset(); })
      if (!present) As<C>(value).Reset();
  }
  size_t Size(const void* value) const override { return As<C>(value).size(); }

 protected:
  static auto& Edit(void* value) {
    if constexpr (requires(C & c) { c.Edit(); })
      return As<C>(value).Edit();
    else
      return As<C>(value);
  }
};

template <class C>
class ListOf : public ContainerOf<C, ListType> {
 public:
  using Element = typename Plain<C>::Element;
  static_assert(!std::is_same_v<Element, bool>, "a vector of bool has no elements to point at");
  ListOf() : ContainerOf<C, ListType>(TypeOf<Element>()) { this->isBytes = std::is_same_v<Element, uint8_t>; }
  // The index isn't checked and must be below `Size`.
  const void* At(const void* list, size_t index) const override { return &As<C>(list)[index]; }
  void* Append(void* list) const override { return &this->Edit(list).emplace_back(); }
};

template <class C>
class MapOf : public ContainerOf<C, MapType> {
 public:
  using Key = typename Plain<C>::Key;
  using Element = typename Plain<C>::Element;
  // The cast holds because Plain sets `isMap` only for maps with scalar keys.
  MapOf() : ContainerOf<C, MapType>(static_cast<const ScalarType&>(TypeOf<Key>()), TypeOf<Element>()) {}
  std::pair<Scalar, const void*> At(const void* map, size_t index) const override {
    auto& [key, value] = *(As<C>(map).begin() + static_cast<ptrdiff_t>(index));
    return {this->key.Get(&key), &value};
  }
  void* Insert(void* map, const Scalar& key) const override {
    // The key type converts the Scalar to the real key, such as an integer to an enum. It starts
    // from a value-initialized key, since `Set` writes to an existing object.
    Key place{};
    this->key.Set(&place, key);
    return &this->Edit(map)[place];
  }
};

}  // namespace field_types

// The `FieldType` of T. A type that is not listed here can be copied, but has no place in JSON, databases and log texts.
template <class T>
const FieldType& TypeOf() {
  using namespace field_types;
  // The statics are created on first use and live until the program ends, so fields and element
  // references can point at them, and one type has one address.
  if constexpr (isScalar<T>) {
    static const ScalarOf<T> type;
    return type;
  } else if constexpr (Plain<T>::isRecord) {
    static const RecordOf<typename T::element_type> type;
    return type;
  } else if constexpr (Plain<T>::isList) {
    static const ListOf<T> type;
    return type;
  } else if constexpr (Plain<T>::isMap) {
    static const MapOf<T> type;
    return type;
  } else if constexpr (std::is_same_v<T, JsonValue>) {
    static const Typed<T, FieldType> type(FieldKind::Json);
    return type;
  } else {
    static const Typed<T, FieldType> type(FieldKind::Other);
    return type;
  }
}

}  // namespace ludo
