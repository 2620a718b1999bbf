#pragma once

#include <vector>

#include "platform/ui/image.h"

namespace ludo {

// The evening sky in which the cities float, behind every view of the lobby: stars, slow rays, drifting clouds, balloons and birds. Its
// light takes on the colour of the current city.
class LobbySky : public Component {
 public:
  static LobbySky& Build(SceneObject& parent);

  // The sky itself, without what moves in it.
  Image& Backdrop() const { return *backdrop; }

  void OnUpdate() override;

 private:
  // An object that crosses the screen again and again.
  struct Drifter {
    Ref<SceneObject> object;
    float start = 0;  // share of the way
    float speed = 0;  // units a second, to the right
  };
  struct Drift;
  void AddDrifters(SceneObject& layer);
  Image& AddDrifter(SceneObject& layer, const Drift& drift);

  Ref<Image> backdrop;
  std::vector<Drifter> drifters;
  std::vector<Ref<Image>> lights;
  Color lightColor;
  bool hasLightColor = false;
};

}  // namespace ludo
