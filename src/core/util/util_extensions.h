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

// Both bounds are included. Either may be the larger one.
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

// The object of this name that is nearest to `parent`, which counts itself; none when there is none.
SceneObject* FindDeepChild(SceneObject& parent, std::string_view childName);
// All objects below `container` whose names contain `name`, each before those below it.
std::vector<SceneObject*> GetAllChildrenRecursive(const SceneObject& container, std::string_view name);

// A texture of its own with a sprite's pixels.
std::shared_ptr<Texture> ToTexture2D(const Sprite& sourceSprite);

}  // namespace ludo
