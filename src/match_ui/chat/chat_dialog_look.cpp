/*
 * Builds the chat dialog and the opponents' panels in its head from theme parts. Each Build makes
 * the scene objects first, then hands references to them to the component in the callback of Add.
 * PlayerChatPanel::OnCreate already uses its button, so that reference has to be set in the
 * callback. The parts of the sheet are placed by distances from its edges, so a change to the
 * height of one needs a change to its neighbours.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "match_ui/chat/chat_bottom_bar.h"
#include "match_ui/chat/chat_dialog.h"

namespace ludo {
namespace {

// The opponents' row starts 38 below the top of the sheet and is 190 high, so it ends at 228. The
// well begins at 232 + 4 = 236, which leaves a gap of 8.
constexpr float ChatHeadHeight = 232;

SceneObject& BuildMuteMark(SceneObject& avatar, std::string name, std::string_view disc, std::string_view glyph) {
  SceneObject& mark = theme::Picture(avatar, std::move(name), disc).Object();
  mark.Rect().Place({1, 0}, {64, 64}, {28, -2});
  theme::Picture(mark, "Glyph", glyph, {38, 38}).Object().Rect().SetAnchoredPosition({0, 1});
  return mark;
}

// The cover reaches beyond the area, under the banner and the notch.
SceneObject& BuildChatCover(SceneObject& parent, std::string name) {
  return theme::Box(parent, std::move(name)).Rect().Stretch({-1000, -1000, -1000, -1000}).Object();
}

SceneObject& BuildChatSheet(SceneObject& container) {
  BuildChatCover(container, "Dim").Add<Image>();
  SceneObject& sheet = theme::Box(container, "Panel");
  // The offset counts from the bottom of the area, so the sheet clears the chat bar by 20 only if
  // the bar stands at the bottom of that same area.
  sheet.Rect().Place({0.5F, 0}, {1016, 1380}, {0, ChatBottomBar::Height + 20});
  sheet.Add<PopIn>();
  theme::Backing(sheet, "ui/panel_framed");
  return sheet;
}

}  // namespace

PlayerChatPanel& PlayerChatPanel::Build(SceneObject& parent) {
  constexpr float size = 132, face = size - 16;
  SceneObject& object = theme::Box(parent, "Opponent", {280, 190});
  // Invisible, but it gives the button the whole 280 by 190 cell to be tapped, not just the
  // avatar.
  object.Add<Image>().color = colors::Clear;
  SceneObject& avatar = theme::Box(object, "Avatar");
  avatar.Rect().Place({0.5F, 1}, {size, size}, {0, -4});
  return object.Add<PlayerChatPanel>([&](PlayerChatPanel& panel) {
    panel.playerAvatar = theme::Picture(avatar, "Face", "ui/avatar_placeholder", {face, face});
    Image& veil = theme::Paint(theme::Box(avatar, "Left", {face, face}), theme::Dim);
    // Half of the face's 116 is 58, which turns both squares into circles. The frame of 132 then
    // leaves a ring of 8 around them.
    veil.cornerRadius = panel.playerAvatar->cornerRadius = face / 2;
    panel.leftContainer = veil.Object();
    panel.leftText = theme::Shrinking(theme::Heading(veil.Object(), "Text", "", 30));
    panel.leftText->Object().Rect().Stretch();
    panel.avatarFrame = theme::Picture(avatar, "Frame", "board/avatar_frame_red", {size, size});
    // The pictures show the present state, while the fields are named after what a tap would do.
    // Both marks lie on the same spot, so one has to be hidden while the other shows.
    panel.muteIndicator = BuildMuteMark(avatar, "Heard", "ui/round_button_blue", "ui/glyph_sound_on");
    panel.unmuteIndicator = BuildMuteMark(avatar, "Muted", "ui/round_button_red", "ui/glyph_sound_off");
    panel.playerNameText = theme::Shrinking(theme::Text(object, "Name", "", 34));
    // The avatar ends 4 + 132 = 136 below the top, which leaves 54 of the cell's 190 for this name
    // of 50.
    panel.playerNameText->Object().Rect().Place({0.5F, 0}, {280, 50});
    panel.overButton = object.Add<Button>();
  });
}

ChatDialog& ChatDialog::Build(SceneObject& area) {
  SceneObject& object = theme::Fill(area, "ChatDialog");
  Dusk& dusk = BuildChatCover(object, "Dusk").Add<Dusk>();
  SceneObject& container = theme::Fill(object, "Container");
  dusk.container = container;
  dusk.picture = Image::Plain();
  dusk.color = theme::Dim;
  SceneObject& sheet = BuildChatSheet(container);
  SceneObject& opponents = theme::Row(sheet, "Opponents", {}, 8).Object();
  opponents.Rect().Place({0.5F, 1}, {900, 190}, {0, -38});

  SceneObject& well = theme::Picture(sheet, "Well", "ui/panel_inset").Object();
  // The bottom inset of 104 is where the disclaimer ends: 32 from the edge plus its height of 72.
  well.Rect().Stretch({36, 36, ChatHeadHeight + 4, 104});
  Image& empty = theme::Icon(well, "Empty", "ui/chat", 220);
  empty.color.a = 0.45F;
  ScrollView& scroll = theme::Scroll(well, "Messages", {}, 18);
  scroll.Object().Rect().Stretch({4, 4, 8, 5});
  VerticalLayoutGroup& runs = *scroll.content->Get<VerticalLayoutGroup>();
  runs.SetControlledSizes(Sides::Both);
  // Groups are stretched in width only. A few short ones therefore keep their own height instead
  // of spreading over the well.
  runs.SetExpanded(Sides::Width);
  runs.SetPadding({0, 0, 18, 20});

  Button& toNew = theme::TextButton(well, "NewMessages", Tone::Gold, "");
  toNew.Object().Rect().Place({0.5F, 0}, {280, 92}, {0, 20});
  // The arrow covers 30 to 74 from the left edge, so the caption starts at 76.
  Localized(theme::Caption(toNew), "new").Object().Rect().Stretch({76, 24, 6, 14});
  theme::Picture(toNew.Object(), "Arrow", "ui/glyph_arrow_down").Object().Rect().Place({0, 0.5F}, {44, 44}, {30, 4});
  toNew.Object().SetActive(false);

  Label& disclaimer = theme::Shrinking(theme::Text(sheet, "Disclaimer", "", 30));
  disclaimer.color = theme::InkSoft;
  disclaimer.Object().Rect().Place({0.5F, 0}, {920, 72}, {0, 32});

  return object.Add<ChatDialog>([&](ChatDialog& dialog) {
    dialog.container = container;
    dialog.verticalScrollBorderDetectionRange = 0.04F;
    dialog.disclaimerText = disclaimer;
    dialog.scrollRect = scroll;
    dialog.playerMessageGroupsParent = scroll.content;
    dialog.chatPlayersContainer = opponents;
    dialog.emptyView = empty.Object();
    // The templates hold builders, not objects. A group or panel comes into being when the dialog
    // instantiates one under a parent.
    dialog.playerMessageGroupTemplate = {&PlayerMessageGroup::Build};
    dialog.chatPlayerPanelTemplate = {&PlayerChatPanel::Build};
    dialog.newButton = toNew;
    dialog.closeButton = theme::CloseButton(sheet);
  });
}

}  // namespace ludo
