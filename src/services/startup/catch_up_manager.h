#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/loop/task.h"

namespace ludo {

// Keeps a run in step with the backend. When a save got lost, it sends another one. After a start without a network, it fetches what that
// start has missed, once there is a network and the player is in the lobby. Three things need a restart of the app: a newer configuration,
// a newer copy of the player, and a backend that doesn't know this device. For these, it restarts the app as soon as the player rests. The
// loading scene creates this manager.
class CatchUpManager : public AManager<CatchUpManager> {
 public:
  void OnUpdate() override;
  // Fetches what a start without a network has missed. The run stays offline if the backend doesn't answer, or has a newer copy of the
  // player.
  Task<> CatchUp();

 private:
  bool isOutdated = false;  // there is a newer configuration or a newer copy of the player
  double nextCatchUp = 0, restingSince = 0;
};

}  // namespace ludo
