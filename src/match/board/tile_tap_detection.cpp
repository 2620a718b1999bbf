#include "match/board/tile_tap_detection.h"

#include <limits>

#include "match/board/board_surroundings.h"
#include "match/board/token_holder.h"
#include "platform/device/input.h"
#include "platform/device/screen_keyboard.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"

namespace ludo {

void TileTapDetection::OnUpdate() {
  if (!Input::WasPointerPressed() || ScreenKeyboard::IsVisible()) return;
  if (auto& allows = BoardSurroundings::Current().allowsTouches; allows && !allows()) return;

  const Vec2 point = Camera::ScreenToWorld(Input::PointerPosition());
  TokenHolder* nearest = nullptr;
  float shortest = std::numeric_limits<float>::max();
  for (TokenHolder* holder : Scenes::Root().GetAllInChildren<TokenHolder>(false)) {
    if (!holder->TakesTapAt(point)) continue;
    if (float distance = Distance(holder->Object().Position(), point); distance < shortest) {
      shortest = distance;
      nearest = holder;
    }
  }
  if (nearest) nearest->OnTileTapped();
}

}  // namespace ludo
