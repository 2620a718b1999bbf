#pragma once

#include "core/ui/view_manager.h"

namespace ludo {

// A full-screen view of the lobby: main view, shop, profile, match setup. Exactly one is shown at a time, and only ViewManager shows it. It
// sits on an object that is always active and switches its container. While the scene is built, every view hides itself, which also runs
// the hide code of derived classes.
class AView : public Component {
 public:
  // What is switched on to show the view; a child of its object.
  Ref<SceneObject> viewContainer;

  bool IsShowing() const { return isShowing; }
  // Whether it has ever been shown.
  bool Initialized() const { return initialized; }
  // Whether a restart of the app would disturb the player now. A restart leads to the lobby's first page, so the player would lose any
  // other page that they are reading.
  virtual bool IsBusy() const { return true; }

  void OnCreate() override;
  void OnDestroy() override;

  // Runs once, before the view is first shown.
  virtual void Init();
  // Overrides can keep the callback and run it when they hide. This base class ignores the callback.
  virtual void Show(Callback<void()> onHide);
  // Hides the view and, when asked to, goes back to the one before.
  virtual void Hide(bool showPrevouse);

  // Stops the view from answering to the back key.
  void Pause();
  // Lets the view answer to the back key again, and refreshes its texts and colours.
  void Resume();
  // Handles the back key, unless the view is paused.
  void Escape();
  void UpdateViewElements();

  // --- what a view fills in ---
  virtual void SetTexts() {}
  virtual void SetColors() {}
  virtual void OnInitialize() {}
  virtual void OnShow(Callback<void()> /*onHide*/) {}
  virtual void OnHide() {}
  virtual void OnPause() {}
  virtual void OnResume() { UpdateViewElements(); }
  // What the back key does: goes back to the view before, unless the derived class overrides this.
  virtual void OnEscape();

 protected:
  Ref<ViewManager> viewManager;
  bool initialized = false, paused = false;

 private:
  bool isShowing = false;
};

}  // namespace ludo
