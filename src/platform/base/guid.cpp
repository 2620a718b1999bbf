#include "platform/base/guid.h"

#include "platform/base/secrets.h"

namespace ludo {

std::string NewGuid() {
  // The 4, and the 8, 9, a or b in the place of the y, mark the identifier as a random one.
  std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  const std::string digits = Secrets::New();
  for (size_t i = 0; i < guid.size(); i++) {
    if (guid[i] == 'x') guid[i] = digits[i];
    if (guid[i] == 'y') guid[i] = "89ab"[(digits[i] <= '9' ? digits[i] - '0' : digits[i] - 'a' + 10) % 4];
  }
  return guid;
}

}  // namespace ludo
