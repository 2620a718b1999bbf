/*
 * Connects the game's accounts with the Facebook SDK: start-up, log-in, log-out, and reading the
 * player's profile and friends. The public methods return at once and start a coroutine where they
 * have to wait for the SDK; results come back through `OnInit`, `OnLogin` or the given callback.
 * `LoginStatus` allows one log-in at a time, and `UserId()` names the player in the requests, so
 * the friends and the profile need a finished log-in.
 */
#include "persistence/accounts/facebook_sign_in_social_service.h"

#include "core/util/util.h"
#include "persistence/accounts/login_sdks.h"

namespace ludo {
namespace {

AppStatic<FacebookSignInSocialService> facebookProvider;

FacebookSdk& Facebook() { return Outside<FacebookSdk>::Get(); }

std::optional<std::string> TextAt(const nlohmann::json& entry, const char* path) {
  const nlohmann::json::json_pointer place(path);
  // `at` throws for a missing place, so `contains` must come first. A value of another type, such
  // as a number, counts as missing too.
  if (!entry.contains(place) || !entry.at(place).is_string()) return std::nullopt;
  return entry.at(place).get<std::string>();
}

// None for an entry without an id or a name.
std::optional<SocialUser> ReadProfile(const nlohmann::json& entry) {
  const std::optional<std::string> id = TextAt(entry, "/id"), name = TextAt(entry, "/name");
  if (!id || !name) return std::nullopt;
  return SocialUser{.TypeSocial = ESocialType::FACEBOOK_SIGNIN,
                    .SocialId = *id,
                    .SocialAvatar = TextAt(entry, "/picture/data/url").value_or(Facebook().GraphAddress("/" + *id + "/picture?type=normal")),
                    .SocialDisplayName = *name};
}

}  // namespace

FacebookSignInSocialService& FacebookSignInSocialService::Instance() { return *facebookProvider; }

void FacebookSignInSocialService::Init() {
  if (!Util::IsInternetReachable()) return OnInit(*this, false, "");
  InitAsync().RunWithoutAwait();
}

Task<> FacebookSignInSocialService::InitAsync() {
  if (!Facebook().IsInitialized()) {
    co_await Facebook().Init();
    // The SDK may still hold a token from an earlier run. The player is then logged in without
    // seeing a dialog.
    if (const auto session = Facebook().CurrentAccessToken(); session && Facebook().IsInitialized())
      SetLoggedIn(session->userId, session->text);
    else
      LoginStatus = ELoginStatus::NotLoggedIn;
    initStatus = EInitStatus::Initialized;
  }
  Facebook().ActivateApp();
  Facebook().FetchDeferredAppLinkData();
  OnInit(*this, true, "");
}

void FacebookSignInSocialService::Login() {
  if (!IsValidPlatform()) return OnLogin(*this, ELoginResult::Error, "NotValidPlatform");
  if (!Util::IsInternetReachable()) return OnLogin(*this, ELoginResult::Error, "NoNetwork");
  // While a log-in runs or the player is logged in already, the call ends here without any
  // `OnLogin`. The status changes before the coroutine starts, so a second tap can't open a second
  // dialog.
  if (LoginStatus != ELoginStatus::NotLoggedIn) return;
  LoginStatus = ELoginStatus::LoggingIn;
  LoginAsync().RunWithoutAwait();
}

Task<> FacebookSignInSocialService::LoginAsync() {
  if (!Facebook().CurrentAccessToken()) {
    const std::vector<std::string> permissions = {"public_profile", "user_friends"};
    const FacebookSdk::LoginAnswer answer = co_await Facebook().LogInWithReadPermissions(permissions);
    // An error outranks the cancel flag: an answer with both is reported as an error.
    if (answer.error.empty() && answer.isCancelled) co_return FailLogin(ELoginResult::Cancelled, "");
    if (!answer.error.empty() || answer.rawResult.empty()) co_return FailLogin(ELoginResult::Error, "");
  }
  // Read the token again, because the dialog may have just created it. An answer without an error
  // doesn't prove that there is one.
  const std::optional<AccessToken> session = Facebook().CurrentAccessToken();
  if (!session) co_return FailLogin(ELoginResult::Error, "");
  SetLoggedIn(session->userId, session->text);
  OnLogin(*this, ELoginResult::Success, "");
}

void FacebookSignInSocialService::Logout() {
  if (!IsValidPlatform()) return;
  SetLoggedOut();
  Facebook().LogOut();
}

void FacebookSignInSocialService::OnAppPause(bool pauseStatus) {
  if (!pauseStatus && Facebook().IsInitialized()) Facebook().ActivateApp();
}

void FacebookSignInSocialService::GetFriendList(Callback<void(std::optional<Friends>)> callback) {
  FetchFriends(std::move(callback)).RunWithoutAwait();
}

Task<> FacebookSignInSocialService::FetchFriends(Callback<void(std::optional<Friends>)> callback) {
  const FacebookSdk::GraphAnswer answer = co_await Facebook().GraphGet("/" + UserId() + "/friends");
  // The callback gets nothing when the request failed, but an empty collection when the player has
  // no listed friends.
  if (!answer.error.empty() || !answer.result.contains("data") || !answer.result["data"].is_array()) co_return callback(std::nullopt);
  Friends friends;
  for (const nlohmann::json& entry : answer.result["data"])
    if (const std::optional<SocialUser> profile = ReadProfile(entry)) friends[profile->SocialId] = *profile;
  callback(std::move(friends));
}

void FacebookSignInSocialService::GetOwnerInfo(Callback<void(std::optional<SocialUser>)> callback) {
  FetchOwner(std::move(callback)).RunWithoutAwait();
}

Task<> FacebookSignInSocialService::FetchOwner(Callback<void(std::optional<SocialUser>)> callback) {
  const std::string owner = UserId();
  const FacebookSdk::GraphAnswer answer = co_await Facebook().GraphGet("/" + owner + "?fields=id,name,picture");
  // The player may have logged out or changed during the wait. The late answer is then dropped,
  // and `UserMe` stays untouched.
  if (owner != UserId()) co_return callback(std::nullopt);
  // A failed request also clears the profile that was kept before.
  UserMe = answer.error.empty() ? ReadProfile(answer.result) : std::nullopt;
  callback(UserMe);
}

}  // namespace ludo
