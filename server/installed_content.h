#pragma once

#include <filesystem>
#include <memory>

#include "platform/storage/resources.h"
#include "server/backend/backend_content.h"

namespace ludo {

// The content that the operator has installed beside the program. A mistake in it stays with them: the log names it, and players get what
// was sound last, of which the data folder keeps a copy.
class InstalledContent {
 public:
  explicit InstalledContent(const std::filesystem::path& dataFolder);

  // Throws DataError when there are mistakes.
  std::shared_ptr<const BackendContent> Read() const;
  // Only throws it when there has never been anything sound.
  std::shared_ptr<const BackendContent> ReadForStart() const;

 private:
  void Keep() const;

  const Resources installed, lastSound;
  const std::filesystem::path pictures;
};

}  // namespace ludo
