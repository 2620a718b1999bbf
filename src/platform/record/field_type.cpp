#include "platform/record/field_type.h"

namespace ludo {

void RecordType::Copy(void* to, const void* from) const {
  auto record = Get(from);
  Set(to, !record || record->IsSharedByCopies() ? record : CloneRecord(*record));
}

void ListType::Copy(void* to, const void* from) const {
  Reset(to, !IsAbsent(from));
  for (size_t i = 0; i < Size(from); i++) element.Copy(Append(to), At(from, i));
}

bool ListType::Equal(const void* a, const void* b) const {
  bool isEqual = IsAbsent(a) == IsAbsent(b) && Size(a) == Size(b);
  for (size_t i = 0; isEqual && i < Size(a); i++) isEqual = element.Equal(At(a, i), At(b, i));
  return isEqual;
}

void MapType::Copy(void* to, const void* from) const {
  Reset(to, !IsAbsent(from));
  for (size_t i = 0; i < Size(from); i++) {
    auto [key, value] = At(from, i);
    element.Copy(Insert(to, key), value);
  }
}

bool MapType::Equal(const void* a, const void* b) const {
  bool isEqual = IsAbsent(a) == IsAbsent(b) && Size(a) == Size(b);
  for (size_t i = 0; isEqual && i < Size(a); i++) {
    auto [keyA, valueA] = At(a, i);
    auto [keyB, valueB] = At(b, i);
    isEqual = keyA == keyB && element.Equal(valueA, valueB);
  }
  return isEqual;
}

}  // namespace ludo
