#include "accounts/google_sign_in_social_service.h"

#include <cstdlib>

#include "platform/base/log.h"
#include "platform/device/device.h"

namespace ludo {

static AppStatic<GoogleSignInSocialService> googleProvider;

GoogleSignInSocialService& GoogleSignInSocialService::Instance() { return *googleProvider; }

bool GoogleSignInSocialService::IsValidPlatform() const { return !Device::IsIPhone(); }

void GoogleSignInSocialService::Init() {
  if (initStatus != EInitStatus::NotInitialized) return;
  initStatus = EInitStatus::Initialized;
  const char* webClientId = std::getenv("LUDO_GOOGLE_WEB_CLIENT_ID");
  configuration = {.webClientId = webClientId ? webClientId : "", .requestEmail = true, .requestIdToken = true};
  OnInit(*this, true, "");
}

void GoogleSignInSocialService::Login() {
  if (!IsValidPlatform()) return OnLogin(*this, ELoginResult::Error, "NotValidPlatform");
  if (LoginStatus != ELoginStatus::NotLoggedIn) return;
  LoginStatus = ELoginStatus::LoggingIn;
  SignIn().RunWithoutAwait();
}

Task<> GoogleSignInSocialService::SignIn() {
  std::optional<AccessToken> user;
  try {
    user = co_await Outside<GoogleSdk>::Get().SignIn(configuration);
  } catch (const OperationCancelledError&) {
    co_return FailLogin(ELoginResult::Cancelled, "Canceled");
  } catch (const std::exception& error) {
    Log::Warning(std::string("[GoogleSignIn] ") + error.what());
  }
  if (!user) co_return FailLogin(ELoginResult::Error, "Error occurred");
  SetLoggedIn(user->userId, user->text);
  OnLogin(*this, ELoginResult::Success, "");
}

void GoogleSignInSocialService::Logout() {
  if (!IsValidPlatform()) return;
  SetLoggedOut();
  Outside<GoogleSdk>::Get().SignOut();
}

}  // namespace ludo
