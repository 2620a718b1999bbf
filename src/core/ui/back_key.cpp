/*
 * Turns a press of the back key into a click on the object's button, unless a finger, a text edit,
 * a popup or something in front of the button stands in the way.
 */
#include "core/ui/back_key.h"

#include "core/ui/popup_manager.h"
#include "platform/device/input.h"
#include "platform/scene/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/tap_search.h"

namespace ludo {

void BackKey::OnUpdate() {
  if (!Input::WasPressed(Key::Escape) || Input::IsPointerDown() || Input::WasPointerReleased() || InputField::Edited()) return;
  // An open popup closes first, also one that doesn't cover the button.
  if (const PopupManager* popups = PopupManager::InstanceIfAny(); popups && popups->BlockWorldTouch()) return;
  // Only the button's centre is tested. A hit on a child counts too, because the backing that
  // takes the taps is one.
  const SceneObject* touched = TapSearch::At(Object().Rect().BoundsIn(Camera::View()).Center());
  if (!touched || (touched != &Object() && !touched->IsChildOf(Object()))) return;
  // The press is taken before the click, which may uncover another button whose BackKey would
  // answer it as well.
  Input::Swallow();
  Object().Get<Button>()->Click();
}

}  // namespace ludo
