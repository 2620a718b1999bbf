#include "accounts/stand_in_login.h"

#include "accounts/dialogs/login_sheet.h"
#include "data/models/api_paths.h"
#include "net/backend/request_manager.h"
#include "persistence/prefs/preference_manager.h"

namespace ludo {

std::optional<AccessToken> StandInLogin::Session() const {
  const std::string stored = PreferenceManager::Store().GetText(SessionKey());
  const size_t blank = stored.find(' ');
  if (blank == stored.npos) return std::nullopt;
  return AccessToken{stored.substr(0, blank), stored.substr(blank + 1)};
}

Task<bool> StandInLogin::AskPlayer() const {
  const bool isSignedIn = co_await LoginSheet::Ask(*this);
  co_await Yield();  // the sheet also answers when its scene is destroyed, and the caller must not run inside that
  co_return isSignedIn;
}

Task<StandInLogin::Outcome> StandInLogin::SignIn(std::string name, std::string phrase) const {
  const std::string key = SessionKey();
  const WebFields form = {{"provider", provider}, {"name", name}, {"phrase", phrase}};
  const WebResponse response = co_await RequestManager::PostRequest(RequestManager::GetUrl(api::SignIn), form);
  if (response.ResponseCode == 401) co_return Outcome::WrongPhrase;
  if (response.ResponseCode == 429) co_return Outcome::TooManyTries;
  if (response.ResponseCode == 400) co_return Outcome::BadInput;
  const std::optional<std::string> id = response.Json()["id"].ToScalar().AsText(), token = response.Json()["token"].ToScalar().AsText();
  if (!response.Succeed || !id || !token) co_return Outcome::NoConnection;
  // The token can be stored openly, because the server accepts it only together with this device's secret.
  PreferenceManager::Store().SetText(key, *id + " " + *token);
  co_return Outcome::SignedIn;
}

void StandInLogin::SignOut() const {
  const std::optional<AccessToken> session = Session();
  if (!session) return;
  PreferenceManager::Store().Delete(SessionKey());
  RequestManager::PostRequest(RequestManager::GetUrl(api::SignOut), WebFields{}, {{RequestManager::TokenHeader, session->text}})
      .RunWithoutAwait();
}

Task<FacebookSdk::GraphAnswer> StandInLogin::Read(std::string_view path) const {
  const WebFields headers = {{RequestManager::TokenHeader, Session().value_or(AccessToken{}).text}};
  const WebResponse response = co_await RequestManager::GetRequest(RequestManager::GetUrl(path), {}, headers);
  if (!response.Succeed) co_return FacebookSdk::GraphAnswer{"Status " + std::to_string(response.ResponseCode), {}};
  co_return FacebookSdk::GraphAnswer{"", response.Json()};
}

namespace {

class StandInFacebook : public FacebookSdk {
 public:
  bool IsInitialized() const override { return isInitialized; }
  Task<> Init() override {
    co_await Yield();
    isInitialized = true;
  }
  void ActivateApp() override {}
  void FetchDeferredAppLinkData() override {}
  std::optional<AccessToken> CurrentAccessToken() const override { return login.Session(); }
  Task<LoginAnswer> LogInWithReadPermissions(std::vector<std::string> /*permissions*/) override {
    try {
      const bool isSignedIn = co_await login.AskPlayer();
      co_return LoginAnswer{.isCancelled = !isSignedIn, .rawResult = "{}"};
    } catch (const std::exception& error) {
      co_return LoginAnswer{.error = error.what()};
    }
  }
  void LogOut() override { login.SignOut(); }
  Task<GraphAnswer> GraphGet(std::string path) override {
    return login.Read(path.ends_with("/friends") ? api::GetLoginFriends : api::GetLoginOwner);
  }
  std::string GraphAddress(const std::string& path) const override { return RequestManager::GetUrl("login" + path); }

 private:
  StandInLogin login{"facebook", "Facebook"};
  bool isInitialized = false;
};

class StandInGoogle : public GoogleSdk {
 public:
  Task<std::optional<AccessToken>> SignIn(Configuration /*configuration*/) override {
    if (login.Session())
      co_await Yield();
    else if (!co_await login.AskPlayer())
      throw OperationCancelledError("The player closed the sheet");
    co_return login.Session();
  }
  void SignOut() override { login.SignOut(); }

 private:
  StandInLogin login{"google", "Google"};
};

}  // namespace

std::shared_ptr<FacebookSdk> FacebookSdk::StandIn() { return std::make_shared<StandInFacebook>(); }
std::shared_ptr<GoogleSdk> GoogleSdk::StandIn() { return std::make_shared<StandInGoogle>(); }

}  // namespace ludo
