#pragma once

#include <string>

namespace ludo {

// The secret that proves to backend, rooms and chat that a request comes from this installation. Ids can't prove it, because other players
// see them. Made at first use and kept in a file of its own, so that it outlives a change of account. Never log it.
const std::string& DeviceSecret();

}  // namespace ludo
