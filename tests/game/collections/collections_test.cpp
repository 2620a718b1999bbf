/*
 * Opens the collections screen for a prepared player and checks the order of its cards, claiming,
 * equipping and the preview dialog. Widgets are found by the title of their card, while the user's
 * data is read by item id. Kill restarts the game, so whatever is checked after it must have been
 * saved. The fixture fails a test that leaves a logged error behind.
 */
#include "core/ui/dialog_manager.h"
#include "core/ui/view_manager.h"
#include "data/enums/items.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "screens/collections/collections_view.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

class CollectionsTest : public GameStage {
 protected:
  ~CollectionsTest() override { EXPECT_EQ(errors, std::vector<std::string>{}); }

  void Open() {
    ViewManager::Instance()->Change<CollectionsView>();
    Wait(0.2);
  }
  void OpenAs(PreparedPlayer player) {
    // Overrides whatever level the caller gave. A test that needs another start calls StartInLobby
    // and Open itself.
    player.level = 3;
    StartInLobby(player);
    Open();
  }
  void Touch(const std::string& widget) {
    Tap(widget);
    Wait(0.4);
  }
  // The ribbons' names, each with the first cards below it.
  std::vector<std::string> Shelves(size_t cards) const {
    std::vector<std::string> shelves;
    for (CollectionRarityGrid* grid : Find("Showcase")->GetAllInChildren<CollectionRarityGrid>(false)) {
      // The reference stays valid because the vector doesn't grow again before the next round.
      std::string& line = shelves.emplace_back(grid->Object().GetInChildren<Label>()->Text() + ":");
      const auto cells = grid->Grid().GetAllInChildren<CollectionItem>(false);
      // A shelf may have fewer cards than asked for, like the two legendary ones.
      for (size_t i = 0; i < std::min(cards, cells.size()); i++) line += " " + cells[i]->Data()->collectionItemData->id;
    }
    return shelves;
  }
  static UserCollectionItemData& Entry(const std::string& id) {
    // This is the live entry, not a copy, and the id must exist in the catalogue.
    return *DataManager::Instance()->userData->GetUserCollectionItem(*DataManager::Instance()->GetCollectionItemDataById(id));
  }
  static std::string Equipped(CollectionItemType type) { return DataManager::Instance()->userData->EquippedSkins.Get(type)->id; }
};

TEST_F(CollectionsTest, ShelvesFollowStateThenRarityThenId) {
  OpenAs({.items = {{"dice_palm", 5}, {"dice_ruby", 15}, {"dice_lagoon", 9}}, .acquired = {"dice_leopard"}});
  // An acquired or claimable card comes before those still being gathered: palm has its 5 shards
  // and passes coral. Lagoon has 9 of 10, so it keeps its place by id, after clay and kente. The
  // shelves follow the same idea, which puts Uncommon, with no such card, behind Epic and Rare.
  EXPECT_EQ(Shelves(3), (std::vector<std::string>{"Common: dice_classic dice_palm dice_coral", "Epic: dice_leopard dice_ember dice_lapis",
                                                  "Rare: dice_ruby dice_malachite dice_zellige",
                                                  "Uncommon: dice_clay dice_kente dice_lagoon", "Legendary: dice_diamond dice_rainbow"}));
  EXPECT_EQ(TextOf("Lagoon Dice/Shards"), "9/10");
  EXPECT_FLOAT_EQ(Get<Slider>("Lagoon Dice").Value(), 0.9F);
}

TEST_F(CollectionsTest, BeginsAtTheFirstTabThatThePlayerHasReached) {
  OpenAs({});
  Touch("KeysTab/Toggle");
  EXPECT_TRUE(IsShown("Forest Key"));
  EXPECT_FALSE(Find("Ivory Dice"));
  Touch("LeaveCollections");
  // The dice now need one level more than the player has, and their tab isn't created at all. The
  // tokens need exactly the player's level, which is enough, so the screen begins with them.
  Config().diceCollectionFeature->unlockLevel = User().level + 1;
  Config().tokenCollectionFeature->unlockLevel = User().level;
  Open();
  EXPECT_FALSE(Find("DiceTab"));
  EXPECT_TRUE(IsShown("TokensTab/Name"));
  EXPECT_EQ(TextOf("Pawn/Description"), "Equipped");
}

TEST_F(CollectionsTest, AClaimCostsItsShardsOnceAndPutsTheMarksOut) {
  OpenAs({.items = {{"dice_palm", 12}, {"dice_coral", 5}}});
  // Adds up the two marks, so 2 means that both are lit. They stay lit after the first claim
  // because coral is still waiting, and go out with the second.
  const auto marks = [&] { return IsShown("DiceTab/New") + IsShown("CollectionsTab/Badge"); };
  Touch("Palm Dice/ClaimItem");
  EXPECT_EQ(TextOf("Palm Dice/Description"), "Acquired");
  // 12 shards less the price of 5.
  EXPECT_EQ(TextOf("Palm Dice/SpareShards"), "x7");
  EXPECT_FALSE(IsShown("Palm Dice/ClaimItem"));
  EXPECT_EQ(Shelves(3)[0], "Common: dice_classic dice_coral dice_palm");
  EXPECT_EQ(marks(), 2);
  // The button is gone, so the claim is called directly. A second one must cost nothing: 7 shards
  // are left after the restart, not 2.
  Get<CollectionItem>("Palm Dice").Claim();
  Touch("Coral Dice/ClaimItem");
  EXPECT_EQ(marks(), 0);

  Kill();
  EXPECT_EQ(CountOf("dice_palm"), 7);
  EXPECT_EQ(CountOf("dice_coral"), 0);
  EXPECT_EQ(Entry("dice_coral").state, CollectionItemState::Acquired);
}

TEST_F(CollectionsTest, WhatIsEquippedOutlastsAKillAndIsPlayedWith) {
  using enum CollectionItemType;
  OpenAs({.items = {{"dice_coral", 5}}, .acquired = {"token_turtle"}});
  Touch("Coral Dice/Title");
  EXPECT_EQ(TextOf("DicePreview/Gathering"), "Ready to claim");
  EXPECT_EQ(TextOf("DicePreview/Confirm"), "Claim");
  Touch("DicePreview/Confirm");
  EXPECT_EQ(TextOf("DicePreview/Confirm"), "Equip");
  EXPECT_EQ(TextOf("DicePreview/Count"), "x0");
  // Claiming doesn't equip. That takes a second tap on the same button, which then also closes the
  // dialog.
  EXPECT_EQ(Equipped(Dice), "dice_classic");
  Touch("DicePreview/Confirm");
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
  EXPECT_TRUE(IsShown("Coral Dice/Checkmark"));
  EXPECT_FALSE(IsShown("Ivory Dice/Checkmark"));
  Touch("TokensTab/Toggle");
  Touch("Turtle/Title");
  Touch("TokenPreview/Confirm");

  // The same checks run before and after the restart. Equipping an item must also clear the flag
  // of the one it replaces.
  for (const bool isAfterKill : {false, true}) {
    SCOPED_TRACE(isAfterKill);
    if (isAfterKill) Kill();
    EXPECT_FALSE(Entry("dice_classic").equipped || Entry("token_classic").equipped);
    EXPECT_EQ(Equipped(Dice), "dice_coral");
    EXPECT_EQ(Equipped(Token), "token_turtle");
  }
  StartMatch();
  const auto owner = [] { return Scenes::Root().GetInChildren<LudoGameController>()->OwnerPlayer(); };
  // The owner's seat can still be empty at first, so the pointer is tested before its dice are
  // read.
  ASSERT_TRUE(WaitUntil([&] { return owner() && owner()->EquippedDiceId == "dice_coral"; }));
  EXPECT_EQ(owner()->PlayerDiceSkin->layers[0]->Image->name, "collection/dice_coral_face");
  EXPECT_TRUE(owner()->PlayerTokenSkin->layers[0]->Image->name.starts_with("collection/token_turtle"));
}

TEST_F(CollectionsTest, APreviewStepsThroughItsTabInTheOrderOfTheCards) {
  OpenAs({.items = {{"dice_palm", 3}}});
  Touch("Ivory Dice/Title");
  // The classic dice are first in order, so nothing comes before them, and they are equipped, so
  // there is nothing to confirm.
  EXPECT_FALSE(IsShown("DicePreview/Previous") || IsShown("DicePreview/Confirm"));
  Touch("DicePreview/Next");
  Touch("DicePreview/Next");
  EXPECT_EQ(TextOf("DicePreview/Title"), "Palm Dice");
  EXPECT_EQ(TextOf("DicePreview/Shards"), "3/5");
  EXPECT_FALSE(IsShown("DicePreview/Confirm"));
  // Raises the click directly, which works even when the button is hidden. The steps must stop at
  // the last card and not begin again at the first.
  for (int i = 0; i < 20; i++) Get<Button>("DicePreview/Next").onClick.Raise();
  EXPECT_EQ(TextOf("DicePreview/Title"), "Rainbow Dice");
  EXPECT_FALSE(IsShown("DicePreview/Next"));
  Touch("DicePreview/Previous");
  EXPECT_EQ(Get<Image>("DicePreview/Item").Sprite()->name, "collection/dice_diamond");
  TapAt({20, 400});
  Frames();
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
}

TEST_F(CollectionsTest, WhatIsLockedTellsWhereItOpensOrHowFarItIs) {
  StartInLobby({.level = 3, .items = {{"dice_palm", 3}}});
  for (const char* id : {"dice_palm", "dice_coral"}) Entry(id).collectionItemData->unlocksInSpecialEvent = true;
  // The flags were changed behind the game's back, so the states have to be worked out again
  // before the screen opens.
  DataManager::Instance()->userData->UpdateCollectionItemsUnlockState();
  Open();
  EXPECT_EQ(TextOf("Coral Dice/Description"), "Special Events");
  // Palm has 3 shards already, so its progress shows in spite of the lock. Coral has none and
  // names the place instead.
  EXPECT_TRUE(IsShown("Palm Dice/Locked") && IsShown("Palm Dice/Progress"));
  Touch("Palm Dice/Title");
  EXPECT_EQ(TextOf("DicePreview/Gathering"), "Unlocks in Special Events");
  Touch("DicePreview/Previous");
  EXPECT_TRUE(IsShown("DicePreview/Locked"));
  EXPECT_FALSE(IsShown("DicePreview/Confirm"));
  Touch("DicePreview/Close");

  Touch("EmojisTab/Toggle");
  EXPECT_EQ(TextOf("Champion/Description"), "Cape Town");
  // A tap on this emoji card opens no preview, unlike one on the dice.
  Touch("Cool/Title");
  EXPECT_FALSE(DialogManager::Instance()->IsAnyDialogOpen());
}

}  // namespace
}  // namespace ludo
