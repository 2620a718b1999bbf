#pragma once

#include <string>
#include <string_view>

#include "platform/ui/image.h"
#include "platform/ui/label.h"

// Pieces of the look that the first city's appearance and the unlocking of the others share.
namespace ludo::ornaments {

// One of the effects of assets/effects/cities, switched off until its moment.
SceneObject& Effect(SceneObject& parent, std::string_view effect, Vec2 at = {});
// Confetti, and rockets that burst around a city, in one round or without end. They are switched off at first.
enum class Rounds { One, Endless };
SceneObject& Fireworks(SceneObject& parent, Rounds rounds);
// A golden medal, named "Medal", with a city in it. Returns the city's picture.
Image& Medal(SceneObject& parent, float size);

struct Ribbon {
  SceneObject& object;
  Image &tails, &cloth, &shine;  // the first two are to be tinted in the city's passive and active colour
  Label& name;
};
// The ribbon, named "Ribbon", on which a city's name stands wherever it is shown.
Ribbon NameRibbon(SceneObject& parent);

}  // namespace ludo::ornaments
