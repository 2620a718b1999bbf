#pragma once

#include "data/records/rooms.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "services/startup/scene_controller.h"

namespace ludo {

// The controller of the lobby scene. It credits what waits from the last match, opens the first view, holds the rule by which keys unlock
// a city, and plays the lobby's part in the tutorial. What the player sees of all that is `LobbyMainView`'s business.
class GameLobbyController : public SceneController, public ITutorialLobbyFunctionalityProvider {
 public:
  // The key that the tutorial's first city costs.
  static constexpr const char* BlueKeyId = "6576c8dd79a6044862b3f740";

  // None in the other scenes.
  static GameLobbyController* Instance() { return dynamic_cast<GameLobbyController*>(SceneController::Instance()); }

  // Around the views, the bar and the popups; dialogs stand outside it.
  Ref<CanvasGroup> canvasGroup;
  Ref<SceneObject> background;
  Ref<Image> backgroundImage;
  // Covers the scene until its first view stands.
  Ref<Animator> loadingTransitionAnimator;
  // What the tutorial hides while it presents the first city.
  std::vector<Ref<SceneObject>> allControlElements;

  void Initialize() override;
  void OnStart() override;
  void ChangeUserInfo(const std::string& newName, const std::string& avatarUrl, bool backToLobby) override;

  // --- rewards ---
  // Credits `GameData::UserClaimedRewards`, once.
  void ApplyUserClaimedRewards();
  void ApplyShopPurchasedRewards(const DataList<RewardData>& rewards);
  // How far (0 to 1) so much experience is between the feature that opened last and the next one.
  float GetFeatureProgress(int userLevel, int upcomingExp) const;

  // --- cities ---
  // Makes a city the current one, also for the next start.
  void InitRoom(std::shared_ptr<RoomData> roomData);
  std::shared_ptr<RoomData> GetLastUnlockedRoom() const;
  // None behind the last city.
  std::shared_ptr<RoomData> GetNextLockedRoom() const;
  // Spends the keys, credits the city's chest and saves. Whether the player holds the keys is the caller's business.
  void UnlockRoom(std::shared_ptr<RoomData> roomToUnlock);
  // Shows the lobby anew in that city.
  void SetNewUnlockedRoom(std::shared_ptr<RoomData> roomToUnlock);

  // --- the whole lobby ---
  // One switch, not a counter: the last call wins.
  void BlockUiTouches() { canvasGroup->takesTaps = false; }
  void AllowUiTouches() { canvasGroup->takesTaps = true; }
  void ShowControlElements(bool activate);
  void ShowLoadingOverlay();
  void HideLoadingOverlay();
  // Forgets everything that this device has stored and starts the app anew.
  void ResetApp();

  // --- for the tutorial ---
  void ShowLocationUnlock() override;
  void ShowLocationActive() override;
  void StartNextGame() override;

 private:
  Routine ShowQueuedView();
  Routine HandOverToTutorial();
};

}  // namespace ludo
