/*
 * Gives views their life cycle: they register with the manager, start hidden, prepare themselves
 * at the first Show, and refresh texts and colours at each one. Pausing affects just the back key.
 */
#include "core/ui/view.h"

namespace ludo {

void AView::OnCreate() {
  viewManager = ViewManager::Instance();
  if (viewManager) viewManager->Register(*this);
  // Runs OnHide before Init, so an override of OnHide must cope with an unprepared view.
  Hide(false);
}

void AView::OnDestroy() {
  if (viewManager) viewManager->Unregister(*this);
}

void AView::Init() {
  initialized = true;
  OnInitialize();
}

void AView::Show(Callback<void()> /*onHide*/) {
  if (!initialized) Init();
  isShowing = true;
  viewContainer->SetActive(true);
  UpdateViewElements();
  OnShow(nullptr);
}

void AView::Hide(bool showPrevouse) {
  if (viewContainer) viewContainer->SetActive(false);
  isShowing = false;
  if (showPrevouse && viewManager) viewManager->Back();
  OnHide();
}

void AView::Pause() {
  paused = true;
  OnPause();
}

void AView::Resume() {
  paused = false;
  OnResume();
}

void AView::Escape() {
  if (!paused) OnEscape();
}

void AView::UpdateViewElements() {
  SetTexts();
  SetColors();
}

void AView::OnEscape() {
  if (viewManager) viewManager->Back();
}

}  // namespace ludo
