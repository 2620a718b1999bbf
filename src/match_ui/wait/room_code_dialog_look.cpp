/*
 * Builds the room dialog from top to bottom: hint, code, copy button, and at the foot either the
 * start button or the description. Labels whose text depends on the showing are created empty and
 * filled by `SetParameters`, while fixed texts are localised here. At the end, the component
 * receives the parts, the button images and the outline colours that it swaps later.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "match_ui/wait/room_code_dialog.h"
#include "platform/draw/sprite_library.h"

namespace ludo {

RoomCodeDialog& RoomCodeDialog::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "RoomCodeDialog");
  DialogFrame frame = Dialog(object, {920, 900});
  object.Get<Dusk>()->strength = 0.45F;  // not too dark, so that the player sees on the seats who has come
  Label& hint = Localized(Shrinking(Text(frame.panel, "Hint", "", 42)), "!!ROOM_CODE_HINT");
  hint.color = InkSoft;
  Hang(hint, {760, 70}, {0, 104});
  SceneObject& code = Hang(Box(frame.panel, "Code"), {808, 250}, {0, 192});
  Backing(code, "ui/panel_inset");
  // The code in plain figures, so that the player can read it out to a friend.
  Label& number = OneLine(Text(code, "Number", "", 196), 60);
  number.Object().Rect().Stretch({32, 32, 8, 8});
  // Reaches down to 478 + 152 = 630. The foot area begins at 900 - 74 - 152 = 674, which leaves 44
  // between them.
  Button& copy = Hang(SymbolButton(frame.panel, "Copy", Tone::Green, "copy", {600, 152}), {600, 152}, {0, 478});
  Localized(Caption(copy), "!!COPY");
  Label& text = Shrinking(Text(frame.panel, "Description", "", 46));
  // Same height and offset as the start button below; they may overlap because `SetHost` shows
  // just one.
  text.Object().Rect().Place({0.5F, 0}, {780, 152}, {0, 74});
  Button& start = TextButton(frame.panel, "Start", Tone::Green, "", {600, 152});
  start.Object().Rect().Place({0.5F, 0}, {600, 152}, {0, 74});
  return object.Add<RoomCodeDialog>([&](RoomCodeDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel};
    dialog.title = frame.title;
    dialog.roomCodeText = number;
    dialog.copyButton = copy;
    // The image inside the button, whose sprite `SetReadyToStart` exchanges.
    dialog.copyButtonImage = copy.Object().GetInChildren<Image>();
    dialog.description = text;
    dialog.startButton = start;
    dialog.startBtnText = Caption(start);
    dialog.startButtonImage = start.Object().GetInChildren<Image>();
    dialog.startImageActive = PackagedSprite("ui/button_green");
    dialog.startImagePassive = PackagedSprite("ui/button_grey");
    dialog.copyImageOnceReady = PackagedSprite("ui/button_blue");
    dialog.activeButtonOutlineColor = Outline;
    dialog.inactiveButtonOutlineColor = InkSoft;
  });
}

}  // namespace ludo
