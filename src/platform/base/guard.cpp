/*
 * Rethrows a stored exception to get at its message, since an exception_ptr can't be read
 * directly, and logs it.
 */
#include "platform/base/guard.h"

namespace ludo {

void LogException(std::string_view where, const std::exception_ptr& error) {
  std::string text = "[" + std::string(where) + "] ";
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    text += e.what();
  } catch (...) {
    text += "unknown error";
  }
  Log::Error(text);
}

}  // namespace ludo
