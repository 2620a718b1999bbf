/*
 * Demangles a type's name, cuts it down to the bare class name, and keeps it in a table that
 * threads share under one lock.
 */
#include "platform/base/class_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>

namespace ludo {

const std::string& ClassName(const std::type_info& type) {
  static std::mutex mutex;
  static std::unordered_map<std::type_index, std::string> names;
  std::scoped_lock lock(mutex);
  auto [entry, isNew] = names.try_emplace(type);
  if (isNew) {
    std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    std::string name = full ? full.get() : type.name();
    // Template arguments go first, because they can contain "::" themselves:
    // "ludo::Box<std::string>" becomes "ludo::Box", then "Box".
    name = name.substr(0, name.find('<'));
    size_t colon = name.rfind("::");
    entry->second = colon == std::string::npos ? name : name.substr(colon + 2);
  }
  return entry->second;
}

}  // namespace ludo
