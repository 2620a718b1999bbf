/*
 * Checks how the Facebook sign-in turns the answers of its SDK into friends, names, log-in results
 * and binding states. A scripted SDK takes the place of the outside one and hands out what a test
 * has put into it. Its coroutines have nothing to wait for, so the tests read the results directly
 * after the call, without letting time pass.
 */
#include "accounts/facebook_sign_in_social_service.h"
#include "accounts/login_sdks.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/device/device.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

// Gives the answers that a test sets. The stand-in would never give them.
struct ScriptedFacebook : FacebookSdk {
  // A test sets these before it calls the provider, because the coroutines below return the value
  // of that moment.
  LoginAnswer login;
  GraphAnswer graph;

  bool IsInitialized() const override { return true; }
  Task<> Init() override { co_return; }
  void ActivateApp() override {}
  void FetchDeferredAppLinkData() override {}
  std::optional<AccessToken> CurrentAccessToken() const override { return std::nullopt; }
  Task<LoginAnswer> LogInWithReadPermissions(std::vector<std::string>) override { co_return login; }
  void LogOut() override {}
  Task<GraphAnswer> GraphGet(std::string) override { co_return graph; }
  std::string GraphAddress(const std::string& path) const override { return "https://graph" + path; }
};

class SocialProvidersTest : public AppTest {
 protected:
  // The members below are initialised before this body runs, so the provider is fetched before the
  // scripted SDK is in place. It therefore has to look the SDK up when it needs it, not when it is
  // created.
  SocialProvidersTest() {
    Outside<FacebookSdk>::Use(sdk);
    Device::SetNetwork(Reachability::ReachableViaLocalAreaNetwork);
  }
  std::shared_ptr<ScriptedFacebook> sdk = std::make_shared<ScriptedFacebook>();
  FacebookSignInSocialService& provider = FacebookSignInSocialService::Instance();
};

// In the first answer, the person without a name and the bare 7 are left out. B has no picture and
// gets an address made from the id, while C keeps "c.png". An empty list is still a list and gives
// "", but a number or null in its place gives no list.
TEST_F(SocialProvidersTest, OddAnswersAboutPeopleAreAlwaysAnswered) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"data": [{"id": "1"}, 7, {"id": "2", "name": "B"}, {"id": "3", "name": "C", "picture": {"data": {"url": "c.png"}}}]})",
       "B https://graph/2/picture?type=normal;C c.png;"},
      {R"({"data": []})", ""},
      {R"({"data": 3})", "none"},
      {"null", "none"}};
  for (const auto& [answer, expected] : cases) {
    sdk->graph.result = JsonValue::Parse(answer);
    std::string seen;
    provider.GetFriendList([&](std::optional<ISocialService::Friends> friends) {
      if (!friends) seen = "none";
      for (const auto& [id, user] : friends.value_or(ISocialService::Friends()))
        seen += user.SocialDisplayName + " " + user.SocialAvatar + ";";
    });
    EXPECT_EQ(seen, expected);
    // None of these answers describes a person, so the owner has to be none. The flag starts as
    // false, so a callback that isn't called fails the check as well.
    bool isAnsweredWithNone = false;
    provider.GetOwnerInfo([&](std::optional<SocialUser> owner) { isAnsweredWithNone = !owner; });
    EXPECT_TRUE(isAnsweredWithNone);
  }
}

TEST_F(SocialProvidersTest, NobodyGetsANameUnderWhichTheBackendTakesNoSaves) {
  // The name of 100 letters has to be cut to 64. The callback is null here, which the provider has
  // to bear, and the result is read from UserMe instead.
  sdk->graph.result = JsonValue::Parse(R"({"id": "1", "name": ")" + std::string(100, 'N') + "\"}");
  provider.GetOwnerInfo(nullptr);
  EXPECT_EQ(provider.UserMe->SocialDisplayName, std::string(64, 'N'));
}

TEST_F(SocialProvidersTest, ALogInThatDoesNotSucceedLeavesTheWayFreeForTheNext) {
  // A first text that isn't empty means an error, even with the flag set. With that text empty,
  // the flag decides for Cancelled. Without both, the result is an error, whatever the last text
  // says.
  const std::pair<FacebookSdk::LoginAnswer, ELoginResult> cases[] = {{{"broken", true, "{}"}, ELoginResult::Error},
                                                                     {{"", true, ""}, ELoginResult::Cancelled},
                                                                     {{"", false, ""}, ELoginResult::Error},
                                                                     {{"", false, "no token comes with it"}, ELoginResult::Error}};
  for (const auto& [answer, expected] : cases) {
    sdk->login = answer;
    // Starts as a value that no case expects. If a failed log-in left the provider busy, the next
    // one wouldn't answer and this would stay Unknown.
    ELoginResult seen = ELoginResult::Unknown;
    provider.OnLogin = [&](ISocialService&, ELoginResult result, const std::string&) { seen = result; };
    provider.Login();
    EXPECT_EQ(seen, expected);
  }
}

TEST_F(SocialProvidersTest, TheStoredBindingIsReadLeniently) {
  using enum EBindState;
  // Upper and lower case make no difference. An empty or unknown word such as "bound" counts as
  // not bound instead of causing an error.
  for (const auto& [stored, state] : {std::pair("Binded", Binded), {"binded", Binded}, {"1", Binding}, {"", None}, {"bound", None}}) {
    PreferenceManager::SetBindSocialStatus("KEY_FACEBOOK_SIGNIN", stored);
    EXPECT_EQ(provider.BindingStatus(), state) << stored;
  }
}

}  // namespace
}  // namespace ludo
