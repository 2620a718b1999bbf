#pragma once

#include <set>

#include "data/models/data_model.h"
#include "platform/storage/database.h"

namespace ludo {

// The tables of a model class and of everything that is stored below it.
std::set<const RecordClass*> TablesBelow(const RecordClass& root);

// Writes a model and everything nested in it, each as a row of its own class that names its parent. InitReferences must have run.
void StoreTree(Database& database, DataModel& root);

// Fills in everything nested in a model from the rows that name it as their parent, in the order that its fields ask for.
void LoadTree(Database& database, DataModel& root);

}  // namespace ludo
