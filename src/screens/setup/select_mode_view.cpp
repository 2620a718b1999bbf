#include "screens/setup/select_mode_view.h"

#include "core/theme/theme.h"

namespace ludo {

// UNBUILT race
SelectModeView& SelectModeView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SelectModeView");
  return object.Add<SelectModeView>([&](auto& screen) { screen.viewContainer = theme::Fill(object, "Container"); });
}

}  // namespace ludo
