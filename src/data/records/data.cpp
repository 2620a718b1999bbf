/*
 * Lists the stored field of the base record and makes its default copy.
 */
#include "data/records/data.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(Data, Record) { return {FIELD(id)}; }

std::shared_ptr<Data> Data::Clone() const { return std::static_pointer_cast<Data>(CloneRecord(*this)); }

}  // namespace ludo
