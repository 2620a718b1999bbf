#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/records/rooms.h"
#include "platform/animation/animation_curve.h"
#include "platform/object/build.h"

namespace ludo {

class Button;
class Label;
class LobbyMainView;
class RoomSelectionItem;
class RoomsSelectionScroll;

// The carousel of cities in the lobby. The city in focus is the current one, locked or not. The carousel makes one cell for each city and
// keeps them as long as the scene lasts. RoomsSelectionScroll places the cells.
class RoomSelection : public Component {
 public:
  // Widgets of the lobby screen.
  Ref<Button> cityInfoButton;
  Ref<Label> roomName;

  // Builds a carousel that fills its parent. Later cities are drawn behind and above the one in focus.
  static RoomSelection& Build(SceneObject& parent);
  // An empty object at the point of the carousel's parent where the city in focus stands.
  static SceneObject& BuildFocus(SceneObject& stage, std::string name);

  void Init(const DataList<RoomData>& rooms, LobbyMainView& view);

  // Jumps to a city, and refreshes the signs.
  void NavigateToRoom(const std::shared_ptr<RoomData>& room);
  // Scrolls to a city. `speed` is how many lengths of the whole carousel it moves per second. If a drag or another scroll interrupts it,
  // `onFinish` is never called.
  void NavigateToNext(const std::shared_ptr<RoomData>& room, Callback<void()> onFinish, float speed);
  void NavigateToLastUnlock();
  void NavigateToPrevious();
  // The city before the one in focus; none if there is no earlier city, or if that city is still locked.
  std::shared_ptr<RoomData> GetPreviousRoom() const;
  // The cell of a city; none for one that is not configured.
  RoomSelectionItem* GetRoomUnlockItem(const RoomData& room) const;

  // Brings the signs of all cities up to date.
  void RefreshPanels();
  void DisableRoomName();
  void SwitchAllCitiesExceptFirst(bool active);
  // Starts or stops the animation of the city in focus.
  void ToogleLocationSkeletonAnimation(bool activate);
  // Makes the city in focus a target of the tutorial.
  void AddHighlightComponent(const std::string& key);
  // Lets the cities appear one after the other.
  void PrepareFirstTimeShow();

  void OpenCityPossibleRewardsPopup() { OpenCityRewardsKeyPopup(true); }
  void OpenCityRewardsKeyPopup(bool hideOnOutsideTap);

  void OnCreate() override;

 private:
  int IndexOf(const RoomData& room) const;
  void RoomItemClicked(RoomSelectionItem& item);
  void RoomItemsDragStarted();
  void RoomItemChanged(int index);
  void InitNextRoomView(const std::shared_ptr<RoomData>& room);
  Routine FadeCityIn(Ref<RoomSelectionItem> item, float delay);

  Ref<SceneObject> roomItemsParent;
  Template<RoomSelectionItem> roomItemTemplate;
  Ref<RoomsSelectionScroll> roomItemsSwipe;
  float cityRewardsPopupOffset = 0;  // world units
  AnimationCurve firstTimeCityShowAnimationCurve;
  float delayBetweenInitialCitiesShow = 0.15F, initialCitiesShowAnimDuration = 0.5F;

  // Both begin with the last city, so that earlier cities are drawn in front of later ones.
  DataList<RoomData> roomsData;
  std::vector<Ref<RoomSelectionItem>> roomSelectionItems;
  Ref<RoomSelectionItem> selectedRoom;
  std::shared_ptr<RoomData> currentSelectionRoom;
  Ref<LobbyMainView> lobbyMainView;
};

}  // namespace ludo
