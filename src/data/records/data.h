#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/draw/sprite.h"
#include "platform/record/record.h"

namespace ludo {

// Base of the runtime records: the configuration, the player and all that hangs under them. They are made from the wire models and from
// then on shared, compared by identity and looked up by their id. A record owns what it refers to, except for references back up to a
// holder, which are weak. Texts that a model lacks are empty here. Read and changed on the main thread only.
struct Data : Record, std::enable_shared_from_this<Data> {
  LUDO_RECORD(Data)
  std::string id;  // the model's; empty for records to which no other refers

  // A new record with the same stored fields. Where it refers to a record of a section that is copied as well, it takes the one with the
  // same id from the current configuration.
  virtual std::shared_ptr<Data> Clone() const;
  // Looks the other references up again, once all sections are copied.
  virtual void UpdateEmbeddedReferences() {}
  bool IsSharedByCopies() const final { return true; }
};

template <class T>
using DataList = std::vector<std::shared_ptr<T>>;

}  // namespace ludo
