/*
 * Builds the widget trees of the profile screen and stores the widgets in the fields of their
 * owners; the texts are still empty here. PlayerProfileView::Build makes the backdrop, the tab row
 * and the footnotes, and calls PlayerProfileTab::Build for the page between them. That page
 * measures its own height, divides it between BuildPortrait and BuildProgress, and the latter
 * nests the level bar. The sizes are therefore computed once, during the build, so each rectangle
 * must be placed before its size is read. The order of creation is also the order of drawing:
 * later siblings lie in front.
 */
#include "core/theme/lights.h"
#include "core/theme/pop_in.h"
#include "lobby/cities/city_ornaments.h"
#include "lobby/profile/player_profile_view.h"

namespace ludo {
namespace {

// The width of the panel is fixed, but its height of 560 is only the lower limit.
// PlayerProfileTab::Build raises it on taller screens.
constexpr Vec2 ProfileTabSize{400, 124}, ProfilePanelSize{980, 560};  // on short screens
constexpr float ProfileHeadHeight = 190, ProfileFootHeight = 150, ProfileGaps = 140;

}  // namespace

PlayerProfileView& PlayerProfileView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "PlayerProfileView");
  return object.Add<PlayerProfileView>([&](PlayerProfileView& view) {
    view.viewContainer = Fill(object, "Container");
    view.background = Backing(*view.viewContainer, "chests/backdrop");
    // The height follows the container, while both x anchors at 0.5 keep the backdrop centred with
    // a width of its own.
    view.background->Object().Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
    SceneObject& safe = SafeFill(*view.viewContainer);
    view.playerProfileTab = PlayerProfileTab::Build(safe);

    // These widgets are built after the tab, so that they are drawn in front of the light around the portrait.
    view.closeButton = BackButton(safe, "Close");
    view.tabsGrid = Row(safe, "Tabs", {}, 12).Object().Rect().Place({0.5F, 1}, {760, ProfileTabSize.y}, {0, -60}).Object();
    view.tabsToggleGroup = view.tabsGrid->Add<ToggleGroup>();
    view.tabRowColorImage = Paint(Box(safe, "TabRow"));
    RectTransform& line = view.tabRowColorImage->Object().Rect();
    line.SetAnchors({0, 1}, {1, 1});
    // Makes a strip 14 units high, from 176 to 190 below the top. Its lower edge meets the upper
    // edge of the profile page, because both use ProfileHeadHeight.
    line.SetOffsets({0, -ProfileHeadHeight}, {0, -ProfileHeadHeight + 14});

    const auto footnote = [&](std::string name, TextAnchor side, float x) -> Label& {
      Label& label = Text(safe, std::move(name), "", 30);
      label.color = colors::White.WithAlpha(0.8F);
      label.SetAnchor(side);
      label.Object().Rect().Place({0.5F, 0}, {300, 44}, {x, 76});
      return label;
    };
    // The two labels are 300 wide and read as one line. The right-aligned one ends at -136 + 150 =
    // 14 and the left-aligned one begins at 176 - 150 = 26, which leaves 12 units between them,
    // whatever the length of the texts.
    view.appVersionText = footnote("Version", TextAnchor::MiddleRight, -136);
    view.appVersionNumber = footnote("VersionNumber", TextAnchor::MiddleLeft, 176);
  });
}

// PlayerProfileView keeps this function in tabTemplate, as the recipe for one entry of its tab
// row.
PlayerProfileTabItem& PlayerProfileTabItem::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "Tab", ProfileTabSize);
  return object.Add<PlayerProfileTabItem>([&](PlayerProfileTabItem& tab) {
    tab.background = Backing(object, "ui/card_tint");
    tab.tabIcon = Picture(object, "Icon", "ui/avatar_placeholder");
    tab.tabIcon->cornerRadius = 36;
    tab.tabIcon->Object().Rect().Place({0, 0.5F}, {80, 80}, {34, 4});
    tab.tabName = Shrinking(Heading(object, "Name", "", 54));
    tab.tabName->Object().Rect().Stretch({124, 30, 6, 16});
    tab.tabToggle = object.Add<Toggle>();
  });
}

PlayerProfileTab& PlayerProfileTab::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "ProfileTab");
  // The insets must be set before the height is read below, because all sizes on the page derive
  // from what remains between head and foot.
  object.Rect().Stretch({0, 0, ProfileHeadHeight, ProfileFootHeight});
  object.SetActive(false);
  return object.Add<PlayerProfileTab>([&](PlayerProfileTab& tab) {
    VerticalLayoutGroup& column = Column(object, "Column", {}, 0);
    column.SetExpanded(Sides::Height);
    // On a tall screen the parts grow, not the gaps between them.
    tab.column = column.Object();
    // The panel takes 36% of the height within its limits, and the portrait gets the rest. A
    // height of 1500 would give 540, so the panel gets 560; 1700 gives 612 and leaves 1088 for the
    // portrait; from 2000 on the panel stays at 720.
    const float height = object.Rect().Size().y, panelHeight = std::clamp(height * 0.36F, ProfilePanelSize.y, 720.0F);
    tab.BuildPortrait(column.Object(), height - panelHeight);
    tab.BuildProgress(column.Object(), panelHeight);
    tab.neededHeight = ProfileGaps;
    // Adds up the real sizes of portrait and panel, so both must be built by now. At a height of
    // 1700 the sum is 140 + 948 + 612 = 1700, an exact fit. At 1200 the lower limits apply and the
    // sum is 140 + 610 + 560 = 1310, more than the page has.
    for (SceneObject* part : tab.column->Children()) tab.neededHeight += part->Rect().Size().y;
    tab.userID = Shrinking(Text(object, "UserId", "", 28));
    tab.userID->color = colors::White.WithAlpha(0.8F);
    // The negative offset puts the ID below the page, in the strip that ProfileFootHeight keeps
    // free. As a child of the page and not of the column, it is hidden together with the page but
    // doesn't count in neededHeight.
    tab.userID->Object().Rect().Place({0.5F, 0}, {900, 44}, {0, -116});
  });
}

// Face and name are one button, as large as the screen allows.
void PlayerProfileTab::BuildPortrait(SceneObject& column, float height) {
  using namespace theme;
  // The 330 units are the 190 that the portrait has below the face, plus ProfileGaps. A height of
  // 1088 gives a face of 758.
  const float size = std::clamp(height - 330, 420.0F, 820.0F);
  SceneObject& portrait = Box(column, "Portrait", {820, size + 190});
  portrait.Add<PopIn>();
  SceneObject& face = Box(portrait, "Face").Rect().Place({0.5F, 1}, {size, size}).Object();
  lights::Glow(face, Gold.WithAlpha(0.5F), Vec2{size, size} * 1.7F);
  Image& rays = Picture(face, "Rays", "lobby/rays_tint", Vec2{size, size} * 2.1F);
  rays.color.a = 0.7F;
  Animate(rays.Object(), "lobby/sky_rays");
  // The picture is a tenth smaller than the frame, which is created next and so covers its edge.
  playerAvatar = Face(face, "Avatar", size * 0.9F);
  Image& frame = Picture(face, "Frame", "ui/avatar_frame_tint", {size, size});
  SceneObject& pencil = Picture(face, "Pencil", "ui/round_button_blue", {132, 132}).Object();
  // The offset scales with the face, so the pencil stays at the same spot of the frame: {151,
  // -126} for a face of 420, {295, -246} for one of 820.
  pencil.Rect().SetAnchoredPosition(Vec2{0.36F, -0.3F} * size);
  Picture(pencil, "Glyph", "ui/glyph_pencil", {76, 76}).Object().Rect().SetAnchoredPosition({0, 4});

  const ornaments::Ribbon ribbon = ornaments::NameRibbon(portrait);
  ribbon.object.Rect().Place({0.5F, 0}, {640, 130}, {0, 40});
  ribbon.object.SetLocalScale(1.25F);
  playerName = ribbon.name;
  roomActiveColorItems = {rays, frame, ribbon.cloth};
  roomPassiveColorItems = {ribbon.tails};
  // The transparent image gives the button a surface over the whole portrait, including the name.
  portrait.Add<Image>().color = colors::Clear;
  editButton = portrait.Add<Button>();
}

void PlayerProfileTab::BuildProgress(SceneObject& column, float height) {
  using namespace theme;
  SceneObject& panel = Box(column, "Panel", {ProfilePanelSize.x, height});
  Shadow(panel);
  Backing(panel, "ui/panel");
  progressContainer = PlayerLevelProgressView::Build(panel);
  // Shares out the height that the panel has beyond 560: a quarter moves the level bar down and
  // half enlarges the inset below. For a panel of 720 the bar's offset is -50 - 40 = -90 and the
  // inset is 250 + 80 = 330 high.
  progressContainer->Object().Rect().Place({0.5F, 1}, {840, 190}, {0, -50 - (height - ProfilePanelSize.y) / 4});
  SceneObject& next = Picture(panel, "NextFeature", "ui/panel_inset")
                          .Object()
                          .Rect()
                          .Place({0.5F, 0}, {860, 250 + (height - ProfilePanelSize.y) / 2}, {0, 56})
                          .Object();
  SceneObject& row = Row(next, "Row", {820, 220}, 30).Object();
  featureUnlockImage = Icon(row, "Picture", "ui/trophy", 180);
  featureUnlockHintText = Shrinking(Text(row, "Hint", "", 52));
  featureUnlockHintText->Object().Rect().SetSize({570, 210});
  WithMarkup(*featureUnlockHintText);
}

// The box gets no size here; BuildProgress places it afterwards. The stretched bar then follows:
// in a box of 840 by 190 it is 710 wide and 84 high. The star is built after the bar, so it is
// drawn in front of it.
PlayerLevelProgressView& PlayerLevelProgressView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "LevelProgress");
  return object.Add<PlayerLevelProgressView>([&](PlayerLevelProgressView& view) {
    view.levelProgressBar = Progress(object, "Bar", Tone::Blue);
    view.levelProgressBar->Object().Rect().Stretch({130, 0, 54, 52});
    view.levelProgressBarText = Heading(view.levelProgressBar->Object(), "Count", "", 48);
    view.levelProgressBarText->Object().Rect().Stretch({0, 0, -2, 4});
    SceneObject& star = Picture(object, "Star", "lobby/level_star").Object().Rect().Place({0, 0.5F}, {190, 190}).Object();
    view.level = Shrinking(Heading(star, "Level", "", 74));
    view.level->Object().Rect().Stretch({30, 30, 40, 36});
  });
}

}  // namespace ludo
