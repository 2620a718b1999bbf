#pragma once

#include "platform/record/json_value.h"
#include "platform/record/record.h"

namespace ludo {

// Base of the records in which configuration, player, tutorial scripts and social requests travel between backend, cache and game. They are
// plain data, read into runtime records and dropped again. The cache keeps one table for each class and finds the children of a row by
// their ReferenceId. Never change the name of a member, even a misspelt one: the members are the columns of these tables. The names in the
// FIELD lists must stay as well, because they are sent.
struct DataModel : Record {
  LUDO_RECORD(DataModel)
  MaybeText Id;           // the id from the backend, or a new one from InitReferences
  MaybeText ReferenceId;  // the Id of the parent

  // Gives an id to this model and every model nested in it, if it has none. Nested models also get the id of their parent.
  void InitReferences();
  // Whether InitReferences leaves a missing id empty, because the backend gives it.
  virtual bool HasBackendId() const { return false; }
};

}  // namespace ludo
