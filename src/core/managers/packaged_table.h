#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string_view>

namespace ludo {

using PackagedJson = nlohmann::json;

// Hands a packaged JSON file to `read`. A file that is missing or unlike what `read` expects costs a log line.
void ReadPackagedTable(std::string_view path, const std::function<void(const PackagedJson&)>& read);

}  // namespace ludo
