/*
 * Drives the bar with routines that ease it from its shown value towards a target. Begin chains a
 * step, a pause and a second step, about 7.9 seconds in all, and Finish takes over from whatever
 * point they have reached.
 */
#include "screens/loading/loading_bar.h"

#include <cmath>

#include "platform/loop/time.h"

namespace ludo {

void LoadingBar::Begin() {
  StopLoadingProgress();
  progressRoutine = StartRoutine(
      FillLoadingProgress(firstStepTime, firstStepProgress, [this] { loadingWaitRoutine = StartRoutine(WaitForLoadingNextStep()); }));
}

Routine LoadingBar::WaitForLoadingNextStep() {
  co_yield Seconds(stepWaitTime);
  progressRoutine = StartRoutine(FillLoadingProgress(secondStepTime, secondStepProgress));
}

RoutineHandle LoadingBar::Finish() {
  StopLoadingProgress();
  return progressRoutine = StartRoutine(FillLoadingProgress(finalStepTime, 1));
}

void LoadingBar::ResetLoadingProgresss() {
  StopLoadingProgress();
  Show(startProgress);
}

// Both handles must be stopped: during the pause only the second routine is running, and it would
// start the next step later.
void LoadingBar::StopLoadingProgress() {
  StopRoutine(progressRoutine);
  StopRoutine(loadingWaitRoutine);
}

// In each frame, the bar fills a share of what is left. The share grows from none to all within `fillTime`.
Routine LoadingBar::FillLoadingProgress(float fillTime, float fillPrcentage, Callback<void()> onComplete) {
  for (float elapsed = 0; elapsed < fillTime;) {
    Show(std::lerp(loadingProgress->Value(), fillPrcentage, elapsed / fillTime));
    elapsed += Time::Delta();
    co_yield NextFrame();
  }
  onComplete();
}

void LoadingBar::Show(float progress) {
  loadingProgress->SetValue(progress);
  loadingProgressText->SetText(std::to_string(std::lrint(progress * 100)) + "%");
}

}  // namespace ludo
