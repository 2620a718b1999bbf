/*
 * Fills the tutorial's hint bubble and leaves showing and hiding to ADynamicPopup. SetParameters
 * must run before Show, because it stores the parameters and sets the width from which Show works
 * out the arrow's place. The button gets its listener once, in OnCreate, and that listener calls
 * the callback stored at the time of the tap.
 */
#include "tutorial/tutorial_hint_popup.h"

#include "platform/ui/rect_transform.h"

namespace ludo {

TutorialHintPopUp::TutorialHintPopupParameters TutorialHintPopUp::ConstructParameters(Vec2 position, bool isWorldPosition, float width,
                                                                                      float pointPositionNormalized, std::string text,
                                                                                      SpritePtr icon, Color color, bool showBubbleArrow,
                                                                                      Callback<void()> buttonClick,
                                                                                      std::string buttonText) {
  TutorialHintPopupParameters parameters(position, isWorldPosition);
  parameters.Width = width;
  parameters.PointPositionNormalized = pointPositionNormalized;
  parameters.Text = std::move(text);
  parameters.Icon = std::move(icon);
  parameters.Color = color;
  parameters.ShowBubbleArrow = showBubbleArrow;
  parameters.ButtonClick = std::move(buttonClick);
  parameters.ButtonText = std::move(buttonText);
  return parameters;
}

void TutorialHintPopUp::OnCreate() {
  ADynamicPopup::OnCreate();
  button->onClick.Add({this, &TutorialHintPopUp::OnButtonClick});
}

void TutorialHintPopUp::SetParameters(const APopupParameters& parameters) {
  given = parameters.As<TutorialHintPopupParameters>();
  RectTransform& container = popupContainer->Rect();
  // The fallback is the fixed default and not the present width, so an earlier bubble's width
  // doesn't carry over.
  container.SetSize({given.Width > 0 ? given.Width : defaultPopupWidth, container.Size().y});
  ADynamicPopup::SetParameters(parameters);
}

void TutorialHintPopUp::Show(Callback<void()> onHideCallback) {
  // This is the arrow's distance from the panel's middle: a panel 640 wide with position 0.75
  // gives 160, and position 0.5 gives 0.
  arrowOffset = scalablePanel->Rect().Size().x * (given.PointPositionNormalized - 0.5F);
  messageText->SetText(given.Text);
  icon->Object().SetActive(given.Icon != nullptr);
  icon->SetSprite(given.Icon);
  icon->color = given.Color;
  // Hiding the button also keeps OnButtonClick from calling an empty callback.
  button->Object().SetActive(static_cast<bool>(given.ButtonClick));
  buttonTextComponent->SetText(given.ButtonText);
  arrowTransform->SetActive(given.ShowBubbleArrow);
  ADynamicPopup::Show(std::move(onHideCallback));
}

void TutorialHintPopUp::Hide() {
  ADynamicPopup::Hide();
  // Cleared only after the base class has run its Hide, which can still find the callback; the
  // next Show passes a new one.
  onHide = nullptr;
}

}  // namespace ludo
