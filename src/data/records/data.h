#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/draw/sprite.h"
#include "platform/record/record.h"

namespace ludo {

// Base of the runtime records: the configuration, the player and all that hangs under them. They are made from the wire models. From then
// on they are shared, compared by identity and looked up by their id. A record owns what it refers to. References back up to a holder are
// weak. A text that the model lacks is empty here. Read and change records on the main thread only.
struct Data : Record, std::enable_shared_from_this<Data> {
  LUDO_RECORD(Data)
  std::string id;  // the id from the model; empty for records to which no other record refers

  // A copy with the same stored fields. If a record to which it refers is copied with the configuration as well, the copy refers to the
  // record with the same id in the current configuration.
  virtual std::shared_ptr<Data> Clone() const;
  // Looks up the references that `Clone` can't, because some sections aren't copied by then. Called when all sections are copied.
  virtual void UpdateEmbeddedReferences() {}
  bool IsSharedByCopies() const final { return true; }
};

template <class T>
using DataList = std::vector<std::shared_ptr<T>>;

}  // namespace ludo
