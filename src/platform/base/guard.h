#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/base/log.h"

namespace ludo {

// Writes a caught error to the log: "[where] what happened".
void LogException(std::string_view where, const std::exception_ptr& error);

// The barrier between the loop and game code: runs `action` and returns true, or logs what it threw and returns false.
// One failing callback costs nothing but that callback. `where` is a text or a callable that makes it only when needed.
template <class Where, class F>
bool Guarded(const Where& where, F&& action) {
  try {
    action();
    return true;
  } catch (...) {
    if constexpr (requires { where(); })
      LogException(where(), std::current_exception());
    else
      LogException(where, std::current_exception());
    return false;
  }
}

}  // namespace ludo
