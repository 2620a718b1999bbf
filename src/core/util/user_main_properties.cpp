/*
 * Gives the player's properties as a new object made without arguments.
 */
#include "core/util/user_main_properties.h"

namespace ludo {

UserMainProperties UserMainProperties::OfPlayer() { return {}; }

}  // namespace ludo
