#pragma once

#include <string>

#include "platform/outside/outside.h"

namespace ludo {

// The phone's own way of handing a link to another app. The stand-in copies the link to the clipboard and tells the player.
class ShareSheet {
 public:
  struct Content {
    std::string title, text, url;
  };

  virtual ~ShareSheet() = default;
  virtual void Open(const Content& content) = 0;

  static std::shared_ptr<ShareSheet> StandIn();
};

}  // namespace ludo
