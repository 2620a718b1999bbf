/*
 * Hands the hint's type and tap action from the parameters to the bubble, and scales the panel
 * between 0 and 1 to open and close it. `SetParameters` must run before `Show`, because `Show`
 * looks up the picture by the stored type.
 */
#include "match_ui/hints/board_bubble_hint_popup.h"

#include "platform/animation/tween.h"

namespace ludo {

BoardBubbleHintPopUp::BubbleHintPopupParameters BoardBubbleHintPopUp::ConstructParameters(Vec2 worldPosition, EHintType eHintType,
                                                                                          Callback<void()> onTap) {
  BubbleHintPopupParameters parameters(worldPosition, true);
  parameters.OnTap = std::move(onTap);
  parameters.EHintType = eHintType;
  return parameters;
}

void BoardBubbleHintPopUp::SetParameters(const APopupParameters& parameters) {
  const auto& given = parameters.As<BubbleHintPopupParameters>();
  eHintType = given.EHintType;
  // Without this, a bubble that is used again would also call the tap action of its earlier hint.
  button->onClick.Clear();
  button->onClick.Add(given.OnTap);
  APopup::SetParameters(parameters);
}

void BoardBubbleHintPopUp::Show(Callback<void()>) {
  APopup::Show(nullptr);
  // The old picture must go before `icon` changes. At the first opening `icon` is still null, and
  // `SetIconState` then does nothing.
  SetIconState(false);
  icon = hintIcons.Get(eHintType);
  SetIconState(true);
  Tween(*this).Append(tween::Scale(*hintPanel, 1, showScale, Ease::OutBack));
}

void BoardBubbleHintPopUp::Hide() {
  APopup::Hide();
  Tween(*this).Append(tween::Scale(*hintPanel, 0, hideScale, Ease::InBack));
}

void BoardBubbleHintPopUp::SetIconState(bool active) {
  if (icon) icon->SetActive(active);
}

}  // namespace ludo
