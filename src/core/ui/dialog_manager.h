#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"

namespace ludo {

class ADialog;
struct ADialogParameters;

// Shows the dialogs of the loaded scene, which it knows by their class names. Dialogs register themselves; the first of a class counts.
// Showing a dialog that the scene lacks is an error, and the log says so.
class DialogManager : public AManager<DialogManager> {
 public:
  void Register(ADialog& dialog);
  void Unregister(ADialog& dialog);

  // Fills the dialog, then shows it. `onHide` runs when it hides.
  template <class T>
  void Show(const ADialogParameters& parameters, Callback<void()> onHide = nullptr) {
    ShowByName(ClassName<T>(), parameters, std::move(onHide));
  }
  // Hides the dialog if it is open.
  template <class T>
  void Hide() {
    HideByName(ClassName<T>());
  }
  // The dialog while it is open, else none.
  template <class T>
  T* Get() const {
    return dynamic_cast<T*>(FindOpen(ClassName<T>()));
  }
  // Whether any dialog is open. The board takes no taps then.
  bool IsAnyDialogOpen() const;

 private:
  ADialog* Find(const std::string& dialogName) const;
  ADialog* FindOpen(const std::string& dialogName) const;
  void ShowByName(const std::string& dialogName, const ADialogParameters& parameters, Callback<void()> onHide);
  void HideByName(const std::string& dialogName);

  std::map<std::string, Ref<ADialog>> availableDialogs;
};

}  // namespace ludo
