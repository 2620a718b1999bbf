/*
 * Creates the widgets of the navigation bar, its buttons and the free gift bubble.
 * NavigationBar::Build walks the configured features and makes a cell for each, with a button type
 * that depends on the view it opens. BuildLook then dresses the cell and hands back the icon's
 * holder, which the key effect uses as its target. The bar and the bubble both start hidden, and
 * their own classes show them later.
 */
#include "core/localisation/localization_service.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "lobby/rewards/get_reward_effect.h"
#include "platform/base/unicode.h"
#include "platform/draw/sprite_library.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// How far the bar reaches below the safe area, which is enough for the lower edge of any screen.
constexpr float BarOverhang = 200;

// The values must equal the views' class names, since NavigationBar compares them with ClassNameOf
// and passes them to ViewManager. Each configured feature needs an entry here.
const OrderedMap<std::string, std::string> ViewOfFeature = {{"feature_shop_tab", "ShopView"},
                                                            {"feature_collections", "CollectionsView"},
                                                            {"feature_home", "LobbyMainView"},
                                                            {"feature_friends", "SocialFriendsView"},
                                                            {"feature_profile", "PlayerProfileView"}};

}  // namespace

NavigationBar& NavigationBar::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& safe = SafeFill(parent, "Navigation");
  SceneObject& object = Box(safe, "NavigationBar");
  object.Rect().Place({0.5F, 0}, {0, Height}).SetAnchors({0, 0}, {1, 0});
  return object.Add<NavigationBar>([&](NavigationBar& bar) {
    bar.contentContainer = Fill(object, "Content");
    // Only the content is switched off and on, so the object that carries the NavigationBar
    // component stays active while the bar is hidden.
    bar.contentContainer->SetActive(false);
    // Negative insets push the edges outwards, here 200 to the left, right and bottom, so that the
    // bar also covers the screen outside the safe area.
    Backing(*bar.contentContainer, "lobby/bar").Object().Rect().Stretch({-BarOverhang, -BarOverhang, 10, -BarOverhang});
    HorizontalLayoutGroup& row = Row(*bar.contentContainer, "Items", {}, 0);
    row.Object().Rect().Stretch();
    row.SetControlledSizes(Sides::Both);
    row.SetExpanded(Sides::Both);
    for (const auto& feature : DataManager::Instance()->configData->navigationBarFeatures) {
      // Each pass adds one view here and one item at its end, which keeps views[i] and items[i]
      // paired with feature i.
      const std::string& view = bar.views.emplace_back(ViewOfFeature.At(feature->id));
      SceneObject& cell = Box(row.Object(), feature->featureName + "Tab");
      NavigationBarItem& item = view == "ShopView"          ? cell.Add<ShopBarItem>()
                                : view == "CollectionsView" ? cell.Add<InventoryBarItem>()
                                                            : cell.Add<NavigationBarItem>();
      SceneObject& icon = item.BuildLook(*feature);
      if (cell.Get<InventoryBarItem>()) GetRewardEffect::AddTo(cell, icon, "lobby/receive_key");
      // The bubble belongs to the shop's button, so the configured list has to contain the shop
      // for bar.freeItem to be set.
      if (auto* shop = cell.Get<ShopBarItem>()) bar.freeItem = FreeItem::Build(*shop);
      bar.items.emplace_back(item);
    }
  });
}

SceneObject& NavigationBarItem::BuildLook(const ludo::FeatureData& feature) {
  using namespace theme;
  SceneObject& cell = Object();
  layoutElement = cell.Add<LayoutElement>();
  selectedSprite = PackagedSprite("lobby/bar_tab_on");
  deSelectedSprite = PackagedSprite("lobby/bar_tab_off");
  background = Backing(cell, "lobby/bar_tab_off");
  // Reaches as far down as the bar's own backing, so the tab's picture has no edge above the
  // bottom of the screen.
  background->Object().Rect().Stretch({0, 0, 0, -BarOverhang});
  SceneObject& lift = Box(cell, "Lift");
  lift.Rect().SetAnchoredPosition({0, -10});
  // The animator is on this inner box and not on the cell, which leaves the cell's place to the
  // layout row.
  animator = Animate(lift, "lobby/bar_item");
  SceneObject& holder = Box(lift, "Holder", {132, 132});
  iconImage = Picture(holder, "Icon", "ui/home", {132, 132});
  // Called after the home icon is set, so that the feature's own picture can take its place.
  Util::ShowPicture(*iconImage, feature.featureImageUrl, feature.isIconEmbedded);
  lockIcon = Picture(holder, "Lock", "ui/lock").Object().Rect().Place({1, 0}, {64, 64}, {20, -8}).Object();
  notificationIcon = Picture(holder, "Badge", "ui/badge", {48, 48}).Object();
  notificationIcon->Rect().SetAnchoredPosition({58, 50});
  Heading(*notificationIcon, "Mark", "!", 30).Object().Rect().Stretch({0, 0, -2, 2});
  Animate(*notificationIcon, "lobby/badge");
  itemText = Shrinking(Heading(cell, "Name", feature.displayName, 40));
  itemText->Object().Rect().Stretch({20, 20, 124, 16});
  itemText->Object().Add<PopIn>();
  // A new button counts as deselected, and SetSelected(false) returns early for it. The deselected
  // look therefore has to be set up here, with the name hidden and the "off" sprite as background.
  itemText->Object().SetActive(false);
  cell.Add<Button>([&](Button& button) {
    // A scale of 1 means that the button does not change size while it is pressed.
    button.pressedScale = 1;
    button.onClick.Add({this, &NavigationBarItem::OnClick});
  });
  return holder;
}

FreeItem& FreeItem::Build(ShopBarItem& shopBarItem) {
  using namespace theme;
  SceneObject& object = Box(shopBarItem.Object(), "FreeItem");
  object.Rect().Place({0.5F, 1}, {190, 76}, {0, 40});
  return object.Add<FreeItem>([&](FreeItem& item) {
    item.shopBarItem = shopBarItem;
    SceneObject& bubble = Fill(object, "Free");
    item.container = bubble;
    // Hidden until FreeItem::Appear shows it. The outer object stays active.
    bubble.SetActive(false);
    Animate(bubble, "lobby/free_bubble");
    Backing(bubble, "lobby/free_bubble").Object().Rect().Stretch({0, 0, 0, -20});
    item.freeText = Shrinking(Heading(bubble, "Text", ToUpper(LocalizationService::Free), 38));
    item.freeText->Object().Rect().Stretch({18, 18, 4, 12});
    // The bubble has its own button, so a tap on it goes to the daily gift section and not just to
    // the shop.
    bubble.Add<Button>().onClick.Add({&item, &FreeItem::ItemClick});
  });
}

}  // namespace ludo
