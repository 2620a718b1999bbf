#include "match_ui/hints/board_bubble_hint_popup.h"

#include "platform/animation/tween.h"

namespace ludo {

BoardBubbleHintPopUp::BubbleHintPopupParameters BoardBubbleHintPopUp::ConstructParameters(Vec2 worldPosition, ludo::EHintType eHintType) {
  BubbleHintPopupParameters parameters(worldPosition, true);
  parameters.EHintType = eHintType;
  return parameters;
}

void BoardBubbleHintPopUp::SetParameters(const APopupParameters& parameters) {
  eHintType = parameters.As<BubbleHintPopupParameters>().EHintType;
  APopup::SetParameters(parameters);
}

void BoardBubbleHintPopUp::SetIconState(bool active) {
  if (icon) icon->SetActive(active);
}

void BoardBubbleHintPopUp::Show(Callback<void()> /*onHide*/) {
  APopup::Show(nullptr);
  SetIconState(false);
  icon = hintIcons.Get(eHintType);
  SetIconState(true);
  hintPanel->SetLocalScale(0);
  Tween(*this).Append(tween::Scale(*hintPanel, 1, showScale, Ease::OutBack));
}

void BoardBubbleHintPopUp::Hide() {
  APopup::Hide();
  Tween::KillAll(*this);
}

}  // namespace ludo
