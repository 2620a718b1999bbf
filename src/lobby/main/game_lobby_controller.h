#pragma once

#include "data/records/rooms.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "services/startup/scene_controller.h"

namespace ludo {

// The controller of the lobby scene. It credits the rewards that are left from the last match, opens the first view, decides which city is
// the next to unlock and what that costs, and plays the lobby's part in the tutorial. `LobbyMainView` shows all this to the player.
class GameLobbyController : public SceneController, public ITutorialLobbyFunctionalityProvider {
 public:
  // The key that the tutorial's first city costs.
  static constexpr const char* BlueKeyId = "6576c8dd79a6044862b3f740";

  // The lobby's controller; none in the other scenes.
  static GameLobbyController* Instance() { return dynamic_cast<GameLobbyController*>(SceneController::Instance()); }

  // Contains the views, the bar and the popups, but not the dialogs.
  Ref<CanvasGroup> canvasGroup;
  Ref<SceneObject> background;
  Ref<Image> backgroundImage;
  // Covers the scene until its first view is shown.
  Ref<Animator> loadingTransitionAnimator;
  // Hidden while the tutorial presents the first city.
  std::vector<Ref<SceneObject>> allControlElements;

  void Initialize() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void ChangeUserInfo(const std::string& newName, const std::string& avatarUrl, bool backToLobby) override;

  // --- rewards ---
  // Gives the player the rewards in `GameData::UserClaimedRewards`, and empties that list.
  void ApplyUserClaimedRewards();
  void ApplyShopPurchasedRewards(const DataList<RewardData>& rewards);
  // How much of the way from the last unlocked feature (0) to the next one (1) is done with `upcomingExp` points of experience.
  float GetFeatureProgress(int userLevel, int upcomingExp) const;

  // --- cities ---
  // Makes a city the current one, also for the next start.
  void InitRoom(std::shared_ptr<RoomData> roomData);
  std::shared_ptr<RoomData> GetLastUnlockedRoom() const;
  // The next city to unlock; none when all cities are unlocked.
  std::shared_ptr<RoomData> GetNextLockedRoom() const;
  // Spends the keys, credits the city's chest and saves. The caller must check that the player has the keys.
  void UnlockRoom(std::shared_ptr<RoomData> roomToUnlock);
  // Shows the lobby again, with this city in focus.
  void SetNewUnlockedRoom(std::shared_ptr<RoomData> roomToUnlock);

  // --- the whole lobby ---
  // The calls are not counted: one `AllowUiTouches` undoes any number of `BlockUiTouches`.
  void BlockUiTouches() { canvasGroup->takesTaps = false; }
  void AllowUiTouches() { canvasGroup->takesTaps = true; }
  void ShowControlElements(bool activate);
  void ShowLoadingOverlay();
  void HideLoadingOverlay();
  // Deletes everything that the game has stored on this device, and restarts the app.
  void ResetApp();

  // --- for the tutorial ---
  void ShowLocationUnlock() override;
  void ShowLocationActive() override;
  void StartNextGame() override;

 private:
  Routine ShowQueuedView();

  bool isTutorialDue = false;
};

}  // namespace ludo
