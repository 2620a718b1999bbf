#pragma once

#include "match_ui/hud/player_panel_base.h"
#include "match_ui/hud/player_panel_tutorial_bubble.h"

namespace ludo {

// The panel of the opponent in the tutorial match. Its face is fixed and has no timer, and it says what the script has to say about nothing
// in particular, in a bubble beside that face.
class PlayerPanelTutorial : public PlayerPanelBase {
 public:
  // Builds one, with its look.
  static PlayerPanelTutorial& Build(SceneObject& parent);
  // The one created last; none outside the tutorial match.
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
