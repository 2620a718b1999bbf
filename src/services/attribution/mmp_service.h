#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/loop/task.h"
#include "platform/outside/attribution.h"
#include "services/analytics/user_main_properties.h"

namespace ludo {

// Connects the game to the service that finds out which advertisement or invitation brought a player: events, purchases and ad revenue go
// out, opened invitation links come in. While the configuration doesn't switch it on, nothing goes out and nothing comes in.
class MMPService : public AService<MMPService> {
 public:
  using Properties = Attribution::Attributes;

  // Raised for every opened link, with the link, the text that came with it, and whether it was opened before the game was installed.
  Event<std::string, std::string, bool> OnDeepLinkResolved;
  // Raised only for links that were opened before the game was installed.
  Event<std::string> OnDeferredDeepLinkResolved;

  // Starts the outside service if its switch is on. Called once in each run.
  void Init(const OrderedMap<std::string, bool>& serviceStatuses, const UserMainProperties& userMainProperties);
  bool AttributionEnabled() const { return isEnabled; }

  static void SendEvent(const Properties& args, std::string_view name);
  // Reports a purchase that the store has completed.
  static void SendInAppPurchase(const std::string& productId, double price, const std::string& currency, const Properties& attributes = {});
  static void SendAdRevenueToMMP(const AdRevenue& revenue);
  // Makes a short link to send to a friend. It leads to `deepLink` and tells who sent the invitation. The task fails when the link can't be
  // made, at the latest after 20 seconds.
  static Task<std::string> CreateShortenedLink(std::string deepLink, std::string userName, std::string userId);

 private:
  // The service to report to; none while it is off.
  static Attribution* Enabled();

  bool isEnabled = false;
};

}  // namespace ludo
