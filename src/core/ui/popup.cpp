/*
 * Runs a popup from creation to hiding, and slides the panels of dynamic ones back onto the
 * screen. SetParameters places the container, Show switches it on and ends with ShowComplete, and
 * OnUpdate watches for the tap that closes it.
 */
#include "core/ui/popup.h"

#include <algorithm>

#include "core/ui/outside_tap.h"
#include "platform/device/screen.h"
#include "platform/loop/time.h"
#include "platform/scene/camera.h"
#include "platform/ui/interface.h"
#include "platform/ui/layout.h"

namespace ludo {

void APopup::OnCreate() {
  // Comes before registering, so that PopupManager meets a hidden popup that is not yet ready.
  Initialize();
  popupManager = PopupManager::Instance();
  if (popupManager) popupManager->Register(*this);
}

void APopup::OnDestroy() {
  if (popupManager) popupManager->Unregister(*this);
}

void APopup::OnUpdate() { HideIfOutsideTapDetected(); }

void APopup::Initialize() {
  hideOnOutsideTap = isReady = false;
  initialized = true;
  popupContainer->SetActive(false);
}

void APopup::SetPosition(Vec2 position, bool isWorldPosition) {
  Vec2 screenPoint = isWorldPosition ? Camera::WorldToScreen(position) : position;
  SceneObject* parent = popupContainer->Parent();
  // If the screen point has no counterpart in the parent, the popup keeps its old place.
  if (auto place = parent->Rect().ScreenToLocal(screenPoint)) popupContainer->Rect().SetAnchoredPosition(*place);
}

void APopup::SetParameters(const APopupParameters& parameters) {
  const Ref<SceneObject>& area = parameters.UnhideableTransform;
  // The same button may open the popup many times, but is listed once.
  if (area && std::find(unhideableTransforms.begin(), unhideableTransforms.end(), area) == unhideableTransforms.end())
    unhideableTransforms.push_back(area);
  SetPosition(parameters.Position, parameters.IsWorldPosition);
  isReady = true;
}

void APopup::Show(Callback<void()> onHideCallback) {
  onHide = std::move(onHideCallback);
  isOpen = true;
  shownAt = Time::UnscaledNow();
  popupContainer->SetActive(true);
  Interface::OfferAnew(*popupContainer);
  if (uiBlocker) uiBlocker->SetActive(true);
  // Comes last, since ADynamicPopup measures its panel here and needs the container active.
  ShowComplete();
}

void APopup::Hide() {
  isOpen = false;
  popupContainer->SetActive(false);
  if (uiBlocker) uiBlocker->SetActive(false);
  // Comes last, so that a callback which shows this popup again isn't undone by the lines above.
  onHide();
}

void APopup::HideIfOutsideTapDetected() {
  if (!hideOnOutsideTap || !isOpen || !popupContainer || !popupContainer->IsActive()) return;
  if (WasDismissed(GetBoundingRects(), shownAt)) Hide();
}

void ADynamicPopup::ResetPanelPosition() {
  RectTransform& panel = scalablePanel->Rect();
  // An arrowOffset of 30 puts the panel at x = -30, which brings the arrow to 0.
  panel.SetAnchoredPosition({-arrowOffset, panel.AnchoredPosition().y});
}

void ADynamicPopup::CalculatePopupOffsetForScreenEdges() {
  // Starts from the resting place, or the shifts of earlier showings would add up.
  ResetPanelPosition();
  // The panel may just have got a new text, which changes its width.
  Layout::RebuildNow(*popupContainer);
  Vec2 corners[4];
  scalablePanel->Rect().WorldCorners(corners);
  float left = Camera::ScreenToWorld({0, 0}).x, right = Camera::ScreenToWorld({Screen::Size().x, 0}).x;
  // With edges at -5 and 5 and a share of 0.03, the margin is 0.3. A panel that begins at -5.1
  // gets a shift of -4.7 + 5.1 = 0.4. The left edge is tested first, so it wins when the panel is
  // too wide for both.
  float margin = popupEdgeBorderWidthCoef * (right - left);
  float shift = 0;
  if (corners[0].x < left + margin)
    shift = left + margin - corners[0].x;
  else if (corners[3].x > right - margin)
    shift = right - margin - corners[3].x;
  // The shift is in world units, but the panel is placed in those of the container: at a scale of
  // 0.01, 0.4 becomes 40.
  Vec2 moved = popupContainer->World().Inverse().ApplyVector({shift, 0});
  scalablePanel->Rect().SetAnchoredPosition(scalablePanel->Rect().AnchoredPosition() + moved);
}

}  // namespace ludo
