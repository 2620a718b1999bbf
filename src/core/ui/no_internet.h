#pragma once

#include "platform/base/callback.h"

namespace ludo {

// Tells the player that what they tapped needs a connection. `onOk` runs when the player taps "Ok".
void ShowNoInternet(Callback<void()> onOk = nullptr);

}  // namespace ludo
