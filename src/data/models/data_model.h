#pragma once

#include "platform/record/json_value.h"
#include "platform/record/record.h"

namespace ludo {

// Base of the records in which configuration, player, tutorial scripts and social requests travel between backend, cache and game.
// They are plain data, read into runtime records and dropped again. The cache keeps one table for each class and finds the children
// of a row by their ReferenceId. The members' names are the columns of its tables and, with the names in the tables of fields, are sent:
// they stay as they are, misspelt ones included.
struct DataModel : Record {
  LUDO_RECORD(DataModel)
  MaybeText Id;           // the backend's, or a new one from InitReferences
  MaybeText ReferenceId;  // the Id of the parent

  // Gives every model below this one an id if it has none, and the id of its parent.
  void InitReferences();
  // Whether a missing id is left to the backend.
  virtual bool HasBackendId() const { return false; }
};

}  // namespace ludo
