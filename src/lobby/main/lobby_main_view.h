#pragma once

#include "core/ui/start_button_effects.h"
#include "core/ui/view.h"
#include "data/records/user_data.h"
#include "lobby/main/player_info_panel.h"
#include "lobby/main/player_reward_panel.h"

namespace ludo {

class CityFirstAppearanceSkeletonController;
class GameLobbyController;
class LeaderBoardManager;
class LeaderboardButtonFlyAnimation;
class LobbyMainViewCitySkeletonController;
class RoomSelection;
class RoomUnlockToolTip;
class SkeletonView;
enum class ShopCategory;

// The main menu: the cities, the player's counters, the key bar, the race button and the ways into a match. Each time it is shown it
// presents what the last match has brought and what follows from that: rewards, keys, a new city, levels, the race. It only presents;
// the match has credited its rewards, and `GameLobbyController` credits the rest.
class LobbyMainView : public AView, public IRewardTargetProvider {
 public:
  static constexpr const char* SkeletonIconStaticAnimationName = "static";
  static constexpr int FirstLeaderBoardStartDelay = -600;  // seconds
  static constexpr float TopBarHeight = 190;

  static LobbyMainView& Build(SceneObject& parent);

  // --- widgets that the cities, the race and the tutorial work with too ---
  // The free room behind the controls, where the carousel stands, and a layer of the same size in front of them.
  Ref<SceneObject> cityStage, cityOverlay;
  Ref<SceneObject> topPanel;
  Ref<PlayerRewardPanel> coinRewardPanel, gemRewardPanel;
  Ref<Button> playButton, playToUnlockButton, okButton, friendsAndLocalButton, privateLocalButton, settingButton, cityInfoButton,
      nextRoomProgressButton, playerInfoButton, leaderBoardButton;
  Ref<SceneObject> nextRoomUnlockContainer, roomNameContainer;
  Ref<Slider> roomUnlockProgressBar;
  Ref<Label> roomUnlockProgressBarText, roomDisplayName;
  Ref<Image> nextRoomIcon, leaderBoardButtonImage;
  Ref<Animator> nextRoomBounce;
  // Tinted with the current city's two colours.
  std::vector<Ref<Image>> roomPassiveColorItems, roomActiveColorItems;
  // Come last when the game is opened for the first time.
  std::vector<Ref<SceneObject>> firstTimeShowElements;
  // What the tutorial hides while it presents the first city.
  std::vector<Ref<SceneObject>> controlElements;

  // --- built into the view by the cities and the race ---
  Ref<RoomSelection> roomSelection;
  Ref<SkeletonView> roomSkeletonImage;
  Ref<LobbyMainViewCitySkeletonController> citySkeletonController;
  Ref<CityFirstAppearanceSkeletonController> cityFirstAppearanceSkeletonController;
  Ref<RoomUnlockToolTip> roomUnlcok;
  Ref<SceneObject> redRibbonName;
  Ref<LeaderboardButtonFlyAnimation> leaderboardButtonFlyAnimation;

  void OnCreate() override;
  void Show(Callback<void()> onHide) override;
  void Hide(bool showPrevouse) override;
  GetRewardEffect* GetRewardTargetObject(RewardType type) override;
  // The key's cell in the open key popup, else the collections in the bar.
  GetRewardEffect* GetRewardTargetObject(CollectionItemType type, const std::string& id) override;

  // --- for the carousel and the unlock presentation ---
  void UpdatePlayButtons(bool isUnlocked);
  void UpdateRoomName(const RoomData& roomData);
  void SwitchRoomNameContainer(bool active);
  // Clears the way for the moving cities.
  void RoomDragStarted();
  void SetFirstRoomSkelet(SkeletonView& graphic);
  void UnlockAnimationNameDone() { unlockAnimationPlaying = false; }

  // --- for the tutorial ---
  void ShowLocationUnlock();
  void ShowLocationActive();
  // Starts a training match.
  void StartNextGame();
  void SkipTutorialMatchData();

  // --- for the race ---
  // Shows the button to a player who has joined a race and not yet claimed its reward.
  void InitLeaderboardButton();
  void DeActiveLeaderBoardButton() { leaderBoardButton->Object().SetActive(false); }
  void PlayLeaderBoardButtonAnim(Callback<void()> flyCompleted);
  // Opens the ranking, unless a dialog is open.
  void ShowLeaderBoard();

  // --- for everybody ---
  // Shows the player's balances, less what the last match has brought and the lobby has still to present.
  void UpdateUserInfo();
  void UpdatePlayerLevelPanel(const LevelUpData* levelUpData) { playerInfo->SetNextLevelProgress(levelUpData); }
  void UpdateNavigationBar();
  void ShowShopView(ShopCategory category);
  // The glitter of the Play button, which rests while something else has the stage.
  void EnableButtonEffect();
  void DisableButtonEffect();

 private:
  //PRIVATE
  Ref<PlayerInfoPanel> playerInfo;
  Ref<StartButtonEffects> playButtonAccentEffects;
  Ref<SceneObject> playButtonGlareEffects, nextRoomNotificationIcon;
  Ref<Label> playButtonText, currentUserRank, timeRemainingLeaderBoard;
  Ref<Button> settingsButton, cheatLevelUpButton, accountResetButton;  // debugging aids
  RewardObjectDictionary collectedRewardsTargets;
  bool unlockAnimationPlaying = false;

  // The look.
  void BuildTopBar(SceneObject& parent);
  void BuildRoomName(SceneObject& parent);
  void BuildKeyBar(SceneObject& parent);
  void BuildPlayButtons(SceneObject& parent);
  void BuildSideButtons(SceneObject& parent);
  void BuildRaceButton(SceneObject& parent);
  void BuildDebugButtons(SceneObject& parent);
};

}  // namespace ludo
