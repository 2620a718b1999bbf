#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string_view>

namespace ludo {

using PackagedJson = nlohmann::json;

// Hands a packaged JSON file to `read`. If the file is missing, or not what `read` expects, this only logs an error.
void ReadPackagedTable(std::string_view path, const std::function<void(const PackagedJson&)>& read);

}  // namespace ludo
