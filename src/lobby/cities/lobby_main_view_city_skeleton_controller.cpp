/*
 * Switches a city's skeleton between named animations after checking that the city has them. Init
 * keeps the animation data for that check and doesn't set it on the skeleton. Until Init has found
 * data, SetSkeletonState does nothing.
 */
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"

#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "platform/base/log.h"
#include "services/util/util.h"

namespace ludo {

LobbyMainViewCitySkeletonController& LobbyMainViewCitySkeletonController::Build(SceneObject& parent, std::string name) {
  SceneObject& object = theme::Box(parent, std::move(name), {900, 900});
  Skeleton& skeleton = object.Add<Skeleton>();
  return object.Add<LobbyMainViewCitySkeletonController>([&](auto& controller) { controller.citySkeleton = skeleton; });
}

void LobbyMainViewCitySkeletonController::Init(const RoomData& room) {
  const std::string folder = DataManager::Instance()->configData->citiesSkeletalAnimationsMap.Get(room.id);
  // An empty folder name means that no skeleton is configured for the room.
  if (!folder.empty()) skeletonDataAsset = SkeletonData::Get(Util::GetCitySkeletalAnimation(folder));
}

void LobbyMainViewCitySkeletonController::SetSkeletonState(std::string_view state, bool loop) {
  if (!skeletonDataAsset) return;  // the city is a still picture
  if (!skeletonDataAsset->FindAnimation(state))
    return Log::Error("The city " + skeletonDataAsset->Name() + " has no animation \"" + std::string(state) + "\"");
  // Asks the skeleton which animation is running, because the carousel starts animations on it too.
  if (citySkeleton->CurrentAnimation() != state) citySkeleton->SetAnimation(state, loop, skeletonAnimationTimeScale);
}

}  // namespace ludo
