#include "lobby/rewards/get_reward_effect.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"

namespace ludo {

// Clamps the result: the float nearest to the highest possible balance is higher than that balance, and too high for an int.
int IRewardText::Whole(float value) {
  using Limits = std::numeric_limits<int>;
  return static_cast<int>(std::clamp<long long>(std::llrint(value), Limits::min(), Limits::max()));
}

GetRewardEffect& GetRewardEffect::AddTo(SceneObject& counter, SceneObject& center, std::string_view effect) {
  Animator& jump = theme::Animate(center, "lobby/counter");
  return counter.Add<GetRewardEffect>([&](GetRewardEffect& target) {
    target.animator = jump;
    target.rewardText = target.effectParentObject = counter;
    target.centerObject = center;
    target.effectTemplate = {[name = std::string(effect)](SceneObject& parent) -> SceneObject& { return BuildEffect(parent, name); }};
  });
}

void GetRewardEffect::Show(int total, int amount) {
  currentRewardValue = total;
  lastRewardValue = amount;
  PlayAnimation();
  PlayEffect();
  PlayText();
}

void GetRewardEffect::PlayAnimation() {
  if (!animator) return;
  animator->SetEnabled(true);
  animator->Play(animationStateName);
}

void GetRewardEffect::PlayEffect() {
  if (!effectTemplate) return;
  SceneObject& effect = effectTemplate.Instantiate(*effectParentObject);
  effect.SetPosition(centerObject->Position());
  effect.DestroyAfter(effectLifetime);
}

void GetRewardEffect::PlayText() {
  onEffectsCompleted(this);  // may show the new total, so the count comes after it
  if (RewardText()) SceneCoroutineRunner::Instance()->StartRoutine(CountUp());
}

// Reads the total in every frame. If a second reward lands during the count, the count goes on to the newer total.
Routine GetRewardEffect::CountUp() {
  const double start = Time::Now();
  const auto from = static_cast<float>(currentRewardValue - lastRewardValue);
  for (float share = 0; IRewardText* text = RewardText();) {
    text->SetValue(Lerp(from, static_cast<float>(currentRewardValue), share));
    if (share >= 1) co_return;
    co_yield NextFrame();
    share = Clamp01(static_cast<float>(Time::Now() - start) / playTextDuration);
  }
}

}  // namespace ludo
