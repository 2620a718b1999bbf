#pragma once

#include <string_view>
#include <vector>

#include "core/ui/dialog_manager.h"
#include "platform/outside/analytics.h"

// Questions to the device that runs, whichever stage it stands on.
namespace ludo {

template <class Dialog>
bool IsDialogOpen() {
  return DialogManager::Instance()->Get<Dialog>() != nullptr;
}

// What this life of the app has told the analytics: all of it, or the events of one name.
inline std::vector<LocalAnalytics::Event>& SentEvents() { return dynamic_cast<LocalAnalytics&>(Outside<Analytics>::Get()).events; }
inline std::vector<LocalAnalytics::Event> SentEvents(std::string_view name) {
  std::vector<LocalAnalytics::Event> events = SentEvents();
  std::erase_if(events, [&](const auto& event) { return event.name != name; });
  return events;
}

}  // namespace ludo
