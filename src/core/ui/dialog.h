#pragma once

#include "core/ui/dialog_manager.h"

namespace ludo {

// The contents of a dialog. Each dialog has its own record, and functions named ConstructParameters that make it.
struct ADialogParameters {
  virtual ~ADialogParameters() = default;
  // The record as the kind that a dialog expects; another kind throws.
  template <class T>
  const T& As() const {
    return dynamic_cast<const T&>(*this);
  }
};

// A modal dialog. The scene has one of each class, on an object that is always active; only the container is switched. Callers never hold
// one but ask DialogManager to show it:
//   DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(...), {this, &Shop::OnClosed});
// Showing an open dialog gives it new contents in place, and the callback of the caller before is never run.
class ADialog : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Dialogs;

  // What is switched on to show the dialog; a child of its object.
  Ref<SceneObject> container;
  // The rectangles that count as inside when a tap outside hides the dialog.
  std::vector<Ref<SceneObject>> rectTransforms;

  // Raised when a tap outside closes a dialog, whichever it is.
  static Event<>& OnOutsideTap();

  bool Initialized() const { return initialized; }
  bool IsOpen() const { return isOpen; }

  void OnCreate() override;
  void OnDestroy() override;
  // Closes on a tap outside.
  void OnUpdate() override;

  // Part of the creation: dialogs begin hidden and ignore taps outside.
  virtual void Initialize();
  virtual void Show(Callback<void()> onHide);
  // Hides the dialog and runs the callback of the last show, each time it is called.
  virtual void Hide();
  // Fills the widgets. Comes before the dialog is seen.
  virtual void SetParameters(const ADialogParameters& parameters) = 0;
  // The instance to fill and show.
  virtual ADialog* GetReadyInstance() { return this; }
  // The instance that is open; none when it is closed.
  virtual ADialog* GetLastOpenInstance() { return isOpen ? this : nullptr; }

 protected:
  virtual void HideIfOutsideTapDetected();

  Ref<DialogManager> dialogManager;
  Callback<void()> onHide;
  bool hideOnOutsideTap = false;

 private:
  bool initialized = false, isOpen = false;
  double shownAt = 0;
};

}  // namespace ludo
