/*
 * Each constructor links its object in at the front, so ResetAll starts with the newest.
 */
#include "platform/base/app_static.h"

namespace ludo::internal {

AppStaticBase* AppStaticBase::first = nullptr;

AppStaticBase::AppStaticBase() : next(first) { first = this; }

void AppStaticBase::ResetAll() {
  for (AppStaticBase* one = first; one; one = one->next) one->Reset();
}

}  // namespace ludo::internal
