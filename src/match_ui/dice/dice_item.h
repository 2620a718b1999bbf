#pragma once

#include "data/records/look_records.h"
#include "platform/animation/animator.h"
#include "platform/animation/skeleton.h"

namespace ludo {

enum class DiceType;

// One die on a player panel. It leaves the face it showed, tumbles and lands on the new one; its look is the player's dice skin.
class DiceItem : public Component {
 public:
  static constexpr const char *DiceSpineFromKeyword = "from", *DiceSpineStaticKeyword = "static", *DiceSpineToKeyword = "to",
                              *DiceSpineOpponentFromKeyword = "opponent_from", *DiceSpineOpponentToKeyword = "opponent_to";
  static constexpr const char *HintBounceActiveParam = "HintBounceActive", *SilverDicePickedTrigger = "ImpactBounce";

  Ref<Skeleton> diceSpineImage;
  Ref<Animator> diceAnimator;

  void Init(int number, const std::shared_ptr<const SkinData>& skin, bool flippedHorizontal);
  // A skin without a picture leaves the die as it is.
  void SetDiceSkin(const std::shared_ptr<const SkinData>& skin);
  // Shows the blank face, from which the next roll starts.
  void Reset();
  // Drops the callback for the end of the roll.
  void StopAnimating();
  // Rolls to a value and calls back once it lies still; at once when `animationTime` isn't above 0. The length of a roll is that of its
  // animations. A new roll drops the one before, which then never calls back.
  void SetDiceResult(int result, DiceType diceType, bool isOwner, float animationTime, Callback<void()> onComplete);
  void StartSilverDicePickedAnim() { diceAnimator->SetTrigger(SilverDicePickedTrigger); }
  void DiceHintBounceStart() { diceAnimator->SetBool(HintBounceActiveParam, true); }
  void DiceHintBounceEnd() { diceAnimator->SetBool(HintBounceActiveParam, false); }

  int Id() const { return id; }
  // The value shown or rolled to.
  int Result() const { return result; }

  void OnCreate() override;

 private:
  Routine Roll(Callback<void()> onComplete);
  void OnAnimationComplete(std::string name);
  void Play(const char* stem, int face) { diceSpineImage->SetAnimation(stem + std::to_string(face), false); }

  int id = 0, result = 0;
  int oldResult = 0;  // the face that the next roll leaves; 0 is the blank one
  const char *fromKeyword = DiceSpineFromKeyword, *toKeyword = DiceSpineToKeyword;
  bool isMidAnimation = false;  // the first half of a roll is running
  bool ignoreAnimationEnd = false;
  RoutineHandle rolling;
};

}  // namespace ludo
