#include "platform/base/guid.h"

#include <random>

namespace ludo {

std::string NewGuid() {
  thread_local std::random_device random;
  // The fixed digits say that the identifier is a random one.
  std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  uint32_t bits = 0;
  int left = 0;
  for (char& c : guid) {
    if (c != 'x' && c != 'y') continue;
    if (left == 0) bits = random(), left = 8;
    uint32_t digit = c == 'y' ? 8 | (bits & 3) : bits & 15;
    c = "0123456789abcdef"[digit];
    bits >>= 4;
    left--;
  }
  return guid;
}

}  // namespace ludo
