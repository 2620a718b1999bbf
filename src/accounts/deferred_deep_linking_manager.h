#pragma once

#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/loop/task.h"

namespace ludo {

// An invitation link that the player has opened.
struct DeeplinksData {
  std::string Uri, Domain, SubDomain;
  // The inviter's user id and referral code.
  OrderedMap<std::string, std::string> Params;

  const std::string& ToString() const { return Uri; }
};

// Makes the player's invitation link, and holds the links that reach the game until it has loaded. The last invitation among them is kept
// on the device, and passed to the listener, SocialHandleManager.
class DeferredDeepLinkingManager : public AManager<DeferredDeepLinkingManager> {
 public:
  static constexpr const char *REFERRAL_CODE_KEY = "referral", *REFERRAL_ID_KEY = "userId";

  // One link a frame, the newest first. Subscribe with `AddOnce`.
  Event<DeferredDeepLinkingManager&, const DeeplinksData&> OnDeeplinkEvent;
  // The last invitation link that was shared.
  std::string DeeplinkURL;

  void OnInstanceCreated() override;
  void OnUpdate() override;

  // The link with the player's referral code, in full and shortened.
  static std::string GetDeepLink();
  static Task<std::string> GetShortenedDeepLink();
  // Shares the short link once it is there.
  void Invite();

  // Queues a link. `passthrough` is JSON that tells who invited.
  void OnDeepLinkResolved(std::string deeplink, std::string passthrough, bool isLinkDeferred);
  void TriggerDeeplinkEvent(const DeeplinksData& link);

 private:
  Task<> InviteAsync();

  std::vector<DeeplinksData> m_links;
};

}  // namespace ludo
