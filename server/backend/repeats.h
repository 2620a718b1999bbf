#pragma once

#include <functional>

#include "server/backend/call.h"

namespace ludo {
class Database;
}

namespace ludo::backend {

// The game sends a request again when its answer is lost: at once, or at its next start. What the backend grants only once would then be
// refused, and the player never paid. Such requests carry an id in the header "ludo-request", under which their answer is kept.
class Repeats {
 public:
  static constexpr int64_t SecondsKept = 90 * 86'400;

  explicit Repeats(Database& database) : database(database) {}

  // The answer that this device got for this id before; without one, that of `carryOut`.
  HttpResponse Answer(const Call& call, const std::function<HttpResponse(const Call&)>& carryOut);

 private:
  Database& database;
};

}  // namespace ludo::backend
