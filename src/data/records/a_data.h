#pragma once

#include "platform/record/record.h"

namespace ludo {

// The state of one match lives in small records. The room publishes arrays of them to every player as JSON with one-letter names, which are
// also the stored form of an interrupted match. Records are shared and compared by identity: the room tells by it whether an array has to
// be published again, and code that holds a record sees its later changes.
struct AData : Record {
  LUDO_RECORD(AData)
  // "(PositionId=5,TileType=0)", for log lines.
  std::string ToString() const { return LogText(*this); }
};

}  // namespace ludo
