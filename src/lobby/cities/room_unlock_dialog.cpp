/*
 * Fills and times the announcement of a new city. SetParameters stores the room and sets the texts
 * and the picture. Show then starts the routine Present, which adds the reward cells, brings up
 * the hint and waits for the pointer. SetParameters has to come first, because ShowRewards reads
 * the stored room. Show and Hide both go through Clear, so each showing starts without old cells
 * or routines.
 */
#include "lobby/cities/room_unlock_dialog.h"

#include "core/localisation/localization_service.h"
#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "data/records/rooms.h"
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/rewards/reward_item.h"
#include "platform/device/input.h"
#include "platform/draw/sprite_library.h"
#include "services/util/util.h"

namespace ludo {

RoomUnlockDialog& RoomUnlockDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "RoomUnlockDialog");
  const theme::DialogFrame frame = theme::Dialog(object, {960, 1260});
  object.Get<Dusk>()->picture = PackagedSprite("ui/vignette_deep");  // darkens the lobby's largest button, which lies behind the hint
  // Returns the part it has moved, so that building and placing fit into one expression.
  const auto at = [](SceneObject& part, float y) -> SceneObject& {
    part.Rect().SetAnchoredPosition({0, y});
    return part;
  };
  SceneObject& city = at(theme::Box(frame.panel, "City"), 200);
  lights::Rays(city, theme::Gold.WithAlpha(0.7F), 860);
  Image& still = theme::Icon(city, "Still", "icons/key", 720);
  Skeleton& island = LobbyMainViewCitySkeletonController::Build(city, "Island").CitySkeleton();
  island.Object().SetLocalScale(0.8F);
  Label& name = theme::Shrinking(theme::Heading(frame.panel, "Name", "", 88));
  name.color = theme::Gold;
  at(name.Object(), -180);
  SceneObject& tray = at(theme::Box(frame.panel, "Tray", {860, 300}), -420);
  theme::Backing(tray, "ui/panel_inset");
  SceneObject& rewards = theme::Row(tray, "Rewards", {920, 280}, 12).Object();
  rewards.SetLocalScale(0.9F);
  Label& hint = theme::Heading(frame.container, "Hint", "", 48);
  at(hint.Object(), -700);

  return object.Add<RoomUnlockDialog>([&](RoomUnlockDialog& dialog) {
    dialog.container = frame.container;
    dialog.title = frame.title;
    dialog.roomName = name;
    dialog.image = still;
    dialog.skeletonImage = island;
    dialog.chestRewardsGrid = rewards;
    dialog.rewardItemTemplate = {&RewardItem::Build};
    dialog.userActionText = hint;
  });
}

RoomUnlockDialog::RoomUnlockDialogParameters RoomUnlockDialog::ConstructParameters(std::shared_ptr<RoomData> room) {
  RoomUnlockDialogParameters parameters;
  parameters.RoomData = std::move(room);
  return parameters;
}

void RoomUnlockDialog::SetParameters(const ADialogParameters& parameters) {
  roomData = parameters.As<RoomUnlockDialogParameters>().RoomData;
  title->SetText(LocalizationService::NewCityUnlocked);
  roomName->SetText(roomData->roomDisplayName);
  RoomSelectionItem::InitRoomImage(*roomData, *image, *skeletonImage, LobbyMainViewCitySkeletonController::Static);
}

void RoomUnlockDialog::Show(Callback<void()> hidden) {
  // If an earlier showing were still running, its routine would go on beside the new one and its
  // cells would stay in the grid.
  Clear();
  ADialog::Show(std::move(hidden));
  StartRoutine(Present());
}

void RoomUnlockDialog::Hide() {
  Clear();
  ADialog::Hide();
}

void RoomUnlockDialog::Clear() {
  // Stops the pulsing of the hint too, which otherwise restarts itself without end.
  StopAllRoutines();
  userActionText->Object().SetActive(false);
  Util::RemoveObjectsAndClearList(rewardItems);
}

Routine RoomUnlockDialog::Present() {
  co_yield Seconds(eachStepWaitTime);
  ShowRewards();
  co_yield Seconds(eachStepWaitTime);
  userActionText->Object().SetActive(true);
  userActionText->SetText(LocalizationService::TapToContinue);
  // An earlier showing may have been stopped in the middle of a fade, which leaves the alpha below
  // 1.
  userActionText->color.a = 1;
  PulseHint(true);
  // At least one frame passes before the first check, so the release of a tap in the frame that
  // brings up the hint does not close the dialog. Releases during the two waits before it, 1.2
  // seconds together, are not looked at.
  do co_yield NextFrame();
  while (!Input::WasPointerReleased());
  Hide();
}

void RoomUnlockDialog::ShowRewards() {
  // A city without a reward leaves the grid empty, and Present goes on with the hint as usual.
  if (!roomData->unlockReward) return;
  for (const auto& reward : ChestData::GetRewardsData({roomData->unlockReward})) {
    RewardItem& cell = rewardItemTemplate.Instantiate(*chestRewardsGrid);
    cell.Init(reward);
    rewardItems.emplace_back(cell);
  }
}

// Starts one fade and, from its callback, calls itself for the other direction. The alpha swings
// between 1 and 0.35 until Clear stops the routines.
void RoomUnlockDialog::PulseHint(bool fadesOut) {
  StartRoutine(Util::LerpTransparencyCoroutine(userActionText, fadesOut ? transparencyAnimationMinValue : 1, transparencyAnimationSpeedCoef,
                                               {this, [this, fadesOut] { PulseHint(!fadesOut); }}));
}

}  // namespace ludo
