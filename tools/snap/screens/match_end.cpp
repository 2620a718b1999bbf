// What surrounds a match: the wait before it, bubbles and hints during it, and the result and the chest after it. Here, results and rewards
// are given to a match that has just begun. `match_result` and `match_chest` play a match to its end.

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/popup_manager.h"
#include "data/enums/chat.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "platform/object/scenes.h"
#include "snap.h"
#include "support/match_setup.h"

namespace ludo {
namespace {

// The controller is looked up in the loaded scenes as soon as StartMatch returns and is
// dereferenced unchecked, so the match scene must be up by then. The reference is only good while
// that scene lives.
LudoGameController& EnterMatch(GameStage& game, const MatchSetup& setup) {
  game.StartInLobby({.name = "Adaeze", .level = 5, .coins = 5000});
  game.StartMatch(setup);
  return *Scenes::Find<LudoGameController>();
}

// Waits until the controller reports a started game, then four more seconds so that the opening of
// the match is over before a snap puts something on top of it.
LudoGameController& SitDown(GameStage& game, int playersCount = 4) {
  LudoGameController& match = EnterMatch(game, {.playersCount = playersCount});
  game.WaitUntil([&] { return match.IsGameStarted(); }, 30, "the start");
  game.Wait(4);
  return match;
}

// The players of the match, the user first.
std::vector<LudoPlayer*> SeatsOf(LudoGameController& match) {
  // This is a copy of the controller's list, so dropping seats and changing their order here
  // doesn't disturb the match.
  std::vector<LudoPlayer*> seats = match.LudoPlayers();
  std::erase_if(seats, [](LudoPlayer* seat) { return !seat->IsInitialized; });
  // The partition is stable: index 0 becomes the user and the others keep their order in the
  // match. Callers rely on this when they address seats by index.
  std::ranges::stable_partition(seats, [&](LudoPlayer* seat) { return seat == match.OwnerPlayer(); });
  return seats;
}

// --- the result ---

// `places` begins with the user's place. -1 is a player who hasn't finished.
void ShowResult(GameStage& game, const std::vector<int>& places, double seconds = 2.2) {
  // The length of `places` also decides how many players the match is started with, so {1, -1}
  // makes a match of two.
  LudoGameController& match = SitDown(game, static_cast<int>(places.size()));
  const std::vector<LudoPlayer*> seats = SeatsOf(match);
  // A long name in the last row puts the layout to the test. The user sits at index 0, so with two
  // or more places this is an opponent.
  seats.back()->PlayerName = "Maximiliano de la Cruz";
  std::vector<LudoPlayer*> placed, others;
  for (size_t i = 0; i < places.size(); i++) {
    // `at` throws if fewer seats are initialised than places were given, rather than filling in a
    // wrong one.
    LudoPlayer& seat = *seats.at(i);
    seat.Place = places[i];
    // Set from the match's own prize table and not by the snap, so the rows agree with the prizes
    // of the stake and number of players in use.
    seat.HasPrizedPlace = match.LudoGameLogic()->PrizedPlaceRewards().Contains(seat.Place);
    (seat.Place > 0 ? placed : others).push_back(&seat);
  }
  // The dialog gets the finished players in order of place. For {3, 1, 2, -1}, `placed` is
  // collected as 3, 1, 2 and sorted to 1, 2, 3, which puts the user last; the fourth seat goes to
  // `others`.
  std::ranges::sort(placed, {}, &LudoPlayer::Place);
  match.End().ShowGameFinishDialog(placed, others);
  game.Wait(seconds);
}

const Snap victory2("result_2_victory", "first of two", [](GameStage& game) { ShowResult(game, {1, -1}); });
// The user's -1 means that he is handed over among the unfinished players, while the opponent is
// the only one placed.
const Snap defeat2("result_2_defeat", "second of two, with the offer to play again", [](GameStage& game) { ShowResult(game, {-1, 1}); });
const Snap victory4("result_4_victory", "first of four", [](GameStage& game) { ShowResult(game, {1, 2, 3, -1}); });
const Snap second4("result_4_second", "second of four", [](GameStage& game) { ShowResult(game, {2, 1, -1, -1}); });
const Snap defeat4("result_4_defeat", "third of four", [](GameStage& game) { ShowResult(game, {3, 1, 2, -1}); });
// With a wait of 0, the picture is taken before the dialog's animations have moved on.
const Snap opens("result_opens", "the first frame of a result", [](GameStage& game) { ShowResult(game, {1, 2, 3, -1}, 0); });
const Snap entering("result_4_entering", "the rows slide in", [](GameStage& game) { ShowResult(game, {1, 2, 3, -1}, 0.85); });

// WaitUntil ends as soon as the active scene is the lobby. A further wait here would lose the
// first frame.
const Snap leaves("result_leaves", "the first frame of the lobby after a result", [](GameStage& game) {
  ShowResult(game, {-1, 1});
  game.Tap("GameFinishDialog/Continue");
  game.WaitUntil([] { return Scenes::ActiveName() == "MainScreen"; }, 10, "the lobby");
});

// --- the chest ---

struct WonChest {
  std::string stake = "fee_x5";
  // Coins and experience are in every chest, and `hasItems` adds four more cards. `hasBonus` isn't
  // a reward in the list but is passed on to the dialog, which makes 2 + 4 + 1 = 7 cards with both
  // set.
  bool hasItems = true, hasBonus = false;
};

// Opens the chest over a match that has just begun. `seconds` counts from the moment the dialog is
// shown, so each snap below picks a phase of the same animation by its number.
void ShowChest(GameStage& game, double seconds, const WonChest& won = {}) {
  LudoGameController& match = SitDown(game);
  DataList<RewardData> rewards;
  // `what` is either a plain reward type or a collectible from the config. emplace_back returns
  // the new element, so Init fills it in where it lies in the list.
  auto add = [&](const auto& what, int amount) { rewards.emplace_back(std::make_shared<RewardData>())->Init(what, amount); };
  auto addItem = [&](CollectionItemType type, Rarity rarity, int amount) {
    // Takes the first collectible of this type and rarity, so the order in the config decides
    // which card is shown.
    for (const auto& item : GameStage::Config().collectionItemsData.Get(type))
      if (item->itemRarity == rarity) return add(item, amount);
    // Marks the run as failed but doesn't stop it: the chest then opens with one card fewer.
    ADD_FAILURE() << "there is no such collectible";
  };
  add(RewardType::Coin, 1350);
  add(RewardType::Exp, 100);
  if (won.hasItems) {
    add(RewardType::Gem, 12);
    addItem(CollectionItemType::Key, Rarity::Common, 1);
    addItem(CollectionItemType::Dice, Rarity::Rare, 3);
    addItem(CollectionItemType::Token, Rarity::Legendary, 2);
  }
  // The list is moved into the parameters, so nothing can be added to `rewards` after this.
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(
      ChestRewardOpenDialog::ConstructParameters(won.stake, std::move(rewards), "game_reward", &match, nullptr, nullptr, won.hasBonus));
  game.Wait(seconds);
}

// This time and those below are tuned to the dialog's animation. If its timing changes, they have
// to follow, or the pictures show another phase than they describe.
const Snap closed("chest_closed", "the chest has landed", [](GameStage& game) { ShowChest(game, 1.35); });
const Snap opened("chest_open", "the chest bursts open", [](GameStage& game) { ShowChest(game, 2.0); });
const Snap flying("chest_cards_flying", "the cards come out one by one", [](GameStage& game) { ShowChest(game, 2.65); });
const Snap cards("chest_cards", "all cards, and the ways on", [](GameStage& game) { ShowChest(game, 5.5); });
// Seven cards come out one after another, which is why this takes longer than the six of
// `chest_cards`.
const Snap allCards("chest_cards_all", "seven cards, the last one free", [](GameStage& game) { ShowChest(game, 9.5, {.hasBonus = true}); });
// Without items only the coins and the experience are left, hence two cards.
const Snap fewCards("chest_cards_few", "two cards from a wooden chest",
                    [](GameStage& game) { ShowChest(game, 5.5, {.stake = "fee_x1", .hasItems = false}); });
const Snap bonus("chest_bonus", "a bonus card that costs a video",
                 [](GameStage& game) { ShowChest(game, 7.5, {.stake = "fee_x2", .hasItems = false, .hasBonus = true}); });
// Goes on from the state in which `bonus` ends, on the same stage. The six seconds let the ad run
// out, because CollectAdReward is tapped right after them.
const Snap bonusTaken("chest_bonus_taken", "the bonus card has turned round", [](GameStage& game) {
  bonus.play(game);
  game.Tap("AdElements");
  game.Wait(6);
  game.Tap("CollectAdReward");
  game.Wait(2.6);
});

// --- before the match ---

// No other player is online, so bots take the seats in the end.
EstimatedTimeDialog& SearchPlayers(GameStage& game, const std::string& gameMode, double seconds) {
  // SitDown would be wrong here: it waits for the game to start, and by then the search is over.
  EnterMatch(game, {.gameMode = gameMode, .gameType = EGameType::Multiplayer});
  EstimatedTimeDialog& dialog = game.Get<EstimatedTimeDialog>("EstimatedTimeDialog");
  // The dialog counts as ready only when its timer shows a text, so `seconds` is measured from a
  // visible countdown and not from the loading of the scene.
  game.WaitUntil([&] { return dialog.IsOpen() && !dialog.timer->Text().empty(); }, 30, "the countdown");
  game.Wait(seconds);
  return dialog;
}

const Snap wait("wait", "players are being searched", [](GameStage& game) { SearchPlayers(game, "Classic", 1); });
const Snap waitHint("wait_hint", "with the hint of the game mode", [](GameStage& game) { SearchPlayers(game, "Quick", 2.2); });
const Snap waitHintHome("wait_hint_home", "with the other hint", [](GameStage& game) { SearchPlayers(game, "Zumvek", 2.2); });
// The same search as in `wait_hint`, 2.2 seconds later, when the hint has gone.
const Snap waitCountdown("wait_countdown", "the seconds after the hint", [](GameStage& game) { SearchPlayers(game, "Quick", 4.4); });
const Snap waitFound("wait_found", "everyone is there", [](GameStage& game) {
  EstimatedTimeDialog& dialog = SearchPlayers(game, "Classic", 0);
  // The time until the seats are filled isn't fixed, so this watches the container itself, for up
  // to 60 seconds, instead of waiting for a set time.
  game.WaitUntil([&] { return dialog.playersFoundContiner->IsActive(); }, 60, "the players");
  game.Wait(0.7);
});
const Snap reconnecting("wait_reconnecting", "an unfinished match is found again", [](GameStage& game) {
  // The dialog is called up directly over a running match; the connection isn't cut for it.
  SitDown(game).Connection().ShowConnectionDialog(LocalizationService::Reconnecting, false, true);
  game.Wait(1);
});

// --- in the match ---

const Snap bubbles("chat_bubbles", "texts and emojis beside the four panels", [](GameStage& game) {
  // Needs all four seats, because `at` throws for a missing one. Index 0 is the user's panel.
  const std::vector<LudoPlayer*> seats = SeatsOf(SitDown(game));
  seats.at(0)->ShowChatMessage("text_good_luck", ChatMessageType::QuickText);
  seats.at(1)->ShowChatMessage("Hi!", ChatMessageType::Custom);
  seats.at(2)->ShowChatMessage("emoji_laugh", ChatMessageType::Emoji);
  seats.at(3)->ShowChatMessage("This is a rather long message that does not fit", ChatMessageType::Custom);
  game.Wait(0.6);
});
const Snap modeInfo("hint_mode", "the rules of the game mode", [](GameStage& game) {
  LudoGameController& match = SitDown(game);
  // Hidden first, so that the container opens anew below and the picture doesn't depend on whether
  // it was still open from the start.
  match.HideGameInfoConatiner();
  game.Wait(1);
  match.ShowGameInfoContainer();
  game.Wait(1.2);
});
const Snap moveHint("hint_move", "why a move is a good one", [](GameStage& game) {
  // The hint points at the user's first token, wherever it stands. Its type is given by hand, so
  // no capture has to be possible on the board.
  const Vec2 token = SitDown(game).OwnerPlayer()->Tokens.front()->GetPositionForPointing();
  PopupManager::Instance()->Show<BoardBubbleHintPopUp>(BoardBubbleHintPopUp::ConstructParameters(token, EHintType::Capture));
  game.Wait(0.6);
});

}  // namespace
}  // namespace ludo
