#include "core/theme/theme.h"
#include "match_ui/wait/room_code_dialog.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

RoomCodeDialog& RoomCodeDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "RoomCodeDialog");
  theme::DialogFrame frame = theme::Dialog(object, {880, 700});
  object.Get<Dusk>()->strength = 0.45F;  // the seats behind it show who has come
  SceneObject& code = theme::Box(frame.panel, "Code", {640, 176});
  code.Rect().Place({0.5F, 1}, {640, 176}, {0, -150});
  theme::Backing(code, "ui/panel_inset");
  // In plain figures, to be read out to somebody.
  Label& number = theme::Shrinking(theme::Text(code, "Number", "", 112));
  number.Object().Rect().Stretch({32, 136, 12, 12});
  Button& copy = theme::RoundButton(code, "Copy", Tone::Blue, "copy", 104);
  copy.Object().Rect().Place({1, 0.5F}, {104, 104}, {-24, 0});
  Label& text = theme::Text(frame.panel, "Description", "", 42);
  text.Object().Rect().Place({0.5F, 0}, {740, 200}, {0, 90});
  Button& start = theme::TextButton(frame.panel, "Start", Tone::Green, "", {460, 144});
  start.Object().Rect().Place({0.5F, 0}, {460, 144}, {0, 110});
  return object.Add<RoomCodeDialog>([&](RoomCodeDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    dialog.roomCodeText = number;
    dialog.copyButton = copy;
    dialog.description = text;
    dialog.startButton = start;
    dialog.startBtnText = theme::Caption(start);
    dialog.startButtonImage = start.Object().GetInChildren<Image>();
    dialog.startImageActive = PackagedSprite("ui/button_green");
    dialog.startImagePassive = PackagedSprite("ui/button_grey");
    dialog.activeButtonOutlineColor = theme::Outline;
    dialog.inactiveButtonOutlineColor = theme::InkSoft;
  });
}

}  // namespace ludo
