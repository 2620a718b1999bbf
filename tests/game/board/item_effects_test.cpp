/*
 * Removes items from a board and checks what follows: the sound, the flight to the avatar, its
 * bounce, the amounts shown, or the delivery of a bonus. Take builds an item on a tile, removes it
 * and destroys it at once, so the effect has to run on without the item. The tests then run frames
 * and watch the scene objects, the recorded sounds and the delivered counter.
 */
#include <gtest/gtest.h>

#include <variant>

#include "board_stage.h"
#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "match/board/board_item.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"

namespace ludo {
namespace {

class ItemEffectsTest : public BoardStage {
 protected:
  using Kind = std::variant<RewardType, BoardBonusType, EObjectiveType>;

  // A token takes an item worth 20, at three times the stake.
  void Take(Kind kind, bool byOpponent) {
    SceneObject& tile = Holder(ETokenHolderType::Normal, 9).Object();
    // The kind held by the variant picks the item class. An objective's item gets no delivery
    // callback, so delivered can only grow in the branch below.
    if (auto* objective = std::get_if<EObjectiveType>(&kind)) {
      auto& item = *BuildBoardItem(tile, BoardTileActionType::LeaderboardReward).Get<LBGameBoardItem>();
      item.Init(*objective, {});
      item.RemoveFromBoard(byOpponent, 20, 3, avatar.Get(), avatarAnimator.Get());
      return item.Object().Destroy();
    }
    auto* bonus = std::get_if<BoardBonusType>(&kind);
    const auto type = bonus ? BoardRewardItemEffect::GetBoardTileActionType(*bonus) : BoardTileActionType::BoardReward;
    auto& item = *BuildBoardItem(tile, type).Get<BoardRewardItem>();
    bonus ? item.Init(*bonus) : item.Init(std::get<RewardType>(kind));
    item.RemoveFromBoard(byOpponent, 20, 3, avatar.Get(), avatarAnimator.Get(), [this](BoardBonusType) { delivered++; });
    item.Object().Destroy();
  }
  Vec2 FlyPosition() { return Find("ItemFly")->Position(); }

  int delivered = 0;
};

TEST_F(ItemEffectsTest, EachItemHasItsSoundAndItsArrivalAndLeavesNothingBehind) {
  struct Case {
    Kind kind;
    bool byOpponent;
    std::string sound, story;
  };
  const std::string picked = "board_reward_picked", claiming = "claiming_game_board_reward_", reward = "bounce +20 +60 ";
  // A reward of 20 at three times the stake shows +20 first and then +60. Taken by an opponent, a
  // reward leaves the story empty, while a bonus is delivered whoever takes it.
  const Case cases[] = {{RewardType::Coin, false, claiming + "coins", reward},
                        {RewardType::Gem, false, claiming + "crystals", reward},
                        {RewardType::Exp, false, claiming + "experience", reward},
                        {RewardType::None, false, picked, reward},
                        {RewardType::Coin, true, picked, ""},
                        {BoardBonusType::SilverDice, false, picked, "delivered "},
                        {BoardBonusType::Rocket, false, "", "delivered "},
                        {BoardBonusType::Rocket, true, picked, "delivered "},
                        {EObjectiveType::LeaderBoardReward, false, claiming + "coins", reward},
                        {EObjectiveType::None, false, picked, reward},
                        {EObjectiveType::LeaderBoardReward, true, picked, ""}};
  AddInterface();
  for (const Case& one : cases) {
    SCOPED_TRACE(&one - cases);
    sounds.clear();
    Take(one.kind, one.byOpponent);
    EXPECT_EQ(sounds.empty() ? "" : sounds.front().first, one.sound);
    std::string story;
    // Adds a word only once, however many looks find it, so the story lists things in the order
    // they first appeared.
    auto note = [&](const std::string& what) { story += story.find(what) == std::string::npos ? what + " " : ""; };
    for (int i = 0; i < 40; i++) {
      Frames(6);
      if (avatarAnimator->State() == ItemFly::AvatarBounceState) note("bounce");
      if (auto* label = Scenes::Find<ItemReceived>()) note(label->text->Text());
    }
    // Counts down to zero so that the next case starts fresh. Two deliveries would add the word
    // twice and fail the comparison.
    for (; delivered > 0; delivered--) story += "delivered ";
    EXPECT_EQ(story, one.story);
    EXPECT_TRUE(Find("Effects")->Children().empty());
  }
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(ItemEffectsTest, ABonusBacksAwayAndThenFliesFasterAndFaster) {
  AddInterface();
  avatar->Rect().Place({1, 1}, {150, 150});
  Take(BoardBonusType::SilverDice, true);
  const Vec2 start = FlyPosition();
  Wait(0.3);
  EXPECT_LT(FlyPosition().y, start.y - 0.5F);
  const auto& fly = *Scenes::Find<ItemFly>();
  // Takes off the 0.3 seconds already waited and adds the delay, so that began is the moment the
  // approach to the avatar starts.
  const double began = Time::Now() - 0.3 + fly.moveTargetDelay;
  ASSERT_TRUE(WaitUntil([&] { return delivered > 0; }));
  EXPECT_LT(Distance(FlyPosition(), avatar->Position()), 0.01);
  EXPECT_NEAR(Time::Now() - began, 0.57, 0.06) << "1.1 at its first pace, 0.35 at its last";
}

// The seat can only roll the silver die after it has arrived.
TEST_F(ItemEffectsTest, ABonusArrivesWithoutACanvasAndBeyondItsLifetime) {
  Take(BoardBonusType::SilverDice, false);
  // No frame has run since Take, so without an interface the callback has to come inside the call
  // itself.
  EXPECT_EQ(delivered, 1);
  AddInterface();
  Take(BoardBonusType::SilverDice, false);
  Scenes::Find<ItemFly>()->moveTargetDuration = 4;
  Wait(6);
  EXPECT_EQ(delivered, 2);
}

TEST_F(ItemEffectsTest, WhatATokenEarnsFliesWithoutABurst) {
  AddInterface();
  TokenOf(1, 0).Effects().CreateFlyEffect(true, RewardType::Exp, 4, 2, avatar.Get(), nullptr);
  TokenOf(0, 0).Effects().CreateFlyEffect(false, RewardType::Exp, 4, 2, avatar.Get(), nullptr);
  // Two calls with opposite first arguments leave only one object here.
  EXPECT_EQ(Find("Effects")->Children().size(), 1U);
  Wait(2);
  EXPECT_EQ(TextOf("ItemReceived"), "+8");
}

}  // namespace
}  // namespace ludo
