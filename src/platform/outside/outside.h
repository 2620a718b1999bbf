#pragma once

#include <memory>

#include "platform/base/app_static.h"

namespace ludo {

// The implementation of an outside service that this app life uses. It is the service's local stand-in, which writes to the log and whose
// answers tests can script, until `Use` puts another one in its place. Each service is a small interface that names its stand-in: `static
// std::shared_ptr<Push> StandIn();`. No implementation answers inside the call that asks it.
template <class Service>
class Outside {
 public:
  static Service& Get() {
    if (!*current) *current = Service::StandIn();
    return **current;
  }
  // Takes effect with the next `Get`. So call it at the start of an app life.
  static void Use(std::shared_ptr<Service> service) { *current = std::move(service); }
  // The same, unless an implementation has been chosen already, for example by a test.
  static void UseByDefault(std::shared_ptr<Service> service) {
    if (!*current) Use(std::move(service));
  }

 private:
  static AppStatic<std::shared_ptr<Service>> current;
};

template <class Service>
AppStatic<std::shared_ptr<Service>> Outside<Service>::current;

}  // namespace ludo
