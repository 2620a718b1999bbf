/*
 * Opens and closes a dialog by switching its container, and keeps it registered with the manager,
 * if there is one, from creation to destruction. An outside tap ends in Hide as well.
 */
#include "core/ui/dialog.h"

#include "core/ui/outside_tap.h"
#include "platform/base/app_static.h"
#include "platform/loop/time.h"
#include "platform/ui/interface.h"

namespace ludo {

Event<>& ADialog::OnOutsideTap() {
  static AppStatic<Event<>> onOutsideTap;
  return *onOutsideTap;
}

void ADialog::OnCreate() {
  Initialize();
  dialogManager = DialogManager::Instance();
  if (dialogManager) dialogManager->Register(*this);
}

void ADialog::OnDestroy() {
  if (dialogManager) dialogManager->Unregister(*this);
}

void ADialog::OnUpdate() { HideIfOutsideTapDetected(); }

void ADialog::Initialize() {
  initialized = true;
  // OnCreate comes through here, so a dialog that closes on outside taps must set this afterwards.
  hideOnOutsideTap = false;
  container->SetActive(false);
}

void ADialog::Show(Callback<void()> onHideCallback) {
  onHide = std::move(onHideCallback);
  isOpen = true;
  shownAt = Time::UnscaledNow();
  container->SetActive(true);
  Interface::OfferAnew(*container);
}

void ADialog::Hide() {
  isOpen = false;
  container->SetActive(false);
  // The callback runs last, so it finds the dialog closed already.
  onHide();
}

void ADialog::HideIfOutsideTapDetected() {
  if (!hideOnOutsideTap || !container || !container->IsActive() || !WasDismissed(rectTransforms, shownAt)) return;
  OnOutsideTap().Raise();
  Hide();
}

}  // namespace ludo
