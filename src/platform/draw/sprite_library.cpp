/*
 * Looks up sprites by id, reading a group's JSON table at the first request and keeping the
 * outcome, even an empty one. `Get` builds on `Find`, while `List` goes through the same groups.
 * Reading a table creates textures that have a size and a loader but no pixels yet; the page files
 * are read when a texture first needs its pixels. Those loaders hold a pointer to the library, so
 * it must stay at its address for as long as they can run.
 */
#include "platform/draw/sprite_library.h"

#include <cstring>
#include <nlohmann/json.hpp>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "platform/base/log.h"
#include "platform/storage/resources.h"

namespace ludo {

namespace {

using nlohmann::json;

Rect ReadRect(const json& value) { return {value.at(0), value.at(1), value.at(2), value.at(3)}; }
Vec2 ReadPoint(const json& value) { return {value.at(0), value.at(1)}; }

// The result has the size that the table promised even if the file is missing, unreadable or of
// another size, because `Texture::Load` throws on a different byte count.
std::vector<uint8_t> LoadPage(const std::optional<std::vector<uint8_t>>& bytes, const std::string& name, int width, int height) {
  const size_t size = static_cast<size_t>(width) * static_cast<size_t>(height) * 4;
  if (!bytes) Log::Error("The picture page " + name + " is missing");
  std::shared_ptr<Texture> page = bytes ? Texture::Decode(*bytes, name) : nullptr;
  if (page && page->Width() == width && page->Height() == height) return Texture::TakePixels(std::move(page));
  if (page) Log::Error("The picture page " + name + " does not belong to its table");
  // The placeholder's pattern all over, so that every picture of the page shows it.
  const Texture& missing = *Texture::Missing();
  std::vector<uint8_t> pixels(size);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++)
      std::memcpy(&pixels[(static_cast<size_t>(y) * width + x) * 4],
                  missing.Pixels() + (static_cast<size_t>(y % missing.Height()) * missing.Width() + x % missing.Width()) * 4, 4);
  return pixels;
}

}  // namespace

// Makes the C library return the memory of freed texture pages to the system. Otherwise it would keep that memory.
static void GiveBackBigBlocks() {
#ifdef __GLIBC__
  // Blocks from 256 KiB up, such as a page of 256 by 256 pixels, get a mapping of their own that
  // is returned as soon as they are freed. Setting the value also stops glibc from raising the
  // threshold by itself.
  mallopt(M_MMAP_THRESHOLD, 1 << 18);
#endif
}

SpriteLibrary& SpriteLibrary::Packaged() {
  static SpriteLibrary packaged = [] {
    GiveBackBigBlocks();
    return SpriteLibrary(Resources::Packaged());
  }();
  return packaged;
}

const SpriteLibrary::Group& SpriteLibrary::LoadGroup(std::string_view name) {
  if (auto known = groups.find(name); known != groups.end()) return known->second;
  // The entry is made before anything is read, so a missing or broken table leaves an empty group
  // and is not tried again.
  Group& group = groups[std::string(name)];
  const std::string file = "pictures/" + std::string(name) + ".json";
  std::optional<std::string> text = resources.ReadText(file);
  if (!text) return group;
  try {
    const json table = json::parse(*text);
    std::vector<TexturePtr> pages;
    for (const json& page : table.at("pages")) {
      const int width = page.at("width"), height = page.at("height");
      const std::string path = "pictures/" + page.at("file").get<std::string>();
      pages.push_back(std::make_shared<Texture>(
          width, height, [this, path, width, height] { return LoadPage(resources.ReadBytes(path), path, width, height); }));
    }
    // Filled apart from `group`, so that a table that fails halfway leaves no half-filled group
    // behind.
    Group read;
    for (const auto& [id, entry] : table.at("sprites").items()) {
      auto sprite = std::make_shared<Sprite>();
      sprite->name = id;
      // A page number outside the list throws here and is handled like any other broken table.
      sprite->texture = pages.at(entry.at("page"));
      sprite->pixels = ReadRect(entry.at("pixels"));
      sprite->size = ReadPoint(entry.at("size"));
      sprite->trim = ReadRect(entry.at("trim"));
      sprite->pivot = ReadPoint(entry.at("pivot"));
      const json& border = entry.at("border");
      sprite->border = {border.at(0), border.at(2), border.at(1), border.at(3)};
      read.emplace(id, std::move(sprite));
    }
    group = std::move(read);
  } catch (const std::exception& error) {
    Log::Error("The picture table " + file + " is broken: " + error.what());
  }
  return group;
}

SpritePtr SpriteLibrary::Find(std::string_view id) {
  // An id without a slash is taken whole as the name of the group.
  const Group& group = LoadGroup(id.substr(0, id.find('/')));
  auto found = group.find(id);
  return found != group.end() ? found->second : nullptr;
}

SpritePtr SpriteLibrary::Get(std::string_view id) {
  if (SpritePtr found = Find(id)) return found;
  if (auto known = missing.find(id); known != missing.end()) return known->second;
  Log::Error("There is no picture " + std::string(id));
  // Remembering the id keeps a widget that asks in every frame from filling the log.
  return missing[std::string(id)] = Sprite::Missing();
}

std::vector<std::string> SpriteLibrary::List(std::string_view folder) {
  std::vector<std::string> ids;
  while (folder.ends_with('/')) folder.remove_suffix(1);
  // The slash at the end keeps "tokens/red" from also matching "tokens/redwood/a".
  const std::string prefix = std::string(folder) + "/";
  for (const auto& [id, sprite] : LoadGroup(folder.substr(0, folder.find('/'))))
    if (id.starts_with(prefix)) ids.push_back(id);
  return ids;
}

}  // namespace ludo
