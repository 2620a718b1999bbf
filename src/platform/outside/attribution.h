#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/callback.h"
#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "platform/outside/outside.h"
#include "platform/record/record.h"

namespace ludo {

// The settings of the attribution service. They are packaged with the game, except the two secrets.
struct AttributionSettings : Record {
  LUDO_RECORD(AttributionSettings)
  // These two are secret: they must never stand in a file of the project or in the log.
  std::string ApiKey, ApiSecret;
  bool InitializeOnCreate = true;
  bool AutoIAPComplete = false;
  bool EnableLogging = true;
  int LogLevel = 3;
  bool ClipboardAttribution = false;
  bool CollectOAID = false;
  int64_t DdlTimeoutSec = 0, SessionTimeoutSec = 0, ShortlinkResolveTimeout = 0;
};

struct AdRevenue {
  std::string source, currency;
  double revenue = 0;
  std::string adUnitIdentifier, networkName, adPlacement, adType;
};

// The outside service that finds out which advertisement or invitation brought a player.
class Attribution {
 public:
  using Attributes = OrderedMap<std::string, Scalar>;
  // Called with an opened link, the text that came along with it, and whether it was opened before the game was installed.
  using LinkHandler = Callback<void(std::string link, std::string passthrough, bool isDeferred)>;

  virtual ~Attribution() = default;
  virtual void Start(const AttributionSettings& settings, const std::string& userId) = 0;
  virtual void ReportEvent(const std::string& name, const Attributes& args) = 0;
  virtual void ReportPurchase(const std::string& productId, double price, const std::string& currency, const Attributes& attributes) = 0;
  virtual void ReportAdRevenue(const AdRevenue& revenue) = 0;
  virtual void SetLinkHandler(LinkHandler handler) = 0;
  // Sets a handler that is only called for links that were opened before the game was installed.
  virtual void SetDeferredLinkHandler(Callback<void(std::string link)> handler) = 0;
  // Makes a short link that leads to `baseLink` and names the inviting player. Answers with the link or with an error.
  virtual void CreateShortLink(const std::string& baseLink, const std::string& referrerName, const std::string& referrerId,
                               std::function<void(std::string link, std::string error)> answer) = 0;

  static std::shared_ptr<Attribution> StandIn();
};

// The stand-in for the service: writes reports to the log, and remembers the last ones. Code opens links by calling `ResolveLink` or
// `Open`.
class LocalAttribution : public Attribution {
 public:
  static constexpr size_t Remembered = 100;

  std::string userId;
  std::vector<std::string> reports;  // such as "event tutorial_Complete"
  std::string shortLinkError;        // if set, `CreateShortLink` answers with this error
  double answerSeconds = 0.05;

  // Acts as if the player had opened this link. The game hears of it a moment later.
  void ResolveLink(std::string link, std::string passthrough, bool isDeferred);
  // Acts as if the player had opened this short link, which `CreateShortLink` has made. The link waits until the game has set its handler.
  void Open(std::string link);
  // Makes a new `LocalAttribution` the service of this app life, as if the player had started the app with this link.
  static void OpenAppWith(std::string link);

  void Start(const AttributionSettings& settings, const std::string& newUserId) override;
  void ReportEvent(const std::string& name, const Attributes& args) override;
  void ReportPurchase(const std::string& productId, double price, const std::string& currency, const Attributes& attributes) override;
  void ReportAdRevenue(const AdRevenue& revenue) override;
  void SetLinkHandler(LinkHandler handler) override;
  void SetDeferredLinkHandler(Callback<void(std::string link)> handler) override { deferredLinkHandler = std::move(handler); }
  void CreateShortLink(const std::string& baseLink, const std::string& referrerName, const std::string& referrerId,
                       std::function<void(std::string link, std::string error)> answer) override;

 private:
  void Remember(std::string report);
  LinkHandler linkHandler;
  std::vector<std::string> waitingLinks;
  Callback<void(std::string link)> deferredLinkHandler;
};

}  // namespace ludo
