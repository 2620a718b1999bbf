/*
 * Describes AData as a Record that adds no fields.
 */
#include "data/records/a_data.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(AData, Record) { return {}; }

}  // namespace ludo
