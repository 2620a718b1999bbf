/*
 * Loads flight curves from a packaged table when the manager becomes the instance, and finds them
 * by id. The list doesn't grow after loading, so a pointer from a lookup stays valid as long as
 * the manager lives.
 */
#include "core/managers/bezier_animations_manager.h"

#include <algorithm>

#include "core/managers/packaged_table.h"

namespace ludo {

static Vec2 ReadPoint(const PackagedJson& json) { return {json.at(0), json.at(1)}; }

void BezierAnimationsManager::OnInstanceCreated() {
  AManager::OnInstanceCreated();
  ReadPackagedTable("managers_data/bezier_animations_data", [&](const PackagedJson& json) {
    for (const PackagedJson& entry : json.at("bezierAnimations")) {
      std::vector<Vec2> speed;
      for (const PackagedJson& point : entry.at("animationSpeed")) speed.push_back(ReadPoint(point));
      bezierAnimations.push_back(
          {entry.at("id"),
           {ReadPoint(entry.at("startPoint")), ReadPoint(entry.at("startControlPoint")), ReadPoint(entry.at("endControlPoint")),
            ReadPoint(entry.at("endPoint")), AnimationCurve::Through(std::move(speed))}});
    }
  });
}

const BezierAnimation* BezierAnimationsManager::GetBezierAnimationById(std::string_view id) const {
  // Searches from the front, so of two entries with the same id the one that comes first in the
  // table wins.
  auto found = std::find_if(bezierAnimations.begin(), bezierAnimations.end(), [&](const BezierAnimation& entry) { return entry.id == id; });
  return found == bezierAnimations.end() ? nullptr : &*found;
}

}  // namespace ludo
