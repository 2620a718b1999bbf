/*
 * Plays the attribution service locally. Reports become lines of text that go to the log and to a
 * list of limited length. Links are answered through the engine after a delay, and a link that is
 * opened before a handler is set waits until SetLinkHandler passes it on.
 */
#include "platform/outside/attribution.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "platform/base/log.h"
#include "platform/loop/engine.h"
#include "platform/record/describe.h"
#include "platform/web/http.h"

namespace ludo {

LUDO_FIELDS(AttributionSettings, Record) {
  return {FIELD(ApiKey).NotInLog(), FIELD(ApiSecret).NotInLog(),    FIELD(AutoIAPComplete),   FIELD(EnableLogging),
          FIELD(LogLevel),          FIELD(ClipboardAttribution),    FIELD(CollectOAID),       FIELD(DdlTimeoutSec),
          FIELD(SessionTimeoutSec), FIELD(ShortlinkResolveTimeout), FIELD(InitializeOnCreate)};
}

std::shared_ptr<Attribution> Attribution::StandIn() { return std::make_shared<LocalAttribution>(); }

void LocalAttribution::Remember(std::string report) {
  Log::Info("[Attribution] " + report);
  // Makes room by dropping the oldest report.
  if (reports.size() == Remembered) reports.erase(reports.begin());
  reports.push_back(std::move(report));
}

void LocalAttribution::Start(const AttributionSettings&, const std::string& newUserId) {
  userId = newUserId;
  Remember("start");
}

void LocalAttribution::ReportEvent(const std::string& name, const Attributes& args) {
  std::string report = "event " + name;
  // An attribute without a text is written as its key with nothing after the equals sign.
  for (auto& [key, value] : args) report += " " + key + "=" + value.AsText().value_or("");
  Remember(std::move(report));
}

void LocalAttribution::ReportPurchase(const std::string& productId, double price, const std::string& currency, const Attributes&) {
  Remember("purchase " + productId + " " + NumberText(price) + " " + currency);
}

void LocalAttribution::ReportAdRevenue(const AdRevenue& revenue) {
  Remember("ad revenue " + NumberText(revenue.revenue) + " " + revenue.currency + " " + revenue.source);
}

void LocalAttribution::ResolveLink(std::string link, std::string passthrough, bool isDeferred) {
  // Both calls capture the handler of this moment, so setting another one does not redirect
  // answers under way. This one must copy the link, because the next one moves it away.
  if (isDeferred) Engine::Get().CallAfter(answerSeconds, [handler = deferredLinkHandler, link] { handler(link); });
  Engine::Get().CallAfter(answerSeconds, [handler = linkHandler, link = std::move(link), passthrough = std::move(passthrough), isDeferred] {
    handler(link, passthrough, isDeferred);
  });
}

// The value of `name` in a link. It has no escapes to replace, because ids and codes consist of letters, digits and dashes.
static std::string QueryValue(const std::string& link, const std::string& name) {
  // The mark in front keeps a name from matching the end of a longer one. In
  // "x?from=Al&referrer=7", "&referrer=" is found at 9, and the value begins at 9 + 8 + 2 = 19,
  // where the 2 stands for the mark and the equals sign. Without a further "&" or "#", the value
  // runs to the end of the link.
  for (const char* before : {"?", "&"}) {
    const size_t found = link.find(before + name + "=");
    if (found == link.npos) continue;
    const size_t begin = found + name.size() + 2;
    return link.substr(begin, link.find_first_of("&#", begin) - begin);
  }
  return {};
}

void LocalAttribution::Open(std::string link) {
  if (!linkHandler) return waitingLinks.push_back(std::move(link));
  const nlohmann::json passthrough = {{"referring_user_name", QueryValue(link, "from")},
                                      {"referring_user_id", QueryValue(link, "referrer")}};
  // Invalid UTF-8 from the link is replaced, where the default of `dump` would throw.
  ResolveLink(std::move(link), passthrough.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace), false);
}

void LocalAttribution::OpenAppWith(std::string link) {
  const auto attribution = std::make_shared<LocalAttribution>();
  // The new instance has no handler yet, so the link waits in it until the app sets one.
  attribution->Open(std::move(link));
  Outside<Attribution>::Use(attribution);
}

void LocalAttribution::SetLinkHandler(LinkHandler handler) {
  linkHandler = std::move(handler);
  // The list is emptied before the loop. If the new handler is empty, Open puts the links back
  // into the fresh list and not into the one being looped over.
  for (std::string& link : std::exchange(waitingLinks, {})) Open(std::move(link));
}

void LocalAttribution::CreateShortLink(const std::string& baseLink, const std::string& referrerName, const std::string& referrerId,
                                       std::function<void(std::string link, std::string error)> answer) {
  const std::string query = Http::EncodeForm({{"referrer", referrerId}, {"from", referrerName}});
  // An old query is cut off first: "a/b?x=1" keeps only "a/b" before the new query. When an error
  // is set, the link stays empty and the answer carries the error.
  std::string link = shortLinkError.empty() ? baseLink.substr(0, baseLink.find('?')) + "?" + query : "";
  Engine::Get().CallAfter(answerSeconds,
                          [answer = std::move(answer), link = std::move(link), error = shortLinkError] { answer(link, error); });
}

}  // namespace ludo
