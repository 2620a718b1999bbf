/*
 * Opens a covering canvas in the kept scene and holds the game still while such sheets exist. The
 * sheets share one counter, raised on creation and lowered on destruction, so time resumes with
 * the last of them.
 */
#include "core/ui/system_sheet.h"

#include "core/theme/theme.h"
#include "platform/base/app_static.h"
#include "platform/device/input.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"

namespace ludo {

static AppStatic<int> openSystemSheets;

SceneObject& SystemSheet::Open(std::string name) {
  Canvas& canvas = Canvas::New(Scenes::Kept(), std::move(name));
  canvas.sortingLayer = SortingLayer::Highlight_UI;
  canvas.sortingOrder = SortingOrder;
  canvas.Object().Add<SystemSheet>();
  theme::Fill(canvas.Object(), "Cover").Add<Image>();
  return canvas.Object();
}

void SystemSheet::OnCreate() {
  ++*openSystemSheets;
  Time::SetScale(0);
}

void SystemSheet::OnUpdate() { Input::Swallow(); }

void SystemSheet::OnDestroy() {
  // Closing one of two sheets leaves the count at 1 and time stopped; closing the second sets the
  // scale to 1.
  if (--*openSystemSheets == 0) Time::SetScale(1);
}

}  // namespace ludo
