/*
 * Keeps a list of popups for each class name, where the place in the list is the popup's number.
 * ShowByName turns the wanted number into a real one through IndexToShow, which may build a new
 * popup, then fills and shows what Find returns.
 */
#include "core/ui/popup_manager.h"

#include <algorithm>

#include "core/ui/popup.h"

namespace ludo {

void PopupManager::Register(APopup& popup) { availablePopups[ClassNameOf(popup)].push_back(popup); }

void PopupManager::Unregister(APopup& popup) {
  auto found = availablePopups.find(ClassNameOf(popup));
  if (found == availablePopups.end()) return;
  std::erase_if(found->second, [&](const Ref<APopup>& entry) { return !entry || entry == &popup; });
  // No empty list stays in the map, and IndexToShow relies on that when it takes the last entry.
  if (found->second.empty()) availablePopups.erase(found);
}

APopup* PopupManager::Find(const std::string& popupName, int instanceIndex) const {
  auto found = availablePopups.find(popupName);
  if (found == availablePopups.end() || instanceIndex < 0 || instanceIndex >= static_cast<int>(found->second.size())) return nullptr;
  return found->second[static_cast<size_t>(instanceIndex)].Get();
}

// Numbers from 0 up pass unchecked; Find tests them later. For a negative one, take a class with
// two popups: if the last was never filled, the result is 1; otherwise a third is built and the
// result is 2.
int PopupManager::IndexToShow(const std::string& popupName, int instanceIndex) {
  if (instanceIndex >= 0) return instanceIndex;
  auto found = availablePopups.find(popupName);
  if (found == availablePopups.end()) return -1;
  // A copy, not a reference into the list, which may move its entries when the new popup
  // registers.
  Ref<APopup> last = found->second.back();
  if (last->IsReady()) {
    if (!last->another) throw std::logic_error(popupName + " can't be made a second time: its `another` is not set");
    // The new popup registers itself, behind the others of its class.
    APopup& added = last->another.Instantiate(*last->Object().Parent());
    added.Object().SetName(last->Object().Name());
  }
  // Read after the new popup has registered, so that it is counted.
  return static_cast<int>(found->second.size()) - 1;
}

int PopupManager::ShowByName(const std::string& popupName, const APopupParameters& parameters, Callback<void()> onHide) {
  int index = IndexToShow(popupName, parameters.InstanceIndex);
  APopup* popup = Find(popupName, index);
  if (!popup) {
    Log::Error("The scene has no popup \"" + popupName + "\" number " + std::to_string(parameters.InstanceIndex) + " to show.");
    return -1;
  }
  // Also marks the popup as ready, so the next request with a negative number gets a different
  // one.
  popup->SetParameters(parameters);
  popup->Show(std::move(onHide));
  return index;
}

void PopupManager::HideByName(const std::string& popupName, int instanceIndex) {
  if (APopup* popup = Find(popupName, instanceIndex)) popup->Hide();
}

bool PopupManager::IsAnyPopUpOpened() const {
  for (const auto& [name, popups] : availablePopups)
    for (const Ref<APopup>& popup : popups)
      if (popup && popup->IsOpen()) return true;
  return false;
}

bool PopupManager::BlockWorldTouch() const {
  for (const auto& [name, popups] : availablePopups)
    for (const Ref<APopup>& popup : popups)
      if (popup && popup->IsOpen() && popup->HideOnOutsideTap()) return true;
  return false;
}

}  // namespace ludo
