#include "match/board/tile_tap_detection.h"

#include <limits>

#include "match/board/board_surroundings.h"
#include "match/board/token_holder.h"
#include "platform/device/input.h"
#include "platform/device/screen_keyboard.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"

namespace ludo {
namespace {

// The place whose token the finger touches, or else the nearest place for which `isInReach` is true.
TokenHolder* NearestPlace(Vec2 point, bool (TokenHolder::*isInReach)(Vec2) const) {
  TokenHolder* nearest = nullptr;
  TokenHolder::Nearness best{std::numeric_limits<float>::max(), 0};
  for (TokenHolder* holder : Scenes::Root().GetAllInChildren<TokenHolder>(false)) {
    const TokenHolder::Nearness one = holder->NearnessOf(point);
    if (!one.IsBefore(best) || (one.distance > 0 && !(holder->*isInReach)(point))) continue;
    best = one;
    nearest = holder;
  }
  return nearest;
}

}  // namespace

TokenHolder* TileTapDetection::OfferedFigureAt(Vec2 worldPoint) {
  TokenHolder* nearest = NearestPlace(worldPoint, &TokenHolder::TakesTapAt);
  return nearest && nearest->TakesTapAt(worldPoint) && nearest->NearnessOf(worldPoint).distance == 0 ? nearest : nullptr;
}

void TileTapDetection::OnUpdate() {
  if (!Input::WasPointerPressed() || ScreenKeyboard::IsVisible()) return;
  if (auto& allows = BoardSurroundings::Current().allowsTouches; allows && !allows()) return;

  const Vec2 point = Camera::ScreenToWorld(Input::PointerPosition());
  // A tap on a token that isn't offered must not move the token beside it.
  if (TokenHolder* offered = NearestPlace(point, &TokenHolder::TakesTapAt); offered && offered->TakesTapAt(point))
    offered->OnTileTapped();
  else if (TokenHolder* early = NearestPlace(point, &TokenHolder::IsInReach))
    early->OnTappedEarly();
}

}  // namespace ludo
