// UNBUILT cities
#include "core/theme/theme.h"
#include "lobby/cities/city_first_appearance_skeleton_controller.h"
#include "lobby/cities/city_possible_rewards_popup.h"
#include "lobby/cities/city_unlock_key_popup.h"
#include "lobby/cities/room_selection.h"
#include "lobby/cities/room_unlock_dialog.h"
#include "lobby/cities/room_unlock_tool_tip.h"

namespace ludo {
// Makes a new object that fills `parent` and puts the component on it, so the reference returned
// belongs to that object and not to `parent`.
RoomSelection& RoomSelection::Build(SceneObject& parent) { return theme::Fill(parent, "RoomSelection").Add<RoomSelection>(); }
void RoomSelection::Init(const DataList<RoomData>&, LobbyMainView&) {}
void RoomSelection::NavigateToRoom(const std::shared_ptr<RoomData>&) {}
void RoomSelection::NavigateToLastUnlock() {}
void RoomSelection::SwitchAllCitiesExceptFirst(bool) {}
void RoomSelection::ToogleLocationSpineAnimation(bool) {}
void RoomSelection::AddHighlightComponent(const std::string&) {}
void RoomSelection::PrepareFirstTimeShow() {}
void RoomSelection::OnCreate() {}
// None of the arguments is read: the result is a default `CityPopupParameters` whatever city or
// position is passed.
CityPopupParameters ACityPopup::ConstructParameters(float, float, bool, std::shared_ptr<RoomData>, std::string, bool) {
  return CityPopupParameters();
}
void ACityPopup::Initialize() {}
void ACityPopup::SetParameters(const APopupParameters&) {}
void ACityPopup::Show(Callback<void()>) {}
void ACityPopup::Hide() {}
CityPossibleRewardsPopup& CityPossibleRewardsPopup::Build(SceneObject& parent) {
  return theme::Fill(parent, "Popup").Add<CityPossibleRewardsPopup>();
}
void CityPossibleRewardsPopup::Show(Callback<void()>) {}
void CityPossibleRewardsPopup::Hide() {}
CityUnlockKeyPopup& CityUnlockKeyPopup::Build(SceneObject& parent) { return theme::Fill(parent, "Popup").Add<CityUnlockKeyPopup>(); }
void CityUnlockKeyPopup::SetParameters(const APopupParameters&) {}
void CityUnlockKeyPopup::Show(Callback<void()>) {}
void CityUnlockKeyPopup::Hide() {}
// Gives null for every name, so a caller has to test the result before using it.
GetRewardEffect* CityUnlockKeyPopup::GetKeyObject(const std::string&) const { return nullptr; }
RoomUnlockToolTip& RoomUnlockToolTip::Build(SceneObject& parent) { return theme::Fill(parent, "RoomUnlock").Add<RoomUnlockToolTip>(); }
// Runs the three callbacks before it returns, in the order open, complete, finish. Whatever they
// touch must therefore be ready before `Init` is called, and a caller must not count on code
// placed after the call running first.
void RoomUnlockToolTip::Init(std::shared_ptr<RoomData>, std::shared_ptr<RoomData>, Callback<void()> open, Callback<void()> complete,
                             Callback<void()> finish) {
  open();
  complete();
  finish();
}
CityFirstAppearanceSkeletonController& CityFirstAppearanceSkeletonController::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "FirstCity");
  // The ribbon is a child of the new object, so the object is made first and the ribbon is set
  // while the component is being added.
  return object.Add<CityFirstAppearanceSkeletonController>([&](auto& one) { one.redRibbonName = theme::Box(object, "Ribbon"); });
}
void CityFirstAppearanceSkeletonController::Initialize() {}
// `done` goes through `CallLater` and is not run inside this call, so the caller can finish its
// own setup first.
void CityFirstAppearanceSkeletonController::StartAppearanceAnimation(Callback<void()> done) { CallLater(1, done); }
void CityFirstAppearanceSkeletonController::ShowCityName() {}
}  // namespace ludo
