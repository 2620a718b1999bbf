/*
 * Maps class names to dialogs and passes requests to show or hide on to them. The entry found is
 * only the starting point: GetReadyInstance and GetLastOpenInstance let a dialog name another
 * instance to be filled or hidden.
 */
#include "core/ui/dialog_manager.h"

#include <algorithm>

#include "core/ui/dialog.h"

namespace ludo {

void DialogManager::Register(ADialog& dialog) {
  Ref<ADialog>& entry = availableDialogs[ClassNameOf(dialog)];
  // An empty entry is filled, a filled one stays.
  if (!entry) entry = dialog;
}

void DialogManager::Unregister(ADialog& dialog) {
  auto found = availableDialogs.find(ClassNameOf(dialog));
  // A second dialog of the class was not entered, so its end must not remove the first one's
  // entry.
  if (found != availableDialogs.end() && (!found->second || found->second == &dialog)) availableDialogs.erase(found);
}

ADialog* DialogManager::Find(const std::string& dialogName) const {
  auto found = availableDialogs.find(dialogName);
  return found == availableDialogs.end() ? nullptr : found->second.Get();
}

ADialog* DialogManager::FindOpen(const std::string& dialogName) const {
  ADialog* dialog = Find(dialogName);
  return dialog ? dialog->GetLastOpenInstance() : nullptr;
}

void DialogManager::ShowByName(const std::string& dialogName, const ADialogParameters& parameters, Callback<void()> onHide) {
  ADialog* dialog = Find(dialogName);
  if (!dialog) return Log::Error("The scene has no dialog \"" + dialogName + "\" to show.");
  dialog = dialog->GetReadyInstance();
  // Contents come first, because a Show may rely on them: InfoDialog orders its buttons by a flag
  // stored here.
  dialog->SetParameters(parameters);
  dialog->Show(std::move(onHide));
}

void DialogManager::HideByName(const std::string& dialogName) {
  if (ADialog* dialog = FindOpen(dialogName)) dialog->Hide();
}

bool DialogManager::IsAnyDialogOpen() const {
  return std::any_of(availableDialogs.begin(), availableDialogs.end(),
                     [](const auto& entry) { return entry.second && entry.second->IsOpen(); });
}

}  // namespace ludo
