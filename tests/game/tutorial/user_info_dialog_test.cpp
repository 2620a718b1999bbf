/*
 * Drives the dialog in which players choose their name and picture, from the lobby and from the
 * profile. The tests open it, tap cells of the avatar grid or type, then confirm or leave, and
 * compare the stored user record with what the screen shows. They keep two things apart: the name
 * as it is stored, and the name as the fonts can show it.
 */
#include "accounts/dialogs/user_info_dialog.h"

#include "accounts/social_handle_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "platform/scene/camera.h"
#include "services/util/util.h"
#include "support/account_steps.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

class UserInfoDialogTest : public GameStage {
 protected:
  void Open() {
    Tap("LobbyMainView/PlayerInfo");
    Wait(0.5);
  }
  // Finds the cell by its place in the grid, so the index shifts by one when the Facebook picture
  // takes the first cell. A missing cell throws instead of tapping somewhere else.
  void TapAvatar(size_t index) { TapAt(Camera::WorldToScreen(Find("UserInfoDialog/Grid")->Children().at(index)->Position())); }
};

TEST_F(UserInfoDialogTest, TakesNameAndPictureAndKeepsTheNameWhenNoneIsTyped) {
  // Without a chosen name, the dialog points a hand at the player's first choice. The hand is gone
  // once a name has been chosen.
  StartInLobby({.hasChosenName = false});
  Open();
  EXPECT_TRUE(IsShown("UserInfoDialog/Hand"));
  EXPECT_EQ(TextOf("UserInfoDialog/Placeholder"), "Anna");
  TapAvatar(2);
  Tap("UserInfoDialog/Name");
  Type(" Bo ");
  Tap("UserInfoDialog/Select");
  // Reads the record anew, so the check below covers what was stored and not just what is in
  // memory.
  Restart();
  EXPECT_EQ(User().playerName + User().userAvatarUrl, " Bo avatars/zola");

  Wait(1);
  Open();
  EXPECT_FALSE(IsShown("UserInfoDialog/Hand"));
  Tap("UserInfoDialog/Name");
  // Blanks alone count as no name, so the old one stays, whereas the blanks around " Bo " were
  // kept.
  Type("   ");
  Tap("UserInfoDialog/Select");
  EXPECT_EQ(User().playerName + User().userAvatarUrl, " Bo avatars/zola");
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(UserInfoDialogTest, CanBeLeftWithoutAChoice) {
  StartInLobby({.level = 4});
  const std::string before = User().playerName + User().userAvatarUrl;
  const Vec2 beside{540, 1860};
  const std::pair<const char*, std::function<void()>> waysOut[] = {{"the back key", [&] { Press(Key::Escape); }},
                                                                   {"a tap beside it", [&] { TapAt(beside); }},
                                                                   {"the cross", [&] { Tap("UserInfoDialog/Close"); }}};
  for (const auto& [name, leave] : waysOut) {
    Open();
    // The choice must be dropped if the dialog is left without confirming, whichever way is taken.
    TapAvatar(5);
    leave();
    Wait(0.5);
    EXPECT_FALSE(IsShown("UserInfoDialog/Container")) << name;
    EXPECT_TRUE(IsIdle()) << name;
    EXPECT_EQ(User().playerName + User().userAvatarUrl, before) << name;
  }

  // A tap that puts the keyboard away keeps what was typed.
  Open();
  Tap("UserInfoDialog/Name");
  Type("Bo");
  TapAt(beside);
  Tap("UserInfoDialog/Select");
  EXPECT_EQ(User().playerName, "Bo");
}

TEST_F(UserInfoDialogTest, TheProfileShowsAtOnceWhatWasChosenThere) {
  StartInLobby({.level = 4});
  Tap("Items/ProfileTab");
  Wait(0.5);
  Tap("PlayerProfileView/Face");
  Wait(0.5);
  Tap("UserInfoDialog/Name");
  Type("Bo");
  Tap("UserInfoDialog/Select");
  Wait(0.5);
  // The view was already open beneath the dialog, so it has to refresh its ribbon by itself.
  EXPECT_EQ(TextOf("PlayerProfileView/Ribbon/Name"), "Bo");
  Tap("PlayerProfileView/Close");
  EXPECT_TRUE(IsIdle());
}

// Log-in providers and other players can have names with any characters.
TEST_F(UserInfoDialogTest, ANameIsShownAsFarAsTheFontsGoAndKeptAsItIs) {
  StartInLobby({.name = "\U0001F451"});
  // Stored names and how they are shown. Characters that the fonts lack are dropped and the blanks
  // around them merge, so "Anna", a heart and "Bo" become "Anna Bo". If no usable name is left,
  // "Passenger" stands in, but an empty name stays empty.
  const std::pair<const char*, const char*> cases[] = {
      {"Ọláídé d'Or-Żak 7", "Ọláídé d'Or-Żak 7"},
      {"ليلى", "ليلى"},
      {"\U0001F451Anna \u2764\uFE0F Bo \U0001F1F3\U0001F1EC", "Anna Bo"},
      {"\U0001F469\u200D\U0001F467", "Passenger"},  // the fonts only have the character that joins these two
      {"\u674E\u5C0F\u9F99 Bruce", "Bruce"},
      {"\u03A0\u03B1\u03CD\u03BB\u03BF\u03C2", "Passenger"},  // the fonts have only some Greek letters
      {"", ""},                                               // the name of an empty seat
  };
  for (const auto& [name, shown] : cases) EXPECT_EQ(Util::ShownName(name), shown) << name;

  Open();
  EXPECT_EQ(TextOf("UserInfoDialog/Placeholder"), "Passenger");
  Tap("UserInfoDialog/Select");
  // Confirming without typing keeps the stored name, although the placeholder showed "Passenger"
  // in its place.
  EXPECT_EQ(User().playerName, "\U0001F451");
  Open();
  Tap("UserInfoDialog/Name");
  // What is typed here is filtered before it is stored, unlike a name that came from elsewhere.
  Type("B\U0001F389o");
  Tap("UserInfoDialog/Select");
  EXPECT_EQ(User().playerName, "Bo");
}

TEST_F(UserInfoDialogTest, TheChosenPictureStaysWhileTheFacebookOneComesAndGoes) {
  StartInLobby({.level = 3});
  account_steps::OpenSheet(*this, "Facebook");
  account_steps::FillSheet(*this, "Anna B");
  WaitFor("LoginResult/Succeeded", 3);
  Kill();
  Wait(1);
  ISocialService& facebook = *SocialHandleManager::Instance()->GetProviders(ESocialType::FACEBOOK_SIGNIN);
  const std::vector<std::string>& configured = Config().avatarUrls;
  // Looks the grid up on each call, since its cells change with the log-in.
  const auto cells = [&] { return Find("UserInfoDialog/Grid")->Children().size(); };
  const auto confirm = [&] { return Tap("UserInfoDialog/Select"), User().userAvatarUrl; };

  Open();
  // The extra cell is the Facebook picture, which comes first. So cell 3 holds configured[2].
  EXPECT_EQ(cells(), configured.size() + 1);
  TapAvatar(3);
  EXPECT_EQ(confirm(), configured[2]);
  Open();
  EXPECT_EQ(confirm(), configured[2]);

  // Without the log-in the grid loses its first cell, and the chosen picture moves from index 3 to
  // 2.
  facebook.LoginStatus = ELoginStatus::NotLoggedIn;
  Open();
  EXPECT_EQ(cells(), configured.size());
  facebook.LoginStatus = ELoginStatus::LoggedIn;
  // The Facebook cell returns while the dialog is open. The choice must follow the picture and not
  // the index: cell 2 now holds configured[1].
  Get<UserInfoDialog>("UserInfoDialog").UpdateAvatarsGrid();
  EXPECT_EQ(confirm(), configured[2]);
  Open();
  TapAvatar(0);
  EXPECT_EQ(confirm(), facebook.UserMe->SocialAvatar);
}

}  // namespace
}  // namespace ludo
