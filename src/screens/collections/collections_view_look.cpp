/*
 * Builds the fixed objects of the collections screen: a shade, the scrolling list and a header
 * with the back button, the title and a still empty row for the tabs. Build fills the view's
 * fields inside the callback given to Add. It calls BuildHeader last, after the scroll view
 * exists, so that the curtain is drawn over the cards.
 */
#include "core/theme/theme.h"
#include "lobby/navigation/navigation_bar.h"
#include "screens/collections/collections_view.h"

namespace ludo {
namespace {

constexpr float CollectionsTitleHeight = 150, CollectionsHeaderHeight = 430;

}  // namespace

CollectionsView& CollectionsView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "CollectionsView");
  return object.Add<CollectionsView>([&](CollectionsView& view) {
    view.collectionsFeature = std::make_shared<FeatureData>();
    view.collectionsFeature->id = "feature_collections";
    view.viewContainer = Fill(object, "Container");
    Paint(Fill(*view.viewContainer, "Shade"), NightTop.WithAlpha(0.7F));
    SceneObject& safe = SafeFill(*view.viewContainer);

    // The list reaches 110 up behind the curtain. It starts 430 - 110 = 320 from the top, and the
    // padding of 110 + 14 puts the first grid at 444, which is 14 below the header's edge.
    constexpr float underValance = 110;
    view.scroll = Scroll(safe, "Showcase", {}, 44);
    view.scroll->Object().Rect().Stretch({0, 0, CollectionsHeaderHeight - underValance, 0});
    view.collectionItemsGrid = view.scroll->content;
    view.collectionItemsGrid->Get<VerticalLayoutGroup>()->SetPadding({0, 0, underValance + 14, NavigationBar::Height + 70});
    view.BuildHeader(safe);
  });
}

// A velvet curtain that carries the title and the tabs, and under which the cards slide away.
void CollectionsView::BuildHeader(SceneObject& safe) {
  using namespace theme;
  // Used as a negative inset, so the curtain also covers the strip above the safe area.
  constexpr float aboveSafeArea = 320;
  SceneObject& header = Box(safe, "Header");
  header.Rect().SetAnchors({0, 1}, {1, 1});
  header.Rect().SetOffsets({0, -CollectionsHeaderHeight}, {0, 0});
  Image& curtain = Backing(header, "showcase/valance");
  curtain.look.form = PictureForm::Tiled;
  curtain.Object().Rect().Stretch({0, 0, -aboveSafeArea, 0});

  closeButton = BackButton(header, "LeaveCollections");
  closeButton->onClick.Add({this, [this] { viewManager->EscapeView(); }});
  title = PageTitle(header);

  tabsGrid = Hang(Row(header, "Tabs", {}, 8), {1000, CollectionsTabItem::Size.y}, {0, CollectionsTitleHeight + 8}).Object();
  tabsToggleGroup = tabsGrid->Add<ToggleGroup>();
}

}  // namespace ludo
