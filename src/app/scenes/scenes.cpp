/*
 * Registers each scene's builder function under a fixed name; the lobby's builder goes by
 * "MainScreen", not by its own name.
 */
#include "app/scenes/scenes.h"

#include "app/scenes/loading_scene.h"
#include "app/scenes/lobby_scene.h"
#include "app/scenes/ludo_scene.h"
#include "platform/object/scenes.h"

namespace ludo {

void RegisterScenes() {
  Scenes::Register("Consent", BuildConsentScene);
  Scenes::Register("Loading", BuildLoadingScene);
  Scenes::Register("Ludo", BuildLudoScene);
  Scenes::Register("MainScreen", BuildLobbyScene);
}

}  // namespace ludo
