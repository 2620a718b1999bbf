#pragma once

#include <exception>
#include <optional>

#include "core/util/user_main_properties.h"
#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

// What else a report says: name -> value.
using ErrorProperties = OrderedMap<std::string, Scalar>;

// One of the outside services that collect errors, as the game's error reporting sees it.
class IErrorNotifier {
 public:
  virtual ~IErrorNotifier() = default;
  virtual void Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties,
                      const ErrorProperties& userProps, const ErrorProperties& customProperties) = 0;
  virtual void Init() = 0;
};

}  // namespace ludo
