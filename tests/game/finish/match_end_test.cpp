/*
 * Plays through the end of a match as a user would, with taps and waits, and compares what is
 * visible with what has been counted, booked or reported. ShowResult and ShowChest open the two
 * dialogs with callbacks that count how often the player went on or asked for another match.
 * BonusCardTest adds a local source of video ads and a single configured prize, so the change in
 * the gem balance tells whether a video was paid for. The dialogs, the user data and the
 * configuration are reached through shared managers, so what one step leaves there is seen by the
 * next.
 */
#include "data/enums/items.h"
#include "data/enums/rewards.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "match_end_stage.h"
#include "match_ui/finish/ad_reward.h"
#include "platform/audio/audio_device.h"
#include "platform/outside/analytics.h"
#include "platform/outside/video_ads.h"
#include "services/ads/video_ad_service.h"
#include "services/analytics/analytics_service.h"

namespace ludo {
namespace {

using Texts = std::vector<std::string>;

class MatchEndTest : public AppTest {
 protected:
  // Takes one place per seat, in the order of the seats, with -1 for a seat without a place. There
  // are names for four seats at most. Whether the user has won is passed separately and is not
  // derived from the places.
  void ShowResult(std::vector<int> places, bool hasWon, bool isTutorial = false) {
    static constexpr const char* names[] = {"Ann", "Ben", "Cem", "Dina"};
    seats.clear();
    for (size_t i = 0; i < places.size(); i++) seats.emplace_back(static_cast<int>(i), names[i], places[i]);
    GameFinishDialog::Seats placed, others;
    // Pointers are taken only now that the vector has its final size, since growing it could move
    // the seats.
    for (RankedSeat& seat : seats) (seat.place > 0 ? placed : others).push_back(&seat);
    // Places {2, 1, 3} put the seats in the order 1, 0, 2.
    std::ranges::sort(placed, {}, [](IPlayerInfoProvider* seat) { return seat->GetPlace(); });
    DialogManager::Instance()->Show<GameFinishDialog>(
        GameFinishDialog::ConstructParameters(hasWon, nullptr, &match, placed, others, isTutorial, {[this] {
                                                continued++;
                                                DialogManager::Instance()->Hide<GameFinishDialog>();
                                              }},
                                              [this] { playedAgain++; }));
  }
  void ShowChest(DataList<RewardData> rewards, bool hasBonus = false) {
    DialogManager::Instance()->Show<ChestRewardOpenDialog>(ChestRewardOpenDialog::ConstructParameters(
        "fee_x2", std::move(rewards), "game_reward", &match, {[this] {
          continued++;
          DialogManager::Instance()->Hide<ChestRewardOpenDialog>();
        }},
        [this] { playedAgain++; }, hasBonus));
  }
  // Taps all over the screen, like an impatient player, until the widget is shown.
  void TapUntil(const std::string& widget) {
    // The taps walk down the screen from y 180 to 1780 in nine steps and start over. After 200
    // taps, at least 6 seconds, the loop gives up without a failure of its own, so the caller's
    // next check has to notice a missing widget.
    for (int i = 0; i < 200 && !IsShown(widget); i++) {
      TapAt({540, 180.0F + static_cast<float>(i % 9) * 200});
      Wait(0.03);
    }
    Wait(0.3);  // until its opening animation has ended
  }
  // The visible texts with this name below an object, in the order of the tree.
  Texts TextsBelow(const std::string& parent, std::string_view name) {
    Texts found;
    Find(parent)->Visit([&](SceneObject& one) {
      // Each active object with this name must have a Label in or below it, as the result is used
      // without a check.
      if (one.Name() == name && one.IsActive()) found.push_back(one.GetInChildren<Label>()->Text());
    });
    return found;
  }

  // The AppTest base is complete by now, so the stage can run frames through it.
  MatchEndStage stage{*this};
  EndedMatch match{2};
  // The result dialog is given pointers to these seats, so they live here and not in ShowResult.
  std::vector<RankedSeat> seats;
  int continued = 0, playedAgain = 0;
};

TEST_F(MatchEndTest, ImpatientTapsLeadThroughResultAndChestWithoutLosingAnything) {
  ShowResult({1, 2, 3, -1}, true);
  TapUntil("GameFinishDialog/ContinueCTA");
  EXPECT_EQ(TextsBelow("GameFinishDialog/Rows", "Name"), (Texts{"Dina", "Cem", "Ben", "Ann"})) << "the last rank comes first, from below";
  EXPECT_GT(Find("Item1")->Position().y, Find("Item2")->Position().y);
  EXPECT_TRUE(IsShown("Win"));
  // The taps so far may only have hurried the animation. None of them may count as an answer.
  EXPECT_EQ(continued, 0);
  Tap("GameFinishDialog/ContinueCTA");
  EXPECT_EQ(continued, 1);
  EXPECT_FALSE(IsShown("GameFinishDialog/Container"));

  // Two coin rewards share one card, 100 + 50 = 150, so five rewards make two base cards and two
  // collection cards. The multiplier of 2 in the reward data does not change these counts.
  ShowChest({stage.Reward(RewardType::Coin, 100), stage.Reward(RewardType::Coin, 50), stage.Reward(RewardType::Gem, 10),
             stage.Item(CollectionItemType::Key, Rarity::Common), stage.Item(CollectionItemType::Token, Rarity::Legendary)});
  EXPECT_FALSE(IsShown("CounterCard")) << "the chest has not landed";
  TapUntil("ChestRewardOpenDialog/Pair");
  EXPECT_EQ(TextsBelow("BaseRewards", "Count"), (Texts{"+150", "+10"}));
  EXPECT_EQ(TextsBelow("CollectionRewards", "Count"), (Texts{"+1", "+1"}));
  // A card's container moves within the card. Tapping ahead must bring it to its end and not stop
  // it halfway.
  for (PostMatchCardWithItem* card : Find("Rewards")->GetAllInChildren<PostMatchCardWithItem>())
    EXPECT_LT((card->Container().Position() - card->Object().Position()).Length(), 0.01F) << "every card reaches its place";
  EXPECT_FALSE(IsShown("Chest"));
  Tap("ChestRewardOpenDialog/PlayAgain");
  EXPECT_EQ(playedAgain, 1);
  // The callback for another match only counts, so the dialog must have hidden itself.
  EXPECT_FALSE(IsShown("ChestRewardOpenDialog/Container"));
  EXPECT_EQ(errors, Texts());
}

TEST_F(MatchEndTest, EachResultShowsItsOwnSeatsOnly) {
  // The dialog is not hidden between the rounds. Going from four seats to two and then to three
  // would reveal seats left over from the showing before.
  for (const std::vector<int>& places : {std::vector{1, 2, 3, -1}, {-1, 1}, {2, 1, 3}}) {
    ShowResult(places, false);
    Frames(2);
    EXPECT_EQ(TextsBelow("GameFinishDialog/Stage", "Name").size(), places.size());
  }
}

TEST_F(MatchEndTest, EachOpeningOfTheChestStartsAnew) {
  ShowChest({stage.Reward(RewardType::Coin, 100)});
  Wait(2.2);  // the cards are still moving to their places
  // Replaces a chest whose cards are in motion. A card or an animation that survived would show as
  // "+100" below.
  ShowChest({stage.Reward(RewardType::Gem, 5), stage.Reward(RewardType::Exp, 7)});
  Frames(2);
  EXPECT_TRUE(IsShown("Chest"));
  ASSERT_TRUE(WaitFor("ChestRewardOpenDialog/Pair"));
  EXPECT_EQ(TextsBelow("Rewards", "Count"), (Texts{"+5", "+7"}));
  Wait(0.3);
  Tap("ChestRewardOpenDialog/Continue");

  // An empty chest is valid: it has no cards, and the player goes on with the single ContinueCTA
  // instead of the pair of buttons.
  ShowChest({});
  Frames(2);
  EXPECT_EQ(TextsBelow("Rewards", "Count"), Texts());
  Wait(0.4);  // an earlier tap would count as the second half of a double tap
  Tap("ChestRewardOpenDialog/ContinueCTA");
  // One from the second chest and one from the empty one. The first was replaced before anyone
  // could continue.
  EXPECT_EQ(continued, 2);
}

TEST_F(MatchEndTest, ARewardOfAnUnknownItemGetsNoCard) {
  // This reward has the collection type but names no item, so there is nothing to put on a card.
  // The coins after it must still get theirs.
  ShowChest({stage.Reward(RewardType::Collection, 2), stage.Reward(RewardType::Coin, 100)});
  ASSERT_TRUE(WaitFor("ChestRewardOpenDialog/Pair"));
  EXPECT_EQ(TextsBelow("Rewards", "Count"), Texts{"+100"});
}

TEST_F(MatchEndTest, AnItemIsNewOnItsFirstCardOnly) {
  DataManager::Instance()->userData->InitUserCollectionData();
  // Nothing in this loop marks the item as seen, so the first showing itself has to do that for
  // the second to come without the mark.
  for (const bool isNew : {true, false}) {
    ShowChest({stage.Item("dice_ruby")});
    ASSERT_TRUE(WaitFor("ChestRewardOpenDialog/Pair"));
    EXPECT_EQ(IsShown("RewardCard/New"), isNew);
  }
}

TEST_F(MatchEndTest, EachStepIsReported) {
  const auto analytics = std::make_shared<LocalAnalytics>();
  Outside<Analytics>::Use(analytics);
  AnalyticsService::Instance()->Init({{"firebase_analytics_enabled", true}}, {});
  Frames(3);
  // Drops what was reported while the service started, so the list below holds only the steps of
  // this test.
  analytics->events.clear();
  ShowResult({1, 2}, true);
  TapUntil("GameFinishDialog/ContinueCTA");
  Tap("GameFinishDialog/ContinueCTA");
  ShowChest({stage.Reward(RewardType::Coin, 100)});
  TapUntil("ChestRewardOpenDialog/Pair");
  Tap("ChestRewardOpenDialog/PlayAgain");
  Texts names;
  // Events without a balance are marked, so one comparison checks the names, their order and which
  // events carry the balance.
  for (const auto& event : analytics->events) names.push_back(event.name + (event["hc_balance"].empty() ? " bare" : ""));
  EXPECT_EQ(names, (Texts{"game_results_view", "gp_dialogue_gameResults_click", "game_reward_chest_continue",
                          "game_reward_reward_view bare", "game_reward_chest_open", "game_reward_play_again"}));
}

TEST_F(MatchEndTest, SeatsWithoutAPlaceFillTheGaps) {
  struct Case {
    std::vector<int> places, ranking;  // by seat, -1: no place; the expected order of the seats
  };
  // In {1, -1, 3} seat 1 fills the gap at place 2. In {1, 3} nobody can fill it, and only seat 0
  // is listed. In {2, -1, 1, -1} the placed seats 2 and 0 come first, then 1 and 3 in their own
  // order. Without any places the seats keep their order.
  for (const auto& [places, expected] :
       {Case{{1, -1, 3}, {0, 1, 2}}, Case{{1, 3}, {0}}, Case{{2, -1, 1, -1}, {2, 0, 1, 3}}, Case{{-1, -1}, {0, 1}}}) {
    std::vector<RankedSeat> players;
    for (size_t i = 0; i < places.size(); i++) players.emplace_back(static_cast<int>(i), "", places[i]);
    GameFinishDialog::Seats placed, others;
    for (RankedSeat& seat : players) (seat.place > 0 ? placed : others).push_back(&seat);
    std::ranges::sort(placed, {}, [](IPlayerInfoProvider* seat) { return seat->GetPlace(); });
    std::vector<int> ranking;
    for (IPlayerInfoProvider* seat : GameFinishDialog::Ranking(placed, others)) ranking.push_back(seat->GetSlotIndex());
    EXPECT_EQ(ranking, expected);
  }
}

TEST_F(MatchEndTest, AnotherMatchIsOfferedOnlyToLosersWithNothingElseToSee) {
  auto isOffered = [&](std::vector<int> places, bool hasWon) {
    ShowResult(std::move(places), hasWon);
    Wait(2);
    // Exactly one of the two must be there: the pair of buttons with the offer, or the single
    // button to continue.
    EXPECT_NE(IsShown("GameFinishDialog/Pair"), IsShown("GameFinishDialog/ContinueCTA"));
    return IsShown("GameFinishDialog/Pair");
  };
  EXPECT_TRUE(isOffered({3, 1, 2}, false));
  EXPECT_TRUE(IsShown("Lose"));
  EXPECT_EQ(TextOf("GameFinishDialog/Price"), "Entry Fee : Free");
  EXPECT_FALSE(isOffered({1, 2, 3}, true));
  // Each flag is set alone and cleared again, so each is shown to be enough to withhold the offer.
  for (bool EndedMatch::*kind : {&EndedMatch::isTutorial, &EndedMatch::isWithFriends, &EndedMatch::isAgainstBots}) {
    match.*kind = true;
    EXPECT_FALSE(isOffered({3, 1, 2}, false));
    match.*kind = false;
  }
  DataManager::Instance()->isFirstTrainingMatch = true;  // then the lobby has a city to unlock first
  EXPECT_FALSE(isOffered({3, 1, 2}, false));
  DataManager::Instance()->isFirstTrainingMatch = false;
  DataManager::Instance()->configData->IsGameLooping = false;
  EXPECT_FALSE(isOffered({3, 1, 2}, false));
}

TEST_F(MatchEndTest, TheCheersOfAVictoryStayBehindHoweverItIsLeft) {
  const auto speakers = std::make_shared<NullAudioDevice>();
  AudioDevice::Use(speakers);
  ShowResult({1, 2}, true);
  Wait(2);
  EXPECT_FALSE(speakers->Voices().empty());
  // Ends the scene with the dialog still open, so neither a button nor Hide gets the chance to
  // stop the sound.
  Scenes::Load("MatchEnd");
  Wait(1);
  EXPECT_TRUE(speakers->Voices().empty());
  AudioDevice::Use(std::make_shared<NullAudioDevice>());
}

// --- the bonus card ---

class BonusCardTest : public MatchEndTest {
 protected:
  // The only option has weight 1, so the draw is certain and the prize is always 7 gems. The
  // balance is read here for tests to compare with, because the user data is shared and need not
  // start at zero.
  BonusCardTest() {
    Outside<VideoAds>::Use(ads);
    VideoAdService::Instance()->Init({{"applovin_enabled", true}}, "player", {}, nullptr);
    auto option = std::make_shared<ChestVideoRewardData>();
    option->rewardType = RewardType::Gem;
    option->gemRewardAmount = 7;
    option->weight = 1;
    auto settings = std::make_shared<ChestVideoRewardSettingsData>();
    settings->chestVideoRewardsData = {option};
    DataManager::Instance()->configData->chestVideoRewardSettingsData = settings;
    gems = Gems();
  }
  static int Gems() { return DataManager::Instance()->userData->gems; }
  void OpenWithBonus() {
    ShowChest({stage.Reward(RewardType::Coin, 100)}, true);
    // A failed assertion leaves only this helper. The test that called it goes on.
    ASSERT_TRUE(WaitFor("AdIcon"));
    Wait(0.6);
  }

  // Created before the constructor's body runs, which already hands it to the ad service.
  std::shared_ptr<LocalVideoAds> ads = std::make_shared<LocalVideoAds>();
  int gems = 0;
};

// Goes through no ad, a video broken off and a whole video on the same card. Only the last may
// pay, and neither failure may use up the card.
TEST_F(BonusCardTest, GivesItsRewardOnceForAWholeVideo) {
  ads->hasAds = false;
  OpenWithBonus();
  EXPECT_FALSE(IsShown("CollectionRewards/Count"));
  Tap("AdElements");
  EXPECT_TRUE(IsShown("No ads available"));
  ads->hasAds = true;
  Wait(8);
  ads->isWatchedToTheEnd = false;
  Tap("AdElements");
  Wait(1.5);
  EXPECT_EQ(Gems(), gems);

  ads->isWatchedToTheEnd = true;
  // The place is kept because the card changes once it has paid, while the taps must go on hitting
  // the same spot.
  const Vec2 card = Camera::WorldToScreen(Find("AdElements")->Position());
  for (int i = 0; i < 40; i++) {
    TapAt(card);
    Wait(0.05);
  }
  // One broken off and one whole: the 40 taps of about two seconds started only a single further
  // video.
  EXPECT_EQ(ads->shown, 2);
  EXPECT_EQ(Gems(), gems + 7);
  EXPECT_EQ(TextOf("CollectionRewards/Count"), "+7");
  EXPECT_EQ(DataManager::Instance()->userData->lastGems, 7) << "the lobby shows it";
}

TEST_F(BonusCardTest, CanBeTappedAgainAfterAVideoThatWouldNotShow) {
  ads->canDisplay = false;
  OpenWithBonus();
  Tap("AdElements");
  Wait(0.5);
  EXPECT_TRUE(IsShown("No ads available"));
  // The failed attempt must have released the card, so the same tap works without opening the
  // chest again.
  ads->canDisplay = true;
  Tap("AdElements");
  Wait(2);
  EXPECT_EQ(Gems(), gems + 7);
}

TEST_F(BonusCardTest, GivesItsRewardThoughTheSceneHasGone) {
  OpenWithBonus();
  Tap("AdElements");
  Frames(5);
  // The dialog that asked for the video goes with its scene. The gems must be booked all the same,
  // so the payment cannot depend on the dialog.
  Scenes::Load("MatchEnd");
  Wait(2);
  EXPECT_EQ(Gems(), gems + 7);
}

TEST_F(BonusCardTest, IsDrawnByWeightFromWhatCanBeWon) {
  DataList<ChestVideoRewardData> options;
  for (int weight : {0, 1, 2}) {
    auto& option = *options.emplace_back(std::make_shared<ChestVideoRewardData>());
    option.weight = weight;
    option.rewardType = RewardType::Coin;
    option.goldRewardPercentage = 25;
  }
  const auto pick = [&](int draw) {
    return std::ranges::find(options, ChestRewardOpenDialog::GetRandomWeightedReward(options, draw)) - options.begin();
  };
  // The running sums of the weights are 0, 1 and 3, and the first that reaches the draw wins.
  // Draws 2 and 3 both give the last option, and weight 0 wins only with draw 0.
  EXPECT_EQ((std::vector{pick(0), pick(1), pick(2), pick(3)}), (std::vector<ptrdiff_t>{0, 1, 2, 2}));

  ConfigData& config = *DataManager::Instance()->configData;
  config.chestVideoRewardSettingsData->chestVideoRewardsData = options;
  GameData::CurrentRoom()->minEntryFee = 150;
  // 25 percent of 150 is 37.5, and the fraction is dropped. All options are alike here, so the
  // result does not depend on the draw.
  EXPECT_EQ(GenerateAdReward()->rewardValue, 37);
  // The configuration shares these option objects, so changing them here changes what is drawn
  // next.
  for (const auto& option : options) {
    option->rewardType = RewardType::Collection;
    option->collectionRewardType = CollectionItemType::Dice;
  }
  EXPECT_EQ(GenerateAdReward(), nullptr) << "no chest held a die";
  auto chest = std::make_shared<ChestData>();
  // The empty entry must be passed over, which leaves the rare die as the only possible prize.
  chest->possibleCollectionItems = {nullptr, stage.Item(CollectionItemType::Dice, Rarity::Rare)->collectionItem};
  GameData::RewardData()->chests = {chest};
  EXPECT_EQ(GenerateAdReward()->collectionItem, chest->possibleCollectionItems[1]);
}

}  // namespace
}  // namespace ludo
