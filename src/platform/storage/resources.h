#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// The files that come with the program: texts, clips, tables, pictures, sounds. A file is named by its path below the root folder, with or
// without extension. No name can lead out of that folder. Any thread can read files once the root is set.
class Resources {
 public:
  explicit Resources(std::filesystem::path root) : root(std::move(root)) {}
  // The folder `assets` beside the program.
  static Resources& Packaged();

  // Reads from another folder from now on.
  void SetRoot(std::filesystem::path folder) { root = std::move(folder); }
  const std::filesystem::path& Root() const { return root; }

  // The whole content of a file; none when there is no such file.
  std::optional<std::string> ReadText(std::string_view path) const;
  std::optional<std::vector<uint8_t>> ReadBytes(std::string_view path) const;
  // The full path of a file; none when there is no such file.
  std::optional<std::filesystem::path> Find(std::string_view path) const;
  // The files directly in a folder, as paths below the root without extension, sorted.
  std::vector<std::string> List(std::string_view folder) const;

 private:
  std::filesystem::path root;
};

}  // namespace ludo
