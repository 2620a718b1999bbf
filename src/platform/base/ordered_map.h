#pragma once

#include <algorithm>
#include <initializer_list>
#include <utility>
#include <vector>

#include "platform/base/errors.h"

namespace ludo {

// A map that keeps the order in which its keys were added, because the game asks some stored tables for their first entry. It searches from
// the front, which is fast enough for the game's tables of a few dozen entries. Keys that are pointers are compared by identity.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<K, V>;
  using iterator = typename std::vector<value_type>::iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (auto& [key, value] : entries) (*this)[key] = value;
  }

  auto begin() { return entries.begin(); }
  auto end() { return entries.end(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }
  size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() { entries.clear(); }

  // The value of `key`. A new key is added at the end, with a default value.
  template <class Key>
  V& operator[](const Key& key) {
    if (V* value = Find(key)) return *value;
    return entries.emplace_back(K(key), V()).second;
  }
  // The value of `key`, or null.
  template <class Key>
  V* Find(const Key& key) {
    auto found = std::find_if(entries.begin(), entries.end(), [&](const value_type& entry) { return entry.first == key; });
    return found == entries.end() ? nullptr : &found->second;
  }
  template <class Key>
  const V* Find(const Key& key) const {
    return const_cast<OrderedMap*>(this)->Find(key);
  }
  // The value of `key`, or `fallback` when there is none.
  template <class Key>
  V Get(const Key& key, V fallback = V()) const {
    const V* value = Find(key);
    return value ? *value : std::move(fallback);
  }
  template <class Key>
  bool Contains(const Key& key) const {
    return Find(key) != nullptr;
  }
  // The value of `key`, which must be there.
  template <class Key>
  V& At(const Key& key) {
    if (V* value = Find(key)) return *value;
    throw MissingKeyError("The map has no such key");
  }
  template <class Key>
  const V& At(const Key& key) const {
    return const_cast<OrderedMap*>(this)->At(key);
  }
  // Adds a new key at the end. Throws when the map has the key already.
  void Add(K key, V value) {
    if (Contains(key)) throw DuplicateKeyError("The map has this key already");
    entries.emplace_back(std::move(key), std::move(value));
  }
  // Removes `key` and its value. Returns false when the map has no such key.
  template <class Key>
  bool Erase(const Key& key) {
    return std::erase_if(entries, [&](const value_type& entry) { return entry.first == key; }) > 0;
  }

  friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

 private:
  std::vector<value_type> entries;
};

}  // namespace ludo
