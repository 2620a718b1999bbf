/*
 * Plays one gesture at a time on the token's animator. Every gesture goes through Play, which
 * gives it a number and schedules its end, and Stop raises that number so that ends still pending
 * do nothing.
 */
#include "match/board/token_accent_launcher.h"

#include "platform/scene/particles.h"

namespace ludo {

void TokenAccentLauncher::Play(std::string_view controller, std::string_view state, float seconds, void (TokenAccentLauncher::*end)()) {
  tokenAccentAnimator->SetEnabled(false);
  tokenAccentAnimator->SetController(controller);
  tokenAccentAnimator->SetEnabled(true);
  tokenAccentAnimator->Play(state);
  // If gesture 5 is followed by gesture 6, the timer of 5 finds the number 6 and leaves the new
  // clip running.
  CallLater(seconds, {this, [this, end, mine = ++gesture] {
                        if (mine == gesture) (this->*end)();
                      }});
}

void TokenAccentLauncher::Activate(float accentStartDelay) {
  float delay = accentStartDelay < 0 ? tokenAccentStartDelay : accentStartDelay;
  // The number is taken only when the jump begins, so a gesture under way goes on during the
  // delay.
  CallLater(delay, {this, [this] { Play("tokens/accent", "accent", tokenAccentEndDelay, &TokenAccentLauncher::Stop); }});
}

void TokenAccentLauncher::CaptureAnimation(float delay, Callback<void()> onCaptureAnimationEnd) {
  Play("tokens/capture", Object().Position().y < 0 ? "CapturingRotationRight" : "CapturingRotationLeft", delay,
       &TokenAccentLauncher::TokenCaptureAnimationEndEvent);
  // Scheduled apart from the gesture's number, so the callback doesn't depend on whether the turn
  // is still playing.
  CallLater(delay, std::move(onCaptureAnimationEnd));
}

void TokenAccentLauncher::CapturedTokenAnimation(Color shakeColor) {
  if (!shakeWaves) {
    shakeWaves = BuildEffect(Object(), "board/token_shake");
    shakeWaves->SetActive(false);
  }
  // Coloured on each call, since the waves are built once and the colour can differ. They are
  // switched on only after that.
  for (ParticleSystem* particles : shakeWaves->GetAllInChildren<ParticleSystem>()) particles->SetStartColor(shakeColor);
  Play("tokens/captured", "Shaking", StepDeylay, &TokenAccentLauncher::TokenCapturedTokenAnimationEndEvent);
  shakeWaves->SetActive(true);
}

void TokenAccentLauncher::Stop() {
  gesture++;
  tokenAccentAnimator->SetEnabled(false);
  if (shakeWaves) shakeWaves->SetActive(false);
}

}  // namespace ludo
