#pragma once

#include <memory>

#include "platform/base/app_static.h"

namespace ludo {

// Which implementation of an outside service this app life talks to. That is the service's local stand-in, which writes to the log and
// whose answers can be scripted, until another is put in its place. Each service is a small interface that names its stand-in:
// `static std::shared_ptr<Push> StandIn();`. No implementation answers inside the call that asks it.
template <class Service>
class Outside {
 public:
  static Service& Get() {
    if (!*current) *current = Service::StandIn();
    return **current;
  }
  // Counts from the next call on, so it belongs at the start of a life.
  static void Use(std::shared_ptr<Service> service) { *current = std::move(service); }
  // The same, unless one has been chosen already, as by a test.
  static void UseByDefault(std::shared_ptr<Service> service) {
    if (!*current) Use(std::move(service));
  }

 private:
  static AppStatic<std::shared_ptr<Service>> current;
};

template <class Service>
AppStatic<std::shared_ptr<Service>> Outside<Service>::current;

}  // namespace ludo
