#include "accounts/dialogs/user_info_dialog.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "platform/text/shown_text.h"

namespace ludo {
namespace {

constexpr float AvatarCell = 180, AvatarGap = 14;
constexpr int AvatarNameLimit = 16;

Image& AvatarRing(SceneObject& parent, const char* name, float size, Color color) {
  Image& ring = theme::Picture(parent, name, "ui/avatar_frame_tint", {size, size});
  ring.color = color;
  return ring;
}

// The chosen picture, large, in a slowly turning light.
Image& BuildAvatarPreview(SceneObject& panel) {
  SceneObject& preview = theme::Box(panel, "Preview");
  preview.Rect().Place({0.5F, 1}, {300, 300}, {0, 150});
  Image& rays = theme::Picture(preview, "Rays", "ui/rays_tint", {640, 640});
  rays.color = theme::Gold.WithAlpha(0.55F);
  theme::Animate(rays.Object(), "result/rays");
  Image& picture = theme::Face(preview, "Picture", 270);
  AvatarRing(preview, "Ring", 300, theme::Gold);
  return picture;
}

// Builds the scrolling list of pictures. Returns the content that scrolls; the grid is its child.
SceneObject& BuildAvatarGrid(SceneObject& panel) {
  SceneObject& well = theme::Box(panel, "Well");
  well.Rect().Place({0.5F, 0}, {820, 810}, {0, 220});
  theme::Backing(well, "ui/panel_inset");
  ScrollView& scroll = theme::Scroll(well, "Avatars", {800, 794});
  SceneObject& content = *scroll.content;
  content.Get<VerticalLayoutGroup>()->SetEnabled(false);
  content.Get<ContentSizeFitter>()->SetFit(ContentSizeFitter::Fit::Unconstrained, ContentSizeFitter::Fit::Unconstrained);
  content.Rect().SetSizeDelta({0, 794});
  theme::Fill(content, "Grid").Add<GridLayoutGroup>([](GridLayoutGroup& grid) {
    grid.SetCellSize({AvatarCell, AvatarCell});
    grid.SetSpacing({AvatarGap, AvatarGap});
    grid.SetColumns(4);
    grid.SetPadding({0, 0, 16, 16});
    grid.SetChildAlignment(TextAnchor::UpperCenter);
  });
  return content;
}

}  // namespace

AvatarInfoItem& AvatarInfoItem::Build(SceneObject& parent) {
  SceneObject& cell = theme::Box(parent, "Avatar", {AvatarCell, AvatarCell});
  Image& picture = theme::Face(cell, "Picture", AvatarCell - 28);
  picture.takesTaps = true;
  Image& plain = AvatarRing(cell, "Outline", AvatarCell - 12, colors::White);
  Image& chosen = AvatarRing(cell, "Selected", AvatarCell - 4, theme::Green);
  theme::Picture(chosen.Object(), "Check", "ui/check").Object().Rect().Place({1, 0}, {68, 68}, {4, -2});
  chosen.Object().Add<PopIn>();
  chosen.Object().SetActive(false);
  return cell.Add<AvatarInfoItem>([&](AvatarInfoItem& item) {
    item.outlineCircle = plain;
    item.outlineCircleSelected = chosen;
    item.avatarImage = picture;
    item.button = cell.Add<Button>();
  });
}

UserInfoDialog& UserInfoDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "UserInfoDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {920, 1420});
  frame.panel.Rect().SetAnchoredPosition({0, -60});
  frame.title.Object().Parent()->SetActive(false);  // hides the title's ribbon, because the picture takes its place
  Image& preview = BuildAvatarPreview(frame.panel);

  Label& title = theme::Shrinking(theme::Text(frame.panel, "Title", "", 44));
  title.Object().Rect().Place({0.5F, 1}, {780, 64}, {0, -160});
  InputField& name = theme::Field(frame.panel, "Name", "", {700, 116});
  name.characterLimit = AvatarNameLimit;
  name.accepts = &IsInFonts;
  name.Object().Rect().Place({0.5F, 1}, {700, 116}, {0, -236});
  for (Label* line : {name.label.Get(), name.placeholder.Get()}) line->Object().Rect().Stretch({36, 110, 8, 8});
  Image& pencil = theme::Picture(name.Object(), "Pencil", "ui/glyph_pencil");
  pencil.color = theme::Blue;
  pencil.Object().Rect().Place({0.91F, 0.5F}, {60, 60});
  pencil.Object().Rect().SetPivot({0.5F, 0.5F});

  SceneObject& content = BuildAvatarGrid(frame.panel);
  name.Object().SetAsLastSibling();  // so that the hand at the pencil is drawn in front of the pictures
  Button& select = theme::TextButton(frame.panel, "Select", Tone::Green);
  select.Object().Rect().Place({0.5F, 0}, {460, 132}, {0, 62});

  return object.Add<UserInfoDialog>([&](UserInfoDialog& dialog) {
    dialog.container = frame.container;
    dialog.rectTransforms = {frame.panel, preview.Object()};
    dialog.closeButton = theme::CloseButton(frame.panel);
    dialog.contentRect = content;
    dialog.avatarsGrid = content.Find("Grid");
    dialog.pencil = pencil.Object();
    dialog.avatar = preview;
    dialog.nameTitle = title;
    dialog.nameInput = name;
    dialog.selectButton = select;
    dialog.selectText = theme::Caption(select);
    dialog.avatarInfoItemTemplate = {&AvatarInfoItem::Build};
    dialog.AvatarContainerExtendHeight = 794 + AvatarCell + AvatarGap;
  });
}

}  // namespace ludo
