#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/base/log.h"

namespace ludo {

// Writes a caught error to the log: "[where] what happened".
void LogException(std::string_view where, const std::exception_ptr& error);

// Runs `action` and returns true, or logs its exception and returns false. The loop calls all game code this way, so that a callback that
// fails doesn't stop the others. `where` names the place in the log: a text, or a function that makes this text only when there is an
// exception to log.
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
