#include "screens/setup/settings_view.h"

#include "core/theme/theme.h"

namespace ludo {

// UNBUILT race
SettingsView& SettingsView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "SettingsView");
  return object.Add<SettingsView>([&](auto& screen) { screen.viewContainer = theme::Fill(object, "Container"); });
}

}  // namespace ludo
