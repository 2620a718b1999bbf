#pragma once

#include <vector>

#include "engine/providers.h"
#include "match_ui/finish/game_finish_effect.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One row of the result of a match: a seat's picture, name and place. Places with a prize have a look of their own and a crown; the user's
// own row can celebrate. The result dialog makes a row for each seat.
class GameFinishPlayerItem : public Component {
 public:
  static GameFinishPlayerItem& Build(SceneObject& parent);
  // The row of an opponent in the tutorial match, whose picture is already final.
  static GameFinishPlayerItem& BuildTutorial(SceneObject& parent);

  // Lets the row enter: its states are "Enter1" for the first rank, and so on.
  Ref<Animator> animator;
  Ref<Image> avatar, avatarFrame;
  // By place, the first one in front; the default ones are for all other places.
  std::vector<Ref<SceneObject>> placeContainers, placeIndicators;
  std::vector<Ref<Label>> placeTexts;
  Ref<SceneObject> defaultContainer, defaultPlaceIndicator;
  Ref<Label> defaultPlaceText, playerName;
  Ref<SceneObject> placeIndicatorsContainer, crownContainer;
  // Of the user's own row, by place; place 0 is for a user without a prize.
  std::vector<GameFinishEffect> burstEffects, idleEffects;

  void OnCreate() override;
  void Init(IPlayerInfoProvider& player, IGameInfoProvider& gameInfo, bool isTutorialItem);
  // Shows what bursts once the rows stand in their places.
  void ItemRepositioned() { ShowEffects(burstEffects); }
  // Shows what goes on from then on.
  void PlayItemEffects() { ShowEffects(idleEffects); }

 private:
  void InitPictures(IPlayerInfoProvider& player);
  void ShowEffects(const std::vector<GameFinishEffect>& effects) const;

  int place = 0;
  bool isOwner = false, hasRewardedPlace = false;
};

}  // namespace ludo
