#pragma once

#include "match/items/item_effect.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

struct RewardData;
enum class BoardTileActionType;
enum class EObjectiveType;
enum class RewardType;

// A reward, a rocket or a silver die that lies on a functional tile until a token takes it. `BoardItems` puts it there and removes it.
class BoardRewardItem : public Component {
 public:
  Ref<SpriteRenderer> rewardIcon;
  Ref<BoardRewardItemEffect> rewardEffect;
  std::shared_ptr<RewardData> Reward;  // always null, because the content is decided when a token takes the item

  void Init(RewardType rewardType);
  void Init(BoardBonusType bonusType);
  // Called when a token takes the item. A reward that the user takes flies to their avatar and shows its amount. A reward that an opponent
  // takes only rises and vanishes. A bonus always flies to the seat that took it, and is then passed to `pickedItemCallback`.
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator,
                       Callback<void(BoardBonusType)> pickedItemCallback);
};

// An item of the leaderboard race that lies on a functional tile until a token takes it.
class LBGameBoardItem : public Component {
 public:
  Ref<SpriteRenderer> rewardIcon;
  Ref<LBGameBoardItemEffect> lbGameBoardItemEffect;

  void Init(EObjectiveType objectiveType, ELeaderBoardType leaderBoardType);
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator);
};

// Builds, as a child of `parent`, what lies on a functional tile of this kind: a pad with a picture that floats above it. Rewards, rockets
// and silver dice have a `BoardRewardItem`, items of the race an `LBGameBoardItem`. Golden and rainbow dice have neither.
SceneObject& BuildBoardItem(SceneObject& parent, BoardTileActionType actionType);

}  // namespace ludo
