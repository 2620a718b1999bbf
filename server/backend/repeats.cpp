#include "server/backend/repeats.h"

#include "server/backend/schema.h"

namespace ludo::backend {

HttpResponse Repeats::Answer(const Call& call, const std::function<HttpResponse(const Call&)>& carryOut) {
  const std::string header = call.Header("ludo-request");
  if (header.empty()) return carryOut(call);
  const std::string device = call.Device(), request = Call::CheckedId(header, "ludo-request");

  database.Execute("DELETE FROM answers WHERE givenAt < ?", {call.now - SecondsKept});
  if (const auto given = FirstRow(database, "SELECT json FROM answers WHERE device = ? AND request = ?", {device, request}))
    return JsonText(TextOf(given->front()));
  HttpResponse response = carryOut(call);
  if (response.code == static_cast<int>(Status::Ok))
    database.Execute("INSERT INTO answers (device, request, givenAt, json) VALUES (?, ?, ?, ?)",
                     {device, request, call.now, response.body});
  return response;
}

}  // namespace ludo::backend
