#include "accounts/social_service.h"

#include "persistence/prefs/preference_manager.h"

namespace ludo {

EBindState SocialService::BindingStatus() {
  const std::string stored = PreferenceManager::GetBindSocialStatus(BindKey());
  for (const EnumMember& member : EnumMembers<EBindState>())
    if (stored == std::to_string(member.number)) return static_cast<EBindState>(member.number);
  return EnumFromNameIgnoringCase<EBindState>(stored).value_or(EBindState::None);
}

void SocialService::SetBindingStatus(EBindState state) {
  if (state != BindingStatus()) PreferenceManager::SetBindSocialStatus(BindKey(), EnumName(state));
}

void SocialService::SetLoggedIn(std::string newUserId, std::string newToken) {
  LoginStatus = ELoginStatus::LoggedIn;
  userId = std::move(newUserId);
  token = std::move(newToken);
  // If another person was logged in before, forget that person's profile.
  if (UserMe && UserMe->SocialId != userId) UserMe.reset();
}

void SocialService::SetLoggedOut() {
  LoginStatus = ELoginStatus::NotLoggedIn;
  userId.clear();
}

void SocialService::FailLogin(ELoginResult result, const std::string& details) {
  LoginStatus = ELoginStatus::NotLoggedIn;
  OnLogin(*this, result, details);
}

}  // namespace ludo
