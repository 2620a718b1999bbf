#pragma once

#include "core/singletons/mono_singleton.h"
#include "core/ui/toast_message_item.h"

namespace ludo {

// Shows short notices near the top of the screen, one at a time: the next one takes the place of the one before.
class ToastMessageManager : public AManager<ToastMessageManager> {
 public:
  static constexpr const char *CanvasName = "Canvas", *MessageContainerName = "ToastMessageContainer";

  // What toasts look like.
  Template<ToastMessageItem> toastTemplate{&ToastMessageItem::Build};

  // Shows the message on the scene's canvas. A scene without one shows none.
  void ShowToastMassage(std::string_view message);
  // Where toasts hang: made in front of everything on the canvas when it is first needed in a scene. None without a canvas.
  SceneObject* MessageContainer();

 private:
  Ref<ToastMessageItem> currentMessage;
  Ref<SceneObject> messageContainer;
};

}  // namespace ludo
