#pragma once

#include "platform/base/callback.h"
#include "platform/object/component.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"

namespace ludo {

// The bar of the loading screen. It doesn't measure the progress of the work, but fills by time: a first part, a pause, a second part. Then
// it waits until it is told to finish.
class LoadingBar : public Component {
 public:
  static LoadingBar& Build(SceneObject& parent);

  void Begin();
  // Fills the rest; the returned routine ends when the bar is full.
  RoutineHandle Finish();
  // Sets the bar back to its start and stops it there.
  void ResetLoadingProgresss();
  void StopLoadingProgress();

 private:
  static constexpr float startProgress = 0, stepWaitTime = 0.4F, finalStepTime = 0.5F;
  static constexpr float firstStepTime = 1.5F, firstStepProgress = 0.4F, secondStepTime = 6, secondStepProgress = 0.85F;

  Routine FillLoadingProgress(float fillTime, float fillPrcentage, Callback<void()> onComplete = nullptr);
  Routine WaitForLoadingNextStep();
  void Show(float progress);

  Ref<Slider> loadingProgress;
  Ref<Label> loadingProgressText;
  RoutineHandle progressRoutine, loadingWaitRoutine;
};

}  // namespace ludo
