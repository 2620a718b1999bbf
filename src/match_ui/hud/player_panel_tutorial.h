#pragma once

#include "match_ui/hud/player_panel_base.h"
#include "match_ui/hud/player_panel_tutorial_bubble.h"

namespace ludo {

// The panel of the opponent in the tutorial match. Its picture is fixed and has no timer. Messages of the script that point at nothing on
// the screen appear in a bubble beside that picture.
class PlayerPanelTutorial : public PlayerPanelBase {
 public:
  // Builds the panel with its widgets.
  static PlayerPanelTutorial& Build(SceneObject& parent);
  // The tutorial panel that was made last; null outside the tutorial match.
  static PlayerPanelTutorial* Instance();

  void ShowTutorialBubble(const std::string& text, SpritePtr image, Color color);
  void HideBubble();

  void OnCreate() override;

 private:
  int bubbleOffset = 0;  // from the face to the bubble
  Template<PlayerPanelTutorialBubble> playerPanelTutorialBubbleTemplate;
  Ref<PlayerPanelTutorialBubble> playerPanelTutorialBubble;  // made when it is first shown
};

}  // namespace ludo
