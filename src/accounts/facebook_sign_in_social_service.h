#pragma once

#include "accounts/social_service.h"
#include "platform/base/app_static.h"
#include "platform/loop/task.h"

namespace ludo {

// Log-in with Facebook, which also tells the player's name, picture and friends. Without a network `Init` fails. The log-in then can't be
// used until a later `Init` has succeeded.
class FacebookSignInSocialService : public SocialService {
 public:
  static FacebookSignInSocialService& Instance();

  std::string_view NameSocial() const override { return "FacebookSignIn"; }
  ESocialType TypeSocial() const override { return ESocialType::FACEBOOK_SIGNIN; }
  bool IsValidPlatform() const override { return true; }

  void Init() override;
  void Login() override;
  void Logout() override;
  void OnAppPause(bool pauseStatus) override;
  void GetFriendList(Callback<void(std::optional<Friends>)> callback) override;
  void GetOwnerInfo(Callback<void(std::optional<SocialUser>)> callback) override;

 private:
  std::string_view BindKey() const override { return "KEY_FACEBOOK_SIGNIN"; }

  Task<> InitAsync();
  Task<> LoginAsync();
  Task<> FetchFriends(Callback<void(std::optional<Friends>)> callback);
  Task<> FetchOwner(Callback<void(std::optional<SocialUser>)> callback);
};

}  // namespace ludo
