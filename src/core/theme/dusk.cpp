#include "core/theme/dusk.h"

#include <algorithm>

#include "platform/base/app_static.h"
#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"

namespace ludo {
namespace {

struct Dusks {
  std::vector<Ref<Dusk>> all;
  double drawnAt = 0;
  float left = 0;  // the darkness that an ended scene has left
  uint64_t leftInFrame = 0;
};
AppStatic<Dusks> dusks;

}  // namespace

void Dusk::OnCreate() { dusks->all.emplace_back(*this); }

void Dusk::OnDestroy() {
  dusks->left = std::max(dusks->left, shown);
  dusks->leftInFrame = Time::FrameCount();
}

void Dusk::Draw(DrawContext& context) {
  if (dusks->drawnAt != Time::UnscaledNow()) AdvanceAll();
  if (shown <= 0) return;
  const Color tint = context.Tinted(color.WithAlpha(color.a * shown));
  context.list.Picture(context.ToScreen(Object()), Object().Rect().Local(), *picture, {.color = tint});
}

void Dusk::AdvanceAll() {
  // A frame that loads a scene takes long. Without this limit the fade would be over at once.
  const auto seconds = std::min(0.05F, static_cast<float>(Time::UnscaledNow() - std::exchange(dusks->drawnAt, Time::UnscaledNow())));
  std::erase_if(dusks->all, [](const Ref<Dusk>& one) { return !one; });
  if (const float left = std::exchange(dusks->left, 0.0F); left > 0 && Time::FrameCount() - dusks->leftInFrame < 2) {
    // The frontmost dialog of the new scene takes over the darkness. If it is closed, the loop below passes the darkness on to an open one.
    Dusk& front = *dusks->all.back();
    front.shown = left;
    front.isNew = false;
  }
  const auto isLeaving = [](const Ref<Dusk>& one) { return one->shown > 0 && !one->container->IsActive(); };
  for (const Ref<Dusk>& one : dusks->all) {
    if (one->shown > 0 || one->strength <= 0 || !one->container->IsActive()) continue;
    if (const auto last = std::ranges::find_if(dusks->all, isLeaving); last != dusks->all.end()) std::swap(one->shown, (*last)->shown);
  }
  for (const Ref<Dusk>& one : dusks->all) one->Advance(seconds);
}

void Dusk::Advance(float seconds) {
  constexpr float change = 0.25F, end = 0.12F;  // seconds; a closed dialog's panel is gone at once, so its darkness fades faster
  const bool isOpen = container->IsActive();
  const float aim = isOpen ? strength : 0, step = std::exchange(isNew, false) ? 1 : seconds / (isOpen ? change : end);
  shown = std::clamp(aim, shown - step, shown + step);
}

}  // namespace ludo
