#pragma once

#include <string>
#include <typeinfo>

namespace ludo {

// The short name of a class, without namespace and template arguments, as it stands in the source. Views, dialogs and popups are registered
// under this name, and log lines and object names show it.
const std::string& ClassName(const std::type_info& type);

template <class T>
const std::string& ClassName() {
  return ClassName(typeid(T));
}
// The name of the most derived class of `object`.
template <class T>
const std::string& ClassNameOf(const T& object) {
  return ClassName(typeid(object));
}

}  // namespace ludo
