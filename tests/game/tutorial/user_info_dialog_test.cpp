#include "screens/user_info/user_info_dialog.h"

#include "platform/scene/camera.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

class UserInfoDialogTest : public GameStage {
 protected:
  void Open() {
    Tap("LobbyMainView/PlayerInfo");
    Wait(0.5);
  }
  void TapAvatar(size_t index) { TapAt(Camera::WorldToScreen(Find("UserInfoDialog/Grid")->Children().at(index)->Position())); }
};

TEST_F(UserInfoDialogTest, TakesNameAndPictureAndKeepsTheNameWhenNoneIsTyped) {
  StartInLobby({.hasChosenName = false});
  Open();
  EXPECT_TRUE(IsShown("UserInfoDialog/Hand"));
  EXPECT_EQ(TextOf("UserInfoDialog/Placeholder"), "Anna");
  TapAvatar(2);
  Tap("UserInfoDialog/Name");
  Type(" Bo ");
  Tap("UserInfoDialog/Select");
  Restart();
  EXPECT_EQ(User().playerName + User().userAvatarUrl, " Bo avatars/zola");

  Wait(1);
  Open();
  EXPECT_FALSE(IsShown("UserInfoDialog/Hand"));
  Tap("UserInfoDialog/Name");
  Type("   ");
  Tap("UserInfoDialog/Select");
  EXPECT_EQ(User().playerName + User().userAvatarUrl, " Bo avatars/zola");
  EXPECT_EQ(errors, std::vector<std::string>{});
}

}  // namespace
}  // namespace ludo
