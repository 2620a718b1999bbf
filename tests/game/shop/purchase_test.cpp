/*
 * Plays purchases of a coin pack through the running game, from the tap in the shop over the
 * store's sheet to the coins on the account. The tests break that path at different points, with
 * kills, a full disk, a missing network, a refusing backend or a restart, and then compare the
 * balance with the starting coins plus a multiple of the pack's size. An order that is paid late
 * is kept in a file of the store until a later start has credited it, so several tests end the
 * game between paying and crediting. The rest check what the shop shows and how an order id is
 * read from a receipt.
 */
#include "data/enums/game_types.h"
#include "data/models/config_document.h"
#include "data/models/config_models.h"
#include "data/models/content_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar_item.h"
#include "match/controller/game_controller.h"
#include "persistence/cache/grant_ledger.h"
#include "platform/scene/camera.h"
#include "platform/storage/files.h"
#include "services/startup/restart_manager.h"
#include "shop_stage.h"
#include "support/match_setup.h"
#include "support/test_backend.h"

namespace ludo {
namespace {

class ShopPurchaseTest : public ShopStage {
 protected:
  static constexpr const char* Pack = "ludo.coins.2";
  // Has to match what the configuration gives for this product, because the expected balances are
  // computed from it: 1000 coins at the start and one pack make 151000.
  static constexpr int PackCoins = 150000;

  // With a network, this leaves the store's sheet waiting for an answer. The caller decides how
  // the purchase ends by tapping one of the sheet's buttons or pressing Escape.
  void AskForPack() {
    OpenShop();
    TapAndWait(Pack);
  }
};

TEST_F(ShopPurchaseTest, APaidPackIsCreditedOnceHoweverFastTheFingerIs) {
  StartPlayer();
  OpenShop();
  EXPECT_EQ(TextOf(std::string(Pack) + "/PriceText"), "4.99");
  // Both widgets are tapped twice with no frame in between. The place is worked out once, so the
  // second tap hits the same spot whatever the first one has set off.
  for (const char* widget : {Pack, "StorePay"}) {
    const Vec2 place = Camera::WorldToScreen(Find(widget)->Position());
    for (int i = 0; i < 2; i++) Input::FeedPress(place), Input::FeedRelease(place);
    Wait(0.4);
    // The flag is checked only while the sheet is still waiting for an answer. Comparing pointers
    // is enough here, because the list holds Pack itself.
    if (widget == Pack) EXPECT_TRUE(*RestartManager::ignoreHomeMode);
  }
  EXPECT_EQ(User().coins, Coins + PackCoins);
  EXPECT_GT(DataManager::Instance()->userData->forcedAdBreak, DataManager::Instance()->ServerTime() + 86000);
  // This is an assertion because the next checks index the first event.
  ASSERT_EQ(SentEvents("ge_purchase_complete").size(), 1U);
  EXPECT_EQ(SentEvents("ge_purchase_complete")[0]["status"], "Succeeded");
  EXPECT_TRUE(SentEvents("ge_purchase_complete")[0]["order_id"].starts_with("ORDER-"));
  EXPECT_EQ(SentEvents("ge_reward_earned").size(), 1U);
  // The start after the kill has to find the saved coins and must not credit the finished order a
  // second time.
  Kill();
  Wait(0.5);
  EXPECT_EQ(User().coins, Coins + PackCoins);

  // Protection against double crediting must not swallow a real second purchase of the same
  // product: 1000 + 2 * 150000 = 301000.
  AskForPack();
  TapAndWait("StorePay");
  Kill();
  Wait(0.5);
  EXPECT_EQ(User().coins, Coins + 2 * PackCoins) << "the same pack once more";
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(ShopPurchaseTest, APurchaseThatFailsGivesNothingAndFreesTheScreen) {
  StartPlayer();
  for (const char* answer : {"StoreCancel", "StoreDecline"}) {
    AskForPack();
    TapAndWait(answer);
    EXPECT_TRUE(IsShown("Purchase has been canceled!"));
    // The latest event is the one of this round, since the first round has already sent its own.
    EXPECT_EQ(SentEvents("ge_purchase_complete").back()["failed_reason"], "User canceled");
    EXPECT_FALSE(*RestartManager::ignoreHomeMode);
    TapAndWait("Ok");
  }
  AskForPack();
  // The first Escape closes the sheet and counts as a cancellation, the second one dismisses the
  // message about it.
  Press(Key::Escape);
  Wait(0.6);
  EXPECT_TRUE(IsShown("Purchase has been canceled!"));
  Press(Key::Escape);
  Wait(0.6);
  EXPECT_FALSE(IsShown("Purchase has been canceled!")) << "the only button is the way out";
  SetOnline(false);
  AskForPack();
  EXPECT_TRUE(IsShown("NO INTERNET"));
  EXPECT_FALSE(IsShown("StoreSheet"));
  EXPECT_EQ(User().coins, Coins);
}

TEST_F(ShopPurchaseTest, WhatArrivesAtTheNextStartIsCreditedOnceThoughTheStoreRepeatsIt) {
  StartPlayer();
  AskForPack();
  TapAndWait("StorePayLater");
  EXPECT_TRUE(IsShown("On its way")) << "it has not failed, and nobody needs to buy it again";
  EXPECT_EQ(User().coins, Coins);
  const auto file = Folder() / "store_orders.txt";
  // The order is copied now because the file is emptied as soon as the pack has been credited, and
  // the second half of the test needs it again.
  const std::string unfinished = ReadFile(file).value();
  Kill();
  EXPECT_TRUE(WaitFor("Your purchase is here!", 3));
  Wait(0.5);
  EXPECT_EQ(User().coins, Coins + PackCoins);
  EXPECT_EQ(ReadFile(file), "");

  // As if the app had died after crediting the pack, but before it told the store.
  End(Ending::Killed);
  // The order returns exactly as it was while no game is running. The next start must recognise it
  // as credited, leave the balance at 151000 and still clear the file.
  ReplaceFile(file, unfinished);
  Start();
  Wait(0.5);
  EXPECT_EQ(User().coins, Coins + PackCoins);
  EXPECT_EQ(ReadFile(file), "");
}

TEST_F(ShopPurchaseTest, APackArrivesThoughTheShopHasItNoMore) {
  StartPlayer();
  AskForPack();
  TapAndWait("StorePayLater");
  End(Ending::Killed);
  const auto config = ReadConfigDocument();
  // The higher version marks this configuration as newer than the stored one, which still lists
  // the pack.
  config->ConfigModel->configDataVersion++;
  std::erase_if(config->CurrencyDataModels.Edit(), [](const auto& pack) { return pack->ProductId == Pack; });
  UseBackend(std::make_shared<TestBackend>(*config));
  // The first start credits the pack, the second one shows that it isn't credited again.
  for (int start = 0; start < 2; start++) {
    Start();
    EXPECT_TRUE(WaitUntil([] { return User().coins == Coins + PackCoins; }, 5)) << start;
    // Confirms that the pack is gone from the configuration in use, so crediting it can't depend
    // on finding it there.
    ASSERT_EQ(Config().FindPack(Pack), nullptr);
    End(Ending::Quit);
  }
}

TEST_F(ShopPurchaseTest, APackThatArrivesWithoutANetworkOutlivesANewerRecordOfTheAccount) {
  StartPlayer();
  AskForPack();
  TapAndWait("StorePayLater");
  SetDiskFull(true);
  // These saves put the backend's record ahead of the device's, and neither contains the pack. The
  // next start credits the pack offline on top of the older record, and the newer one that arrives
  // with the network must not wipe it out.
  for (int i = 0; i < 20; i++) DataManager::Instance()->SaveUserData();  // only the backend gets these saves
  Wait(1);
  End(Ending::Killed);
  SetDiskFull(false);
  SetOnline(false);
  Start();
  Wait(1);
  SetOnline(true);
  EXPECT_TRUE(WaitUntil([] { return User().coins == Coins + PackCoins; }, 20));
  // The merged balance has to be stored as well, not just held in memory.
  Kill();
  Wait(1);
  EXPECT_EQ(User().coins, Coins + PackCoins);
}

// The phone has a network, but the backend is down.
TEST_F(ShopPurchaseTest, APackComesAtOnceThoughTheBackendIsDown) {
  StartPlayer();
  Backend().Fail("", {Fault::Refused});
  // The game starts anew so that it meets the failing backend from its first request on.
  Kill();
  AskForPack();
  TapAndWait("StorePay");
  EXPECT_EQ(User().coins, Coins + PackCoins);
  Backend().Heal();
  // Leaves time for the refused saves to be repeated. Device and backend must then agree on one
  // pack, 151000 coins.
  Wait(20);
  EXPECT_EQ(User().coins, Coins + PackCoins);
  EXPECT_EQ(Backend().Player(User().UserId)->Coins, Coins + PackCoins);
  errors.clear();  // errors about the refused requests
}

TEST_F(ShopPurchaseTest, APlayerOutOfCoinsFindsPacksAlsoAfterAResumedMatch) {
  StartPlayer();
  StartMatch({.gameType = EGameType::Multiplayer});
  ASSERT_TRUE(WaitUntil([] { return User().HasUncompleteGame(); }, 60));
  Wait(3);
  Kill();
  ASSERT_EQ(Scenes::ActiveName(), "Ludo");
  Ref<GameController> match = Scenes::Find<GameController>();
  // The run after the kill began in the match and not in the lobby, so the packs have to be on
  // offer without an earlier visit to the shop.
  match->CallLater(0.1, [match] { match->NotEnoughCoin(); });
  EXPECT_TRUE(WaitFor(Pack, 3));
}

TEST_F(ShopPurchaseTest, TheShopIsOpenInTheFirstFrameOfTheLobby) {
  Prepare({.level = 5});
  Launch();
  ASSERT_TRUE(WaitUntil(IsInLobby));
  // Nothing waits between the arrival in the lobby and this check, so a tab that became ready some
  // frames later would fail it.
  EXPECT_TRUE(Get<ShopBarItem>("ShopTab").IsItemReady());
}

TEST_F(ShopPurchaseTest, APurchaseOutlivesTheLobbyInWhichItBegan) {
  StartPlayer();
  AskForPack();
  RestartManager::Instance()->RestartApp();
  // Two frames let the restart begin while the sheet is still open, so the payment is confirmed in
  // the middle of it.
  Frames(2);
  Tap("StorePay");
  ASSERT_TRUE(WaitUntil(IsInLobby));
  Wait(0.5);
  EXPECT_EQ(User().coins, Coins + PackCoins);
  EXPECT_FALSE(*RestartManager::ignoreHomeMode);
}

TEST_F(ShopPurchaseTest, ShowsOnlyWhatTheStoreSellsAtItsPricesAndScrollsToASection) {
  const auto store = std::make_shared<LocalPurchaseStore>();
  store->currency = "NGN";
  // No offer means that the store doesn't sell the product. Everything else costs 5, which the
  // shop has to show as 5.00.
  store->catalogue = [](const std::string& id) {
    return id == "ludo.coins.1" ? std::nullopt : std::optional(LocalPurchaseStore::Offer{id, 5});
  };
  onEveryLife = [&] { Outside<PurchaseStore>::Use(store); };
  StartPlayer();
  OpenShop(ShopCategory::Coin);
  EXPECT_FALSE(IsShown("ludo.coins.1"));
  EXPECT_FALSE(IsShown("ChestSection"));
  EXPECT_EQ(TextOf("ludo.gems.1/PriceText") + TextOf("ludo.gems.1/Currency"), "5.00NGN");
  ScrollView& shelves = Get<ScrollView>("Shelves");
  // Both tops are measured in the camera's view, so that a section inside the scrolled content can
  // be compared with the frame around it.
  const auto top = [](SceneObject& object) { return object.Rect().BoundsIn(Camera::View()).Top(); };
  EXPECT_NEAR(top(*Find("CoinSection")), top(shelves.Object()), 1);
  // Opening the shop without a section has to undo the scrolling to the coins.
  OpenShop(ShopCategory::Default);
  EXPECT_NEAR(shelves.VerticalPosition(), 1, 0.001);

  EBuyProductResult result{};
  // Nothing waits after the call, so the answer for an unknown product has to come before
  // BuyProduct returns.
  InAppPurchaseService::Instance()->BuyProduct("ludo.coins.1",
                                               [&](const auto&, EBuyProductResult answer, const auto&) { result = answer; });
  EXPECT_EQ(result, EBuyProductResult::ProductUnavailable);
}

TEST_F(ShopPurchaseTest, WithoutAStoreTheGiftIsStillThere) {
  const auto store = std::make_shared<LocalPurchaseStore>();
  store->refusal = InitializationFailureReason::AppNotKnown;
  onEveryLife = [&] { Outside<PurchaseStore>::Use(store); };
  StartPlayer();
  OpenShop(ShopCategory::Gem);
  EXPECT_FALSE(IsShown("CoinSection"));
  TapAndWait("TakeGift");
  EXPECT_TRUE(IsShown("ClaimGift"));
  // The one error allowed is the store's own failure; showing the shop and taking the gift must
  // add none.
  ASSERT_EQ(errors.size(), 1U);
  EXPECT_NE(errors[0].find("Initialize Failed : AppNotKnown"), std::string::npos);
}

TEST(ShopReceiptTest, AnyReceiptYieldsAnOrderId) {
  // A full receipt is JSON nested in strings: Payload holds a text with a field json, which again
  // holds a text with the orderId, here A.1. When any layer is missing or of the wrong kind, the
  // transaction's own id, T, is used instead.
  const std::pair<const char*, const char*> cases[] = {{R"({"Payload": "{\"json\": \"{\\\"orderId\\\": \\\"A.1\\\"}\"}"})", "A.1"},
                                                       {"", "T"},
                                                       {R"({"Payload": "MIIT"})", "T"},
                                                       {R"({"Payload": 7})", "T"}};
  for (const auto& [receipt, id] : cases) EXPECT_EQ(ShopView::OrderId({{}, true, "", "", 0, "T", receipt}), id) << receipt;
}

}  // namespace
}  // namespace ludo
