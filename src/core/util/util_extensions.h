#pragma once

#include <algorithm>
#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/sprite.h"

namespace ludo {

class SceneObject;

// Small operations on numbers, lists, trees of objects and pictures.

// Whether a value lies between two bounds, which are included. Either bound may be the larger one.
template <class T>
bool IsBetweenRange(T value, T bound1, T bound2) {
  return std::min(bound1, bound2) <= value && value <= std::max(bound1, bound2);
}

template <class T>
void AddIfNotExist(std::vector<T>& list, const T& item) {
  if (std::ranges::find(list, item) == list.end()) list.push_back(item);
}

// "[a, b, c]". `forEachItem` makes the text of an item, and is given its index too if it takes one.
template <class List, class Format>
std::string ListToString(const List& list, Format forEachItem) {
  std::string text;
  int index = 0;
  for (const auto& item : list) {
    if (index > 0) text += ", ";
    if constexpr (std::invocable<Format, decltype(item), int>)
      text += forEachItem(item, index);
    else
      text += forEachItem(item);
    index++;
  }
  return "[" + text + "]";
}

// The nearest object of this name in the tree that begins with `parent`; none if no object there has the name.
SceneObject* FindDeepChild(SceneObject& parent, std::string_view childName);
// All objects below `container` whose names contain `name`, each object before those below it.
std::vector<SceneObject*> GetAllChildrenRecursive(const SceneObject& container, std::string_view name);

// Copies a sprite's pixels into a new texture.
std::shared_ptr<Texture> ToTexture2D(const Sprite& sourceSprite);

}  // namespace ludo
