#pragma once

#include <vector>

#include "engine/providers.h"
#include "match_ui/finish/game_finish_effect.h"
#include "match_ui/player_info_provider.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// One seat in the result of a match: its picture, name and place, in a row or on a large card. Places with a prize have a look of their own
// and a crown; the user's own seat can celebrate.
class GameFinishPlayerItem : public Component {
 public:
  // Where the parts of an item lie.
  struct Form {
    // Where a round part lies: its middle, counted from the middle of the item, and its size, compared with its size in `Row`.
    struct Spot {
      Vec2 at;
      float scale = 1;
    };
    Vec2 size;
    Spot portrait, crown, place;
    Edges name;
    TextAnchor nameAnchor;
    float nameSize;
  };
  static const Form Row, Card;

  static GameFinishPlayerItem& Build(SceneObject& parent, const Form& form);
  // An opponent in the tutorial match, whose picture is always the same.
  static GameFinishPlayerItem& BuildTutorial(SceneObject& parent, const Form& form);

  // Plays the clip with which the seat enters: "Enter1" for the first rank, and so on.
  Ref<Animator> animator;
  Ref<Image> avatar, avatarFrame;
  // One entry for each of the best places, the first place first. The default parts are for all other places.
  std::vector<Ref<SceneObject>> placeContainers, placeIndicators;
  std::vector<Ref<Label>> placeTexts;
  Ref<SceneObject> defaultContainer, defaultPlaceIndicator;
  Ref<Label> defaultPlaceText, playerName;
  Ref<SceneObject> placeIndicatorsContainer, crownContainer;
  // Effects on the user's own item. Each is for one place; place 0 stands for a user without a prize.
  std::vector<GameFinishEffect> burstEffects, idleEffects;

  void OnCreate() override;
  void Init(IPlayerInfoProvider& player, IGameInfoProvider& gameInfo, bool isTutorialItem);
  // Shows the effects that burst once all seats stand at their places.
  void ItemRepositioned() { ShowEffects(burstEffects); }
  // Shows the effects that then last until the dialog closes.
  void PlayItemEffects() { ShowEffects(idleEffects); }

 private:
  void InitPictures(IPlayerInfoProvider& player);
  void ShowEffects(const std::vector<GameFinishEffect>& effects) const;

  int place = 0;
  bool isOwner = false, hasRewardedPlace = false;
};

}  // namespace ludo
