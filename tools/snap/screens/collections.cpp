/*
 * Shows the collections view with its four tabs, once for a player who owns a lot and once for a
 * beginner, and then single items in their preview. OpenCollection does the common part: it starts
 * the lobby with the given player, changes to the view and taps a tab. PreviewCollectible builds
 * on it with the collector and clicks one item. What an item offers follows from the player's
 * data, so the numbers in Collector and the choice of items in the screens have to be changed
 * together.
 */
#include "core/ui/view_manager.h"
#include "screens/collections/collections_view.h"
#include "snap.h"

namespace ludo {
namespace {

// `items` holds amounts and `acquired` holds what has been claimed, and the two are independent.
// The penguin is acquired without an amount, while the ruby dice have 16 and are still unclaimed.
// The previews use these differences.
PreparedPlayer Collector() {
  return {.level = 9,
          .cities = 4,
          .items = {{"dice_coral", 2},
                    {"dice_palm", 6},
                    {"dice_lagoon", 7},
                    {"dice_kente", 3},
                    {"dice_ruby", 16},
                    {"dice_pharaoh", 4},
                    {"dice_leopard", 11},
                    {"token_meerkat", 3},
                    {"token_turtle", 5},
                    {"token_zebra", 8},
                    {"token_lion", 12},
                    {"token_giraffe", 18},
                    {"key_green", 14},
                    {"key_coral", 6},
                    {"key_clay", 3}},
          .acquired = {"dice_coral", "dice_pharaoh", "token_penguin", "token_lion"}};
}

// A player that is passed in replaces the collector as a whole and isn't merged with it. So
// `{.level = 2}` means no items and nothing acquired.
void OpenCollection(GameStage& game, const std::string& tab, const PreparedPlayer& player = Collector()) {
  game.StartInLobby(player);
  ViewManager::Instance()->Change<CollectionsView>();
  game.Wait(0.3);
  // The tab's name becomes a path: "Dice" gives "DiceTab/Toggle". The wait before it lets the view
  // come up, so that there is a toggle to tap.
  game.Tap(tab + "Tab/Toggle");
  game.Wait(0.5);
}

void PreviewCollectible(GameStage& game, const std::string& tab, const std::string& item) {
  OpenCollection(game, tab);
  // `item` is the name that the object carries in the view, such as "Pharaoh's Dice", not the id
  // "dice_pharaoh". The click goes to the component itself, so no place on the screen has to be
  // hit.
  game.Get<CollectionItem>(item).ItemClick();
  game.Wait(2);
}

const Snap dice("collections", "a collector's dice", [](GameStage& game) { OpenCollection(game, "Dice"); });
const Snap tokens("collections_tokens", "a collector's tokens", [](GameStage& game) { OpenCollection(game, "Tokens"); });
const Snap keys("collections_keys", "a collector's keys", [](GameStage& game) { OpenCollection(game, "Keys"); });
const Snap emojis("collections_emojis", "a collector's emojis", [](GameStage& game) { OpenCollection(game, "Emojis"); });
const Snap noDice("collections_empty", "a beginner's dice", [](GameStage& game) { OpenCollection(game, "Dice", {.level = 2}); });
const Snap noTokens("collections_tokens_empty", "a beginner's tokens",
                    [](GameStage& game) { OpenCollection(game, "Tokens", {.level = 2}); });
const Snap noKeys("collections_keys_empty", "a beginner's keys", [](GameStage& game) { OpenCollection(game, "Keys", {.level = 2}); });
const Snap noEmojis("collections_emojis_empty", "the emojis that wait for a beginner", [](GameStage& game) {
  OpenCollection(game, "Emojis", {.level = 2});
  // Moves the list to about its middle. The short wait after it lets the new position reach the
  // picture.
  game.Get<ScrollView>("Showcase").SetVerticalPosition(0.55F);
  game.Wait(0.1);
});
const Snap claimed("collections_claim", "a die in the moment of its claim", [](GameStage& game) {
  OpenCollection(game, "Dice");
  // The palm dice suit this because the collector has 6 of them and hasn't acquired them. The wait
  // is short on purpose, as a longer one would miss the moment.
  game.Tap("Palm Dice/ClaimItem");
  game.Wait(0.2);
});
const Snap diePreview("item_preview", "a die to equip", [](GameStage& game) { PreviewCollectible(game, "Dice", "Pharaoh's Dice"); });
// Ruby has an amount of 16 but isn't in `acquired`, so it can be claimed. Pharaoh's Dice above are
// in `acquired` with only 4, so they can be equipped.
const Snap readyPreview("item_preview_ready", "a die to claim", [](GameStage& game) { PreviewCollectible(game, "Dice", "Ruby Dice"); });
const Snap tokenPreview("item_preview_token", "a token to equip", [](GameStage& game) { PreviewCollectible(game, "Tokens", "Lion"); });
// The camel is in neither of the collector's lists. Adding it to one of them would change this
// picture.
const Snap emptyPreview("item_preview_empty", "a token without a shard",
                        [](GameStage& game) { PreviewCollectible(game, "Tokens", "Camel"); });
const Snap keyPreview("item_preview_key", "a key", [](GameStage& game) { PreviewCollectible(game, "Keys", "Forest Key"); });

}  // namespace
}  // namespace ludo
