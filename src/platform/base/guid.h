#pragma once

#include <string>

namespace ludo {

// A new random identifier: 32 lower-case hexadecimal digits in groups of 8, 4, 4, 4 and 12 joined by hyphens. Callable from any thread.
std::string NewGuid();

}  // namespace ludo
