/*
 * Opens the view that was chosen for the lobby, and at the start the lobby's main view if it isn't
 * the current one.
 */
#include "core/managers/startup_service.h"

#include "core/ui/view.h"

namespace ludo {

void StartupService::ShowNextView() {
  ViewManager::Instance()->Change(nextView);
  // The callback must not set another next view, because the lines below would clear it.
  onLoadView();
  nextView.clear();
  onLoadView = nullptr;
}

void StartupService::OnStart() {
  ViewManager& views = *ViewManager::Instance();
  const std::string mainView = "LobbyMainView";
  AView* current = views.CurrentView();
  // Only the lobby has this view.
  if (views.IsRegistered(mainView) && (!current || ClassNameOf(*current) != mainView)) views.Change(mainView);
  nextView.clear();
}

}  // namespace ludo
