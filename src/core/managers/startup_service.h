#pragma once

#include <string>

#include "core/singletons/mono_singleton.h"

namespace ludo {

// Lets the match decide which view the lobby opens next, and what happens then. The program makes this service at its start, because
// `OnStart` clears `nextView`: a view that was set in the frame in which the service is made would be lost.
class StartupService : public AService<StartupService> {
 public:
  // The class name of the view; empty when there is none to open.
  std::string nextView;

  template <class T>
  void SetNextView(Callback<void()> callback = nullptr) {
    SetNextView(ClassName<T>(), std::move(callback));
  }
  // Sets the view by its class name, for code that can't include the view's header.
  void SetNextView(std::string viewName, Callback<void()> callback = nullptr) {
    nextView = std::move(viewName);
    onLoadView = std::move(callback);
  }
  // Opens the view. Call it only when `nextView` is set.
  void ShowNextView();

  void OnStart() override;

 private:
  Callback<void()> onLoadView;
};

}  // namespace ludo
