/*
 * Checks the way from a chest's preview to its purchase and opening. The fixture opens the shop
 * and fills one chest, which the tests then show at different prices or open directly. A counter
 * raised by the dialogs' callbacks tells whether the chest was really handed over, apart from what
 * happened to the gems.
 */
#include "core/ui/dialog_manager.h"
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/records/user_profile.h"
#include "screens/shop/chest_dialog.h"
#include "screens/shop/purchase_preview.h"
#include "screens/shop/shop_item_preview.h"
#include "shop_stage.h"

namespace ludo {
namespace {

class ChestPreviewTest : public ShopStage {
 protected:
  // The chest already exists when this body runs, because members are initialised first. It gets
  // three fixed rewards and four possible items of three rarities.
  ChestPreviewTest() {
    using enum CollectionItemType;
    StartPlayer();
    OpenShop();
    const auto item = [](CollectionItemType type, Rarity rarity) {
      auto made = std::make_shared<CollectionItemData>();
      made->type = type;
      made->itemRarity = rarity;
      return made;
    };
    const auto add = [&]() -> RewardData& { return *chest->fixedRewards.emplace_back(std::make_shared<RewardData>()); };
    add().Init(RewardType::Coin, 500);
    add().Init(RewardType::Gem, 20);
    add().Init(item(Key, Rarity::Common), 3);
    chest->possibleCollectionItems = {item(Dice, Rarity::Common), item(Token, Rarity::Rare), item(Dice, Rarity::Rare),
                                      item(Token, Rarity::Epic)};
    chest->possibleRewardsMinCount = chest->possibleRewardsMaxValue = 2;
    chest->possibleRewardsMinValue = 1;
  }
  void Preview(int price) {
    chest->price = price;
    DialogManager::Instance()->Show<ShopItemPreview>(ShopItemPreview::ConstructParameters(
        chest, [this](const std::shared_ptr<ChestData>&) { claims++; }, {&Shop(), &ShopView::BuyProductCallback}));
    Wait(0.4);
  }
  std::vector<std::string> TextsBelow(const std::string& widget) const {
    std::vector<std::string> texts;
    for (Label* label : Find(widget)->GetAllInChildren<Label>(false)) texts.push_back(label->Text());
    return texts;
  }

  std::shared_ptr<ChestData> chest = std::make_shared<ChestData>();
  int claims = 0;
};

TEST_F(ChestPreviewTest, SumsUpWhatAChestHoldsAndSellsItForGems) {
  Preview(0);
  EXPECT_EQ(TextOf("BuyChest"), "Free");
  // The price equals the whole balance, so the purchase must succeed and leave exactly 0 gems.
  Preview(Gems);
  EXPECT_EQ(TextsBelow("ChestPreview/Rewards"), (std::vector<std::string>{"500", "20", "3", "1-4"}));
  ASSERT_EQ(TextsBelow("Rarities").size(), 1U);
  EXPECT_TRUE(TextOf("Rarities").ends_with(">Rare</color> x1"));
  TapAndWait("BuyChest");
  EXPECT_EQ(claims, 1);
  EXPECT_EQ(User().gems, 0);
}

TEST_F(ChestPreviewTest, OffersTheCheapestPackThatCoversTheMissingGems) {
  // Being 81 gems short leads to the pack of 440, while 80 short is covered exactly by the pack of
  // 80. That case comes last because its offer stays on the screen and is the one bought below.
  for (const auto& [price, offer] : {std::pair{99999, "13 500"}, {Gems + 81, "440"}, {Gems + 80, "80"}}) {
    DialogManager::Instance()->Hide<PurchasePreview>();
    Preview(price);
    TapAndWait("BuyChest");
    EXPECT_EQ(TextOf("PurchasePreview/Amount"), offer);
  }
  TapAndWait("BuyPack");
  TapAndWait("StorePay");
  EXPECT_EQ(User().gems, Gems + 80);
  // Paying for the pack only adds gems; the chest itself must not be claimed along with it.
  EXPECT_EQ(claims, 0);
}

TEST_F(ChestPreviewTest, ABoughtChestOpensWithOneTapAndLeavesWithAnother) {
  DialogManager::Instance()->Show<ChestDialog>(ChestDialog::ConstructParameters([this] { claims++; }, chest));
  for (const char* hint : {"Tap to Open...", "Tap to Continue..."}) {
    // Checked before both taps, so the claim can come only from the second one.
    EXPECT_EQ(claims, 0);
    ASSERT_TRUE(WaitFor(hint, 2));
    TapAt({500, 900});
    Frames(3);
  }
  EXPECT_EQ(claims, 1);
  // The three items match the chest's three fixed rewards.
  EXPECT_EQ(Find("ChestDialog")->GetAllInChildren<RewardItem>().size(), 3U);
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
}

}  // namespace
}  // namespace ludo
