#pragma once

#include "core/singletons/mono_singleton.h"

namespace ludo {

class AGameplayEvent;

// Tells its listeners what happens in a match: seats and the match controller trigger events, panels and bots listen and test what kind of
// event they were given.
class GameplayEventsManager : public AManager<GameplayEventsManager> {
 public:
  using Listener = Callback<void(const AGameplayEvent&)>;

  // A listener is called once for each event, however often it subscribes.
  void SubscribeToEvent(Listener listener) { onGameplayEvent.AddOnce(std::move(listener)); }
  void UnsubscribeFromEvent(const Listener& listener) { onGameplayEvent.Remove(listener); }
  // Calls all listeners inside this call, in the order of subscribing.
  void TriggerEvent(const AGameplayEvent& gameplayEvent) { onGameplayEvent.Raise(gameplayEvent); }

 private:
  Event<const AGameplayEvent&> onGameplayEvent;
};

}  // namespace ludo
