#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/animation/skeleton.h"

namespace ludo {

struct RoomData;

// Plays the animations of a city on the skeleton beside it, without restarting one that runs already.
class LobbyMainViewCitySkeletonController : public Component {
 public:
  static constexpr const char *Static = "static", *Idle = "idle";

  // An object with a skeleton that shows no city yet, and its controller. A city is 900 units wide.
  static LobbyMainViewCitySkeletonController& Build(SceneObject& parent, std::string name);

  Skeleton& CitySkeleton() const { return *citySkeleton; }
  // Uses the animations of this city. If the city has none, the present ones stay.
  void Init(const RoomData& room);
  // Logs an error when the city lacks the animation.
  void SetSkeletonState(std::string_view state, bool loop);

 private:
  float skeletonAnimationTimeScale = 1;

  Ref<Skeleton> citySkeleton;
  std::shared_ptr<const SkeletonData> skeletonDataAsset;
};

}  // namespace ludo
