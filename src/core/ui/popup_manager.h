#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"

namespace ludo {

class APopup;
struct APopupParameters;

// Hands out the popups of the loaded scene, which register themselves. A popup is addressed by its class and its number within the class.
// When a popup is destroyed, the numbers of all later ones go down by one.
class PopupManager : public AManager<PopupManager> {
 public:
  void Register(APopup& popup);
  void Unregister(APopup& popup);

  // Fills and shows the popup that the parameters name, and returns its number. With a negative number the caller gets a popup of its own:
  // the last of the class if it was never used, else a new one. Keep the returned number for the next time. -1, and an error in the log,
  // when there is no such popup.
  template <class T>
  int Show(const APopupParameters& parameters, Callback<void()> onHide = nullptr) {
    return ShowByName(ClassName<T>(), parameters, std::move(onHide));
  }
  // Hides a popup, open or not. A number that no popup has does nothing.
  template <class T>
  void Hide(int instanceIndex) {
    HideByName(ClassName<T>(), instanceIndex);
  }
  // A popup, open or not; none for a number that no popup has.
  template <class T>
  T* Get(int instanceIndex) const {
    return dynamic_cast<T*>(Find(ClassName<T>(), instanceIndex));
  }
  bool IsAnyPopUpOpened() const;
  // Whether the next tap may be meant for closing a popup, so that the board must not take it.
  bool BlockWorldTouch() const;

 private:
  APopup* Find(const std::string& popupName, int instanceIndex) const;
  int IndexToShow(const std::string& popupName, int instanceIndex);
  int ShowByName(const std::string& popupName, const APopupParameters& parameters, Callback<void()> onHide);
  void HideByName(const std::string& popupName, int instanceIndex);

  std::map<std::string, std::vector<Ref<APopup>>> availablePopups;
};

}  // namespace ludo
