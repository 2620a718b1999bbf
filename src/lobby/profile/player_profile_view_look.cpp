#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "lobby/profile/player_profile_view.h"
#include "platform/ui/canvas.h"

namespace ludo {
namespace {

constexpr Vec2 ProfileCardSize{960, 1240}, ProfileTabSize{360, 130};

}  // namespace

PlayerProfileView& PlayerProfileView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "PlayerProfileView");
  return object.Add<PlayerProfileView>([&](PlayerProfileView& view) {
    view.viewContainer = Fill(object, "Container");
    Backing(*view.viewContainer, "board/background");
    SceneObject& safe = SafeFill(*view.viewContainer);
    SceneObject& card = Box(safe, "Card", ProfileCardSize);
    card.Add<PopIn>();
    Shadow(card);
    view.tabsGrid =
        Row(card, "Tabs", {}, 12).Object().Rect().Place({0.5F, 1}, {ProfileCardSize.x - 120, ProfileTabSize.y}, {0, 122}).Object();
    view.tabsToggleGroup = view.tabsGrid->Add<ToggleGroup>();
    view.tabRowColorImage = Backing(card, "ui/card_tint");
    Backing(card, "ui/panel").Object().Rect().Stretch({14, 14, 18, 20});
    view.playerProfileTab = PlayerProfileTab::Build(card);
    view.closeButton = BackButton(safe, "Close");
    const auto footnote = [&](std::string name, TextAnchor side, float x) -> Label& {
      Label& label = Text(safe, std::move(name), "", 34);
      label.color = colors::White.WithAlpha(0.8F);
      label.SetAnchor(side);
      label.Object().Rect().Place({0.5F, 0}, {300, 60}, {x, 60});
      return label;
    };
    view.appVersionText = footnote("Version", TextAnchor::MiddleRight, -136);
    view.appVersionNumber = footnote("VersionNumber", TextAnchor::MiddleLeft, 176);
  });
}

PlayerProfileTabItem& PlayerProfileTabItem::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "Tab", ProfileTabSize);
  return object.Add<PlayerProfileTabItem>([&](PlayerProfileTabItem& tab) {
    tab.background = Backing(object, "ui/card_tint");
    tab.background->Object().Rect().Stretch({0, 0, 0, -40});
    tab.tabIcon = Picture(object, "Icon", "ui/avatar_placeholder");
    tab.tabIcon->cornerRadius = 36;
    tab.tabIcon->Object().Rect().Place({0, 0.5F}, {72, 72}, {30, 8});
    tab.tabName = Shrinking(Heading(object, "Name", "", 48));
    tab.tabName->Object().Rect().Stretch({112, 24, 10, 32});
    tab.tabToggle = object.Add<Toggle>();
  });
}

PlayerProfileTab& PlayerProfileTab::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "ProfileTab");
  object.SetActive(false);
  return object.Add<PlayerProfileTab>([&](PlayerProfileTab& tab) {
    SceneObject& portrait = Box(object, "Portrait").Rect().Place({0.5F, 1}, {360, 360}, {0, -120}).Object();
    Image& rays = Picture(portrait, "Rays", "lobby/rays_tint", {680, 680});
    rays.color.a = 0.8F;
    Animate(rays.Object(), "lobby/sky_rays");
    tab.playerAvatar = Face(portrait, "Avatar", 320);
    tab.roomActiveColorItems = {rays, Picture(portrait, "Frame", "ui/avatar_frame_tint", {368, 368})};
    tab.playerName = Shrinking(Heading(object, "PlayerName", "", 80), 40);
    tab.playerName->Object().Rect().Place({0.5F, 1}, {820, 120}, {0, -510});
    tab.userID = Shrinking(Text(object, "UserId", "", 36));
    tab.userID->color = InkSoft;
    tab.userID->Object().Rect().Place({0.5F, 1}, {840, 54}, {0, -636});
    tab.progressContainer = PlayerLevelProgressView::Build(object);
    tab.progressContainer->Object().Rect().Place({0.5F, 1}, {780, 150}, {0, -730});
    SceneObject& next = Picture(object, "NextFeature", "ui/panel_inset").Object().Rect().Place({0.5F, 0}, {820, 230}, {0, 76}).Object();
    SceneObject& row = Row(next, "Row", {780, 200}, 30).Object();
    tab.featureUnlockImage = Icon(row, "Picture", "ui/trophy", 160);
    tab.featureUnlockHintText = Shrinking(Text(row, "Hint", "", 48));
    tab.featureUnlockHintText->Object().Rect().SetSize({540, 190});
    WithMarkup(*tab.featureUnlockHintText);
  });
}

PlayerLevelProgressView& PlayerLevelProgressView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Box(parent, "LevelProgress");
  return object.Add<PlayerLevelProgressView>([&](PlayerLevelProgressView& view) {
    view.levelProgressBar = Progress(object, "Bar", Tone::Blue);
    view.levelProgressBar->Object().Rect().Stretch({110, 0, 42, 40});
    view.levelProgressBarText = Heading(view.levelProgressBar->Object(), "Count", "", 40);
    view.levelProgressBarText->Object().Rect().Stretch({0, 0, -2, 4});
    SceneObject& star = Picture(object, "Star", "lobby/level_star").Object().Rect().Place({0, 0.5F}, {150, 150}).Object();
    view.level = Shrinking(Heading(star, "Level", "", 58));
    view.level->Object().Rect().Stretch({24, 24, 32, 28});
  });
}

}  // namespace ludo
