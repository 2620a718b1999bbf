/*
 * Shows a die's result, either at once or as a roll of two animations: one leaves the old face,
 * the next arrives at the new one. SetDiceResult starts the Roll routine, which plays the first
 * and waits for the length of both before it reports completion. Meanwhile OnAnimationComplete
 * starts the second and finally the still face. The flag ignoreAnimationEnd keeps ends outside a
 * roll from being taken for its steps.
 */
#include "match_ui/dice/dice_item.h"

#include "core/singletons/coroutine_runner.h"
#include "platform/object/scene_object.h"

namespace ludo {

void DiceItem::OnCreate() { diceSpineImage->onComplete.Add({this, &DiceItem::OnAnimationComplete}); }

void DiceItem::Init(int number, const std::shared_ptr<const SkinData>& skin, bool flippedHorizontal) {
  id = number;
  // Mirrors relative to the present scale, so a second flipped Init would turn the die back.
  if (flippedHorizontal) Object().SetLocalScale(Object().LocalScale() * Vec2{-1, 1});
  SetDiceSkin(skin);
  Reset();
}

// The skin's first layer gives the empty face and the colour of the body, which is seen while the die tumbles. The second layer gives the
// colour of the dots.
void DiceItem::SetDiceSkin(const std::shared_ptr<const SkinData>& skin) {
  // A skin without a usable first layer leaves the die's look as it is.
  if (!skin || skin->layers.empty() || !skin->layers[0]->Image) return;
  diceSpineImage->SetPicture("face", skin->layers[0]->Image);
  diceSpineImage->SetPartColor("cube", skin->layers[0]->GradientColor.color);
  if (skin->layers.size() < 2) return;
  for (const char* dots : {"pips", "cubePips"}) diceSpineImage->SetPartColor(dots, skin->layers[1]->GradientColor.color);
}

void DiceItem::Reset() {
  oldResult = 0;
  ignoreAnimationEnd = true;
  Play(DiceSpineStaticKeyword, 0);
}

void DiceItem::StopAnimating() {
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StopRoutine(rolling);
  rolling = {};
}

void DiceItem::SetDiceResult(int newResult, DiceType /*diceType*/, bool isOwner, float animationTime, Callback<void()> onComplete) {
  // A roll that is still waiting ends here, and its onComplete isn't called.
  StopAnimating();
  fromKeyword = isOwner ? DiceSpineFromKeyword : DiceSpineOpponentFromKeyword;
  toKeyword = isOwner ? DiceSpineToKeyword : DiceSpineOpponentToKeyword;
  result = newResult;
  // The time serves only as a switch. A positive value plays the animations at their own length.
  if (animationTime > 0) {
    rolling = SceneCoroutineRunner::Instance()->StartRoutine(Roll(std::move(onComplete)));
    return;
  }
  ignoreAnimationEnd = true;
  oldResult = result;
  Play(DiceSpineStaticKeyword, result);
  onComplete();
}

Routine DiceItem::Roll(Callback<void()> onComplete) {
  ignoreAnimationEnd = false;
  const SkeletonData& figure = diceSpineImage->Data();
  // A roll from 3 to 5 joins the first keyword with "3" and the second with "5". After Reset the
  // old face is 0.
  std::string from = fromKeyword + std::to_string(oldResult), to = toKeyword + std::to_string(result);
  isMidAnimation = diceSpineImage->SetAnimation(from, false);
  if (!isMidAnimation) diceSpineImage->SetAnimation(to, false);
  // Set before the wait, so that a roll which interrupts this one starts from the newest result.
  oldResult = result;
  co_yield Seconds(figure.Duration(from) + figure.Duration(to));
  onComplete();
}

void DiceItem::OnAnimationComplete(std::string) {
  if (ignoreAnimationEnd) return;
  const bool goesOn = isMidAnimation;
  // Cleared before the second animation starts, so that its end is seen as the end of the roll.
  isMidAnimation = false;
  if (goesOn && diceSpineImage->SetAnimation(toKeyword + std::to_string(result), false)) return;
  // Has to precede the still face, whose own end would otherwise bring the die back here.
  ignoreAnimationEnd = true;
  Play(DiceSpineStaticKeyword, result);
}

}  // namespace ludo
