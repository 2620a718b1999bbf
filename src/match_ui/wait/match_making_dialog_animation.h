#pragma once

#include "platform/animation/tween.h"
#include "platform/object/component.h"

namespace ludo {

// Slides the parts of the matchmaking dialog in and out. Every part begins where the dialog's look has put it, mostly beside the screen,
// and returns there with `Reset`. Times are in seconds. Places are local positions.
class MatchMakingDialogAnimation : public Component {
 public:
  static constexpr float MatchFoundFinalScale = 1;

  Ref<SceneObject> headerContainer, subHeader, matchMakingContainer1, matchMakingContainer2, matchMakingContainer3, arrowContainer,
      textHintContainer, countDown, searchingText, checkMarkContainer, doneTextContainer;

  float headerShowDuration = 0.35F, subHeaderShowDelay = 0;
  float hintShowDuration = 0.4F, arrowContainerStartTime = 0.15F, brokenRoadContainerStartTime = 0.25F, homeIconContainerStartTime = 0.4F,
        textHintContainerStartTime = 0.3F;
  float hintHideDuration = 0.15F, arrowContainerStartHideTime = 0, matchMakingHammerStartHideTime = 0.08F,
        textHintContainerStartHideTime = 0.04F;
  float countDownShowDuration = 0.35F, matchMakingHideDuration = 0.2F, matchMakingHeaderHideDuration = 0.12F;
  float checkMarkAppearDuration = 0.35F, doneTextAppearDuration = 0.3F, doneTextStartAppearTime = 0.15F;

  int headerMoveX = 0, subHeaderMoveY = 0, matchMakingHammerMoveX = 0, arrowContainerMoveX = 0, textHintContainerMoveX = 0,
      matchMakingContainerHideMoveX = 0, countDownMoveX = 0, subHeaderHideMoveY = 0;
  float brokenRoadContainerMoveX = 0, homeIconContainerMoveX = 0;

  void OnCreate() override;
  // Stops all motions and puts all parts back to where they began.
  void Reset();
  // Stops all parts where they are.
  void Halt() { Tween::KillAll(*this); }
  void HeaderShow();
  void HeaderHide();
  void HintShow();
  void HintHide();
  void CountDownShow();
  void CountDownHide();
  void SearchingTextHide();
  void MatchFoundShow();
  void MatchFoundHide();

 private:
  struct Beginning {
    Ref<SceneObject> part;
    Vec2 place, scale;
  };
  // Moves a part out to the right. A part that has hardly come in from the left goes back to the left, instead of crossing the screen.
  TweenStep Leave(const Ref<SceneObject>& part, float seconds) const;

  std::vector<Beginning> beginnings;
};

}  // namespace ludo
