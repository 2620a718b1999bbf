#pragma once

#include <map>

#include "core/singletons/mono_singleton.h"

namespace ludo {

class LudoPlayer;
class Token;

enum class EventType { Capturing, HomeEnter, SteppedArrow, UpdateLeaderBoard };

// Events about a seat and one of its tokens, by type. The leaderboard race also uses one, without seat and token, to tell its dialog that
// the standings have changed.
class EventManager : public AManager<EventManager> {
 public:
  using Listener = Callback<void(LudoPlayer*, Token*)>;

  // A listener added twice is called twice.
  void StartListening(EventType eventName, Listener listener) { eventList[eventName].Add(std::move(listener)); }
  void StopListening(EventType eventName, const Listener& listener) { eventList[eventName].Remove(listener); }
  void FireEvent(EventType eventName, LudoPlayer* player, Token* token) { eventList[eventName].Raise(player, token); }

 private:
  std::map<EventType, Event<LudoPlayer*, Token*>> eventList;
};

}  // namespace ludo
