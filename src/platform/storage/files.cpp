#include "platform/storage/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <iterator>

#include "platform/storage/disk.h"

namespace ludo {
namespace fs = std::filesystem;
namespace {

// An open file, which is also closed when writing to it fails.
struct OpenFile {
  OpenFile(const fs::path& path, int flags) : path(path), number(::open(path.c_str(), flags | O_CLOEXEC, 0600)) { Check(number >= 0); }
  ~OpenFile() { ::close(number); }
  OpenFile(const OpenFile&) = delete;
  void Check(bool succeeded) const {
    if (!succeeded) throw fs::filesystem_error("can't write", path, std::error_code(errno, std::generic_category()));
  }
  fs::path path;
  int number;
};

void WriteAndSync(const fs::path& path, std::string_view content) {
  if (!Disk::Admits(path)) throw fs::filesystem_error("can't write", path, std::make_error_code(std::errc::no_space_on_device));
  OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC);
  while (!content.empty()) {
    ssize_t written = ::write(file.number, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    file.Check(written > 0);
    content.remove_prefix(static_cast<size_t>(written));
  }
  file.Check(::fsync(file.number) == 0);
}

}  // namespace

std::optional<std::string> ReadFile(const fs::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream || fs::is_directory(file)) return {};
  std::string content;
  char block[16384];
  do content.append(block, static_cast<size_t>(stream.read(block, sizeof block).gcount()));
  while (stream);
  return stream.bad() ? std::nullopt : std::optional(std::move(content));
}

void ReplaceFile(const fs::path& file, std::string_view content) {
  fs::path folder = file.has_parent_path() ? file.parent_path() : fs::path(".");
  fs::create_directories(folder);
  fs::path temporary = file;
  temporary += ".new";
  try {
    WriteAndSync(temporary, content);
    fs::rename(temporary, file);
  } catch (const fs::filesystem_error&) {
    ::unlink(temporary.c_str());  // otherwise the unfinished file would take up the last free bytes of a full disk
    throw;
  }
  // Syncs the folder, so that the renaming survives a power failure too. Some file systems can't do that, so a failure is ignored.
  ::fsync(OpenFile(folder, O_RDONLY | O_DIRECTORY).number);
}

}  // namespace ludo
