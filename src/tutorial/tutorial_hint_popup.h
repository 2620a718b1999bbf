#pragma once

#include "core/ui/popup.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// The speech bubble in which the tutorial explains a thing on the board or on the screen. The bubble stands above the thing and points at
// it.
class TutorialHintPopUp : public ADynamicPopup {
 public:
  struct TutorialHintPopupParameters : APopupParameters {
    using APopupParameters::APopupParameters;
    float Width = 0;                       // 0 or less: the usual width
    float PointPositionNormalized = 0.5F;  // where the arrow stands along the bubble, from its left end (0) to its right (1)
    std::string Text;
    SpritePtr Icon;  // none: no icon
    ludo::Color Color;
    Callback<void()> ButtonClick;  // none: no button
    std::string ButtonText;
    bool ShowBubbleArrow = true;
  };
  static TutorialHintPopupParameters ConstructParameters(Vec2 position, bool isWorldPosition, float width, float pointPositionNormalized,
                                                         std::string text, SpritePtr icon, Color color, bool showBubbleArrow,
                                                         Callback<void()> buttonClick, std::string buttonText);
  static TutorialHintPopUp& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const APopupParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  void Hide() override;

 private:
  void OnButtonClick() { given.ButtonClick(); }

  float defaultPopupWidth = 640;
  Ref<Label> messageText;
  Ref<Image> icon;
  Ref<SceneObject> arrowTransform;
  Ref<Button> button;
  Ref<Label> buttonTextComponent;

  TutorialHintPopupParameters given;
};

}  // namespace ludo
