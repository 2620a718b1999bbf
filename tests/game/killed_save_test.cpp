/*
 * Kills a process at random moments while it saves, and checks that the database still opens with
 * one complete state. The child writes version after version and reports through a pipe once the
 * first is stored. The parent then waits, kills it and reads the same file. All rounds share that
 * file, so each child also has to start from what a killed one left behind.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "persistence/cache/config_cache.h"
#include "persistence/cache/player_cache.h"
#include "platform/base/random.h"
#include "support/temporary_folder.h"

namespace ludo {
namespace {

// Writes the version into every city, so that a mixture of two saves can be recognised.
void SetVersion(ConfigDataModel& config, int version) {
  config.ConfigModel->configDataVersion = version;
  for (auto& city : config.RoomCities) city->MinEntryFee = version;
  for (auto& chest : config.Chests) chest->Price = version;
}

// Saves one version after the other until the process is killed.
[[noreturn]] void SaveForEver(const std::filesystem::path& file, int report) {
  {
    Database database(file);
    auto config = ReadConfigDocument();
    auto user = std::make_shared<UserDataModel>();
    user->UserPublicId = "public";
    for (int version = 1;; version++) {
      SetVersion(*config, version);
      ConfigCache(database).SaveConfigDataModel(*config);
      PlayerCache(database).SaveUserData(*user, false);
      // The byte is sent after the first full save, so the parent never looks for a state that
      // doesn't exist yet.
      if (version == 1 && write(report, "1", 1) != 1) _exit(1);
    }
  }
}

TEST(KilledSave, EveryNextStartFindsOneWholeState) {
  const TemporaryFolder folder;
  const std::filesystem::path file = folder.path / "killed.db";
  const size_t cityCount = ReadConfigDocument()->RoomCities.size();
  for (int round = 0; round < 20; round++) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (child == 0) SaveForEver(file, ends[1]);
    // The parent must close its own writing end. Otherwise `read` would wait for ever if the child
    // ended early, instead of returning 0.
    close(ends[1]);
    char first;
    ASSERT_EQ(read(ends[0], &first, 1), 1) << "the saving process ended by itself";
    close(ends[0]);
    // Up to about 0.12 seconds, so that the kill hits different points of a save.
    usleep(static_cast<useconds_t>(Random::Int(0, 120'000)));
    kill(child, SIGKILL);
    // Waits until the child is really gone, so that it no longer has the database open.
    waitpid(child, nullptr, 0);

    Database database(file);
    auto config = ConfigCache(database).GetConfigDataModel();
    ASSERT_TRUE(config) << "round " << round;
    const int version = config->ConfigModel->configDataVersion;
    EXPECT_GE(version, 1);
    EXPECT_EQ(config->RoomCities.size(), cityCount);
    for (const auto& city : config->RoomCities) ASSERT_EQ(city->MinEntryFee, version);
    for (const auto& chest : config->Chests) ASSERT_EQ(chest->Price, version);
    auto user = PlayerCache(database).GetUserDataModel(false);
    ASSERT_TRUE(user);
  }
}

}  // namespace
}  // namespace ludo
