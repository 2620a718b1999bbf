/*
 * Fills one city cell with data and controls how it looks. Init picks the pictures and the locked
 * or unlocked state, and RefreshPanels rebuilds the signs from what the player owns at that
 * moment. Opacity has several sources that are kept apart: the remembered alpha, the nearness to
 * the focus, a separate group for the lock, and the parent of the signs. FadeCity combines the
 * first two and writes them to the registered pictures, skeletons and signs.
 */
#include "lobby/cities/room_selection_item.h"

#include <algorithm>
#include <utility>

#include "core/localisation/localization_service.h"
#include "core/theme/theme.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"
#include "lobby/cities/lock_skeleton_controller.h"
#include "lobby/cities/possible_keys.h"
#include "lobby/cities/room_selection_key_item.h"
#include "lobby/main/game_lobby_controller.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/ui/canvas_group.h"
#include "services/util/util.h"

namespace ludo {

void RoomSelectionItem::OnCreate() {
  itemButton->onClick.Add({this, &RoomSelectionItem::Clicked});
  possibleRewards->SetText(LocalizationService::possibleRewards);
  avaliableFee->SetText(LocalizationService::MinimumFee + ":");
}

void RoomSelectionItem::InitRoomImage(const ludo::RoomData& room, Image& image, Skeleton& animationGraphic,
                                      const std::string& animationName) {
  // A city without an entry in the map has no skeleton. It gets the still picture, and the
  // skeleton receives no data, which LockedCity and ToogleSkeletonAnimation later detect by its
  // empty parts.
  const std::string* folder = DataManager::Instance()->configData->citiesSkeletalAnimationsMap.Find(room.id);
  image.Object().SetActive(!folder);
  animationGraphic.Object().SetActive(folder != nullptr);
  if (!folder) return Util::ShowPicture(image, room.imageUrl, room.isImageEmbedded);
  animationGraphic.startingAnimation = animationName;
  animationGraphic.SetData(Util::GetCitySkeletalAnimation(*folder));
}

void RoomSelectionItem::Init(std::shared_ptr<ludo::RoomData> room, Callback<void(RoomSelectionItem&)> clicked) {
  roomData = std::move(room);
  onClick = std::move(clicked);
  Object().SetName(roomData->roomDisplayName);
  // This must come before LockedCity is used below, because the loaded skeleton data decides which
  // object stands for the unlocked city.
  InitRoomImage(*roomData, *roomIcon, CitySkeleton(), LobbyMainViewCitySkeletonController::Static);
  citySkeletonController->Init(*roomData);
  if (SpritePtr picture = DataManager::Instance()->configData->citiesLockedImagesMap.Get(roomData->id))
    lockedCityImage->SetSprite(picture);
  else
    Util::ShowPicture(*lockedCityImage, roomData->lockedImageUrl, true);

  // Overrides what InitRoomImage switched on: a locked city hides its island or still picture and
  // shows the locked picture with the padlock.
  LockedCity().SetActive(IsUnlocked());
  LockedImage().SetActive(!IsUnlocked());
  lockedContainer->SetActive(!IsUnlocked());
  lockSkeletonController->Init();
  lockExplosion->SetActive(false);
  citySkeletonAnimator->SetEnabled(false);
  RefreshPanels();
}

// Until the player's first win every city looks locked, even the first one, in which the player already plays.
bool RoomSelectionItem::IsUnlocked() const {
  return DataManager::Instance()->userData->IsRoomUlocked(*roomData) && PreferenceManager::GetHasUserEverWonGame();
}

// Compares ids, and is false for every city when none is left to unlock.
bool RoomSelectionItem::IsNextToUnlock() const {
  const auto next = GameLobbyController::Instance()->GetNextLockedRoom();
  return next && next->id == roomData->id;
}

SceneObject& RoomSelectionItem::LockedImage() const { return lockedCityImage->Object(); }

SceneObject& RoomSelectionItem::LockedCity() const {
  return CitySkeleton().Data().Parts().empty() ? roomIcon->Object() : CitySkeleton().Object();
}

Skeleton& RoomSelectionItem::CitySkeleton() const { return citySkeletonController->CitySkeleton(); }

// --- signs ---

void RoomSelectionItem::RefreshPanels() {
  unlockedContainer->SetActive(IsUnlocked());
  // At most one sign panel is visible. A locked city that is not the next one shows neither, and
  // its contents are not refreshed.
  nextRoomProgressContainer->SetActive(!IsUnlocked() && IsNextToUnlock());
  if (IsUnlocked())
    FillUnlockedPanel();
  else if (IsNextToUnlock())
    FillProgressPanel();
}

// Works on the parent of the signs, since FadeCity keeps overwriting the opacity of the signs' own
// group. Hiding uses no fade time.
void RoomSelectionItem::ShowPanels(bool show) { Util::SetActiveWithFade(*panels->Object().Parent(), show, show ? 0.4F : 0); }

void RoomSelectionItem::FillUnlockedPanel() {
  feeAmount->SetText(std::to_string(roomData->minEntryFee));
  // Refreshing happens repeatedly, so the old pictures are removed first; otherwise the keys would
  // pile up.
  Util::RemoveObjectsAndClearList(possibleKeyItems);
  possibleKeyItems = AddPossibleKeys(*possibleKeyItemGrid, roomData);
}

void RoomSelectionItem::FillProgressPanel() {
  Util::RemoveObjectsAndClearList(roomSelectionKeyItems);
  Util::ShowPicture(*progressGoalIcon, roomData->iconSmallUrl, roomData->isImageEmbedded);
  int have = 0, total = 0;
  for (const auto& [key, needed] : roomData->unlockKeys) {
    // Surplus keys of one kind must not make up for missing ones of another. If 3 and 2 are needed
    // and the player has 5 and 1, this counts 3 + 1 = 4 of 5, not 6.
    have += std::min(DataManager::Instance()->userData->GetUserCollectionKeyItemsCount(*key), needed);
    total += needed;
    RoomSelectionKeyItem& counter = keyItemTemplate.Instantiate(keyLayoutGroup->Object());
    counter.InitKey(key, needed);
    counter.SetCounts(false);
    roomSelectionKeyItems.emplace_back(counter);
  }
  // A city that needs no keys would divide by zero; its bar is full instead, and the sign for
  // readiness shows because 0 >= 0.
  roomUnlockProgressBar->SetValue(total > 0 ? static_cast<float>(have) / static_cast<float>(total) : 1);
  roomUnlockProgressBarText->SetText(std::to_string(have) + "/" + std::to_string(total));
  progressNotification->SetActive(have >= total);
  // When the city costs only one kind of key, a bar with the sum would only repeat the counter of that key.
  const bool hasSum = roomSelectionKeyItems.size() != 1;
  roomUnlockProgressBar->Object().SetActive(hasSum);
  keysCaption->Object().SetActive(!hasSum);
  // With no counters, SetKeyItemsCellSize would compute 0 rows and then divide by them.
  if (!roomSelectionKeyItems.empty())
    SetKeyItemsCellSize(static_cast<int>(roomSelectionKeyItems.size()), keyPreferedCountInRow, keyMinCountInRow);
}

// Both divisions round up, which spreads the keys evenly. Four keys with 3 preferred give (4 + 2)
// / 3 = 2 rows and (4 + 1) / 2 = 2 per row, not 3 and 1. Both `count` and `preferred` must be at
// least 1.
void RoomSelectionItem::SetKeyItemsCellSize(int count, int preferred, int minimum) {
  const int rows = (count + preferred - 1) / preferred, perRow = (count + rows - 1) / rows;
  const Edges& margins = keyLayoutGroup->Padding();
  const Vec2 spacing = keyLayoutGroup->Spacing();
  const float available = keyLayoutGroup->Object().Rect().Size().x - margins.Horizontal();
  const auto widthFor = [&](int cells) { return (available - static_cast<float>(cells - 1) * spacing.x) / static_cast<float>(cells); };
  const float aspect = RoomSelectionKeyItem::Size.y / RoomSelectionKeyItem::Size.x;
  // Cells never get wider than in a row of `minimum`. With 540 available and a spacing of 8, two
  // cells are 266 wide each; a single key also gets 266, not the full 540.
  const float width = std::min(widthFor(perRow), widthFor(minimum));
  const float height = (spacing.y + aspect * width) * static_cast<float>(rows) - spacing.y;

  RectTransform& container = keysContainerTransform->Rect();
  // The board stays at least as tall as one row of the widest cells, so three narrow keys don't
  // make it lower than two wide ones.
  container.SetSize({container.Size().x, std::max(aspect * widthFor(minimum), height) + margins.Vertical()});
  keyLayoutGroup->SetCellSize({width, aspect * width});
  keyLayoutGroup->SetColumns(perRow);
}

// --- looks ---

void RoomSelectionItem::ToogleSkeletonAnimation(bool isActive) {
  Skeleton& skeleton = CitySkeleton();
  // A city with only a still picture has nothing to animate.
  if (skeleton.Data().Parts().empty()) return;
  // The starting values are set first, so that Initialize begins with them. The still pose does
  // not loop.
  skeleton.startingAnimation = isActive ? LobbyMainViewCitySkeletonController::Idle : LobbyMainViewCitySkeletonController::Static;
  skeleton.startingLoop = isActive;
  skeleton.Initialize();
}

void RoomSelectionItem::SetVisibleLocked() {
  LockedImage().SetActive(false);
  LockedCity().SetActive(true);
  lockedContainer->SetActive(true);
  panels->Object().Parent()->SetActive(false);
  // A new player sees this city before anything else. So the lock hangs small on the rock below, and doesn't cover the city.
  lockedContainer->Rect().SetAnchoredPosition({0, -270});
  lockedContainer->SetLocalScale(0.55F);
  // Changes only the tint and keeps the current opacity, which belongs to FadeCity.
  CitySkeleton().color = skeletonLockedColor.WithAlpha(CitySkeleton().color.a);
}

void RoomSelectionItem::SetRaycastActive(bool active) { tapArea->takesTaps = active; }

void RoomSelectionItem::SetAlphaValueAndFade(float newAlpha) {
  // The opacity is stored even while the cell stays unseen, because FadeCityToInitialAlpha needs
  // it as its goal.
  alpha = newAlpha;
  const DataManager& data = *DataManager::Instance();
  const bool staysUnseen = isFirstTimeShow && data.isFirstSession && data.userData->totalMatchesCount == 0;
  FadeCity(staysUnseen ? 0 : alpha);
}

void RoomSelectionItem::FadeCityToInitialAlpha(float fraction) {
  // From now on SetAlphaValueAndFade shows the opacity directly. A stored alpha of 0.6 at fraction
  // 0.5 gives 0.3.
  isFirstTimeShow = false;
  FadeCity(alpha * fraction);
}

void RoomSelectionItem::FadeCity(float shownAlpha) {
  // Rounding can leave a city that should be invisible with a tiny opacity. It would still be drawn, and its pictures would stay in memory.
  shownAlpha = shownAlpha < 0.001F ? 0 : Clamp01(shownAlpha);
  for (const auto& skeleton : skeletonFadeElements) skeleton->color.a = shownAlpha;
  for (const auto& image : imageFadeElements) image->color.a = shownAlpha;
  // Signs appear only in the last quarter of the way to the focus: nearness 0.75 gives 0, 0.9
  // gives 0.6 and 1 gives 1. SetNearness only stores its value, so it takes effect with the next
  // fade.
  panels->alpha = shownAlpha * Clamp01(nearness * 4 - 3);
}

// Uses the group around the padlock, so it doesn't overwrite the opacity that FadeCity gives the
// lock's pictures.
void RoomSelectionItem::FadeLock(float lockAlpha) { lockGroup->alpha = lockAlpha; }

void RoomSelectionItem::TintLockedCity(float amount) {
  // Replaces the whole colour, including the opacity set by FadeCity. At 0 the picture is untinted
  // with the remembered alpha. A later FadeCity changes only the opacity and keeps the tint.
  lockedCityImage->color = Lerp(colors::White.WithAlpha(alpha), selectedLockedColor, Clamp01(amount));
}

}  // namespace ludo
