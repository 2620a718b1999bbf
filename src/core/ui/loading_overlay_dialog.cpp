#include "core/ui/loading_overlay_dialog.h"

#include "core/util/geometry.h"

namespace ludo {

void LoadingOverlayDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  StopRoutine(spinning);
  spinning = StartRoutine(Spin());
}

void LoadingOverlayDialog::Hide() {
  StopRoutine(spinning);
  ADialog::Hide();  // last, because the callback may show this dialog again
}

Routine LoadingOverlayDialog::Spin() {
  for (;;) {
    RotateObjectAround(*loadingCircle);
    co_yield NextFrame();
  }
}

}  // namespace ludo
