/*
 * Stores the lines, builds them at the first opening, and scales the panel between 0 and 1 to open
 * and close it. `SetParameters` must run before the first `Show`, which turns the stored lines
 * into items.
 */
#include "match_ui/hints/in_game_hint_popup.h"

#include "platform/animation/tween.h"
#include "platform/ui/layout.h"

namespace ludo {

InGameHintPopUp::InGameHintPopUpParameters InGameHintPopUp::ConstructParameters(Vec2 position, bool isWorldPosition,
                                                                                OrderedMap<std::string, std::string> hints) {
  InGameHintPopUpParameters parameters(position, isWorldPosition);
  parameters.Hints = std::move(hints);
  return parameters;
}

void InGameHintPopUp::SetParameters(const APopupParameters& parameters) {
  hints = parameters.As<InGameHintPopUpParameters>().Hints;
  hideOnOutsideTap = true;
  APopup::SetParameters(parameters);
}

void InGameHintPopUp::Show(Callback<void()> onHideCallback) {
  APopup::Show(std::move(onHideCallback));
  InitHints();
  Tween(*this).Append(tween::Scale(*hintPanel, 1, 1, Ease::OutBack));
}

void InGameHintPopUp::InitHints() {
  // `std::exchange` returns the old value, so the items are made once and a later opening does not
  // add them again.
  if (std::exchange(hintInited, true)) return;
  for (const auto& [text, icon] : hints) {
    GoalItem& item = goalItemTemplate.Instantiate(*hintContinerParent);
    goalItems.push_back(item);
    // The new item is already counted here. With three hints the sizes are 1, 2 and 3, so the
    // third line gets no divider.
    item.Init(icon, text, true, goalItems.size() != hints.size());
  }
  Layout::RebuildNow(*hintContinerParent);
}

void InGameHintPopUp::Hide() {
  APopup::Hide();
  Tween(*this).Append(tween::Scale(*hintPanel, 0, 1, Ease::InBack));
}

}  // namespace ludo
