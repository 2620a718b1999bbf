#include "lobby/main/lobby_main_view.h"

#include "lobby/navigation/navigation_bar.h"

// UNBUILT lobby
namespace ludo {
void LobbyMainView::OnCreate() { AView::OnCreate(); }
void LobbyMainView::Show(Callback<void()> onHide) {
  AView::Show(std::move(onHide));
  playerInfo->InitPlayerInfoPanel();
  NavigationBar::Instance()->Show(*this);
}
void LobbyMainView::Hide(bool showPrevouse) { AView::Hide(showPrevouse); }
GetRewardEffect* LobbyMainView::GetRewardTargetObject(RewardType type) { return collectedRewardsTargets.Get(type).Get(); }
GetRewardEffect* LobbyMainView::GetRewardTargetObject(CollectionItemType, const std::string&) { return nullptr; }
void LobbyMainView::UpdatePlayButtons(bool) {}
void LobbyMainView::UpdateRoomName(const RoomData&) {}
void LobbyMainView::SwitchRoomNameContainer(bool) {}
void LobbyMainView::RoomDragStarted() {}
void LobbyMainView::SetFirstRoomSkelet(SkeletonView&) {}
void LobbyMainView::ShowLocationUnlock() {}
void LobbyMainView::ShowLocationActive() {}
void LobbyMainView::StartNextGame() {}
void LobbyMainView::InitLeaderboardButton() {}
void LobbyMainView::ShowLeaderBoard() {}
void LobbyMainView::UpdateUserInfo() {}
void LobbyMainView::UpdateNavigationBar() {}
void LobbyMainView::ShowShopView(ShopCategory) {}
void LobbyMainView::EnableButtonEffect() {}
void LobbyMainView::DisableButtonEffect() {}
}  // namespace ludo
