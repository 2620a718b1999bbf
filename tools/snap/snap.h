#pragma once

#include <functional>
#include <string>
#include <vector>

#include "support/ui_driver.h"

namespace ludo {

// A screen that the tool can play to. Add one in tools/snap/screens:
//   static const Snap gallery("gallery", "every widget in every state", [](AppTest& app) { ...; app.Wait(1); });
// What the screen shows when the function returns is the picture.
struct Snap {
  std::string name, about;
  std::function<void(AppTest& app)> play;

  Snap(std::string name, std::string about, std::function<void(AppTest& app)> play);
  static std::vector<const Snap*>& All();
};

}  // namespace ludo
