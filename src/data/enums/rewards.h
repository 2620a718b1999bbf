#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// What can be won. The numbers are stored and sent: never change them.

enum class RewardType { Coin, Gem, Exp, Collection, None, EventCurrency };
LUDO_ENUM_NAMES(RewardType, Coin, Gem, Exp, Collection, None, EventCurrency)

}  // namespace ludo
