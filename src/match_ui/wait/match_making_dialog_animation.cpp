/*
 * Moves the dialog's parts with tweens that all belong to this component, so `KillAll` can stop
 * them together. Each method starts a sequence of its own and returns at once, which lets
 * sequences overlap; the caller has to time them so that two don't move the same part. Entrances
 * go to fixed targets, while most exits use `Leave`, which chooses the side. `OnCreate` notes the
 * places and scales that `Reset` restores.
 */
#include "match_ui/wait/match_making_dialog_animation.h"

#include "platform/object/scene_object.h"

namespace ludo {

// The references must be set by now, since each is dereferenced. A new moving part has to join
// this list, or `Reset` won't bring it back.
void MatchMakingDialogAnimation::OnCreate() {
  for (const auto* part : {&headerContainer, &subHeader, &matchMakingContainer1, &matchMakingContainer2, &matchMakingContainer3,
                           &arrowContainer, &textHintContainer, &countDown, &searchingText, &checkMarkContainer, &doneTextContainer})
    beginnings.push_back({*part, (*part)->LocalPosition(), (*part)->LocalScale()});
}

// The motions are stopped first, because a running one would move its part away again after it was
// put back.
void MatchMakingDialogAnimation::Reset() {
  Tween::KillAll(*this);
  for (const Beginning& one : beginnings) {
    one.part->SetLocalPosition(one.place);
    one.part->SetLocalScale(one.scale);
  }
}

// With 1500 as the outside, the limit is -500: a part at -700 goes back to -1500, while one at
// -316 leaves to 1500. The side is chosen when the sequence is built, not when its step begins.
TweenStep MatchMakingDialogAnimation::Leave(const Ref<SceneObject>& part, float seconds) const {
  const auto outside = static_cast<float>(matchMakingContainerHideMoveX);
  return tween::MoveX(*part, part->LocalPosition().x < -outside / 3 ? -outside : outside, seconds, Ease::InBack);
}

// The strip moves only after the header has arrived, so the whole takes 0.7 seconds.
void MatchMakingDialogAnimation::HeaderShow() {
  Tween(*this)
      .Delay(subHeaderShowDelay)
      .Append(tween::MoveX(*headerContainer, static_cast<float>(headerMoveX), headerShowDuration, Ease::OutBack))
      .Append(tween::MoveY(*subHeader, static_cast<float>(subHeaderMoveY), headerShowDuration, Ease::OutBack));
}

// The reverse order: the strip slips back under the header before the header leaves.
void MatchMakingDialogAnimation::HeaderHide() {
  Tween(*this)
      .Append(tween::MoveY(*subHeader, static_cast<float>(subHeaderHideMoveY), matchMakingHeaderHideDuration))
      .Append(Leave(headerContainer, matchMakingHeaderHideDuration))
      .SetEase(Ease::InBack);
}

// Inserted steps start at their own times and overlap. First card at 0, arrows at 0.15, middle
// card at 0.25, words at 0.3, last card at 0.4; the last motion ends at 0.8 seconds.
void MatchMakingDialogAnimation::HintShow() {
  const float seconds = hintShowDuration;
  Tween(*this)
      .Append(tween::MoveX(*matchMakingContainer1, static_cast<float>(matchMakingHammerMoveX), seconds, Ease::OutBack))
      .Insert(arrowContainerStartTime, tween::MoveX(*arrowContainer, static_cast<float>(arrowContainerMoveX), seconds, Ease::OutBack))
      .Insert(brokenRoadContainerStartTime, tween::MoveX(*matchMakingContainer2, brokenRoadContainerMoveX, seconds, Ease::OutBack))
      .Insert(homeIconContainerStartTime, tween::MoveX(*matchMakingContainer3, homeIconContainerMoveX, seconds, Ease::OutBack))
      .Insert(textHintContainerStartTime,
              tween::MoveX(*textHintContainer, static_cast<float>(textHintContainerMoveX), seconds, Ease::InOutBack));
}

// The last card waits for the middle one and is gone at 0.3 seconds. That is within the 0.6 that
// the dialog leaves before the countdown.
void MatchMakingDialogAnimation::HintHide() {
  const auto leave = [this](const Ref<SceneObject>& part) { return Leave(part, hintHideDuration); };
  Tween(*this)
      .Append(leave(matchMakingContainer2))
      .Append(leave(matchMakingContainer3))
      .Insert(arrowContainerStartHideTime, leave(arrowContainer))
      .Insert(matchMakingHammerStartHideTime, leave(matchMakingContainer1))
      .Insert(textHintContainerStartHideTime, leave(textHintContainer));
}

// The searching group usually stands at its target already, so its step then moves nothing.
void MatchMakingDialogAnimation::CountDownShow() {
  Tween(*this)
      .Append(tween::MoveX(*countDown, static_cast<float>(countDownMoveX), countDownShowDuration, Ease::OutBack))
      .Append(tween::MoveX(*searchingText, static_cast<float>(countDownMoveX), countDownShowDuration, Ease::OutBack));
}

void MatchMakingDialogAnimation::CountDownHide() { Tween(*this).Append(Leave(countDown, matchMakingHideDuration)); }

void MatchMakingDialogAnimation::SearchingTextHide() { Tween(*this).Append(Leave(searchingText, matchMakingHideDuration)); }

void MatchMakingDialogAnimation::MatchFoundShow() {
  Tween(*this)
      .Append(tween::Scale(*checkMarkContainer, MatchFoundFinalScale, checkMarkAppearDuration))
      .Insert(doneTextStartAppearTime, tween::Scale(*doneTextContainer, MatchFoundFinalScale, doneTextAppearDuration))
      .SetEase(Ease::OutBack);
}

// Joined, so both shrink at the same time and the whole takes one `matchMakingHideDuration`.
void MatchMakingDialogAnimation::MatchFoundHide() {
  Tween(*this)
      .Append(tween::Scale(*checkMarkContainer, 0, matchMakingHideDuration, Ease::InBack))
      .Join(tween::Scale(*doneTextContainer, 0, matchMakingHideDuration, Ease::InBack));
}

}  // namespace ludo
