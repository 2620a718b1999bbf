#pragma once

#include <set>

#include "data/models/data_model.h"
#include "platform/storage/database.h"

namespace ludo {

// The tables of a model class and of all classes that are nested in it.
std::set<const RecordClass*> TablesBelow(const RecordClass& root);

// Writes a model and everything nested in it, one row for each record. Each row names its parent's id, so call InitReferences before.
void StoreTree(Database& database, DataModel& root);

// Reads everything nested in a model: the rows that name it as their parent, and the rows below these. Lists are sorted as their fields
// demand.
void LoadTree(Database& database, DataModel& root);

}  // namespace ludo
