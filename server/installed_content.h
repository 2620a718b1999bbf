#pragma once

#include <filesystem>
#include <memory>

#include "platform/storage/resources.h"
#include "server/backend/backend_content.h"

namespace ludo {

// The content that the operator has installed beside the program. When it has mistakes, the log names them, and players get the last sound
// content, of which the data folder keeps a copy. `ContentFiles` says which mistakes it finds; `./check content` finds more.
class InstalledContent {
 public:
  explicit InstalledContent(const std::filesystem::path& dataFolder);

  // Throws DataError when there are mistakes.
  std::shared_ptr<const BackendContent> Read() const;
  // If there are mistakes, returns the last sound content instead. Throws only when there is none.
  std::shared_ptr<const BackendContent> ReadForStart() const;

 private:
  void Keep() const;

  const Resources installed, lastSound;
  const std::filesystem::path pictures;
};

}  // namespace ludo
