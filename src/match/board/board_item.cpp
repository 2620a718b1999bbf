/*
 * Builds what lies on a functional tile and passes its later life on to an effect component.
 * `BuildBoardItem` makes the pad and the floating icon and, for some kinds, adds a component that
 * holds the icon and its effect. `Init` must follow, to give that effect its content.
 * `RemoveFromBoard` starts the flight to the seat and destroys nothing itself.
 */
#include "match/board/board_item.h"

#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "match/board/board_look.h"
#include "match/board/board_surroundings.h"
#include "match/items/item_look.h"
#include "platform/object/build.h"
#include "race/race_theme.h"

namespace ludo {
namespace {

struct ItemPictures {
  std::string_view pad, icon;
};
// The default covers `BoardReward`, so a new kind of tile without a case of its own looks like a
// chest.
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

}  // namespace

// --- rewards and bonuses ---

void BoardRewardItem::Init(RewardType rewardType) {
  // Replaces the chest picture from the build step with that of the actual reward.
  rewardIcon->sprite = PictureOnBoard(rewardType);
  // The callback is optional. When it is set, the item is registered under the name of its reward
  // type.
  if (auto& add = BoardSurroundings::Current().addTutorialTarget) add(Object(), EnumName(rewardType));
  rewardEffect->Init(rewardType);
  rewardEffect->PlayIdleAnimation();
}

// A bonus keeps the picture it was built with, so the effect receives the sprite that is already
// on the icon.
void BoardRewardItem::Init(BoardBonusType bonusType) { rewardEffect->Init(bonusType, rewardIcon->sprite); }

void BoardRewardItem::RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target,
                                      Animator* targetAnimator, Callback<void(BoardBonusType)> pickedItemCallback) {
  rewardEffect->PlayPrepareToFlyAnimation({takenByOpponent, rewardValue, multiplierCoef}, target, targetAnimator,
                                          std::move(pickedItemCallback));
}

// --- the race ---

void LBGameBoardItem::Init(EObjectiveType objectiveType, ELeaderBoardType leaderBoardType) {
  // The theme's picture must be in place before the next line hands it to the effect.
  rewardIcon->sprite = RaceTheme::Of(leaderBoardType).Item();
  lbGameBoardItemEffect->Init(objectiveType, rewardIcon->sprite);
  lbGameBoardItemEffect->PlayIdleAnimation();
}

void LBGameBoardItem::RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target,
                                      Animator* targetAnimator) {
  lbGameBoardItemEffect->PlayPrepareToFlyAnimation({takenByOpponent, rewardValue, multiplierCoef}, target, targetAnimator);
}

// --- look ---

SceneObject& BuildBoardItem(SceneObject& parent, BoardTileActionType actionType) {
  return Build([&]() -> SceneObject& {
    using enum BoardTileActionType;
    const ItemPictures pictures = PicturesOf(actionType);
    SceneObject& object = parent.AddChild(EnumName(actionType));
    AddBoardPicture(object.AddChild("Pad"), pictures.pad, BoardOrder::Item);
    // The floating component sits on the icon's object, a sibling of the pad, so the pad stays on
    // the tile.
    ItemFloating& floating = object.AddChild("Icon").Add<ItemFloating>();
    SpriteRenderer& icon = AddBoardPicture(floating.Object(), pictures.icon, BoardOrder::ItemIcon);
    // `Init` swaps the picture of rewards and race items later. A fixed drawn size keeps the icon
    // equally large whichever picture arrives.
    if (actionType == BoardReward) icon.drawnSize = Vec2{1.2F, 1.2F};
    if (actionType == LeaderboardReward) {
      icon.drawnSize = Vec2{1.25F, 1.25F};
      object.Add<LBGameBoardItem>([&](LBGameBoardItem& item) {
        item.rewardIcon = icon;
        item.lbGameBoardItemEffect = item_look::AddRaceEffect(object, floating);
      });
    } else if (actionType == BoardReward || actionType == Rocket || actionType == SilverDice) {
      // The effect chosen here must fit the `Init` overload called later: a `BoardReward` takes a
      // `RewardType`, a rocket or silver die a `BoardBonusType`.
      object.Add<BoardRewardItem>([&](BoardRewardItem& item) {
        item.rewardIcon = icon;
        item.rewardEffect =
            actionType == BoardReward ? item_look::AddRewardEffect(object, floating) : item_look::AddBonusEffect(object, floating);
      });
    }
    return object;
  });
}

}  // namespace ludo
