#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"

namespace ludo {

class AView;

// Switches between the views of the lobby, which it knows by their class names, and keeps a list of the views that lead to the present one,
// for the way back. Views register themselves; the first of a class counts. The list survives scene loads and restarts.
class ViewManager : public AManager<ViewManager> {
 public:
  // The view that is shown; none once its scene has ended. A view that ends with its scene is not hidden first: its subscriptions end by
  // themselves.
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
  // Shows the view with this class name, which may come from data. An unknown name throws MissingKeyError after the current view has been
  // hidden.
  void Change(const std::string& viewName);
  // Shows a view that replaces the present one in the list, so that the way back skips that one.
  template <class T>
  void ChangeViewToNextAndReplace() {
    ReplaceWith(ClassName<T>());
  }
  // Shows a view and removes all others from the list.
  template <class T>
  void ChangeViewToRoot() {
    BeginWith(ClassName<T>());
  }
  // Goes back to the view before. If there is none, shows the present view again.
  void Back();

  // Adds the name of a view to the list, without showing the view.
  template <class T>
  void ChangeViewToNext() {
    NextView(ClassName<T>());
  }
  void ChangeViewToNext(const std::string& name) { NextView(name); }
  static void NextView(const std::string& viewName) { previousViewNames->push_back(viewName); }
  // Removes the present view from the list, unless it is the only one, and returns the last name in the list. Empty when there is none.
  static std::string PeekPreviousView();

  // Passes the back key on to the current view.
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
