#include "core/theme/theme.h"
#include "core/ui/toast_message_item.h"

namespace ludo {

ToastMessageItem& ToastMessageItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "ToastMessage", {0, 132});
  // Toasts hang below the bar that most screens have at the top.
  object.Rect().SetAnchors({0.07F, 0.88F}, {0.93F, 0.88F});
  Image& background = theme::Backing(object, "ui/card_selected");
  background.takesTaps = false;
  Label& text = theme::Shrinking(theme::Text(object, "Text", "", 42));
  text.Object().Rect().Stretch({48, 48, 12, 16});
  return object.Add<ToastMessageItem>([&](ToastMessageItem& toast) {
    toast.backgroundImage = background;
    toast.messageText = text;
  });
}

}  // namespace ludo
