#include "accounts/facebook_sign_in_social_service.h"

#include "accounts/login_sdks.h"
#include "platform/base/unicode.h"
#include "services/util/util.h"

namespace ludo {
namespace {

AppStatic<FacebookSignInSocialService> facebookProvider;

FacebookSdk& Facebook() { return Outside<FacebookSdk>::Get(); }

// Longer names are cut, because the backend refuses to save a player with a longer name. Counted in UTF-16 units.
constexpr size_t LongestName = 64;

// Reads a person's profile from an answer of Facebook. None when the entry has no id or no name.
std::optional<SocialUser> ReadProfile(const JsonValue& entry) {
  const std::optional<std::string> id = entry["id"].ToScalar().AsText(), name = entry["name"].ToScalar().AsText();
  if (!id || !name) return std::nullopt;
  const std::optional<std::string> picture = entry["picture"]["data"]["url"].ToScalar().AsText();
  return SocialUser{.TypeSocial = ESocialType::FACEBOOK_SIGNIN,
                    .SocialId = *id,
                    .SocialAvatar = picture.value_or(Facebook().GraphAddress("/" + *id + "/picture?type=normal")),
                    .SocialDisplayName = std::string(CutToUtf16(*name, LongestName))};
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
  if (LoginStatus != ELoginStatus::NotLoggedIn) return;
  LoginStatus = ELoginStatus::LoggingIn;
  LoginAsync().RunWithoutAwait();
}

Task<> FacebookSignInSocialService::LoginAsync() {
  if (!Facebook().CurrentAccessToken()) {
    const std::vector<std::string> permissions = {"public_profile", "user_friends"};
    const FacebookSdk::LoginAnswer answer = co_await Facebook().LogInWithReadPermissions(permissions);
    if (answer.error.empty() && answer.isCancelled) co_return FailLogin(ELoginResult::Cancelled, "");
    if (!answer.error.empty() || answer.rawResult.empty()) co_return FailLogin(ELoginResult::Error, "");
  }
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
  const JsonValue entries = answer.result["data"];
  if (!answer.error.empty() || !entries.IsList()) co_return callback(std::nullopt);
  Friends friends;
  for (size_t i = 0; i < entries.Size(); i++)
    if (const std::optional<SocialUser> profile = ReadProfile(entries[i])) friends[profile->SocialId] = *profile;
  callback(std::move(friends));
}

void FacebookSignInSocialService::GetOwnerInfo(Callback<void(std::optional<SocialUser>)> callback) {
  FetchOwner(std::move(callback)).RunWithoutAwait();
}

Task<> FacebookSignInSocialService::FetchOwner(Callback<void(std::optional<SocialUser>)> callback) {
  const std::string owner = UserId();
  const FacebookSdk::GraphAnswer answer = co_await Facebook().GraphGet("/" + owner + "?fields=id,name,picture");
  if (owner != UserId()) co_return callback(std::nullopt);
  UserMe = answer.error.empty() ? ReadProfile(answer.result) : std::nullopt;
  callback(UserMe);
}

}  // namespace ludo
