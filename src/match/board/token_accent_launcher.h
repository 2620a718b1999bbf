#pragma once

#include "platform/animation/animator.h"
#include "platform/base/callback.h"

namespace ludo {

// The gestures of one token: the jump that draws attention to it, the turn of a token that captures, and the trembling of one that could be
// captured. Plays them as clips on the token's picture.
class TokenAccentLauncher : public Component {
 public:
  static constexpr float StepDeylay = 1;  // length of the trembling

  Ref<Animator> tokenAccentAnimator;
  float tokenAccentStartDelay = 0.3F, tokenAccentEndDelay = 1.1F;

  // Jumps after a delay; a negative one stands for the usual.
  void Activate(float accentStartDelay);
  // Turns over, and calls back once after `delay` seconds.
  void CaptureAnimation(float delay, Callback<void()> onCaptureAnimationEnd);
  // Trembles for a second, with waves of that colour.
  void CapturedTokenAnimation(Color shakeColor);
  // Ends the gesture.
  void Stop();
  void TokenCaptureAnimationEndEvent() { Stop(); }
  void TokenCapturedTokenAnimationEndEvent() { Stop(); }

 private:
  // Calls `end` after `seconds`, unless another gesture has begun by then.
  void Play(std::string_view controller, std::string_view state, float seconds, void (TokenAccentLauncher::*end)());

  Ref<SceneObject> shakeWaves;  // made when first shown
  int gesture = 0;              // tells the end of an older gesture from that of the current one
};

}  // namespace ludo
