#pragma once

#include "core/ui/dialog_manager.h"

namespace ludo {

// The contents of a dialog. Each dialog has its own record, and functions named ConstructParameters that make it.
struct ADialogParameters {
  virtual ~ADialogParameters() = default;
  // These contents as the type T that a dialog expects. Throws if they are of another type.
  template <class T>
  const T& As() const {
    return dynamic_cast<const T&>(*this);
  }
};

// A modal dialog. The scene has one of each class, on an object that is always active; only the container is switched. Callers never hold
// one but ask DialogManager to show it:
//   DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(...), {this, &Shop::OnClosed});
// Showing an open dialog gives it new contents in place, and the previous caller's callback never runs.
class ADialog : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Dialogs;

  // What is switched on to show the dialog; a child of its object.
  Ref<SceneObject> container;
  // The rectangles that count as inside when a tap outside hides the dialog.
  std::vector<Ref<SceneObject>> rectTransforms;

  // Raised whenever a tap outside closes any dialog.
  static Event<>& OnOutsideTap();

  bool Initialized() const { return initialized; }
  bool IsOpen() const { return isOpen; }

  void OnCreate() override;
  void OnDestroy() override;
  // Closes the dialog after a tap outside, if the dialog allows that.
  void OnUpdate() override;

  // Part of the creation: dialogs begin hidden and ignore taps outside.
  virtual void Initialize();
  virtual void Show(Callback<void()> onHide);
  // Hides the dialog and runs the callback of the last `Show`. Each further call runs that callback again.
  virtual void Hide();
  // Fills the widgets. Called before the dialog is shown.
  virtual void SetParameters(const ADialogParameters& parameters) = 0;
  // The dialog that DialogManager fills and shows.
  virtual ADialog* GetReadyInstance() { return this; }
  // This dialog while it is open, else none.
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
