#include "core/theme/theme.h"
#include "match_ui/chat/player_profile_dialog.h"
#include "services/localisation/localize_text.h"

namespace ludo {
namespace {

SceneObject& BuildMuteFace(SceneObject& button, std::string_view backing, std::string_view glyph, std::string_view textKey) {
  SceneObject& face = theme::Backing(button, backing).Object();
  SceneObject& row = theme::Row(face, "Words", {}, 18).Object();
  row.Rect().Stretch({28, 28, 8, 16});
  theme::Picture(row, "Glyph", glyph, {64, 64});
  SceneObject& caption = Localized(theme::Heading(row, "Caption", "", 48), textKey).Object();
  caption.Rect().SetSize({100, 76});
  theme::FitWidth(caption);
  return face;
}

}  // namespace

PlayerProfileDialog& PlayerProfileDialog::Build(SceneObject& parent) {
  constexpr float ring = 320, face = 280;
  SceneObject& object = theme::Box(parent, "PlayerProfileDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {760, 720});
  SceneObject& portrait = theme::Box(frame.panel, "Portrait");
  portrait.Rect().Place({0.5F, 1}, {ring, ring}, {0, -140});
  theme::Picture(portrait, "Shadow", "ui/shadow_round", {ring + 60, ring + 60}).Object().Rect().SetAnchoredPosition({0, -10});
  SceneObject& mute = theme::Box(frame.panel, "Mute");
  mute.Rect().Place({0.5F, 0}, {520, 128}, {0, 76});

  return object.Add<PlayerProfileDialog>([&](PlayerProfileDialog& dialog) {
    dialog.container = frame.container;
    dialog.playerName = frame.title;
    dialog.avatar = theme::Face(portrait, "Face", face);
    dialog.avatarBg = theme::Picture(portrait, "Ring", "ui/avatar_frame_tint", {ring, ring});
    dialog.mutedButtonImage = BuildMuteFace(mute, "ui/button_green", "ui/glyph_sound_on", "unmute");
    dialog.unmutedButtonImage = BuildMuteFace(mute, "ui/button_red", "ui/glyph_sound_off", "mute");
    dialog.muteButton = mute.Add<Button>();
    dialog.closeButton = theme::CloseButton(frame.panel);
    dialog.rectTransforms = {frame.panel, frame.title.Object().Parent(), dialog.closeButton->Object()};
  });
}

}  // namespace ludo
