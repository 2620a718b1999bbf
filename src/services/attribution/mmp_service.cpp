/*
 * Passes events, purchases and ad revenue to the outside attribution service and raises events for
 * the links it reports. `Init` reads the switch, and the static methods reach the service through
 * `Enabled`, so before `Init` or with the switch off reports are dropped silently. Only
 * `CreateShortenedLink` tells its caller, through a failed task.
 */
#include "services/attribution/mmp_service.h"

#include <cstdlib>

#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"

namespace ludo {

constexpr double shortLinkSeconds = 20;

static AttributionSettings ReadSettings() {
  AttributionSettings settings;
  // Without the packaged file the default settings stay in force.
  if (const auto text = Resources::Packaged().ReadText("services/attribution_settings"))
    settings = *ReadRecord<AttributionSettings>(std::string_view(*text));
  const auto secret = [](const char* name) {
    const char* value = std::getenv(name);
    return std::string(value ? value : "");
  };
  // Key and secret come from the environment and replace whatever the file held, even with an
  // empty text when the variable isn't set.
  settings.ApiKey = secret("LUDO_ATTRIBUTION_KEY");
  settings.ApiSecret = secret("LUDO_ATTRIBUTION_SECRET");
  return settings;
}

void MMPService::Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties) {
  isEnabled = serviceStatuses.Get("singular_enabled");
  if (!isEnabled) return;
  Attribution& attribution = Outside<Attribution>::Get();
  // Both link handlers are set before `Start`, so that a link reported during the start finds
  // them.
  attribution.SetLinkHandler({this, [this](std::string link, std::string passthrough, bool isDeferred) {
                                OnDeepLinkResolved.Raise(std::move(link), std::move(passthrough), isDeferred);
                              }});
  attribution.SetDeferredLinkHandler({this, [this](std::string link) { OnDeferredDeepLinkResolved.Raise(std::move(link)); }});
  if (const AttributionSettings settings = ReadSettings(); settings.InitializeOnCreate) attribution.Start(settings, userMainProperties.Id);
}

Attribution* MMPService::Enabled() {
  const MMPService* service = InstanceIfAny();
  return service && service->isEnabled ? &Outside<Attribution>::Get() : nullptr;
}

void MMPService::SendEvent(const Properties& args, std::string_view name) {
  if (Attribution* attribution = Enabled()) attribution->ReportEvent(std::string(name), args);
}

void MMPService::SendInAppPurchase(const std::string& productId, double price, const std::string& currency, const Properties& attributes) {
  if (Attribution* attribution = Enabled()) attribution->ReportPurchase(productId, price, currency, attributes);
}

void MMPService::SendAdRevenueToMMP(const AdRevenue& revenue) {
  if (Attribution* attribution = Enabled()) attribution->ReportAdRevenue(revenue);
}

Task<std::string> MMPService::CreateShortenedLink(std::string deepLink, std::string userName, std::string userId) {
  TaskSource<std::string> link;
  Attribution* attribution = Enabled();
  if (!attribution) {
    // The error travels in the task, so a caller handles a service that is off in the same place
    // as a link that couldn't be made.
    link.SetError(std::make_exception_ptr(InvalidOperationError("The attribution service is off")));
    return link.Task();
  }
  // `link` is captured by copy, and the copies share one task, which therefore outlives this call.
  // An empty `error` means success.
  attribution->CreateShortLink(deepLink, userName, userId, [link](std::string shortLink, std::string error) {
    if (error.empty()) return link.SetResult(std::move(shortLink));
    Log::Error("[MMPService] " + error);
    link.SetError(std::make_exception_ptr(std::runtime_error(error)));
  });
  // Ends the wait if the outside service hasn't answered by then.
  Engine::Get().CallAfter(shortLinkSeconds, [link] { link.SetCancelled(); });
  return link.Task();
}

}  // namespace ludo
