/*
 * Builds the shop's object tree: a shade, a scrolling column with four sections, and a header.
 * Build makes the container and its safe area, then BuildSections and BuildHeader fill that area
 * and store the parts in the view's fields. The grids and the gift's box stay empty here; other
 * methods of the view put the cells in. The header comes after the sections, so that it lies over
 * packs which scroll beneath it.
 */
#include "screens/shop/shop_view.h"

#include "core/localisation/localize_text.h"
#include "data/enums/rewards.h"
#include "lobby/navigation/navigation_bar.h"
#include "screens/shop/shop_parts.h"

namespace ludo {
namespace {

constexpr float ShopHeaderHeight = 190, ShopShelfWidth = DailyGiftItem::Size.x;

// A ribbon with room below it. Its pivot is its upper edge, to which the shop scrolls.
SceneObject& BuildShopSection(SceneObject& content, std::string name, std::string_view ribbonPicture, std::string titleKey) {
  using namespace theme;
  // The height starts at 0 because FitHeight below makes it follow the contents. The 56 is the
  // room above the ribbon that keeps it clear of the awning when the shop scrolls to this section.
  VerticalLayoutGroup& column = Column(content, std::move(name), {ShopShelfWidth, 0}, 26);
  column.SetPadding({0, 0, 56, 0});
  SceneObject& section = column.Object();
  section.Rect().SetPivot({0.5F, 1});
  FitHeight(section);
  SceneObject& ribbon = Picture(section, "Ribbon", ribbonPicture, {620, 116}).Object();
  Localized(Shrinking(Heading(ribbon, "Title", "", 52), 34), std::move(titleKey)).Object().Rect().Stretch({92, 92, 4, 22});
  return section;
}

SceneObject& BuildPackGrid(SceneObject& section) {
  // Three cells and the two gaps of 24 between them take 3 * ShopItem::Size.x + 48, which has to
  // fit into ShopShelfWidth.
  SceneObject& object = theme::Box(section, "Grid", {ShopShelfWidth, 0});
  GridLayoutGroup& grid = object.Add<GridLayoutGroup>();
  grid.SetCellSize(ShopItem::Size);
  grid.SetSpacing({24, 40});
  grid.SetColumns(3);
  grid.SetChildAlignment(TextAnchor::UpperCenter);
  theme::FitHeight(object);
  return object;
}

}  // namespace

ShopView& ShopView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "ShopView");
  return object.Add<ShopView>([&](ShopView& view) {
    view.viewContainer = theme::Fill(object, "Container");
    theme::Paint(theme::Fill(*view.viewContainer, "Shade"), theme::NightTop.WithAlpha(0.7F));
    SceneObject& safe = theme::SafeFill(*view.viewContainer);
    view.BuildSections(safe);
    view.BuildHeader(safe);
  });
}

void ShopView::BuildSections(SceneObject& safe) {
  scrollRect = theme::Scroll(safe, "Shelves", {}, 0);
  // The list starts at 190 - 10 = 180, while the awning hangs down to 190 + 40 = 230. It thus
  // covers the first 50 units, and the padding of 56 in each section puts the first ribbon at 236,
  // just below it.
  scrollRect->Object().Rect().Stretch({0, 0, ShopHeaderHeight - 10, 0});
  SceneObject& content = *scrollRect->content;
  // Lets the last packs scroll up clear of the navigation bar.
  content.Get<VerticalLayoutGroup>()->SetPadding({0, 0, 0, NavigationBar::Height + 70});

  dailyGiftContainer = BuildShopSection(content, "DailyGiftSection", "ui/panel_title_green", "!!DAILY_GIFT");
  dailyGiftItemParent = theme::Box(*dailyGiftContainer, "Gift", DailyGiftItem::Size);
  coinSection.container = BuildShopSection(content, "CoinSection", "ui/panel_title_gold", "!!COINS");
  gemSection.container = BuildShopSection(content, "GemSection", "ui/panel_title_purple", "!!GEMS");
  chestSection.container = BuildShopSection(content, "ChestSection", "ui/panel_title_red", "!!CHESTS");
  for (PackSection* section : {&coinSection, &gemSection, &chestSection}) section->grid = BuildPackGrid(*section->container);
}

// The awning of a market stall, under which the packs scroll away.
void ShopView::BuildHeader(SceneObject& safe) {
  using namespace theme;
  constexpr float aboveSafeArea = 320, valance = 40, line = 6;
  SceneObject& header = Box(safe, "Header");
  header.Rect().SetAnchors({0, 1}, {1, 1});
  header.Rect().SetOffsets({0, -ShopHeaderHeight}, {0, 0});
  Image& awning = Backing(header, "shop/awning");
  awning.look.form = PictureForm::Tiled;
  // Negative insets reach beyond the header: 320 up, to cover the strip above the safe area, and
  // 40 down for the valance.
  awning.Object().Rect().Stretch({0, 0, -aboveSafeArea, -valance});

  BackButton(header, "LeaveShop").onClick.Add({this, [this] { viewManager->EscapeView(); }});
  Label& title = Localized(PageTitle(header), "!!SHOP");
  title.SetAnchor(TextAnchor::MiddleLeft);
  title.Object().Rect().Place({0, 0.5F}, {260, 110}, {150, line});

  coins = PlayerRewardPanel::Build(header, RewardType::Coin);
  coins->Object().Rect().Place({1, 0.5F}, {304, 80}, {-330, line});
  gems = PlayerRewardPanel::Build(header, RewardType::Gem);
  gems->Object().Rect().Place({1, 0.5F}, {256, 80}, {-40, line});
  // Needs both panels to exist. Only coins and gems have a counter here, and CelebratePurchase
  // skips a reward that has no target.
  collectedRewardsTargets = {{RewardType::Coin, coins->Target()}, {RewardType::Gem, gems->Target()}};
}

}  // namespace ludo
