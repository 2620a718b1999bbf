/*
 * Stores the answers to requests that carry an id, and returns the stored text when the same
 * device sends the same id again. Answer asks Given first; only if that finds nothing does it run
 * the request, and then it keeps the result and prunes the table.
 */
#include "server/backend/repeats.h"

#include "server/backend/schema.h"

namespace ludo::backend {

std::optional<HttpResponse> Repeats::Given(const Call& call) {
  const std::string request = call.Header("ludo-request");
  if (request.empty()) return std::nullopt;
  // The age is checked here too, because expired rows are deleted only when another answer is
  // stored.
  const auto given = FirstRow(database, "SELECT json FROM answers WHERE device = ? AND request = ? AND givenAt >= ?",
                              {call.Device(), Call::CheckedId(request, "ludo-request"), call.now - SecondsKept});
  return given ? std::optional(JsonText(TextOf(given->front()))) : std::nullopt;
}

HttpResponse Repeats::Answer(const Call& call, const std::function<HttpResponse(const Call&)>& carryOut) {
  if (std::optional<HttpResponse> given = Given(call)) return *given;
  HttpResponse response = carryOut(call);
  const std::string request = call.Header("ludo-request");
  // A failure isn't kept, so its repetition is carried out anew.
  if (request.empty() || response.code != static_cast<int>(Status::Ok)) return response;
  const std::string device = call.Device();
  database.Execute("DELETE FROM answers WHERE givenAt < ?", {call.now - SecondsKept});
  database.Execute("INSERT OR REPLACE INTO answers (device, request, givenAt, json) VALUES (?, ?, ?, ?)",
                   {device, request, call.now, response.body});
  // Replacing a row gives it a new highest rowid, so descending rowids put the latest answers
  // first.
  database.Execute(
      "DELETE FROM answers WHERE device = ?1 AND rowid NOT IN (SELECT rowid FROM answers WHERE device = ?1 ORDER BY rowid DESC LIMIT ?2)",
      {device, MostKept});
  return response;
}

}  // namespace ludo::backend
