/*
 * Searches trees of scene objects by name and copies a sprite's part of a texture. One search goes
 * level by level and stops at the first match, the other goes branch by branch and collects all.
 */
#include "core/util/util_extensions.h"

#include <cstring>

#include "platform/object/scene_object.h"

namespace ludo {

SceneObject* FindDeepChild(SceneObject& parent, std::string_view childName) {
  std::vector<SceneObject*> queue{&parent};
  // Uses an index because the insertion below may move the queue's memory. Children join at the
  // end, so nearer levels are looked at first, beginning with `parent` itself.
  for (size_t i = 0; i < queue.size(); i++) {
    SceneObject* object = queue[i];
    if (object->Name() == childName) return object;
    queue.insert(queue.end(), object->Children().begin(), object->Children().end());
  }
  return nullptr;
}

std::vector<SceneObject*> GetAllChildrenRecursive(const SceneObject& container, std::string_view name) {
  std::vector<SceneObject*> found;
  for (SceneObject* child : container.Children()) {
    if (child->Name().find(name) != std::string::npos) found.push_back(child);
    std::ranges::copy(GetAllChildrenRecursive(*child, name), std::back_inserter(found));
  }
  return found;
}

std::shared_ptr<Texture> ToTexture2D(const Sprite& sourceSprite) {
  const Rect& area = sourceSprite.pixels;
  auto copy = std::make_shared<Texture>(static_cast<int>(area.width), static_cast<int>(area.height));
  // A pixel takes 4 bytes. The source advances by its texture's full width, the copy by its own,
  // so rows must be copied one at a time.
  const size_t rowBytes = static_cast<size_t>(copy->Width()) * 4, sourceRowBytes = static_cast<size_t>(sourceSprite.texture->Width()) * 4;
  const uint8_t* from = sourceSprite.texture->Pixels() + static_cast<size_t>(area.y) * sourceRowBytes + static_cast<size_t>(area.x) * 4;
  uint8_t* to = copy->Edit();
  for (int y = 0; y < copy->Height(); y++, from += sourceRowBytes, to += rowBytes) std::memcpy(to, from, rowBytes);
  return copy;
}

}  // namespace ludo
