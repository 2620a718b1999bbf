#pragma once

#include <string>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Carries the player's next wish from the match to the lobby: the view to open once the lobby stands, and what to do then. It must exist
// before the first wish, so the program makes it at its start: when it starts it forgets what was wished for in that very frame.
class StartupService : public AService<StartupService> {
 public:
  // The class name of the view; empty when there is no wish.
  std::string nextView;

  template <class T>
  void SetNextView(Callback<void()> callback = nullptr) {
    SetNextView(ClassName<T>(), std::move(callback));
  }
  // For scenes that don't know the lobby's views.
  void SetNextView(std::string viewName, Callback<void()> callback = nullptr) {
    nextView = std::move(viewName);
    onLoadView = std::move(callback);
  }
  // Opens the view. To be called only when there is a wish.
  void ShowNextView();

  void OnStart() override;

 private:
  Callback<void()> onLoadView;
};

}  // namespace ludo
