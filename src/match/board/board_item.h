#pragma once

#include "match/items/item_effect.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

struct RewardData;
enum class BoardTileActionType;
enum class EObjectiveType;
enum class RewardType;

// A reward, a rocket or a silver die that lies on a functional tile until a token takes it. The rule of the tile makes and
// removes it.
class BoardRewardItem : public Component {
 public:
  Ref<SpriteRenderer> rewardIcon;
  Ref<BoardRewardItemEffect> rewardEffect;
  std::shared_ptr<RewardData> Reward;  // always null: the content is drawn when a token takes the item

  void Init(RewardType rewardType);
  void Init(BoardBonusType bonusType);
  // Called when a token takes the item. A reward of the user flies to the avatar and shows its amount; an opponent's only rises and
  // vanishes. A bonus always flies to the seat and is then passed to `pickedItemCallback`.
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator,
                       Callback<void(BoardBonusType)> pickedItemCallback);
};

// The same for an item of the leaderboard race.
class LBGameBoardItem : public Component {
 public:
  Ref<SpriteRenderer> rewardIcon;
  Ref<LBGameBoardItemEffect> lbGameBoardItemEffect;

  void Init(EObjectiveType objectiveType, ELeaderBoardType leaderBoardType);
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator);
};

// Builds what lies on a functional tile of this kind, below `parent`: a pad with a picture that floats above it. Rewards, rockets, silver
// dice and objectives carry the component above that belongs to them; golden and rainbow dice just lie there.
SceneObject& BuildBoardItem(SceneObject& parent, BoardTileActionType actionType);

}  // namespace ludo
