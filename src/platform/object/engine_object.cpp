/*
 * Cuts an object's link to its handles: the shared life record is cleared first, because handles
 * may outlive the object.
 */
#include "platform/object/engine_object.h"

#include "platform/base/class_name.h"
#include "platform/base/errors.h"

namespace ludo {

EngineObject::~EngineObject() {
  life->object = nullptr;
  life->Release();
}

void internal::ThrowNone(const std::type_info& type) {
  throw NoneError("the object behind a " + std::string(ClassName(type)) + " does not exist (any more)");
}

}  // namespace ludo
