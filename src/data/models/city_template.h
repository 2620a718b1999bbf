#pragma once

#include "platform/record/json_value.h"

namespace ludo {

// Cities are alike but for a few values. Makes all sections of a city's configuration from the template and these values.
//
// In the texts of the template, "$fee" stands for the city's value of that name, or else for the template's `shared` one. A text that is
// nothing else becomes that value, whatever it is, and "$fee*2.7" the product, rounded as bankers do. Throws DataError for unknown names.
JsonTree MakeCity(const JsonTree& cityTemplate, const JsonTree& city);

}  // namespace ludo
