#pragma once

#include "accounts/social_data.h"

namespace ludo {

// Completes a log-in that needs no restart, from whichever screen it began: the player takes over the account's name and picture, and a
// first log-in with Facebook brings its rewards. The settings tell the player the outcome if they are open, otherwise this function does.
void FinishSocialLogin(ELoginResult result, ESocialType type);

}  // namespace ludo
