#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "accounts/social_data.h"
#include "platform/base/enum_names.h"
#include "platform/base/ordered_map.h"

namespace ludo {

enum class EInitStatus : uint8_t { NotInitialized, Initializing, Initialized };
LUDO_ENUM_NAMES(EInitStatus, NotInitialized, Initializing, Initialized)

enum class ELoginStatus : uint8_t { NotLoggedIn, LoggingIn, LoggedIn };

// How far a provider's account is bound to the player on this device. Stored by name.
enum class EBindState { None, Binding, Binded };
LUDO_ENUM_NAMES(EBindState, None, Binding, Binded)

// One outside log-in service, as SocialHandleManager sees it. Providers are no scene objects, so they and their log-in outlive a restart of
// the app. Call them on the main thread; they also call back there.
class ISocialService {
 public:
  using InitHandler = Callback<void(ISocialService& service, bool result, const std::string& details)>;
  using LoginHandler = Callback<void(ISocialService& service, ELoginResult result, const std::string& details)>;
  // The friends' profiles, by social id.
  using Friends = OrderedMap<std::string, SocialUser>;

  virtual ~ISocialService() = default;

  // Called when `Init` and `Login` end.
  InitHandler OnInit;
  LoginHandler OnLogin;
  ELoginStatus LoginStatus = ELoginStatus::NotLoggedIn;
  // The profile of the logged-in player, once it is known.
  std::optional<SocialUser> UserMe;

  virtual std::string_view NameSocial() const = 0;
  virtual ESocialType TypeSocial() const = 0;
  // The social id of the logged-in player; empty after a log-out.
  virtual const std::string& UserId() const = 0;
  // The secret text that proves the last log-in. Never log it.
  virtual const std::string& Token() const = 0;
  virtual EInitStatus InitStatus() const = 0;
  virtual EBindState BindingStatus() = 0;
  virtual void SetBindingStatus(EBindState state) = 0;

  virtual bool IsValidPlatform() const = 0;
  virtual void Init() = 0;
  // Logs the player in. Does nothing, and doesn't call back, unless the status is `NotLoggedIn`.
  virtual void Login() = 0;
  // Restores the log-in of a bound account when the app starts.
  virtual void Validate() = 0;
  virtual void Logout() = 0;
  virtual void Tick() = 0;
  virtual void OnAppPause(bool pauseStatus) = 0;
  // Both always call back. The result has no value when the service can't tell.
  virtual void GetFriendList(Callback<void(std::optional<Friends>)> callback) = 0;
  virtual void GetOwnerInfo(Callback<void(std::optional<SocialUser>)> callback) = 0;
};

// What all providers have in common: who is logged in, and the binding state in the preferences.
class SocialService : public ISocialService {
 public:
  const std::string& UserId() const override { return userId; }
  const std::string& Token() const override { return token; }
  EInitStatus InitStatus() const override { return initStatus; }
  EBindState BindingStatus() override;
  void SetBindingStatus(EBindState state) override;

  void Validate() override {}
  void Tick() override {}
  void OnAppPause(bool /*pauseStatus*/) override {}
  void GetFriendList(Callback<void(std::optional<Friends>)> callback) override { callback(std::nullopt); }
  void GetOwnerInfo(Callback<void(std::optional<SocialUser>)> callback) override { callback(std::nullopt); }

 protected:
  // The key of the preference that holds the binding state.
  virtual std::string_view BindKey() const = 0;

  void SetLoggedIn(std::string newUserId, std::string newToken);
  void SetLoggedOut();
  void FailLogin(ELoginResult result, const std::string& details);

  EInitStatus initStatus = EInitStatus::NotInitialized;

 private:
  std::string userId, token;
};

}  // namespace ludo
