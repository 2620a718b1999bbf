/*
 * Loads the configuration that lies beside the program, and refuses it when the check finds
 * mistakes. At the end of a successful Read, Keep copies it into the data folder, and ReadForStart
 * falls back to that copy when Read throws.
 */
#include "server/installed_content.h"

#include "data/models/content_files.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"

namespace ludo {
namespace fs = std::filesystem;

// The path starts from the program's own file, so the working folder doesn't matter.
InstalledContent::InstalledContent(const fs::path& dataFolder)
    : installed(fs::read_symlink("/proc/self/exe").parent_path() / "assets"),
      lastSound(dataFolder / "content"),
      pictures(dataFolder / "pictures") {}

std::shared_ptr<const BackendContent> InstalledContent::Read() const {
  ContentFiles files(installed, pictures);
  files.CheckConfiguration();
  for (const std::string& mistake : files.Mistakes()) Log::Error("The configuration: " + mistake);
  if (!files.Mistakes().empty()) throw DataError("The configuration has mistakes");
  auto content = BackendContent::Read(installed);
  // Packs it now, so that the first player who asks for it doesn't have to wait.
  (void)content->Configuration(0, BackendContent::TextForm::Gzip);
  Keep();
  return content;
}

std::shared_ptr<const BackendContent> InstalledContent::ReadForStart() const {
  try {
    return Read();
  } catch (const std::exception& error) {
    if (!fs::exists(lastSound.Root())) throw;
    Log::Error(std::string(error.what()) + ", so the one before stays in use");
    return BackendContent::Read(lastSound);
  }
}

void InstalledContent::Keep() const {
  const fs::path next = lastSound.Root().string() + ".new";
  std::error_code error;
  // Clears what an interrupted copy may have left, since copying onto existing files is an error.
  fs::remove_all(next, error);
  fs::create_directories(next, error);
  for (const char* part : {"config", "texts"})
    if (!error) fs::copy(fs::canonical(installed.Root() / part), next / part, fs::copy_options::recursive, error);
  // The former copy goes only once the new one is complete. It has to go before the renaming,
  // because a folder can't replace one that has files.
  if (!error) fs::remove_all(lastSound.Root(), error);
  if (!error) fs::rename(next, lastSound.Root(), error);
  if (error) Log::Warning("The configuration can't be kept for a later start: " + error.message());
}

}  // namespace ludo
