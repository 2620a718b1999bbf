#pragma once

#include "accounts/login_sdks.h"
#include "accounts/social_service.h"

namespace ludo {

// Sign-in with Google. The game only learns the player's id from it, no profile and no friends.
class GoogleSignInSocialService : public SocialService {
 public:
  static GoogleSignInSocialService& Instance();

  std::string_view NameSocial() const override { return "GoogleSignIn"; }
  ESocialType TypeSocial() const override { return ESocialType::GOOGLE_SIGNIN; }
  bool IsValidPlatform() const override;

  void Init() override;
  void Login() override;
  void Validate() override { Login(); }
  void Logout() override;

 private:
  std::string_view BindKey() const override { return "KEY_GOOGLE_SIGNIN"; }
  Task<> SignIn();

  GoogleSdk::Configuration configuration;
};

}  // namespace ludo
