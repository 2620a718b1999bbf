/*
 * Computes an item's position, stretch and tilt directly from the clock, so no state is carried
 * between frames.
 */
#include "match/items/item_floating.h"

#include <cmath>

#include "platform/loop/time.h"

namespace ludo {

void ItemFloating::BeginDraw(DrawContext&) {
  constexpr float iconScale = 0.6F, floatSeconds = 1.8F;
  // The clock wraps every hour to keep the float precise. An hour holds 2000 swings of 1.8 seconds
  // and 1000 of the tilt, which runs at half speed, so the wrap causes no jump.
  const float seconds = static_cast<float>(Time::ScaledMicros() % 3'600'000'000) / 1e6F;
  const float swing = (seconds / floatSeconds + phase) * 6.2831853F;
  Object().SetLocalPosition({0, 0.05F + 0.03F * std::sin(swing)});
  Object().SetLocalScale(Vec2{1 + 0.02F * std::cos(swing), 1 - 0.02F * std::cos(swing)} * iconScale);
  Object().SetLocalRotation(4 * std::sin(swing * 0.5F));
}

}  // namespace ludo
