#pragma once

#include "core/theme/theme.h"
#include "data/records/user_collection_item.h"

namespace ludo {

enum class Rarity;

using CollectionRarityDictionary = OrderedMap<Rarity, SpritePtr>;
using CollectionRarityColorDictionary = OrderedMap<Rarity, Color>;

// What the cells of the collections and their previews share.
namespace collections {

using Entry = std::shared_ptr<UserCollectionItemData>;

// The pictures and colours of a rarity.
struct RarityLook {
  Rarity rarity;
  const char *card, *ribbon, *fill, *shard;
  Color title, word, wordOutline;
};
std::span<const RarityLook> RarityLooks();
// Maps each rarity to one of its pictures, or to one of its colours.
CollectionRarityDictionary ByRarity(const char* RarityLook::*picture);
CollectionRarityColorDictionary ByRarity(Color RarityLook::*color);

// Hides the image until the picture has been loaded. If an earlier request ends later, its picture is ignored.
void ShowWhenLoaded(Image& image, const std::string& url, bool isEmbedded);
void ShowIcon(Image& image, const CollectionItemData& item);
// The number of copies, as "x3".
std::string CountText(const UserCollectionItemData& entry);
// Shows the shards as "3/10" and fills the bar that far. The bar of an item that needs no shards is full.
void ShowShards(Slider& bar, Label& text, const UserCollectionItemData& entry);

// A bar of shards, with the picture of a shard at its beginning.
struct ShardBar {
  Slider& slider;
  Image &fill, &shard;
  Label& text;
};
ShardBar BuildShardBar(SceneObject& parent, Vec2 size);
// The red "!" of something that can be claimed, on the upper right corner of `parent`.
SceneObject& BuildNewMark(SceneObject& parent);

}  // namespace collections

}  // namespace ludo
