/*
 * Runs the city carousel: it makes one cell per city, lets the swipe component move them, and
 * passes each change of focus on to the lobby. The city list, the cells and the swipe's move list
 * share one reversed order, so a single index is valid in all three. Taps and navigation calls
 * only start a scroll; RoomItemChanged then takes the index that the swipe reports and updates the
 * selected cell, the current city and the lobby view. Init must run before any other method that
 * uses the lobby view or a selected cell.
 */
#include "lobby/cities/room_selection.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/user_profile.h"
#include "lobby/cities/city_possible_rewards_popup.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/rooms_selection_scroll.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "platform/base/errors.h"
#include "platform/loop/time.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "services/util/util.h"
#include "tutorial/actionable_object.h"
#include "tutorial/object_pointer.h"

namespace ludo {

void RoomSelection::OnCreate() { cityInfoButton->onClick.Add({this, &RoomSelection::OpenCityPossibleRewardsPopup}); }

void RoomSelection::Init(const DataList<RoomData>& rooms, LobbyMainView& view) {
  // The rest of Init needs at least one city: it uses the last cell made and the front of the
  // list.
  if (rooms.empty()) throw MissingKeyError("The configuration has no cities");
  lobbyMainView = view;
  roomsData = rooms;
  // Cities A, B, C become C, B, A, so the first city has the highest index, here 2.
  std::reverse(roomsData.begin(), roomsData.end());
  // Cells of an earlier Init are destroyed before their references are dropped; otherwise they
  // would remain beside the new ones.
  for (const auto& item : roomSelectionItems) item->Object().DestroyNow();
  roomSelectionItems.clear();
  roomItemsSwipe->ClearMoveList();

  for (const auto& room : roomsData) {
    selectedRoom = roomItemTemplate.Instantiate(*roomItemsParent);
    selectedRoom->Init(room, {this, &RoomSelection::RoomItemClicked});
    roomItemsSwipe->AddToMoveList(*selectedRoom);
    roomSelectionItems.push_back(selectedRoom);
  }
  // The loop ends with the first city, so selectedRoom is its cell here.
  view.SetFirstRoomSkelet(selectedRoom->CitySkeleton());
  const auto& current = GameData::CurrentRoom();
  // A current room that has no cell would make IndexOf throw, so the carousel starts at the first
  // city instead.
  roomItemsSwipe->Init({this, &RoomSelection::RoomItemsDragStarted}, {this, &RoomSelection::RoomItemChanged},
                       IndexOf(current && GetRoomUnlockItem(*current) ? *current : *rooms.front()));
  if (LobbyMainView::IsFirstCityDue()) selectedRoom->SetVisibleLocked();
}

// Compares ids, not pointers, so another record of the same city is found too. The result is also
// the index of the cell and of the swipe's entry.
int RoomSelection::IndexOf(const RoomData& room) const {
  const auto found = std::find_if(roomsData.begin(), roomsData.end(), [&](const auto& one) { return one->id == room.id; });
  if (found == roomsData.end()) throw MissingKeyError("The carousel has no city " + room.id);
  return static_cast<int>(found - roomsData.begin());
}

RoomSelectionItem* RoomSelection::GetRoomUnlockItem(const RoomData& room) const {
  for (const auto& item : roomSelectionItems)
    if (item->RoomData()->id == room.id) return item.Get();
  return nullptr;
}

// --- going somewhere ---

void RoomSelection::NavigateToRoom(const std::shared_ptr<RoomData>& room) {
  // The name stays hidden during the move; RoomItemChanged shows it again.
  DisableRoomName();
  RefreshPanels();
  roomItemsSwipe->NavigateToChild(IndexOf(*room));
}

void RoomSelection::NavigateToNext(const std::shared_ptr<RoomData>& room, Callback<void()> onFinish, float speed) {
  DisableRoomName();
  roomItemsSwipe->NavigateToNext(IndexOf(*room), std::move(onFinish), speed);
}

void RoomSelection::NavigateToLastUnlock() {
  DisableRoomName();
  lobbyMainView->RoomDragStarted();
  roomItemsSwipe->NavigateToChildSlow(IndexOf(*GameLobbyController::Instance()->GetLastUnlockedRoom()));
}

std::shared_ptr<RoomData> RoomSelection::GetPreviousRoom() const {
  if (!currentSelectionRoom) return nullptr;
  // The list is reversed, so the city before this one is at the next higher index. With C, B, A
  // and B in focus, 1 + 1 gives A; with A in focus, 3 is past the end and there is none.
  const size_t previous = static_cast<size_t>(IndexOf(*currentSelectionRoom)) + 1;
  const bool isOpen = previous < roomsData.size() && DataManager::Instance()->Profile().IsRoomUlocked(*roomsData[previous]);
  return isOpen ? roomsData[previous] : nullptr;
}

void RoomSelection::NavigateToPrevious() {
  const auto previous = GetPreviousRoom();
  if (!previous) return;
  lobbyMainView->RoomDragStarted();
  roomItemsSwipe->NavigateToChildSlow(IndexOf(*previous));
}

// The next city to unlock is tested first, because it is locked as well and would otherwise get
// the message about the previous city. Locked cities never start a scroll, and neither does an
// unlocked city already in focus.
void RoomSelection::RoomItemClicked(RoomSelectionItem& item) {
  if (item.IsNextToUnlock()) {
    ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::CurrentRoomUnlock);
  } else if (!DataManager::Instance()->Profile().IsRoomUlocked(*item.RoomData())) {
    ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::PreviousRoomUnlock);
  } else if (&item != selectedRoom.Get()) {
    lobbyMainView->RoomDragStarted();
    roomItemsSwipe->NavigateToChildSlow(IndexOf(*item.RoomData()));
  }
}

void RoomSelection::RoomItemsDragStarted() { lobbyMainView->RoomDragStarted(); }

void RoomSelection::RoomItemChanged(int index) {
  const auto room = roomsData[static_cast<size_t>(index)];
  // Only the profile is asked here. RoomSelectionItem also wants a first win, so a city can look
  // locked and still count as unlocked for the play buttons.
  const bool isUnlocked = DataManager::Instance()->Profile().IsRoomUlocked(*room);
  if (room == currentSelectionRoom) {
    // The swipe came back to the same city, so the view stays, but the play buttons follow the
    // lock state read just now.
    lobbyMainView->UpdatePlayButtons(isUnlocked);
  } else {
    // The old cell must be stopped before selectedRoom is replaced, as nothing else here would
    // stop its animation.
    selectedRoom->ToogleSkeletonAnimation(false);
    selectedRoom = roomSelectionItems[static_cast<size_t>(index)];
    selectedRoom->ToogleSkeletonAnimation(isUnlocked);
    InitNextRoomView(room);
  }
  lobbyMainView->SwitchRoomNameContainer(true);
}

void RoomSelection::InitNextRoomView(const std::shared_ptr<RoomData>& room) {
  currentSelectionRoom = room;
  roomName->SetText(room->roomDisplayName);
  GameLobbyController::Instance()->InitRoom(room);
  lobbyMainView->UpdatePlayButtons(DataManager::Instance()->Profile().IsRoomUlocked(*room));
  lobbyMainView->UpdateRoomName(*room);
}

// --- for the lobby screen ---

void RoomSelection::RefreshPanels() {
  for (const auto& item : roomSelectionItems) item->RefreshPanels();
}

void RoomSelection::DisableRoomName() { lobbyMainView->SwitchRoomNameContainer(false); }

void RoomSelection::SwitchAllCitiesExceptFirst(bool active) {
  // The first city has the last cell, which the loop leaves out. Writing `i + 1 < size` also
  // avoids the wrap-around of `size() - 1` on an empty list.
  for (size_t i = 0; i + 1 < roomSelectionItems.size(); i++) roomSelectionItems[i]->Object().SetActive(active);
}

void RoomSelection::ToogleLocationSkeletonAnimation(bool activate) { selectedRoom->ToogleSkeletonAnimation(activate); }

void RoomSelection::AddHighlightComponent(const std::string& key) {
  auto& target = selectedRoom->Object().GetOrAdd<UIHighlightActionableObject>();
  target.SetImages({selectedRoom->CitySkeleton().Object()});
  target.SetKey(key);
}

void RoomSelection::PrepareFirstTimeShow() {
  float delay = 0;
  // Runs backwards to begin with the first city. With the default step the cities start after
  // 0.15, 0.3 and 0.45 seconds, so their half-second fades overlap.
  for (auto item = roomSelectionItems.rbegin(); item != roomSelectionItems.rend(); ++item)
    StartRoutine(FadeCityIn(*item, delay += delayBetweenInitialCitiesShow));
}

// The cell is passed by value because the routine outlives the loop that starts it, and a
// reference parameter could dangle after the first yield.
Routine RoomSelection::FadeCityIn(Ref<RoomSelectionItem> item, float delay) {
  co_yield Seconds(delay);
  for (float elapsed = 0; elapsed < initialCitiesShowAnimDuration;) {
    // Time is added before the curve is read, so the last step evaluates it at 1 or slightly
    // beyond.
    elapsed += Time::Delta();
    item->FadeCityToInitialAlpha(firstTimeCityShowAnimationCurve.Evaluate(elapsed / initialCitiesShowAnimDuration));
    co_yield NextFrame();
  }
}

void RoomSelection::OpenCityRewardsKeyPopup(bool hideOnOutsideTap) {
  PopupManager& popups = *PopupManager::Instance();
  if (const auto* popup = popups.Get<CityPossibleRewardsPopup>(0); popup && popup->IsOpen()) return;
  const Vec2 top = ObjectPointer::GetPositionOnRectTransform(cityInfoButton->Object(), {0, 1});
  // The offset is in world units, so it is added before the conversion to screen coordinates.
  const Vec2 at = Camera::WorldToScreen(top + Vec2{0, cityRewardsPopupOffset});
  popups.Show<CityPossibleRewardsPopup>(CityPossibleRewardsPopup::ConstructParameters(
      at.x, at.y, false, currentSelectionRoom, LocalizationService::MinimumEntryFee, hideOnOutsideTap));
}

}  // namespace ludo
