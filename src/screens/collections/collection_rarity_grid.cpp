/*
 * Builds the section of one rarity, a ribbon above a grid of three columns, and dresses it for the
 * rarity given to `Init`. The cards are added from outside, through `Grid()`.
 */
#include "screens/collections/collection_rarity_grid.h"

#include "data/enums/items.h"
#include "screens/collections/collection_item.h"

namespace ludo {

CollectionRarityGrid& CollectionRarityGrid::Build(SceneObject& parent) {
  using namespace theme;
  constexpr float width = 1000;
  SceneObject& section = Column(parent, "RarityGrid", {width, 0}, 16).Object();
  // The section and the grid both start with a height of 0 and take the height of their contents,
  // so a section grows with its rows of cards.
  FitHeight(section);
  return section.Add<CollectionRarityGrid>([&](CollectionRarityGrid& group) {
    group.ribbon = Picture(section, "Ribbon", "ui/panel_title", {620, 116});
    group.title = Heading(group.ribbon->Object(), "Title", "", 52);
    group.title->Object().Rect().Stretch({92, 92, 4, 22});
    group.grid = Box(section, "Grid", {width, 0});
    GridLayoutGroup& cards = group.grid->Add<GridLayoutGroup>();
    cards.SetCellSize(CollectionItem::Size);
    cards.SetSpacing({24, 28});
    cards.SetColumns(3);
    cards.SetChildAlignment(TextAnchor::UpperCenter);
    cards.SetLastRowAligned(true);
    FitHeight(*group.grid);
  });
}

void CollectionRarityGrid::Init(ludo::Rarity newRarity) {
  rarity = newRarity;
  title->SetText(EnumName(rarity));
  // The map is built just for this lookup, which is cheap enough as `Init` runs once for each new
  // section.
  ribbon->SetSprite(collections::ByRarity(&collections::RarityLook::ribbon).Get(rarity));
}

}  // namespace ludo
