#pragma once

#include <functional>
#include <optional>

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
  // The latest answers of each device. If all were kept, a stranger could fill the database by asking.
  static constexpr int MostKept = 100;

  explicit Repeats(Database& database) : database(database) {}

  // The answer that this device got for this id before; without one, that of `carryOut`.
  HttpResponse Answer(const Call& call, const std::function<HttpResponse(const Call&)>& carryOut);
  // The former alone, for where nothing is left to do that would be worth remembering.
  std::optional<HttpResponse> Given(const Call& call);

 private:
  Database& database;
};

}  // namespace ludo::backend
