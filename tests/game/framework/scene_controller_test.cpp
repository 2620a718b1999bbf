#include "services/startup/scene_controller.h"

#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/outside/analytics.h"
#include "services/analytics/analytics_service.h"
#include "support/ui_driver.h"

namespace ludo {
namespace {

struct LobbyController : SceneController {};

class SceneControllerTest : public AppTest {
 protected:
  SceneControllerTest() {
    Scenes::Register("MainScreen", [](SceneObject& root) { root.AddChild("Lobby").Add<LobbyController>(); });
    Scenes::Register("Ludo", [](SceneObject& root) { root.AddChild("Match"); });
    Scenes::Load("MainScreen");
    Frames(2);
  }
  static SceneController& Scene() { return *SceneController::Instance(); }
};

TEST_F(SceneControllerTest, StartsTheDefaultMatchOfAMode) {
  DataManager& data = *DataManager::Instance();
  FillSettings(*data.configData, *ReadConfigDocument());
  GameData::CurrentRoom() = data.configData->roomsData.front();
  // An unknown mode is tried first: it reports one error and leaves the lobby, with its
  // controller, in place for the second try. The tutorial flag must stay off when no match starts.
  Scene().StartRoutine(Scene().StartDefaultGame(EGameType::Tutorial, "Chess"));
  Frames(2);
  EXPECT_EQ(Scenes::ActiveName(), "MainScreen");
  EXPECT_FALSE(PreferenceManager::GetIsInTutorialGame());
  EXPECT_EQ(errors.size(), 1U);

  Scene().StartRoutine(Scene().StartDefaultGame(EGameType::Tutorial, "Quick"));
  Frames(2);
  EXPECT_EQ(Scenes::ActiveName(), "Ludo");
  EXPECT_TRUE(PreferenceManager::GetIsInTutorialGame());
  EXPECT_EQ(GameData::GameStartData()->gameType, EGameType::Tutorial);
  EXPECT_EQ(data.GetGameModeData(data.userData->gameModeId)->displayName, "Quick");
}

TEST_F(SceneControllerTest, TheFirstProfileEndsTheTutorialForTheStatistics) {
  auto analytics = std::make_shared<LocalAnalytics>();
  // The local analytics go in before Init, so that the service starts up with them.
  Outside<Analytics>::Use(analytics);
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, {});
  Frames(10);
  // Returns the names of the events sent by this one change, each followed by a space. No frame
  // runs in between, so the events must be sent during the call.
  auto change = [&](const std::string& name) {
    analytics->events.clear();
    Scene().ChangeUserInfo(name, "https://faces.example/images/avatar_3.png", false);
    std::string sent;
    for (const auto& event : analytics->events) sent += event.name + " ";
    return sent;
  };
  EXPECT_EQ(change("Ann"), "pro_profileCreate_click tutorial_Complete ");
  // Only the last part of the picture's address is sent. This must be read before the next change,
  // which clears the events.
  EXPECT_EQ(analytics->events.front()["avatar_id"], "avatar_3.png");
  EXPECT_EQ(change("Bob"), "");
  // The second change sends nothing, but the name is still taken over.
  EXPECT_EQ(DataManager::Instance()->userData->playerName, "Bob");
}

}  // namespace
}  // namespace ludo
