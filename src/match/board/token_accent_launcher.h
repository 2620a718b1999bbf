#pragma once

#include "platform/animation/animator.h"
#include "platform/base/callback.h"

namespace ludo {

// The gestures of one token: the jump that draws attention to it, the turn of a token that captures, and the trembling of one that could be
// captured. Plays them as clips on the token's picture.
class TokenAccentLauncher : public Component {
 public:
  static constexpr float StepDeylay = 1;  // seconds for which a token trembles

  Ref<Animator> tokenAccentAnimator;
  float tokenAccentStartDelay = 0.3F, tokenAccentEndDelay = 1.1F;

  // Lets the token jump after this delay. A negative delay means the usual one, `tokenAccentStartDelay`.
  void Activate(float accentStartDelay);
  // Turns the token over, and calls back once after `delay` seconds.
  void CaptureAnimation(float delay, Callback<void()> onCaptureAnimationEnd);
  // Lets the token tremble for a second, with waves of this colour around it.
  void CapturedTokenAnimation(Color shakeColor);
  // Ends the present gesture.
  void Stop();
  void TokenCaptureAnimationEndEvent() { Stop(); }
  void TokenCapturedTokenAnimationEndEvent() { Stop(); }

 private:
  // Plays a clip as the new gesture. Calls `end` after `seconds`, unless another gesture has begun by then.
  void Play(std::string_view controller, std::string_view state, float seconds, void (TokenAccentLauncher::*end)());

  Ref<SceneObject> shakeWaves;  // made when first shown
  int gesture = 0;              // number of the present gesture, so that the end of an older one is ignored
};

}  // namespace ludo
