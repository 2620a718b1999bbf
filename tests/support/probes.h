#pragma once

#include <string_view>
#include <vector>

#include "core/ui/dialog_manager.h"
#include "platform/outside/analytics.h"

// Functions that ask the device that is running at the moment, whichever GameStage it belongs to.
namespace ludo {

template <class Dialog>
bool IsDialogOpen() {
  return DialogManager::Instance()->Get<Dialog>() != nullptr;
}

// The events that this run of the app has sent to analytics: all of them, or those with one name.
inline std::vector<LocalAnalytics::Event>& SentEvents() { return dynamic_cast<LocalAnalytics&>(Outside<Analytics>::Get()).events; }
inline std::vector<LocalAnalytics::Event> SentEvents(std::string_view name) {
  std::vector<LocalAnalytics::Event> events = SentEvents();
  std::erase_if(events, [&](const auto& event) { return event.name != name; });
  return events;
}

}  // namespace ludo
