/*
 * Builds the profile dialog: a round portrait in a coloured ring, a mute button below it and a
 * close button, all handed to the dialog's fields. The mute button has two faces on one spot, and
 * Init shows one of them.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "match_ui/chat/player_profile_dialog.h"

namespace ludo {
namespace {

SceneObject& BuildMuteFace(SceneObject& button, theme::Tone tone, std::string_view glyph, std::string_view textKey) {
  SceneObject& face = theme::SymbolFace(button, tone, glyph);
  Localized(*face.GetInChildren<Label>(), textKey);
  return face;
}

}  // namespace

PlayerProfileDialog& PlayerProfileDialog::Build(SceneObject& parent) {
  constexpr float ring = 320, face = 280;
  SceneObject& object = theme::Box(parent, "PlayerProfileDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {760, 720});
  SceneObject& portrait = theme::Box(frame.panel, "Portrait");
  portrait.Rect().Place({0.5F, 1}, {ring, ring}, {0, -140});
  // The shadow is 380 wide, 30 more than the ring on each side. Lowered by 10, it shows 40 below
  // the ring and 20 above it.
  theme::Picture(portrait, "Shadow", "ui/shadow_round", {ring + 60, ring + 60}).Object().Rect().SetAnchoredPosition({0, -10});
  SceneObject& mute = theme::Box(frame.panel, "Mute");
  mute.Rect().Place({0.5F, 0}, {520, 128}, {0, 76});

  return object.Add<PlayerProfileDialog>([&](PlayerProfileDialog& dialog) {
    dialog.container = frame.container;
    dialog.playerName = frame.title;
    dialog.avatar = theme::Face(portrait, "Face", face);
    dialog.avatarBg = theme::Picture(portrait, "Ring", "ui/avatar_frame_tint", {ring, ring});
    // A face names what a press will do, so the one for a muted player offers to unmute.
    dialog.mutedButtonImage = BuildMuteFace(mute, theme::Tone::Green, "sound_on", "unmute");
    dialog.unmutedButtonImage = BuildMuteFace(mute, theme::Tone::Red, "sound_off", "mute");
    // The button sits on the parent of both faces, so it works whichever is shown.
    dialog.muteButton = mute.Add<Button>();
    dialog.closeButton = theme::CloseButton(frame.panel);
    dialog.rectTransforms = {frame.panel, frame.title.Object().Parent(), dialog.closeButton->Object()};
  });
}

}  // namespace ludo
