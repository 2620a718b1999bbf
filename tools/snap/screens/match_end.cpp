// What surrounds a match: the wait before it, bubbles and hints in it, the result and the chest after it.

#include "game/finish/match_end_stage.h"
#include "snap.h"

namespace ludo {
namespace {

PopupManager& Popups() { return *PopupManager::Instance(); }

// --- the result ---

void ShowResult(AppTest& app, std::vector<int> places, int prizes, double seconds = 2.2) {
  MatchEndStage stage(app);
  constexpr std::pair<const char*, const char*> people[] = {
      {"Adaeze", "avatars/nia"}, {"Kofi_the_Great", "avatars/kofi"}, {"Zuri", "avatars/zola"}, {"Maximiliano de la Cruz", "avatars/omar"}};
  std::vector<RankedSeat> seats;
  for (size_t i = 0; i < places.size(); i++) seats.emplace_back(static_cast<int>(i), people[i].first, places[i], people[i].second);
  GameFinishDialog::Seats placed, others;
  for (RankedSeat& seat : seats) (seat.place > 0 ? placed : others).push_back(&seat);
  std::ranges::sort(placed, {}, [](IPlayerInfoProvider* seat) { return seat->GetPlace(); });
  EndedMatch match(prizes);
  const bool hasWon = places[0] > 0 && places[0] <= prizes;
  DialogManager::Instance()->Show<GameFinishDialog>(
      GameFinishDialog::ConstructParameters(hasWon, nullptr, &match, placed, others, false, nullptr, nullptr));
  app.Wait(seconds);
}

const Snap victory2("result_2_victory", "first of two", [](AppTest& app) { ShowResult(app, {1, -1}, 1); });
const Snap defeat2("result_2_defeat", "second of two, with the offer to play again", [](AppTest& app) { ShowResult(app, {-1, 1}, 1); });
const Snap victory4("result_4_victory", "first of four", [](AppTest& app) { ShowResult(app, {1, 2, 3, -1}, 2); });
const Snap second4("result_4_second", "second of four, which has a prize too", [](AppTest& app) { ShowResult(app, {2, 1, -1, -1}, 2); });
const Snap defeat4("result_4_defeat", "third of four", [](AppTest& app) { ShowResult(app, {3, 1, 2, -1}, 2); });
const Snap entering("result_4_entering", "the rows slide in", [](AppTest& app) { ShowResult(app, {1, 2, 3, -1}, 2, 0.85); });

// --- the chest ---

void ShowChest(AppTest& app, double seconds, std::string stake = "fee_x5", bool hasBonus = false, bool isShort = false) {
  MatchEndStage stage(app);
  static EndedMatch match(1);
  DataList<RewardData> rewards = {stage.Reward(RewardType::Coin, 1350), stage.Reward(RewardType::Exp, 100)};
  if (!isShort) {
    rewards.push_back(stage.Reward(RewardType::Gem, 12));
    rewards.push_back(stage.Item(CollectionItemType::Key, Rarity::Common));
    rewards.push_back(stage.Item(CollectionItemType::Dice, Rarity::Rare, 3));
    rewards.push_back(stage.Item(CollectionItemType::Token, Rarity::Legendary, 2));
  }
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(
      ChestRewardOpenDialog::ConstructParameters(std::move(stake), std::move(rewards), "game_reward", &match, nullptr, nullptr, hasBonus));
  app.Wait(seconds);
}

const Snap closed("chest_closed", "the chest has landed", [](AppTest& app) { ShowChest(app, 1.35); });
const Snap opened("chest_open", "the chest bursts open", [](AppTest& app) { ShowChest(app, 2.0); });
const Snap flying("chest_cards_flying", "the cards come out one by one", [](AppTest& app) { ShowChest(app, 2.65); });
const Snap cards("chest_cards", "all cards, and the ways on", [](AppTest& app) { ShowChest(app, 5.5); });
const Snap fewCards("chest_cards_few", "two cards from a wooden chest", [](AppTest& app) { ShowChest(app, 5.5, "fee_x1", false, true); });
const Snap bonus("chest_bonus", "a bonus card that costs a video", [](AppTest& app) { ShowChest(app, 7.5, "fee_x2", true, true); });
const Snap bonusTaken("chest_bonus_taken", "the bonus card has turned round", [](AppTest& app) {
  ShowChest(app, 7.5, "fee_x2", true, true);
  app.Tap("AdElements");
  app.Wait(2.6);
});

// --- before the match ---

EstimatedTimeDialog& ShowWait(AppTest& app, const std::string& mode, bool isReconnection = false) {
  MatchEndStage stage(app);
  DialogManager::Instance()->Show<EstimatedTimeDialog>(EstimatedTimeDialog::ConstructParameters(
      isReconnection ? "Reconnecting" : "Joining", DataManager::Instance()->GetGameModeData(mode), isReconnection, false));
  app.Wait(0.5);
  return *DialogManager::Instance()->Get<EstimatedTimeDialog>();
}

const Snap wait("wait", "players are being searched", [](AppTest& app) { ShowWait(app, "mode_quick"); });
const Snap waitHint("wait_hint", "with the hint of the game mode", [](AppTest& app) {
  ShowWait(app, "mode_quick").SetCountdownView(14);
  app.Wait(2.2);
});
const Snap waitHintHome("wait_hint_home", "with the other hint", [](AppTest& app) {
  ShowWait(app, "mode_zumvek").SetCountdownView(14);
  app.Wait(2.2);
});
const Snap waitCountdown("wait_countdown", "with the seconds", [](AppTest& app) {
  ShowWait(app, "mode_quick").SetCountdownView(14);
  app.Wait(5);
});
const Snap waitFound("wait_found", "everyone is there", [](AppTest& app) {
  EstimatedTimeDialog& dialog = ShowWait(app, "mode_classic");
  dialog.SetCountdownView(3);
  app.Wait(2);
  dialog.PlayersFound();
  app.Wait(1.2);
});
const Snap reconnecting("wait_reconnecting", "an unfinished match is found again", [](AppTest& app) {
  ShowWait(app, "mode_quick", true).SetCountdownView(5);
  app.Wait(1);
});

// --- in the match ---

// One bubble for each corner of the board, as the player panels show them.
const Snap bubbles("chat_bubbles", "texts and emojis beside the four panels", [](AppTest& app) {
  MatchEndStage stage(app);
  auto say = [](Vec2 at, std::string message, ChatMessageType type, bool flipVertical, bool flipHorizontal) {
    Popups().Show<PlayerMessageBubblePopup>(
        PlayerMessageBubblePopup::ConstructParameters(at, true, std::move(message), type, flipVertical, flipHorizontal, 5, 40, -1));
  };
  say({-4.4F, -6.4F}, "text_good_luck", ChatMessageType::QuickText, false, false);
  say({4.4F, -6.4F}, "This is a rather long message that does not fit", ChatMessageType::Custom, false, true);
  say({-4.4F, 6.4F}, "Hi!", ChatMessageType::Custom, true, false);
  say({4.4F, 6.4F}, DataManager::Instance()->configData->collectionItemsData.Get(CollectionItemType::Emoji).front()->id,
      ChatMessageType::Emoji, true, true);
  app.Wait(0.3);
});
const Snap modeInfo("hint_mode", "the rules of the game mode", [](AppTest& app) {
  MatchEndStage stage(app);
  const Vec2 button = Camera::WorldToScreen(Scenes::FindActive("Canvas")->ToWorld({452, 800}));
  Popups().Show<InGameHintPopUp>(
      InGameHintPopUp::ConstructParameters(button, false, DataManager::Instance()->GetGameModeData("mode_quick")->Hints));
  app.Wait(1.2);
});
const Snap moveHint("hint_move", "why a move is a good one", [](AppTest& app) {
  MatchEndStage stage(app);
  Popups().Show<BoardBubbleHintPopUp>(BoardBubbleHintPopUp::ConstructParameters({-1.4F, 1}, EHintType::Capture));
  app.Wait(0.6);
});
const Snap fullScreen("hint_full_screen", "a message of the tutorial", [](AppTest& app) {
  MatchEndStage stage(app);
  DialogManager::Instance()->Show<TutorialFullScreenDialog>(TutorialFullScreenDialog::ConstructParameters(
      "Bring one token home before Jack does. Capture one of his tokens to open your way!", nullptr, "Ok"));
  app.Wait(0.6);
});

}  // namespace
}  // namespace ludo
