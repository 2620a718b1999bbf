#include "screens/setup/local_multiplayer_view.h"

#include "core/theme/theme.h"

namespace ludo {

// UNBUILT race
LocalMultiplayerView& LocalMultiplayerView::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LocalMultiplayerView");
  return object.Add<LocalMultiplayerView>([&](auto& screen) { screen.viewContainer = theme::Fill(object, "Container"); });
}

}  // namespace ludo
