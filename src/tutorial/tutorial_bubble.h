#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// The speech bubble in which the tutorial talks to the player in the lobby. The match has bubbles of its own that point at things.
class TutorialBubble : public Component {
 public:
  struct TutorialBubbleParameters {
    std::string Text;
    SpritePtr Image;  // none: no icon
    ludo::Color Color;
    Callback<void()> OnButtonClick;  // none: no button
    std::string ButtonText;
    SpritePtr ButtonImage;
  };

  // Builds a hidden bubble below the lobby's top bar.
  static TutorialBubble& Build(SceneObject& parent);

  // Hides the bubble while a dialog is open.
  void OnUpdate() override;
  void Show(const TutorialBubbleParameters& parameters);
  void Hide();

 private:
  Ref<SceneObject> container;
  Ref<Label> message;
  Ref<Image> icon;
  Ref<Button> tutorialButton;
  Ref<Label> tutorialButtonMessage;
  Ref<Image> tutorialButtonBackground;
  Ref<SceneObject> layoutGroup;
  bool isSpeaking = false;
};

}  // namespace ludo
