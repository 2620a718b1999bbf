/*
 * Turns names into files below the root folder. Each name first passes `Inside`, which refuses
 * paths that are absolute or climb upwards; `Find` then looks for the file, and `ReadText` and
 * `ReadBytes` read what it finds. `List` returns names that `Find` accepts again. Missing files
 * and folders give empty results.
 */
#include "platform/storage/resources.h"

#include <algorithm>

#include "platform/storage/files.h"

namespace ludo {

namespace fs = std::filesystem;

namespace {

// `path` as a relative path, to append to a folder; none when it would lead out of that folder.
std::optional<fs::path> Inside(std::string_view path) {
  // The system would end the path at a null character and open another file than the one named.
  if (path.find('\0') != std::string_view::npos) return {};
  fs::path relative(path);
  if (relative.is_absolute() || relative.has_root_path()) return {};
  // Refuses `..` anywhere, even in `a/../b`, which would stay inside.
  for (const fs::path& part : relative)
    if (part == "..") return {};
  return relative.lexically_normal();
}

}  // namespace

std::optional<fs::path> Resources::Find(std::string_view path) const {
  std::optional<fs::path> relative = Inside(path);
  // An empty path or one such as `texts/` names no file.
  if (!relative || !relative->has_filename()) return {};
  const fs::path exact = root / *relative;
  std::error_code error;
  // A file with exactly this name wins over those that only match without extension.
  if (fs::is_regular_file(exact, error)) return exact;

  std::optional<fs::path> found;
  for (const fs::directory_entry& entry : fs::directory_iterator(exact.parent_path(), error)) {
    // Only the last extension is ignored: `door` finds `door.ogg`, but not `door.old.ogg`.
    const bool matches = entry.path().stem() == exact.filename() && entry.is_regular_file(error);
    // Folders are listed in no fixed order, so the smallest path is taken: `door.ogg` before
    // `door.wav`.
    if (matches && (!found || entry.path() < *found)) found = entry.path();
  }
  return found;
}

std::optional<std::string> Resources::ReadText(std::string_view path) const {
  std::optional<fs::path> file = Find(path);
  return file ? ReadFile(*file) : std::nullopt;
}

std::optional<std::vector<uint8_t>> Resources::ReadBytes(std::string_view path) const {
  std::optional<std::string> text = ReadText(path);
  if (!text) return {};
  const auto* bytes = reinterpret_cast<const uint8_t*>(text->data());
  return std::vector<uint8_t>(bytes, bytes + text->size());
}

std::vector<std::string> Resources::List(std::string_view folder) const {
  std::vector<std::string> names;
  std::optional<fs::path> relative = Inside(folder);
  if (!relative) return names;
  std::error_code error;
  for (const fs::directory_entry& entry : fs::directory_iterator(root / *relative, error))
    if (entry.is_regular_file(error)) names.push_back((*relative / entry.path().stem()).lexically_normal().generic_string());
  std::sort(names.begin(), names.end());
  // Files that differ only in extension give one name. `unique` drops only neighbours, hence the
  // sorting before.
  names.erase(std::unique(names.begin(), names.end()), names.end());
  return names;
}

}  // namespace ludo
