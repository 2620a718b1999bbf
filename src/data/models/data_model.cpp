/*
 * Describes the two ids that link data models, and hands them down through nested models, parents
 * first.
 */
#include "data/models/data_model.h"

#include "platform/base/guid.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(DataModel, Record) { return {FIELD(Id, "_id"), FIELD(ReferenceId)}; }

void DataModel::InitReferences() {
  // Must come before the loop, which copies this Id into the children.
  if (Id.value_or("").empty() && !HasBackendId()) Id = NewGuid();
  for (const Field& field : GetClass().Fields()) {
    for (auto& nested : NestedRecords(*this, field)) {
      auto child = RecordCast<DataModel>(nested);
      if (!child) continue;
      child->ReferenceId = Id;
      child->InitReferences();
    }
  }
}

}  // namespace ludo
