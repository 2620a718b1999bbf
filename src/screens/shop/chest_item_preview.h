#pragma once

#include <map>

#include "data/records/rewards.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

enum class Rarity;

// One kind of content of a chest, with its amount. It is as wide as its text needs.
class ChestRewardItem : public Component {
 public:
  static ChestRewardItem& Build(SceneObject& parent);

  float Width() const { return Object().Rect().Size().x; }
  void SetUp(SpritePtr icon, int value) { SetUp(std::move(icon), value, value); }
  void SetUp(SpritePtr icon, int min, int max);

 private:
  Ref<Image> image;
  Ref<Label> title;
};

// The lowest number of items of one rarity in a chest.
class ChestRarityItem : public Component {
 public:
  static ChestRarityItem& Build(SceneObject& parent);

  void SetUp(Rarity rarity, int count);

 private:
  Ref<Label> title;
};

// A chest that is for sale: what it surely has and what it may have, by kind and by rarity, and the button that buys it.
class ChestItemPreview : public Component {
 public:
  using ClaimCallback = Callback<void(std::shared_ptr<ChestData>)>;
  static ChestItemPreview& Build(SceneObject& parent);

  void Init(std::shared_ptr<ChestData> chest, ClaimCallback onClaimHandler);
  void OnClaim() { onClaim(chestData); }

  void OnCreate() override { buyButton->onClick.Add({this, &ChestItemPreview::OnClaim}); }
  void OnEnable() override;

 private:
  // The collectibles of a chest.
  struct Contents {
    std::vector<CollectionItemType> types;  // in the order in which they first occur
    std::map<Rarity, int> rarities;         // without the common rarity
    int keys = 0;
  };
  static Contents Count(const ChestData& chest);
  ChestRewardItem& AddRewardItem();
  void AddKinds(const Contents& contents);
  void WrapIntoRows();

  Ref<Label> title, description, buyPriceText;
  Ref<Image> image, buyCurrencyImage;
  Ref<Button> buyButton;
  Ref<SceneObject> chestRewardContainer, chestRewardVertical, chestRewardHorizontal, chestRarityContainer, chestRarityGrid;
  Template<SceneObject> chestRewardHorizontalTemplate;
  Template<ChestRewardItem> chestRewardTemplate{&ChestRewardItem::Build};
  Template<ChestRarityItem> chestRarityTemplate{&ChestRarityItem::Build};

  bool isReadyToShow = false;  // filled, but not laid out yet
  ClaimCallback onClaim;
  std::shared_ptr<ChestData> chestData;
  std::vector<Ref<SceneObject>> chestRewardRows;  // the rows after the first one
  std::vector<Ref<ChestRewardItem>> chestRewardItems;
  std::vector<Ref<ChestRarityItem>> chestRarityItems;
};

}  // namespace ludo
