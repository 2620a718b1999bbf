#pragma once

#include "core/ui/dialog_manager.h"
#include "core/ui/view.h"
#include "data/records/user_profile.h"
#include "lobby/main/game_lobby_controller.h"
#include "race/leader_board_manager.h"
#include "support/game_stage.h"

namespace ludo {

// The real app, with functions that tests of the lobby need.
class LobbyStage : public GameStage {
 public:
  static constexpr const char* BlueKey = GameLobbyController::BlueKeyId;

  void TearDown() override { EXPECT_EQ(errors, std::vector<std::string>{}); }

  static std::string ViewName() { return ClassNameOf(*ViewManager::Instance()->CurrentView()); }
  static GameLobbyController& Lobby() { return *GameLobbyController::Instance(); }

  // Lifts a player from level 4 to the level that unlocks the race, without the celebration.
  static void OpenTheRace() {
    User().exp = DataManager::Instance()->GetExpSumToReachLevel(++User().level);
    LeaderBoardManager::Instance()->InitData(true, -600);
  }
};

}  // namespace ludo
