#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/ordered_map.h"

namespace ludo {

// A list or map of a record that can be absent. Stored and sent texts tell an absent one from an empty one. Code that reads an absent one
// finds no items, so it needs no check. Writing to an absent one makes it present.
template <class Container>
class Maybe {
 public:
  using value_type = typename Container::value_type;

  Maybe() = default;
  Maybe(std::nullopt_t) {}
  Maybe(Container items) : items(std::move(items)) {}
  Maybe(std::initializer_list<value_type> items) : items(items) {}
  // A list or map that is present, but has no items.
  static Maybe Empty() { return Container(); }

  bool IsAbsent() const { return !items; }
  void Reset() { items.reset(); }

  // The container itself: `Get` is for reading it, `Edit` for changing it.
  const Container& Get() const {
    static const Container none;
    return items ? *items : none;
  }
  const Container* operator->() const { return &Get(); }
  Container& Edit() { return items ? *items : items.emplace(); }

  size_t size() const { return items ? items->size() : 0; }
  bool empty() const { return size() == 0; }
  auto begin() const { return Get().begin(); }
  auto end() const { return Get().end(); }
  auto begin() { return items ? items->begin() : typename Container::iterator(); }
  auto end() { return items ? items->end() : typename Container::iterator(); }
  template <class Key>
  decltype(auto) operator[](const Key& key) {
    return Edit()[key];
  }
  decltype(auto) operator[](size_t index) const { return Get()[index]; }
  void push_back(value_type item) { Edit().push_back(std::move(item)); }

  friend bool operator==(const Maybe&, const Maybe&) = default;

 private:
  std::optional<Container> items;
};

using MaybeText = std::optional<std::string>;
template <class T>
using MaybeList = Maybe<std::vector<T>>;
template <class K, class V>
using MaybeMap = Maybe<OrderedMap<K, V>>;

}  // namespace ludo
