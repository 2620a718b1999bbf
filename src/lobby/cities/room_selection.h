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

// The carousel of cities in the lobby, whose screen owns it. The city in focus is the current one, locked or not. It makes one cell for
// each city and keeps them for the life of the scene; where they stand is the business of its scroll.
class RoomSelection : public Component {
 public:
  // Widgets of the lobby screen.
  Ref<Button> cityInfoButton;
  Ref<Label> roomName;

  // Fills its parent. The later cities stand behind and above the one in focus.
  static RoomSelection& Build(SceneObject& parent);
  // An empty object at the point of the carousel's parent where the city in focus stands.
  static SceneObject& BuildFocus(SceneObject& stage, std::string name);

  void Init(const DataList<RoomData>& rooms, LobbyMainView& view);

  // Jumps to a city, and refreshes the signs.
  void NavigateToRoom(const std::shared_ptr<RoomData>& room);
  // Travels to a city, at `speed` whole carousels a second. A drag or another journey drops `onFinish`.
  void NavigateToNext(const std::shared_ptr<RoomData>& room, Callback<void()> onFinish, float speed);
  void NavigateToLastUnlock();
  void NavigateToPrevious();
  // The city before the one in focus; none when that is the first one, or when the player can't play there yet.
  std::shared_ptr<RoomData> GetPreviousRoom() const;
  // The cell of a city; none for one that is not configured.
  RoomSelectionItem* GetRoomUnlockItem(const RoomData& room) const;

  // Brings the signs of all cities up to date.
  void RefreshPanels();
  void DisableRoomName();
  void SwitchAllCitiesExceptFirst(bool active);
  // Brings the city in focus to life, or lets it stand still.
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
