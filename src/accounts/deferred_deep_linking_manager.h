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

// Makes the player's invitation link, and keeps the links that have opened the game until the game has loaded. Each link is then passed to
// SocialHandleManager. The latest invitation is also stored on the device.
class DeferredDeepLinkingManager : public AManager<DeferredDeepLinkingManager> {
 public:
  static constexpr const char *REFERRAL_CODE_KEY = "referral", *REFERRAL_ID_KEY = "userId";

  // Raised for each link, one per frame, the newest first. Subscribe with `AddOnce`, so that the same listener isn't called twice.
  Event<DeferredDeepLinkingManager&, const DeeplinksData&> OnDeeplinkEvent;
  // The last invitation link that was shared.
  std::string DeeplinkURL;

  void OnInstanceCreated() override;
  void OnUpdate() override;

  // The player's invitation link. It contains their referral code. The second function returns it in shortened form.
  static std::string GetDeepLink();
  static Task<std::string> GetShortenedDeepLink();
  // Makes the short link and shares it.
  void Invite();

  // Queues a link. `passthrough` is JSON that says which player sent the invitation.
  void OnDeepLinkResolved(std::string deeplink, std::string passthrough, bool isLinkDeferred);
  void TriggerDeeplinkEvent(const DeeplinksData& link);

 private:
  Task<> InviteAsync();

  std::vector<DeeplinksData> m_links;
};

}  // namespace ludo
