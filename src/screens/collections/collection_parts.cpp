/*
 * Holds the table of looks by rarity and the small parts that cards, tabs and previews have in
 * common. The `ByRarity` functions turn one column of the table into a map, which the screens keep
 * and look up by the rarity of an item. The other functions either fill existing widgets from an
 * entry or build new ones under a parent. Pictures may arrive late, so `ShowWhenLoaded` and
 * `ShowIcon` share a counter on the image that tells the latest request from older ones.
 */
#include "screens/collections/collection_parts.h"

#include "core/theme/theme.h"
#include "data/enums/items.h"
#include "platform/draw/sprite_library.h"
#include "services/util/util.h"

namespace ludo::collections {

std::span<const RarityLook> RarityLooks() {
  // The table is static, so the returned span stays valid after the call. A rarity without a row
  // here would be missing from all the maps made by `ByRarity`.
  static constexpr RarityLook looks[] = {{Rarity::Common, "cards/common", "showcase/ribbon_silver", "showcase/fill_silver",
                                          "cards/shard_common", colors::White, Color::Hex(0xE6EEF8), Color::Hex(0x3C4C68)},
                                         {Rarity::Uncommon, "cards/uncommon", "ui/panel_title_green", "ui/progress_fill_green",
                                          "cards/shard_uncommon", Color::Hex(0xE2FFDC), Color::Hex(0x9CF59A), Color::Hex(0x0D5A30)},
                                         {Rarity::Rare, "cards/rare", "ui/panel_title", "ui/progress_fill_blue", "cards/shard_rare",
                                          Color::Hex(0xDDF1FF), Color::Hex(0x9AD8FF), Color::Hex(0x123C96)},
                                         {Rarity::Epic, "cards/epic", "ui/panel_title_purple", "showcase/fill_purple", "cards/shard_epic",
                                          Color::Hex(0xF6E4FF), Color::Hex(0xEDC4FF), Color::Hex(0x4A1690)},
                                         {Rarity::Legendary, "cards/legendary", "ui/panel_title_gold", "ui/progress_fill_gold",
                                          "cards/shard_legendary", Color::Hex(0xFFE98A), Color::Hex(0xFFE474), Color::Hex(0x7A3A04)}};
  return looks;
}

// The member pointer picks the column: with `&RarityLook::card`, `Rare` maps to the sprite of
// "cards/rare".
CollectionRarityDictionary ByRarity(const char* RarityLook::*picture) {
  CollectionRarityDictionary pictures;
  for (const RarityLook& look : RarityLooks()) pictures[look.rarity] = PackagedSprite(look.*picture);
  return pictures;
}

CollectionRarityColorDictionary ByRarity(Color RarityLook::*color) {
  CollectionRarityColorDictionary all;
  for (const RarityLook& look : RarityLooks()) all[look.rarity] = look.*color;
  return all;
}

void ShowWhenLoaded(Image& image, const std::string& url, bool isEmbedded) {
  // Has to come before the request: if the picture were delivered at once, hiding the image
  // afterwards would make it vanish.
  image.Object().SetActive(false);
  // `asked` keeps the number of this request. If picture A is request 1 and picture B is request
  // 2, a late A finds 1 against a counter of 2 and is dropped, whichever of them arrives first.
  const auto show = [&image, asked = ++image.pictureRequests](SpritePtr picture) {
    if (asked != image.pictureRequests) return;
    image.SetSprite(std::move(picture));
    image.Object().SetActive(true);
  };
  Util::SetPlayerAvatar(url, {&image, show}, isEmbedded);
}

void ShowIcon(Image& image, const CollectionItemData& item) {
  if (!item.icon) return ShowWhenLoaded(image, item.ImageUrl, item.IsEmbedded);
  // Nothing is loaded here, but counting up makes a download still under way for an earlier item
  // out of date, so it cannot replace this icon.
  image.pictureRequests++;
  image.SetSprite(item.icon);
  image.Object().SetActive(true);
}

std::string CountText(const UserCollectionItemData& entry) { return "x" + std::to_string(entry.Count()); }

void ShowShards(Slider& bar, Label& text, const UserCollectionItemData& entry) {
  const int needed = entry.collectionItemData->shardsAmountToAcquire;
  // The casts matter, as 3 / 10 in whole numbers would be 0 rather than 0.3. The check keeps a
  // need of 0 from being a divisor.
  bar.SetValue(needed > 0 ? static_cast<float>(entry.Count()) / static_cast<float>(needed) : 1);
  text.SetText(std::to_string(entry.Count()) + "/" + std::to_string(needed));
}

ShardBar BuildShardBar(SceneObject& parent, Vec2 size) {
  Slider& slider = theme::Progress(parent, "Progress", Tone::Blue, size);
  SceneObject& bar = slider.Object();
  Label& text = theme::Shrinking(theme::Heading(bar, "Shards", "", size.y * 0.64F));
  text.Object().Rect().Stretch({32, 16, -6, -2});  // beside the shard
  // All measures follow the height of the bar. A height of 54 gives text of about 35, a shard of
  // 81 and a shift of about 29 to the left, so the shard stands out over the beginning of the bar.
  const float shardSize = size.y * 1.5F;
  Image& shard = theme::Icon(bar, "Shard", "cards/shard_common", shardSize);
  shard.Object().Rect().Place({0, 0.5F}, {shardSize, shardSize}, {-shardSize * 0.36F, 2});
  // These are plain references to objects of the scene, so callers keep them as `Ref` members and
  // let the struct go.
  return {slider, *slider.fill->Get<Image>(), shard, text};
}

SceneObject& BuildNewMark(SceneObject& parent) {
  SceneObject& place = theme::Box(parent, "New");
  // Anchored to the upper right corner and moved 12 outwards. Callers switch this outer object on
  // and off, while the animator runs on the badge inside.
  place.Rect().Place({1, 1}, {60, 60}, {12, 12});
  SceneObject& badge = theme::Picture(place, "Badge", "ui/badge", {60, 60}).Object();
  theme::Heading(badge, "Mark", "!", 38).Object().Rect().Stretch({0, 0, -2, 2});
  theme::Animate(badge, "lobby/badge");
  return place;
}

}  // namespace ludo::collections
