#include "persistence/cache/record_tree.h"

#include <algorithm>
#include <map>

#include "platform/record/describe.h"

namespace ludo {
namespace {

// The class of the records that are nested in this field. Null when they have no table of their own.
const RecordClass* ChildClass(const Field& field) {
  const FieldType* type = field.isColumn ? field.type : nullptr;
  if (type && type->kind == FieldKind::List) type = &static_cast<const ListType*>(type)->element;
  if (!type || type->kind != FieldKind::Record) return nullptr;
  const RecordClass& recordClass = static_cast<const RecordType*>(type)->Class();
  return recordClass.IsA(DataModel::Class()) ? &recordClass : nullptr;
}

Scalar Get(const Record& record, const char* name) {
  const Field* field = record.GetClass().FindField(name);
  return static_cast<const ScalarType&>(*field->type).Get(field->In(record));
}

void CollectTables(const RecordClass& recordClass, std::set<const RecordClass*>& tables) {
  if (!tables.insert(&recordClass).second) return;
  for (const Field& field : recordClass.Fields())
    if (const RecordClass* child = ChildClass(field)) CollectTables(*child, tables);
}

class TreeWriter {
 public:
  explicit TreeWriter(Database& database) : database(database) {}

  void Store(DataModel& record) {
    database.Insert(record);
    for (const Field& field : record.GetClass().Fields()) {
      const RecordClass* childClass = ChildClass(field);
      if (!childClass) continue;
      auto children = NestedRecords(record, field);
      // The backend may name one chest in two places. If its rewards were stored for both, each place would find them twice.
      if (children.empty() || !stored.insert({record.Id.value_or(""), childClass, field.marker ? field.marker : ""}).second) continue;
      for (auto& nested : children) {
        if (field.marker) {
          const Field* marker = nested->GetClass().FindField(field.marker);
          static_cast<const ScalarType&>(*marker->type).Set(marker->In(*nested), true);
        }
        Store(static_cast<DataModel&>(*nested));
      }
    }
  }

 private:
  Database& database;
  std::set<std::tuple<std::string, const RecordClass*, std::string_view>> stored;
};

class TreeReader {
 public:
  explicit TreeReader(Database& database) : database(database) {}

  void Load(DataModel& record) {
    path.push_back(&record);
    for (const Field& field : record.GetClass().Fields()) {
      const RecordClass* childClass = ChildClass(field);
      const Table* table = childClass ? Read(*childClass) : nullptr;
      if (!table) continue;
      auto children = Children(*table, field, record);
      SetNestedRecords(record, field, children);
      for (auto& child : children) Load(static_cast<DataModel&>(*child));
    }
    path.pop_back();
  }

 private:
  using Rows = std::vector<std::shared_ptr<Record>>;
  using Table = std::map<MaybeText, Rows>;  // by the parent's id

  // Reads a table when it is first needed, and keeps its rows for all later parents. Null when the database has no such table.
  const Table* Read(const RecordClass& recordClass) {
    auto [place, isNew] = tables.try_emplace(&recordClass);
    if (isNew && database.TableExists(recordClass)) {
      place->second.emplace();
      for (auto& row : database.QueryRecords(recordClass, "SELECT * FROM " + Database::Quote(recordClass.Name()) + " ORDER BY rowid", {}))
        (*place->second)[static_cast<DataModel&>(*row).ReferenceId].push_back(row);
    }
    return place->second ? &*place->second : nullptr;
  }

  Rows Children(const Table& table, const Field& field, const DataModel& parent) const {
    auto found = table.find(parent.Id);
    if (found == table.end()) return {};
    Rows children = found->second;
    // Leave out a row that is also one of the records above it. Otherwise loading would never end.
    std::erase_if(children, [&](const std::shared_ptr<Record>& child) {
      return (field.marker && !Get(*child, field.marker).AsFlag()) || std::ranges::find(path, child.get()) != path.end();
    });
    if (field.sortKey) {
      std::ranges::stable_sort(children, [&](const std::shared_ptr<Record>& a, const std::shared_ptr<Record>& b) {
        Scalar x = Get(*a, field.sortKey), y = Get(*b, field.sortKey);
        return x.IsText() || y.IsText() ? x.AsText() < y.AsText() : x.AsInteger() < y.AsInteger();
      });
    }
    return children;
  }

  Database& database;
  std::map<const RecordClass*, std::optional<Table>> tables;
  std::vector<const Record*> path;
};

}  // namespace

std::set<const RecordClass*> TablesBelow(const RecordClass& root) {
  std::set<const RecordClass*> tables;
  CollectTables(root, tables);
  return tables;
}

void StoreTree(Database& database, DataModel& root) { TreeWriter(database).Store(root); }

void LoadTree(Database& database, DataModel& root) { TreeReader(database).Load(root); }

}  // namespace ludo
