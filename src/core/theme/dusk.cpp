#include "core/theme/dusk.h"

#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"

namespace ludo {

void Dusk::Draw(DrawContext& context) {
  constexpr float seconds = 0.22F;
  const double now = Time::UnscaledNow();
  const float step = static_cast<float>(std::min(now - drawnAt, 1.0)) / seconds, aim = container->IsActive() ? strength : 0;
  drawnAt = now;
  shown = std::clamp(aim, shown - step, shown + step);
  if (shown <= 0) return;
  // The dark of one dialog leaves as much light as that of the next takes: together they stay even.
  const float opacity = shown * (1.5F - 0.5F * shown);
  context.list.Picture(context.ToScreen(Object()), Object().Rect().Local(), *picture,
                       {.color = context.Tinted(colors::White.WithAlpha(opacity))});
}

}  // namespace ludo
