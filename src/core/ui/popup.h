#pragma once

#include <vector>

#include "core/ui/popup_manager.h"
#include "platform/object/build.h"

namespace ludo {

// Where a popup is to stand and what it is to show. Each popup has its own record, derived from this one.
struct APopupParameters {
  // The position is a point of the screen in pixels, or of the world. A finger on `unhideableTransform` (usually the button that opened the
  // popup) doesn't close the popup.
  explicit APopupParameters(Vec2 position = {}, bool isWorldPosition = false, Ref<SceneObject> unhideableTransform = {})
      : Position(position), IsWorldPosition(isWorldPosition), UnhideableTransform(std::move(unhideableTransform)) {}
  virtual ~APopupParameters() = default;
  // These parameters as the type T that a popup expects. Throws if they are of another type.
  template <class T>
  const T& As() const {
    return dynamic_cast<const T&>(*this);
  }

  int InstanceIndex = 0;  // negative: a popup that was never used
  Vec2 Position;
  bool IsWorldPosition;
  Ref<SceneObject> UnhideableTransform;
};

// A small panel beside a thing on the screen or the board: a speech bubble, a hint, a choice. It sits on an object that is always active;
// only the container is switched on and off, and placed. Several popups of one class can be open at once; PopupManager hands them out.
class APopup : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Dialogs;

  // The panel that is shown, hidden and placed. Its anchors are a single point, the pivot of its parent.
  Ref<SceneObject> popupContainer;
  // Shown and hidden together with the container. Optional.
  Ref<SceneObject> uiBlocker;
  // The rectangles that count as inside when a tap outside hides the popup: list the container too, or a tap on it closes it.
  std::vector<Ref<SceneObject>> unhideableTransforms;
  // Builds another popup like this one, for classes of which several can be open at once.
  Template<APopup> another;

  bool Initialized() const { return initialized; }
  bool IsOpen() const { return isOpen; }
  // Whether the popup has ever been given parameters.
  bool IsReady() const { return isReady; }
  bool HideOnOutsideTap() const { return hideOnOutsideTap; }

  void OnCreate() override;
  void OnDestroy() override;
  // Closes the popup after a tap outside, if the popup allows that.
  void OnUpdate() override;

  // Part of the creation: popups begin hidden and ignore taps outside.
  virtual void Initialize();
  virtual void SetPosition(Vec2 position, bool isWorldPosition);
  virtual std::vector<Ref<SceneObject>> GetBoundingRects() { return unhideableTransforms; }
  // Places the popup and fills its widgets. Overrides call this one first.
  virtual void SetParameters(const APopupParameters& parameters);
  virtual void Show(Callback<void()> onHide);
  // Hides the popup and runs the callback of the last `Show`. Each further call runs that callback again.
  virtual void Hide();

 protected:
  virtual void HideIfOutsideTapDetected();
  // Called at the end of each `Show`.
  virtual void ShowComplete() {}

  Ref<PopupManager> popupManager;
  Callback<void()> onHide;
  bool hideOnOutsideTap = false;

 private:
  bool initialized = false, isOpen = false, isReady = false;
  double shownAt = 0;
};

// A popup whose panel slides sideways over its arrow to stay on the screen.
class ADynamicPopup : public APopup {
 public:
  // The panel that slides, inside the container.
  Ref<SceneObject> scalablePanel;
  // The margin kept from the edges of the screen, as a share of its width.
  float popupEdgeBorderWidthCoef = 0.03F;

 protected:
  void ShowComplete() override { CalculatePopupOffsetForScreenEdges(); }
  virtual void CalculatePopupOffsetForScreenEdges();
  virtual void ResetPanelPosition();

  // How far the arrow stands to the right of the panel's middle.
  float arrowOffset = 0;
};

}  // namespace ludo
