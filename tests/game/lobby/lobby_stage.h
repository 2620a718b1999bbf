#pragma once

#include "core/ui/dialog_manager.h"
#include "core/ui/view.h"
#include "data/records/user_data.h"
#include "lobby/leaderboard/leader_board_manager.h"
#include "lobby/main/game_lobby_controller.h"
#include "support/game_stage.h"

namespace ludo {

// The real app, with the questions that tests of the lobby ask.
class LobbyStage : public GameStage {
 public:
  static constexpr const char* BlueKey = GameLobbyController::BlueKeyId;

  void TearDown() override { EXPECT_EQ(errors, std::vector<std::string>{}); }

  static std::string ViewName() { return ClassNameOf(*ViewManager::Instance()->CurrentView()); }
  static GameLobbyController& Lobby() { return *GameLobbyController::Instance(); }
  static bool IsIdle() { return !DialogManager::Instance()->IsAnyDialogOpen() && Lobby().canvasGroup->takesTaps; }

  // Lifts a player of level 4 to the level of the race, without a celebration.
  static void OpenTheRace() {
    User().exp = DataManager::Instance()->GetExpSumToReachLevel(++User().level);
    LeaderBoardManager::Instance()->InitData(true, -600);
  }

  // Taps whatever dialog is open, three times a second, until `stop` holds or the lobby has been idle for two seconds.
  void TapThrough(const std::function<bool()>& stop = [] { return false; }) {
    int idleFrames = 0;
    for (int frame = 0; idleFrames < 120 && !stop(); frame++) {
      ASSERT_LT(frame, 60 * 90) << "the lobby never comes to rest";
      if (frame % 20 == 0 && IsShown("ChestRewardOpenDialog/ContinueCTA"))
        Tap("ChestRewardOpenDialog/ContinueCTA");
      else if (frame % 20 == 0 && DialogManager::Instance()->IsAnyDialogOpen())
        TapAt({12, 900});
      Frames();
      idleFrames = IsIdle() ? idleFrames + 1 : 0;
    }
  }
};

}  // namespace ludo
