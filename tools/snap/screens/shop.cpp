/*
 * Plays the game to the shop, its gifts, purchases and chests, and to matches with an ad banner.
 * The shop's snaps go through EnterShop and then on with TapInShop, whose wait decides which
 * moment the picture shows. Several begin by calling the `play` of another snap on the same stage,
 * so a change to `dailyGift` or `matchBannerBelow` also shifts the snaps that build on them. Some
 * dialogs are shown directly through DialogManager, without the taps that lead to them.
 */
#include "core/ui/dialog_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_end.h"
#include "platform/device/screen.h"
#include "screens/shop/chest_dialog.h"
#include "screens/shop/shop_item_preview.h"
#include "screens/shop/shop_view.h"
#include "services/ads/ads_manager.h"
#include "snap.h"

namespace ludo {
namespace {

void EnterShop(GameStage& game, ShopCategory category = ShopCategory::Default) {
  game.StartInLobby({.level = 5, .coins = 12450, .gems = 36, .cities = 3});
  // The category is set before the change of view, so that the shop already opens at it.
  ViewManager::Instance()->Get<ShopView>()->SetOpenCategory(category);
  ViewManager::Instance()->Change<ShopView>();
  game.Wait(1);
}

void TapInShop(GameStage& game, const std::string& widget, double seconds = 1) {
  game.Tap(widget);
  game.Wait(seconds);
}

// Takes the last chest in the list for the user's last unlocked room; the order of the config
// decides which one that is. It reads the user, so EnterShop must have run before.
std::shared_ptr<ChestData> BestShopChest() { return GameStage::Config().GetShopChestData(GameStage::User().lastUnlockedRoom)->back(); }

void PreviewChest(GameStage& game) {
  EnterShop(game);
  DialogManager::Instance()->Show<ShopItemPreview>(ShopItemPreview::ConstructParameters(BestShopChest(), nullptr, nullptr));
  game.Wait(1);
}

void PlayWithBanner(GameStage& game, EBannerArea area) {
  game.StartInLobby({.level = 5, .finishedMatches = 8});
  // The config and the area given to Init below describe the same choice and have to agree. Both
  // are set before the match starts, so that its layout can allow for the banner.
  GameStage::Config().isBannerOnTop = area == EBannerArea::TopCenter;
  VideoAdService::Instance()->Init({{"applovin_enabled", true}}, "", {.Area = area},
                                   {AdsManager::Instance(), &AdsManager::OnBannerLoadedHandler});
  game.StartMatch();
  // The banner arrives in its own time, so the six seconds count from its appearance.
  game.WaitFor("PlaceholderBanner");
  game.Wait(6);
}

const Snap shopTop("shop", "the shop with its daily gift", [](GameStage& game) { EnterShop(game); });
const Snap shopGems("shop_gems", "the shop at its gems", [](GameStage& game) { EnterShop(game, ShopCategory::Gem); });
// Takes the gift like `daily_gift_taken`, but waits five seconds, until the shop is in view again.
const Snap shopClaimed("shop_claimed", "the shop after the gift was taken", [](GameStage& game) {
  EnterShop(game);
  TapInShop(game, "TakeGift");
  TapInShop(game, "ClaimGift", 5);
});
const Snap dailyGift("daily_gift", "the daily gift, to take or to double", [](GameStage& game) {
  EnterShop(game);
  TapInShop(game, "TakeGift");
});
const Snap dailyGiftTaken("daily_gift_taken", "the first frame after the gift was taken", [](GameStage& game) {
  dailyGift.play(game);
  TapInShop(game, "ClaimGift", 0);
});
const Snap dailyGiftDoubled("daily_gift_doubled", "the daily gift after its ad", [](GameStage& game) {
  dailyGift.play(game);
  // Six seconds let the ad run to its end, where the reward can be collected. `ad` below stops
  // after 2.2, while it is still on.
  TapInShop(game, "DoubleGift", 6);
  TapInShop(game, "CollectAdReward", 1.3);
});
const Snap rewardedAd("ad", "the placeholder of a rewarded ad", [](GameStage& game) {
  dailyGift.play(game);
  TapInShop(game, "DoubleGift", 2.2);
});
const Snap purchase("purchase", "the sheet of the stand-in store", [](GameStage& game) {
  EnterShop(game);
  TapInShop(game, "ludo.coins.3");
});
const Snap purchasePaid("purchase_paid", "the moment in which a purchase arrives", [](GameStage& game) {
  EnterShop(game);
  TapInShop(game, "ludo.coins.2", 0.5);
  // Only a tenth of a second, to catch the arrival itself.
  TapInShop(game, "StorePay", 0.1);
});
const Snap chestPreview("chest_preview", "a chest that is sold for gems", PreviewChest);
const Snap gemOffer("chest_gem_offer", "the pack that makes up for missing gems", [](GameStage& game) {
  // EnterShop gives 36 gems, fewer than this chest costs, so the tap on BuyChest brings up the
  // offer and not the chest.
  PreviewChest(game);
  TapInShop(game, "BuyChest");
});
const Snap boughtChest("chest_bought", "a bought chest, opened", [](GameStage& game) {
  EnterShop(game);
  // The chest is handed to the dialog directly and nothing is paid for it. The tap on the middle
  // of the screen then opens it.
  DialogManager::Instance()->Show<ChestDialog>(ChestDialog::ConstructParameters(nullptr, BestShopChest()));
  game.Wait(1);
  game.TapAt(Screen::Size() / 2);
  game.Wait(1);
});
const Snap matchBanner("match_banner", "a match under the banner", [](GameStage& game) { PlayWithBanner(game, EBannerArea::TopCenter); });
const Snap matchBannerBelow("match_banner_below", "a match over the banner",
                            [](GameStage& game) { PlayWithBanner(game, EBannerArea::BottomCenter); });
const Snap resultBannerBelow("result_banner_below", "the result of a match over the banner", [](GameStage& game) {
  matchBannerBelow.play(game);
  LudoGameController& match = *Scenes::Find<LudoGameController>();
  // Nobody is placed, so every player of the match goes into the second list.
  match.End().ShowGameFinishDialog({}, match.LudoPlayers());
  game.Wait(6);
});

}  // namespace
}  // namespace ludo
