#pragma once

#include "platform/record/json_value.h"

namespace ludo {

// Cities differ only in a few values. Makes all sections of a city's configuration from the template and these values.
//
// In the texts of the template, "$fee" stands for the city's value of that name, or else for the template's `shared` one. A text that
// consists only of "$fee" becomes the value itself, of whatever type. "$fee*2.7" becomes the product; a half is rounded to the even number.
// Throws DataError for unknown names.
JsonTree MakeCity(const JsonTree& cityTemplate, const JsonTree& city);

}  // namespace ludo
