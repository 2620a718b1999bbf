/*
 * Finds views by class name and switches between them, hiding the current one before showing the
 * next. The history of names is an app-wide static, separate from the views of a scene, and its
 * last name stands for the view on screen. Back takes that name off and shows the one beneath.
 */
#include "core/ui/view_manager.h"

#include "core/ui/view.h"
#include "platform/base/errors.h"

namespace ludo {

AppStatic<std::vector<std::string>> ViewManager::previousViewNames;

AView* ViewManager::CurrentView() const { return currentView.Get(); }

void ViewManager::Register(AView& view) {
  Ref<AView>& entry = views[ClassNameOf(view)];
  // The first living view of a class keeps the name; a later one takes it over only if that view
  // is gone.
  if (!entry) entry = view;
}

void ViewManager::Unregister(AView& view) {
  auto found = views.find(ClassNameOf(view));
  // A second view of the same class must not remove the first one's entry, so the entry goes only
  // if it is empty or refers to this view.
  if (found != views.end() && (!found->second || found->second == &view)) views.erase(found);
}

AView* ViewManager::Find(const std::string& viewName) const {
  auto found = views.find(viewName);
  return found == views.end() ? nullptr : found->second.Get();
}

bool ViewManager::IsShowing(const std::string& viewName) const {
  const AView* view = Find(viewName);
  return view && view->IsShowing();
}

void ViewManager::HideCurrent() {
  if (currentView) currentView->Hide(false);
}

void ViewManager::Show(AView& view) {
  // Set before the view's own code runs, so that CurrentView already answers with the new view
  // there.
  currentView = view;
  view.Show(nullptr);
}

// Throws for an unknown name, after the current view has been hidden. ChangeIfThere tests the name
// first and logs instead.
void ViewManager::Change(const std::string& viewName) {
  HideCurrent();
  AView* view = Find(viewName);
  if (!view) throw MissingKeyError("there is no view \"" + viewName + "\"");
  NextView(viewName);
  Show(*view);
}

void ViewManager::ChangeIfThere(const std::string& viewName) {
  if (Find(viewName))
    Change(viewName);
  else
    Log::Error("There is no view \"" + viewName + "\" to change to.");
}

void ViewManager::ReplaceWith(const std::string& viewName) {
  // Takes the replaced view's name off, so Back won't return to it. An unknown name leaves the
  // history as it was.
  if (Find(viewName) && !previousViewNames->empty()) previousViewNames->pop_back();
  ChangeIfThere(viewName);
}

void ViewManager::BeginWith(const std::string& viewName) {
  if (Find(viewName)) previousViewNames->clear();
  ChangeIfThere(viewName);
}

// Changes the history as well as reading it: "main, shop" becomes "main" and gives "main". A lone
// name stays, so Back from the first view shows that view again.
std::string ViewManager::PeekPreviousView() {
  if (previousViewNames->size() > 1) previousViewNames->pop_back();
  return previousViewNames->empty() ? "" : previousViewNames->back();
}

void ViewManager::Back() {
  const std::string viewName = PeekPreviousView();
  if (viewName.empty()) return;
  AView* view = Find(viewName);
  if (!view) return Log::Error("There is no view \"" + viewName + "\" to go back to.");
  HideCurrent();
  // Shows the view directly rather than through Change, as its name is already the last in the
  // history.
  Show(*view);
}

void ViewManager::EscapeView() {
  if (currentView) currentView->Escape();
}

void ViewManager::PauseView() {
  if (currentView) currentView->Pause();
}

void ViewManager::ResumeView() {
  if (currentView) currentView->Resume();
}

}  // namespace ludo
