#pragma once

#include <algorithm>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <utility>
#include <vector>

namespace ludo {

// The members of a JSON object in the order of the text. When an object grows, this class moves its members in memory.
// `nlohmann::ordered_json` would copy each one, with everything below it.
template <class Key, class Value, class Less, class Allocator>
struct JsonMembers : std::vector<std::pair<Key, Value>> {
  using Members = std::vector<std::pair<Key, Value>>;
  using key_type = Key;
  using mapped_type = Value;
  using key_compare = std::equal_to<>;
  using Members::Members;

  template <class K>
  auto find(const K& key) {
    return std::find_if(this->begin(), this->end(), [&](const auto& member) { return member.first == key; });
  }
  template <class K>
  auto find(const K& key) const {
    return std::find_if(this->begin(), this->end(), [&](const auto& member) { return member.first == key; });
  }
  // Adds a member. Does nothing when it exists already.
  template <class K>
  std::pair<typename Members::iterator, bool> emplace(K&& key, Value value) {
    if (auto found = find(key); found != this->end()) return {found, false};
    this->emplace_back(std::forward<K>(key), std::move(value));
    return {std::prev(this->end()), true};
  }
  template <class K>
  Value& operator[](K&& key) {
    return emplace(std::forward<K>(key), {}).first->second;
  }
  using Members::erase;
  size_t erase(const Key& key) {
    return std::erase_if(*this, [&](const auto& member) { return member.first == key; });
  }
};

// A JSON value that is read or changed member by member. Code that uses it needs <nlohmann/json.hpp>.
using JsonTree = nlohmann::basic_json<JsonMembers>;

}  // namespace ludo
