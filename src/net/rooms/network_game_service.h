#pragma once

#include "core/singletons/mono_singleton.h"
#include "net/rooms/network_game_runner.h"

namespace ludo {

// The app's one entry to the rooms layer; it owns the runner, which does the work. It lives across scenes and counts as initialised once
// the match scene has named the player. Its connection ends with a restart of the app. Otherwise the other players in a room would wait for
// a player who has gone.
class NetworkGameService : public AService<NetworkGameService> {
 public:
  // The packaged file of the game's settings.
  static constexpr const char* NetworkGameSettingsName = "NetworkGameSettings";
  static constexpr const char* NetworkGameRunnerContainerName = "NetworkGameRunnerContainer";

  void Initialize() override;
  // Makes the runner ready for this player. Later calls only change the player.
  void Initialize(const std::string& userId, const ANetworkGameSettingsAsset& settings);

  ludo::NetworkGameRunner& NetworkGameRunner() const { return *networkGameRunner; }

 private:
  Ref<ludo::NetworkGameRunner> networkGameRunner;
};

}  // namespace ludo
