#pragma once

#include "accounts/social_data.h"

namespace ludo {

// What follows a bind that needs no restart, whichever screen began it: the player takes the account's name and picture, open settings tell
// the outcome, and a first log-in with Facebook pays its rewards. Without the settings, the outcome is told here.
void FinishSocialLogin(ELoginResult result, ESocialType type);

}  // namespace ludo
