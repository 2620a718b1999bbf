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
  // Only so many of each device's latest answers are kept. Otherwise a stranger could fill the database by asking.
  static constexpr int MostKept = 100;

  explicit Repeats(Database& database) : database(database) {}

  // The answer that this device got for this id before. If there is none, carries the request out and keeps the answer.
  HttpResponse Answer(const Call& call, const std::function<HttpResponse(const Call&)>& carryOut);
  // The answer that this device got for the call's id before, if there is one.
  std::optional<HttpResponse> Given(const Call& call);

 private:
  Database& database;
};

}  // namespace ludo::backend
