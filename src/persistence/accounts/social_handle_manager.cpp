/*
 * Gives the two account managers bodies that do nothing: there are no providers, no account counts
 * as synced, and the callbacks for binding and syncing are never called. Only `OnInstanceCreated`
 * of the deep linking manager still runs its base class.
 */
#include "persistence/accounts/social_handle_manager.h"

#include "persistence/accounts/deferred_deep_linking_manager.h"

namespace ludo {

// UNBUILT accounts
void SocialHandleManager::Init() {}
void SocialHandleManager::OnUpdate() {}
std::vector<ESocialType> SocialHandleManager::GetProviders() const { return {}; }
bool SocialHandleManager::IsSocialSynced(ESocialType) { return false; }
void SocialHandleManager::DoBindAccount(ESocialType, BindCallback) {}
void SocialHandleManager::SyncSocialProfile(ISocialService*, ESocialType, Callback<void(bool)>) {}
void SocialHandleManager::Logout(ESocialType) {}
void SocialHandleManager::LogOut() {}
void SocialHandleManager::LoginBackToGuestAccount() {}
void DeferredDeepLinkingManager::OnInstanceCreated() { AManager::OnInstanceCreated(); }
void DeferredDeepLinkingManager::OnUpdate() {}

}  // namespace ludo
