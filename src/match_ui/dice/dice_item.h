#pragma once

#include "data/records/look_records.h"
#include "platform/animation/animator.h"
#include "platform/animation/skeleton.h"

namespace ludo {

enum class DiceType;

// One die on a player panel. A roll begins with the face that the die showed last, and ends with the new one. The die has the look of the
// player's dice skin.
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
  // Stops waiting for the end of the roll, so its callback is not called.
  void StopAnimating();
  // Rolls to a value and calls back once the die lies still. With an `animationTime` of 0 or less, the die shows the value at once.
  // Otherwise the roll takes as long as its animations. A new roll replaces the one before, whose callback is then never called.
  void SetDiceResult(int result, DiceType diceType, bool isOwner, float animationTime, Callback<void()> onComplete);
  void StartSilverDicePickedAnim() { diceAnimator->SetTrigger(SilverDicePickedTrigger); }
  void DiceHintBounceStart() { diceAnimator->SetBool(HintBounceActiveParam, true); }
  void DiceHintBounceEnd() { diceAnimator->SetBool(HintBounceActiveParam, false); }

  int Id() const { return id; }
  // The value that the die shows, or to which it is rolling.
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
