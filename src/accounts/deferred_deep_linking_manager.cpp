/*
 * Turns resolved invitation links into queued events, and makes the player's own link for sharing.
 * Links come in through OnDeepLinkResolved, wait in m_links and leave one per frame once the
 * loading scene has completed. Standard exceptions thrown while a link is read or its event is
 * raised are reported and logged, and go no further.
 */
#include "accounts/deferred_deep_linking_manager.h"

#include "accounts/social_handle_manager.h"
#include "data/content/built_in_content.h"
#include "data/data_manager.h"
#include "data/models/social_models.h"
#include "data/records/user_profile.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/record/record_json.h"
#include "services/attribution/mmp_service.h"
#include "services/error_reporting/error_reporting_service.h"

namespace ludo {

static void ReportLinkFailure(const std::exception& error) {
  ErrorReportingService::Notify(error.what());
  Log::Error(error.what());
}

void DeferredDeepLinkingManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  MMPService::Instance()->OnDeepLinkResolved.Add({this, &DeferredDeepLinkingManager::OnDeepLinkResolved});
}

// The link leaves the queue before the event is raised. So a listener that throws doesn't get the
// same link again in the next frame, and one that queues another link can't disturb this one.
void DeferredDeepLinkingManager::OnUpdate() {
  if (m_links.empty() || !DataManager::Instance()->IsLoadingSceneCompleted) return;
  const DeeplinksData link = std::move(m_links.back());
  m_links.pop_back();
  TriggerDeeplinkEvent(link);
}

void DeferredDeepLinkingManager::OnDeepLinkResolved(std::string deeplink, std::string passthrough, bool /*isLinkDeferred*/) {
  try {
    const auto inviter = ReadRecord<DeepLinkResolvedModel>(std::string_view(passthrough));
    if (!inviter) throw DataError("The link says nothing about who invited");
    const std::string id = inviter->ReferralId.value_or(""), code = inviter->ReferralCode.value_or("");
    // The code is stored only if the inviter's id came with it. The link is queued either way,
    // with empty strings for what is missing.
    if (!id.empty() && !code.empty()) PreferenceManager::SetInvitation(code);
    m_links.push_back({.Uri = std::move(deeplink),
                       .Domain = ReadBuiltInContent()->shortLinkBase,
                       .Params = {{REFERRAL_ID_KEY, id}, {REFERRAL_CODE_KEY, code}}});
  } catch (const std::exception& error) {
    ReportLinkFailure(error);
  }
}

void DeferredDeepLinkingManager::TriggerDeeplinkEvent(const DeeplinksData& link) {
  try {
    OnDeeplinkEvent.Raise(*this, link);
  } catch (const std::exception& error) {
    ReportLinkFailure(error);
  }
}

// With the referral code ABC, this gives the base followed by ?referral=ABC. The user id isn't in
// it, and GetShortenedDeepLink passes that separately.
std::string DeferredDeepLinkingManager::GetDeepLink() {
  return ReadBuiltInContent()->shortLinkBase + "?" + REFERRAL_CODE_KEY + "=" + DataManager::Instance()->Profile().referralCode;
}

Task<std::string> DeferredDeepLinkingManager::GetShortenedDeepLink() {
  const UserProfile& user = DataManager::Instance()->Profile();
  return MMPService::CreateShortenedLink(GetDeepLink(), user.UserId, user.referralCode);
}

void DeferredDeepLinkingManager::Invite() { InviteAsync().RunWithoutAwait(); }

Task<> DeferredDeepLinkingManager::InviteAsync() {
  DeeplinkURL = co_await GetShortenedDeepLink();
  if (!IsDestroyed()) SocialHandleManager::InviteFriend(DeeplinkURL);
}

}  // namespace ludo
