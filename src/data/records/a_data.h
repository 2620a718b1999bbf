#pragma once

#include "platform/record/record.h"

namespace ludo {

// The state of one match lives in small records. The room publishes arrays of them to every player as JSON with one-letter names. An
// interrupted match is stored in the same form. Records are shared and compared by identity. That is how the room finds out whether an
// array must be published again, and code that holds a record sees its later changes.
struct AData : Record {
  LUDO_RECORD(AData)
  // The record as a text for log lines, such as "(PositionId=5,TileType=0)".
  std::string ToString() const { return LogText(*this); }
};

}  // namespace ludo
