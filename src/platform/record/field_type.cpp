/*
 * Copies nested values without sharing them: lists and maps are emptied and refilled item by item
 * through their element type, while records are cloned unless their class lets copies share them.
 */
#include "platform/record/field_type.h"

namespace ludo {

void RecordType::Copy(void* to, const void* from) const {
  auto record = Get(from);
  Set(to, !record || record->IsSharedByCopies() ? record : CloneRecord(*record));
}

void ListType::Copy(void* to, const void* from) const {
  // An absent source has size 0, so nothing is appended afterwards and the target stays absent.
  Reset(to, !IsAbsent(from));
  for (size_t i = 0; i < Size(from); i++) element.Copy(Append(to), At(from, i));
}

void MapType::Copy(void* to, const void* from) const {
  Reset(to, !IsAbsent(from));
  for (size_t i = 0; i < Size(from); i++) {
    auto [key, value] = At(from, i);
    element.Copy(Insert(to, key), value);
  }
}

}  // namespace ludo
