#pragma once

#include "data/enums.h"
#include "data/match_enums.h"
#include "match/board/item_flight.h"
#include "platform/scene/sprite_renderer.h"

namespace ludo {

// Something that lies on a functional tile until a token takes it: a pad with a picture that floats above it. The rule of the tile makes
// and removes it. Floating is worked out when a frame is drawn.
class BoardItem : public Visual {
 public:
  Ref<SpriteRenderer> rewardIcon;

  // Begins somewhere in its floating, so that items don't move in step.
  void PlayIdleAnimation();
  void BeginDraw(DrawContext& context) override;

 protected:
  // Bursts and flies off to whoever took it.
  void FlyTo(ItemFlight flight, std::string_view sound);

 private:
  float phase = 0;
};

// A bag with a reward, a rocket or a silver die.
class BoardRewardItem : public BoardItem {
 public:
  void Init(RewardType rewardType);
  void Init(BoardBonusType bonusType);
  // A token took it. A reward flies to the avatar and says how much it is, an opponent's only rises and is gone; a bonus always arrives and
  // is then handed to `pickedItemCallback`.
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator,
                       Callback<void(BoardBonusType)> pickedItemCallback);

 private:
  std::optional<BoardBonusType> bonus;
  RewardType reward = RewardType::Coin;
};

// An item of the leaderboard race.
class LBGameBoardItem : public BoardItem {
 public:
  void Init(EObjectiveType objectiveType, ELeaderBoardType leaderBoardType);
  void RemoveFromBoard(bool takenByOpponent, int rewardValue, int multiplierCoef, SceneObject* target, Animator* targetAnimator);

 private:
  EObjectiveType objective = EObjectiveType::LeaderBoardReward;
};

// Builds what lies on a functional tile of this kind, below `parent`. Rewards, rockets, silver dice and objectives carry the component
// above that belongs to them; golden and rainbow dice just lie there.
SceneObject& BuildBoardItem(SceneObject& parent, BoardTileActionType actionType);

}  // namespace ludo
