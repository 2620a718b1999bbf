#pragma once

#include <string>
#include <type_traits>
#include <vector>

#include "platform/base/scalar.h"

namespace ludo {

// One parameter of an analytics event. Values of every kind travel as text: flags as "True" and "False", fractions without a needless ".0".
struct AnalyticsParameterData {
  std::string parameterName, parameterValue;

  template <class T>
  AnalyticsParameterData(std::string_view name, const T& value) : parameterName(name) {
    if constexpr (std::is_same_v<T, bool>)
      parameterValue = value ? "True" : "False";
    else if constexpr (std::is_integral_v<T>)
      parameterValue = std::to_string(value);
    else if constexpr (std::is_floating_point_v<T>)
      parameterValue = NumberText(value);
    else if constexpr (requires { value.value_or(""); })
      parameterValue = value.value_or("");
    else
      parameterValue = value;
  }
  friend bool operator==(const AnalyticsParameterData&, const AnalyticsParameterData&) = default;
};

using AnalyticsParameters = std::vector<AnalyticsParameterData>;

}  // namespace ludo
