/*
 * Mirrors a row or a grid for languages that are written from right to left. Creation binds one of
 * the two and subscribes to language changes; enabling applies the direction until it has been
 * applied once.
 */
#include "core/localisation/localize_horizontal_layout.h"

#include "core/localisation/localize.h"
#include "core/localisation/localize_alignment.h"

namespace ludo {

void LocalizeHorizontalLayout::OnCreate() {
  if (isHorizontal) {
    row = Object().GetOrAdd<HorizontalLayoutGroup>();
  } else {
    grid = Object().GetOrAdd<GridLayoutGroup>();
    defaultAlignment = grid->ChildAlignment();
  }
  Localize::OnLanguageChanged->Add({this, &LocalizeHorizontalLayout::ApplyDirection});
}

void LocalizeHorizontalLayout::OnEnable() {
  if (!isInitialized) ApplyDirection();
}

void LocalizeHorizontalLayout::ApplyDirection() {
  if (!autoAlign) return;
  isInitialized = true;
  const bool isRightToLeft = Localize::GetSupportedAlignment() == LanguageAlignment::RTL;
  if (row) row->SetReversed(isRightToLeft);
  // Flips the alignment remembered at creation, not the current one, so a repeated call doesn't
  // turn the grid back.
  if (grid) grid->SetChildAlignment(isRightToLeft ? GetFlipAnchor(defaultAlignment) : defaultAlignment);
}

}  // namespace ludo
