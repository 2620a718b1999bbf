#include "match/board/board_item.h"

#include <cmath>

#include "match/board/board_look.h"
#include "match/board/board_surroundings.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"
#include "platform/object/build.h"

namespace ludo {
namespace {

constexpr float iconScale = 0.6F, floatSeconds = 1.8F;

struct ItemPictures {
  std::string_view pad, icon;
};
ItemPictures PicturesOf(BoardTileActionType type) {
  switch (type) {
    case BoardTileActionType::Rocket:
      return {"items/pad_rocket", "items/rocket"};
    case BoardTileActionType::GoldenDice:
      return {"items/pad_golden_die", "items/golden_die"};
    case BoardTileActionType::SilverDice:
      return {"items/pad_silver_die", "items/silver_die"};
    case BoardTileActionType::RainbowDice:
      return {"items/pad_rainbow_die", "items/rainbow_die"};
    case BoardTileActionType::LeaderboardReward:
      return {"items/pad_cup", "items/cup"};
    default:
      return {"items/pad_chest", "items/chest"};
  }
}

std::string_view PickUpSound(RewardType type) {
  switch (type) {
    case RewardType::Coin:
      return "claiming_game_board_reward_coins";
    case RewardType::Gem:
      return "claiming_game_board_reward_crystals";
    case RewardType::Exp:
      return "claiming_game_board_reward_experience";
    default:
      return "board_reward_picked";
  }
}

}  // namespace

// --- on its tile ---

void BoardItem::PlayIdleAnimation() {
  const Vec2 place = Object().Position();
  phase = place.x * 0.37F + place.y * 0.61F + 10;
}

void BoardItem::BeginDraw(DrawContext&) {
  const float seconds = static_cast<float>(Time::ScaledMicros() % 3'600'000'000) / 1e6F;
  const float swing = (seconds / floatSeconds + phase) * 6.2831853F;
  SceneObject& icon = rewardIcon->Object();
  icon.SetLocalPosition({0, 0.09F + 0.05F * std::sin(swing)});
  icon.SetLocalScale(Vec2{1 + 0.02F * std::cos(swing), 1 - 0.02F * std::cos(swing)} * iconScale);
  icon.SetLocalRotation(4 * std::sin(swing * 0.5F));
}

void BoardItem::FlyTo(ItemFlight flight, std::string_view sound) {
  if (!sound.empty()) BoardSurroundings::PlaySound(sound);
  flight.icon = rewardIcon->sprite;
  flight.from = rewardIcon->Object().Position();
  Launch(std::move(flight));
}

// --- rewards and bonuses ---

void BoardRewardItem::Init(RewardType rewardType) {
  reward = rewardType;
  bonus.reset();
  rewardIcon->sprite = RewardBag(rewardType);
  if (auto& add = BoardSurroundings::Current().addTutorialTarget) add(Object(), EnumName(rewardType));
  PlayIdleAnimation();
}

void BoardRewardItem::Init(BoardBonusType bonusType) { bonus = bonusType; }

void BoardRewardItem::RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target,
                                      Animator* targetAnimator, Callback<void(BoardBonusType)> pickedItemCallback) {
  ItemFlight flight;
  flight.target = target;
  if (!bonus) {
    flight.colors = ColorsOf(reward);
    flight.isOnlyRising = takenByOpponent;
    flight.value = rewardValue;
    flight.multiplier = multiplierCoef;
    flight.targetAnimator = targetAnimator;
    return FlyTo(std::move(flight), takenByOpponent ? "board_reward_picked" : PickUpSound(reward));
  }
  flight.colors = ColorsOf(*bonus);
  flight.isTurningAway = true;
  flight.delivered = [kind = *bonus, pickedItemCallback] { pickedItemCallback(kind); };
  FlyTo(std::move(flight), takenByOpponent || *bonus == BoardBonusType::SilverDice ? "board_reward_picked" : "");
}

// --- the race ---

void LBGameBoardItem::Init(EObjectiveType objectiveType, ELeaderBoardType leaderBoardType) {
  static constexpr std::string_view themes[] = {"race/tropical_adventure", "race/drone_race", "race/dive_champions", "race/across_sahara",
                                                "race/up_up_and_away"};
  objective = objectiveType;
  rewardIcon->sprite = PackagedSprite(themes[static_cast<size_t>(leaderBoardType) % std::size(themes)]);
  PlayIdleAnimation();
}

void LBGameBoardItem::RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target,
                                      Animator* targetAnimator) {
  ItemFlight flight;
  flight.colors = ColorsOf(RewardType::EventCurrency);
  flight.isOnlyRising = takenByOpponent;
  flight.value = rewardValue;
  flight.multiplier = multiplierCoef;
  flight.target = target;
  flight.targetAnimator = targetAnimator;
  const bool isReward = !takenByOpponent && objective == EObjectiveType::LeaderBoardReward;
  FlyTo(std::move(flight), isReward ? "claiming_game_board_reward_coins" : "board_reward_picked");
}

// --- look ---

SceneObject& BuildBoardItem(SceneObject& parent, BoardTileActionType actionType) {
  return Build([&]() -> SceneObject& {
    const ItemPictures pictures = PicturesOf(actionType);
    SceneObject& object = parent.AddChild(EnumName(actionType));
    AddBoardPicture(object.AddChild("Pad"), pictures.pad, BoardOrder::Item);
    SpriteRenderer& icon = AddBoardPicture(object.AddChild("Icon"), pictures.icon, BoardOrder::Item + 1);
    auto item = [&](BoardItem& one) { one.rewardIcon = icon; };
    switch (actionType) {
      case BoardTileActionType::Rocket:
      case BoardTileActionType::SilverDice:
      case BoardTileActionType::BoardReward:
        object.Add<BoardRewardItem>(item);
        break;
      case BoardTileActionType::LeaderboardReward:
        object.Add<LBGameBoardItem>(item);
        break;
      default:
        object.Add<BoardItem>(item);
    }
    return object;
  });
}

}  // namespace ludo
