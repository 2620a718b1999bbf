/*
 * Runs the parsing and the callback in one try block, so an exception from either ends in the log
 * and doesn't reach the caller.
 */
#include "core/managers/packaged_table.h"

#include "platform/base/log.h"
#include "platform/storage/resources.h"

namespace ludo {

void ReadPackagedTable(std::string_view path, const std::function<void(const PackagedJson&)>& read) {
  try {
    read(PackagedJson::parse(Resources::Packaged().ReadText(path).value_or("")));
  } catch (const std::exception& error) {
    Log::Error("The table " + std::string(path) + " can't be read: " + error.what());
  }
}

}  // namespace ludo
