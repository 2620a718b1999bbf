#pragma once

#include <string>

#include "platform/object/scene_object.h"

namespace ludo {

// A sheet of an outside service that covers the whole game, like a sheet of the phone's system. It stands in front of everything and
// outlives scenes. While it is open, the game's time stands still, and the game gets no taps and no keys. Destroying its object closes it.
class SystemSheet : public Component {
 public:
  // Runs after the sheet's own widgets have had their taps, and before other code asks for taps.
  static constexpr UpdateOrder updateOrder = UpdateOrder::BoardTaps;
  static constexpr int SortingOrder = 30000;

  // An empty sheet of the screen's size, to build on. All motions on it go by unscaled time.
  static SceneObject& Open(std::string name);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
};

}  // namespace ludo
