/*
 * Checks that preferences survive restarts, pauses and lost or damaged storage. The fixture plays
 * several app lives in one temporary folder: Start ends the old engine and begins a new one on the
 * same data, while OnDisk reads the database behind the manager's back. Setters change only memory
 * at first; the database follows at the end of a frame, on a pause or quit, and when the engine
 * ends.
 */
#include "persistence/prefs/preference_manager.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/util/string_extension.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "platform/device/device.h"
#include "platform/loop/engine.h"
#include "platform/object/scene_object.h"
#include "platform/storage/database.h"
#include "platform/storage/files.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// Several lives of the app on one device.
class PreferenceManagerTest : public testing::Test {
 protected:
  PreferenceManagerTest() { Start(); }
  ~PreferenceManagerTest() override { engine.reset(); }
  void Start() {
    // Ending the old engine stores what is still pending. Tests rely on this when they set values
    // and restart without running a frame.
    engine.reset();
    engine.emplace(std::make_shared<VirtualClock>());
    Device::SetDataFolder(folder);
  }
  // The preferences that the next life would find if it started now.
  Preferences OnDisk() {
    // The writing is done by a worker. Without the wait, the database could still hold the older
    // values.
    engine->WaitForWorker();
    Database database(folder + "/cache.db");
    Preferences preferences;
    preferences.ReadFrom(database);
    return preferences;
  }

  // The order matters: folder is built from temporary, and engine comes last so that it is
  // destroyed while the folder still exists.
  const TemporaryFolder temporary;
  const std::string folder = temporary.path;
  std::optional<Engine> engine;
};

TEST_F(PreferenceManagerTest, AFreshDeviceHasItsDefaults) {
  EXPECT_EQ(PreferenceManager::GetUserId(), "");
  EXPECT_EQ(PreferenceManager::GetMultiplayerMatchPlayersCount(), 2);
  EXPECT_EQ(PreferenceManager::GetPlayerMode(), std::nullopt);
  EXPECT_EQ(PreferenceManager::GetTutorialVersion(), -1);
  EXPECT_EQ(PreferenceManager::GetTutorialCompletedStepOrder(), -1);
  EXPECT_EQ(PreferenceManager::GetTutorialReachedStepOrder(), -1);
  EXPECT_TRUE(PreferenceManager::IsMusicOn() && PreferenceManager::IsSoundsOn() && PreferenceManager::GetIsFirstTimeInTutorial());
  EXPECT_FALSE(PreferenceManager::UserInfoChanged());
  EXPECT_EQ(PreferenceManager::GetLastAppStartTime(), -1);
  EXPECT_EQ(PreferenceManager::GetInGameTime(), 0);
  EXPECT_EQ(PreferenceManager::GetAppPausedTime(), std::nullopt);
  EXPECT_TRUE(PreferenceManager::GetUsedBotReactions().empty());
  EXPECT_EQ(PreferenceManager::GetLastMatchState(), std::nullopt);
}

TEST_F(PreferenceManagerTest, RemembersEverythingAcrossARestart) {
  // One value of each kind, so that the comparison after the restart also shows that each kept its
  // type.
  const RoomProperties room = {
      {"GameRound", 3}, {"GameStartTimer", 5.0}, {"Initialized", true}, {"GameModeId", "quick"}, {"None", nullptr}};
  PreferenceManager::SaveUserId("7");
  PreferenceManager::SetLastPlaySetup(EGameType::VersusAI, 4, true, "12345", "quick", "x10", PlayerModeType::Teams);
  PreferenceManager::SetLastMatchState(room);
  PreferenceManager::SetUsedBotReactions({std::make_shared<UsedBotReactionData>("r", "g", "c")});
  // A float can't hold this: near 1.7 billion its steps are 128 seconds wide, and the eighth of a
  // second would be lost.
  PreferenceManager::SetLastAppStartTime(1'767'225'600.125);
  PreferenceManager::SetTrainingMatchStepPassed(3, 5);
  PreferenceManager::SetMusicOn(false);
  Start();

  // While no public id is stored, the plain user id stands in for it.
  EXPECT_EQ(PreferenceManager::GetUserPublicId(), "7");
  PreferenceManager::SaveUserPublicId("ludo-7");
  EXPECT_EQ(PreferenceManager::GetUserPublicId(), "ludo-7");
  EXPECT_EQ(PreferenceManager::GetGameType(), EGameType::VersusAI);
  EXPECT_EQ(PreferenceManager::GetMultiplayerMatchPlayersCount(), 4);
  EXPECT_TRUE(PreferenceManager::GetMultiplayerMatchIsJoining());
  EXPECT_EQ(PreferenceManager::GetMultiplayerMatchRoomName(), "12345");
  EXPECT_EQ(PreferenceManager::GetGameMode(), "quick");
  EXPECT_EQ(PreferenceManager::GetFeeMultiplier(), "x10");
  EXPECT_EQ(PreferenceManager::GetPlayerMode(), PlayerModeType::Teams);
  EXPECT_EQ(PreferenceManager::GetLastMatchState(), room);
  EXPECT_EQ(PreferenceManager::GetTutorialMatchState(), std::nullopt);
  ASSERT_EQ(PreferenceManager::GetUsedBotReactions().size(), 1U);
  EXPECT_EQ(PreferenceManager::GetUsedBotReactions()[0]->CategoryId, "c");
  EXPECT_EQ(PreferenceManager::GetLastAppStartTime(), 1'767'225'600.125);
  EXPECT_TRUE(PreferenceManager::GetTrainingMatchStepPassed(3, 5));
  // The order of the two numbers counts: match 3, turn 5 is another key than match 5, turn 3.
  EXPECT_FALSE(PreferenceManager::GetTrainingMatchStepPassed(5, 3));
  EXPECT_TRUE(PreferenceManager::Store().Has("match_number_3:turn_number_5"));
  EXPECT_FALSE(PreferenceManager::IsMusicOn());

  // Saving an empty state or list leaves nothing behind, so reading it gives the same as on a
  // fresh device.
  PreferenceManager::SetLastMatchState({});
  PreferenceManager::SetUsedBotReactions({});
  EXPECT_EQ(PreferenceManager::GetLastMatchState(), std::nullopt);
  EXPECT_FALSE(PreferenceManager::Store().Has("preference_used_bot_reactions"));
}

TEST_F(PreferenceManagerTest, IsWrittenAtTheEndOfAFrameAndWhenTheAppLeaves) {
  PreferenceManager::SetTurnNumber(4);
  EXPECT_FALSE(OnDisk().Has("turn_number"));
  engine->RunFrame();
  EXPECT_EQ(OnDisk().GetInt("turn_number"), 4);

  // Preferences that other components write when they are told of a pause must be stored too, in whatever order the components are told.
  struct Writer : Component {
    // This component may be told after the preferences were, so storing them must wait until
    // everybody has been told.
    void OnAppPause(bool paused) override {
      if (paused) PreferenceManager::SetAppPausedTime(12.5);
    }
    void OnAppQuit() override { PreferenceManager::SetInGameTime(99); }
  };
  SceneObject::New("Writer").Add<Writer>();
  engine->RunFrame();
  engine->SetSuspended(true);
  engine->RunFrame();
  EXPECT_EQ(OnDisk().GetText("app_paused_time"), "12.5");
  engine->Quit();
  engine->RunFrame();
  EXPECT_EQ(OnDisk().GetText("in_game_time"), "99");
}

TEST_F(PreferenceManagerTest, OutlivesTheLossOfTheDatabase) {
  const std::string file = folder + "/preferences.json";
  // The second text lacks its closing brace. It can't be read, so the turn number falls back to 0.
  const std::pair<const char*, int> cases[] = {{R"({"user_id":"7","turn_number":4})", 4}, {R"({"turn_number":4)", 0}};
  for (const auto& [text, turn] : cases) {
    // The engine must let go of the database before its file is removed.
    engine.reset();
    std::filesystem::remove(folder + "/cache.db");
    ReplaceFile(file, text);
    Start();
    EXPECT_EQ(PreferenceManager::GetTurnNumber(), turn);
    PreferenceManager::SetTurnNumber(turn + 1);
    Start();
    // The first start takes the values over from the JSON file; the second must not do so again.
    // Otherwise the turn would be 4 again and not 5.
    EXPECT_EQ(PreferenceManager::GetTurnNumber(), turn + 1) << "and never again";
  }
  // An unreadable file is kept under another name with its text unchanged.
  EXPECT_EQ(ReadFile(file + ".damaged"), cases[1].first);
}

TEST_F(PreferenceManagerTest, OnlyOneMeansYes) {
  for (int stored : {2, 0, -1}) {
    PreferenceManager::Store().SetInt("first_win", stored);
    EXPECT_FALSE(PreferenceManager::GetHasUserEverWonGame());
  }
  PreferenceManager::SetUserHasEverWonGame();
  EXPECT_TRUE(PreferenceManager::GetHasUserEverWonGame());
  // A stored number that matches no mode reads as no mode at all.
  PreferenceManager::Store().SetInt("preference_player_mode", 77);
  EXPECT_EQ(PreferenceManager::GetPlayerMode(), std::nullopt);
}

TEST_F(PreferenceManagerTest, ADamagedMatchIsAnErrorForWhoeverAsks) {
  // The last text unpacks properly and is valid JSON, so it is the content that must be refused.
  const std::string texts[] = {"@@@", "AAAA", "/////w==", StringExtension::CompressGZip(R"({"a":{"$type":"System.Process"}})")};
  for (const std::string& text : texts) {
    PreferenceManager::Store().SetText("preference_match_state", text);
    EXPECT_THROW(PreferenceManager::GetLastMatchState(), DataError) << text;
  }
  // Saving an empty state also gets rid of the damaged one.
  PreferenceManager::SetLastMatchState({});
  EXPECT_EQ(PreferenceManager::GetLastMatchState(), std::nullopt);
}

}  // namespace
}  // namespace ludo
