#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"

namespace ludo {

class AView;

// Switches between the views of the lobby, which it knows by their class names, and remembers the way the player took. Views register
// themselves; the first of a class counts. The way back survives scene loads and restarts.
class ViewManager : public AManager<ViewManager> {
 public:
  // The view that was changed to last; none once its scene is gone. Such a view is not hidden any more: what it listens to ends with it.
  AView* CurrentView() const;

  void Register(AView& view);
  void Unregister(AView& view);
  // The view of a class, shown or not; none when the scene has none.
  template <class T>
  T* Get() const {
    return dynamic_cast<T*>(Find(ClassName<T>()));
  }

  bool IsRegistered(const std::string& viewName) const { return Find(viewName) != nullptr; }
  bool IsShowing(const std::string& viewName) const;

  // Shows the view of a class instead of the current one. Without such a view everything stays as it is, and the log says so.
  template <class T>
  void Change() {
    ChangeIfThere(ClassName<T>());
  }
  // The same by class name, which may come from data. An unknown one throws MissingKeyError, with the current view already hidden.
  void Change(const std::string& viewName);
  // The view takes the place of the current one on the way back.
  template <class T>
  void ChangeViewToNextAndReplace() {
    ReplaceWith(ClassName<T>());
  }
  // The way back begins anew with this view.
  template <class T>
  void ChangeViewToRoot() {
    BeginWith(ClassName<T>());
  }
  // Goes back to the view before; the first one of all is shown again.
  void Back();

  // Puts a name on the way back without changing the view.
  template <class T>
  void ChangeViewToNext() {
    NextView(ClassName<T>());
  }
  void ChangeViewToNext(const std::string& name) { NextView(name); }
  static void NextView(const std::string& viewName) { previousViewNames->push_back(viewName); }
  // Takes the current view off the way, if another lies before it, and names the one that is then last. Empty without any.
  static std::string PeekPreviousView();

  // The back key, for the current view.
  void EscapeView();
  void PauseView();
  void ResumeView();

 private:
  AView* Find(const std::string& viewName) const;
  void ChangeIfThere(const std::string& viewName);
  void ReplaceWith(const std::string& viewName);
  void BeginWith(const std::string& viewName);
  void HideCurrent();
  void Show(AView& view);

  Ref<AView> currentView;
  std::map<std::string, Ref<AView>> views;
  static AppStatic<std::vector<std::string>> previousViewNames;
};

}  // namespace ludo
