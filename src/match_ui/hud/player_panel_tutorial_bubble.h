#pragma once

#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"

namespace ludo {

// What the tutorial's opponent says: a row as wide as the screen, indented so that its bubble begins beside the opponent's picture.
class PlayerPanelTutorialBubble : public Component {
 public:
  struct PlayerPanelTutorialBubbleParameters {
    int LeftOffset = 0;
    std::string Text;
    SpritePtr Image;  // null: no icon
    ludo::Color Color;
  };

  static PlayerPanelTutorialBubble& Build(SceneObject& parent);

  void Show(const PlayerPanelTutorialBubbleParameters& parameters);
  void Hide() { Object().SetActive(false); }

 private:
  Ref<HorizontalLayoutGroup> horizontalLayoutGroup;
  Ref<Label> message;
  Ref<Image> icon;
};

}  // namespace ludo
