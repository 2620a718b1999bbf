/*
 * Remembers where and when the last press came down that the interface didn't take, and draws a
 * ring there that grows and fades. OnUpdate only records the press. Draw works out size and alpha
 * from the age of that record, so a new press simply restarts the ring at its new place.
 */
#include "core/theme/finger_mark.h"

#include "core/ui/system_sheet.h"
#include "platform/device/input.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "platform/ui/canvas.h"
#include "platform/ui/interface.h"

namespace ludo {

void FingerMark::AddToApp() {
  Scenes::Kept().AddChild("FingerMark").Add<FingerMark>([](FingerMark& mark) { mark.picture = PackagedSprite("fx/ring_tint"); });
}

void FingerMark::OnUpdate() {
  if (!Input::WasPointerPressed() || Interface::Pressed()) return;
  place = Input::PointerPosition();
  pressedAt = Time::UnscaledNow();
}

// `pressedAt` starts at minus the ring's duration, so no ring shows at time 0, before the first
// press.
bool FingerMark::IsShown() const { return Time::UnscaledNow() - pressedAt < seconds; }

void FingerMark::Draw(DrawContext& context) {
  if (!IsShown()) return;
  const auto passed = static_cast<float>((Time::UnscaledNow() - pressedAt) / seconds);
  constexpr float begin = 90, end = 190;  // diameters of the ring, in canvas units
  // The ring grows fast at first: at half time, 1 - 0.5 * 0.5 = 0.75 of the growth is done, which
  // makes 165 units.
  const float size = Lerp(begin, end, 1 - (1 - passed) * (1 - passed)) * Canvas::PixelsPerUnit();
  const DrawList::SortingScope sorting(context.list);
  context.list.SetSorting(SortingLayer::Highlight_UI, SystemSheet::SortingOrder + 1);
  context.list.Picture(Affine{}, {place.x - size / 2, place.y - size / 2, size, size}, *picture,
                       {.color = colors::White.WithAlpha(0.7F * (1 - passed)), .blend = Blend::Additive});
}

}  // namespace ludo
