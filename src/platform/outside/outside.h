#pragma once

#include <memory>

#include "platform/base/app_static.h"

namespace ludo {

// Gives the implementation of an outside service that this app life uses. Until `Use` sets another one, that is the service's local
// stand-in, which writes to the log, and whose answers tests can script. Each service is a small interface that makes its stand-in itself:
// `static std::shared_ptr<Push> StandIn();`. No implementation answers inside the call that asks it.
template <class Service>
class Outside {
 public:
  static Service& Get() {
    if (!*current) *current = Service::StandIn();
    return **current;
  }
  // Sets the implementation that `Get` returns from now on. Call it at the start of an app life, before the game has used another one.
  static void Use(std::shared_ptr<Service> service) { *current = std::move(service); }
  // Sets the implementation, unless another one has been set already, for example by a test.
  static void UseByDefault(std::shared_ptr<Service> service) {
    if (!*current) Use(std::move(service));
  }

 private:
  static AppStatic<std::shared_ptr<Service>> current;
};

template <class Service>
AppStatic<std::shared_ptr<Service>> Outside<Service>::current;

}  // namespace ludo
