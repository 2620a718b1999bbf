#pragma once

#include <stdexcept>
#include <string>

namespace ludo {

// The kinds of error that callers tell apart. Everything else is a plain std::runtime_error.
#define LUDO_ERROR(Name)                     \
  struct Name : std::runtime_error {         \
    using std::runtime_error::runtime_error; \
  }

LUDO_ERROR(ArgumentNullError);
LUDO_ERROR(ArgumentError);
LUDO_ERROR(OutOfRangeError);
LUDO_ERROR(ObjectDisposedError);
LUDO_ERROR(OperationCancelledError);
LUDO_ERROR(InvalidCastError);
LUDO_ERROR(InvalidEnumError);
LUDO_ERROR(FormatError);
LUDO_ERROR(OverflowError);
LUDO_ERROR(DataError);     // input that is damaged or not of the expected form
LUDO_ERROR(StorageError);  // a file that is in order but can't be used just now: a full disk, a lock, a missing permission
LUDO_ERROR(MissingKeyError);
LUDO_ERROR(DuplicateKeyError);
LUDO_ERROR(NoElementsError);
LUDO_ERROR(InvalidOperationError);
LUDO_ERROR(NoneError);  // a handle was used whose object does not exist (any more)

#undef LUDO_ERROR

}  // namespace ludo
