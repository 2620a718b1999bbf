/*
 * Wires the city parts of the lobby together out of objects that the view already holds.
 * BuildCities makes the carousel and lends it the view's info button and name label, then adds the
 * first city's appearance and the unlock tooltip. BuildCityPopups gives each popup the view's
 * container that it must keep bright.
 */
#include "lobby/cities/build_cities.h"

#include "lobby/cities/city_first_appearance_skeleton_controller.h"
#include "lobby/cities/city_possible_rewards_popup.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_unlock_tool_tip.h"
#include "lobby/main/lobby_main_view.h"

namespace ludo {

void BuildCities(LobbyMainView& view, NavigationBar& navigationBar) {
  view.roomSelection = RoomSelection::Build(*view.cityStage);
  view.roomSelection->cityInfoButton = view.cityInfoButton;
  view.roomSelection->roomName = view.roomDisplayName;
  view.cityFirstAppearanceSkeletonController = CityFirstAppearanceSkeletonController::Build(view);
  view.roomUnlcok = RoomUnlockToolTip::Build(view, navigationBar);
}

void BuildCityPopups(SceneObject& parent, LobbyMainView& view) {
  CityPossibleRewardsPopup::Build(parent).overlappingObjects = {view.roomNameContainer};
  CityUnlockKeyPopup::Build(parent).overlappingObjects = {view.nextRoomUnlockContainer};
}

}  // namespace ludo
