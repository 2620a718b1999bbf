/*
 * Passes the animated value "alpha" of its own object on to every listed graphic, replacing the
 * opacity and leaving red, green and blue alone.
 */
#include "lobby/cities/alpha_controller.h"

#include "platform/animation/animation_events.h"
#include "platform/object/scene_object.h"

namespace ludo {

void AlphaController::OnCreate() {
  Object().GetOrAdd<AnimationEvents>().OnValue("alpha", {this, [this](float alpha) {
                                                           for (const auto& graphic : graphics) graphic->color.a = alpha;
                                                         }});
}

}  // namespace ludo
