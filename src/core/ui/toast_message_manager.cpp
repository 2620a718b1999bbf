/*
 * Keeps one toast alive at a time inside a container on the active scene's canvas. Showing a
 * message destroys the toast before, finds or makes the container, and starts a new toast there.
 */
#include "core/ui/toast_message_manager.h"

#include "platform/ui/rect_transform.h"

namespace ludo {

SceneObject* ToastMessageManager::MessageContainer() {
  // Once the container has gone with its canvas, the reference is empty and a new one is made.
  if (messageContainer) return messageContainer.Get();
  SceneObject* canvas = Scenes::FindActive(CanvasName);
  if (!canvas) return nullptr;
  messageContainer = canvas->AddChild(MessageContainerName);
  messageContainer->Rect().Stretch();
  return messageContainer.Get();
}

void ToastMessageManager::ShowToastMassage(std::string_view message) {
  // Happens before the canvas is looked up, so the old toast goes even when the new one can't be
  // shown.
  if (currentMessage) currentMessage->Object().Destroy();
  SceneObject* container = MessageContainer();
  if (!container) {
    Log::Warning("There is no canvas for the toast \"" + std::string(message) + "\".");
    return;
  }
  // Dialogs that were added to the canvas after the container would otherwise cover the toast.
  container->SetAsLastSibling();
  currentMessage = toastTemplate.Instantiate(*container);
  currentMessage->Show(message);
}

}  // namespace ludo
