/*
 * Remembers the latest tutorial panel for Instance, and shows the script's messages in one bubble
 * that is made once, reused and lined up with the avatar.
 */
#include "match_ui/hud/player_panel_tutorial.h"

#include "platform/base/app_static.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

AppStatic<Ref<PlayerPanelTutorial>> latestTutorialPanel;

}  // namespace

PlayerPanelTutorial* PlayerPanelTutorial::Instance() { return latestTutorialPanel->Get(); }

void PlayerPanelTutorial::OnCreate() {
  PlayerPanelBase::OnCreate();
  *latestTutorialPanel = this;
}

void PlayerPanelTutorial::ShowTutorialBubble(const std::string& text, SpritePtr image, Color color) {
  SceneObject &parent = *Object().Parent(), &avatar = playerAvatar->Object();
  if (!playerPanelTutorialBubble) playerPanelTutorialBubble = playerPanelTutorialBubbleTemplate.Instantiate(parent);
  const Rect face = avatar.Rect().Local();
  const Vec2 edge = parent.ToLocal(avatar.ToWorld({face.Right(), (face.y + face.Top()) / 2}));
  playerPanelTutorialBubble->Object().SetLocalPosition({0, edge.y});
  // Measured from the parent's left edge, where the bubble's row begins: with that edge at -500,
  // the face's right edge at -300 and a bubbleOffset of 20, the indent is 220.
  const int leftOffset = static_cast<int>(edge.x - parent.Rect().Local().x + static_cast<float>(bubbleOffset));
  playerPanelTutorialBubble->Show({.LeftOffset = leftOffset, .Text = text, .Image = std::move(image), .Color = color});
}

void PlayerPanelTutorial::HideBubble() {
  if (playerPanelTutorialBubble) playerPanelTutorialBubble->Hide();
}

}  // namespace ludo
