#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/loop/task.h"

namespace ludo {

// Keeps a run in step with the backend. When a save got lost, it sends another one. When the start had no network, it fetches what that has
// missed, once the player is in the lobby and there is a network. Other things take a new start: a newer configuration, a newer copy of the
// player, or a backend that doesn't know this device. For these it restarts the app as soon as the player rests. Loading makes it.
class CatchUpManager : public AManager<CatchUpManager> {
 public:
  void OnUpdate() override;
  // Fetches what a start without a network has missed. The run stays offline if the backend doesn't answer, or has a newer copy of the
  // player.
  Task<> CatchUp();

 private:
  bool isOutdated = false;  // by a newer configuration or copy of the player
  double nextCatchUp = 0, restingSince = 0;
};

}  // namespace ludo
