/*
 * Plays the account and friends screens by tapping widgets by their paths, and stands in for other
 * players by calling the backend directly. The steps build on each other: `Restore`, for example,
 * opens the sheet, fills it in, settles the profile conflict and waits for the restart. `Somebody`
 * fetches its id from the backend first, because its later requests carry it.
 */
#include "support/account_steps.h"

#include <nlohmann/json.hpp>

#include "accounts/social_handle_manager.h"
#include "data/models/user_models.h"
#include "platform/record/record_json.h"
#include "support/test_backend.h"
#include "support/tutorial_player.h"

namespace ludo::account_steps {

void OpenSheet(GameStage& game, const std::string& provider) {
  if (!game.IsShown("SettingDialog/Container")) game.Tap("TopBar/Settings");
  game.Wait(0.4);
  game.Tap("Accounts/" + provider + "/LogIn");
  game.Wait(0.4);
  if (provider == "Facebook") game.Tap("LoginFBConfirmPopup/LogIn");
}

// Only "Google" is compared, so any other name asks about Facebook.
bool IsBound(const std::string& provider) {
  return SocialHandleManager::IsSocialSynced(provider == "Google" ? ESocialType::GOOGLE_SIGNIN : ESocialType::FACEBOOK_SIGNIN);
}

void FillSheet(GameStage& game, const std::string& name, const std::string& phrase) {
  game.WaitFor("LoginSheet/SignIn", 2);
  game.Wait(0.4);
  // Selecting everything first makes the typed text replace what the field holds, rather than add
  // to it.
  for (const auto& [field, text] : {std::pair("LoginSheet/Name", name), std::pair("LoginSheet/Phrase", phrase)}) {
    game.Tap(field);
    game.Press(Key::SelectAll);
    game.Type(text);
  }
  game.Tap("LoginSheet/SignIn");
}

void LogIn(GameStage& game, const std::string& provider, const std::string& name) {
  OpenSheet(game, provider);
  FillSheet(game, name);
  game.WaitFor("LoginResult/Succeeded", 3);
  game.Wait(0.4);
  game.Tap("LoginResult/Ok");
  game.Wait(0.4);
  // The reward dialog may or may not come up, so its absence doesn't fail the step.
  if (game.IsShown("LoginRewardDialog/Ok")) game.Tap("LoginRewardDialog/Ok");
  game.Tap("SettingDialog/Close");
}

void Choose(GameStage& game, const std::string& card) {
  game.WaitFor("ProfileConflictDialog/Confirm", 3);
  game.Wait(0.4);
  game.Tap("ProfileConflictDialog/" + card);
  game.Tap("ProfileConflictDialog/Confirm");
  game.Wait(0.4);
  game.Tap("InfoDialog/Ok");
}

void WaitForRestart(GameStage& game) {
  // The old lobby must be gone first. `WaitForFirstScreen` would otherwise take it for that of the
  // restarted game and return at once.
  game.WaitUntil([] { return !GameStage::IsInLobby(); }, 2, "the restart");
  game.WaitForFirstScreen();
  game.Wait(0.5);
}

void LogOut(GameStage& game, const std::string& provider) {
  game.Tap("TopBar/Settings");
  game.Wait(0.4);
  game.Tap("Accounts/" + provider + "/LogOut");
  game.Wait(0.4);
  game.Tap("LogoutQuestion/Confirm");
  WaitForRestart(game);
}

void DeclineTutorial(GameStage& game) {
  TutorialPlayer guest(game);
  guest.declines = true;
  // A failed assertion leaves only this function. The calling test goes on unless it checks for
  // the failure.
  ASSERT_TRUE(guest.PlayUntil([&] { return game.IsShown("SelectModeView/Start"); }));
  game.Wait(0.5);
  game.Tap("SelectModeView/Close");
  game.Wait(1);
}

void Restore(GameStage& game, const std::string& name, const std::string& provider) {
  OpenSheet(game, provider);
  FillSheet(game, name);
  Choose(game, "Remote");
  game.Wait(0.5);
  // `Choose` has already closed one InfoDialog. This is a second one, and the restart follows it.
  game.Tap("InfoDialog/Ok");
  WaitForRestart(game);
}

void OpenFriends(GameStage& game, const std::string& tab) {
  if (!game.IsShown("SocialFriendsView/Container")) game.Tap("NavigationBar/FriendsTab");
  game.Wait(0.5);
  game.Tap("SocialFriendsView/" + tab);
  game.Wait(0.7);
}

std::string InRowOf(const std::string& userId, const std::string& widget) { return userId + "_FriendItem/" + widget; }

static nlohmann::json AskAs(const Somebody& person, const std::string& path, std::string body = {}, HttpHeaders headers = {}) {
  const HttpResponse response = person.backend.Call(person.name, path, std::move(body), std::move(headers));
  // A wrong code is recorded, but the body is parsed all the same, and `parse` throws if it isn't
  // JSON.
  EXPECT_EQ(response.code, 200) << path << ": " << response.body;
  return nlohmann::json::parse(response.body);
}

Somebody::Somebody(TestBackend& backend, std::string name, int level) : backend(backend), name(std::move(name)) {
  nlohmann::json player = AskAs(*this, "users/get_user");
  id = player["_id"];
  static constexpr const char* faces[] = {"kofi", "zola", "omar", "nia", "lion", "sade", "malik"};
  // Level 10 gives face 10 % 7 = 3, "nia", with 13750 coins and 90 gems. `this->name` is needed
  // because the parameter `name` has been moved from.
  player.update(
      {{"name", this->name}, {"userAvatarUrl", std::string("avatars/") + faces[level % 7]}, {"coins", level * 1375}, {"gems", level * 9}});
  AskAs(*this, "users/save_user_data", player.dump());
  AskAs(*this, "users/save_user_level", Http::EncodeForm({{"userId", id}, {"level", std::to_string(level)}}));
}

Somebody::Somebody(TestBackend& backend, UserDataModel player) : backend(backend), name(*player.PlayerName) {
  id = AskAs(*this, "users/get_user")["_id"];
  // The backend's id replaces both ids that came with the record, so they agree with the one that
  // later requests send.
  player.Id = player.UserPublicId = id;
  AskAs(*this, "users/save_user_data", WriteJson(player));
}

void Somebody::Bind(const std::string& provider) {
  const nlohmann::json login =
      AskAs(*this, "login/sign_in", Http::EncodeForm({{"provider", provider}, {"name", name}, {"phrase", Phrase}}));
  // Depends on the answer to the sign-in: its id goes into the form and its token into a header.
  AskAs(*this, "account/sync", Http::EncodeForm({{"userId", id}, {"provider", provider}, {"socialId", login["id"]}}),
        {{"ludo-token", login["token"]}});
}

void Somebody::SendGiftTo(const std::string& userId) {
  AskAs(*this, "users/send_gift", nlohmann::json{{"sender", id}, {"receiver", userId}}.dump());
}

void Somebody::FollowInvitation(const std::string& referralCode) {
  AskAs(*this, "users/submit_invitation", nlohmann::json{{"userId", id}, {"referralCode", referralCode}}.dump());
}

}  // namespace ludo::account_steps
