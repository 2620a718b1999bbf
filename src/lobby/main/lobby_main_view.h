#pragma once

#include "core/ui/start_button_effects.h"
#include "core/ui/view.h"
#include "data/records/data.h"
#include "lobby/main/player_info_panel.h"
#include "lobby/main/player_reward_panel.h"
#include "platform/loop/task.h"

namespace ludo {

class CityFirstAppearanceSkeletonController;
class GameLobbyController;
class LeaderBoardManager;
class LeaderboardButtonFlyAnimation;
class RoomSelection;
class RoomUnlockToolTip;
class Skeleton;
struct ChestData;
struct LevelUpData;
struct RoomData;
enum class ESocialType;
enum class ShopCategory;

// The main menu: the cities, the player's counters, the key bar, the race button and the buttons that lead to a match. Each time it is
// shown, it presents what the last match has brought and what follows from that: rewards, keys, a new city, levels, the race. It only
// presents these things. The match has credited its own rewards, and `GameLobbyController` credits the rest.
class LobbyMainView : public AView, public IRewardTargetProvider {
 public:
  static constexpr int FirstLeaderBoardStartDelay = -600;  // seconds; the first race has begun ten minutes ago
  // Seconds before a player who has closed the invitation to the race is invited again.
  static constexpr double RaceInvitationPause = 600;
  static constexpr float TopBarHeight = 190;

  static LobbyMainView& Build(SceneObject& parent);

  // --- widgets that the cities, the race and the tutorial also use ---
  // The free area behind the controls, in which the carousel stands, and a layer of the same size in front of them.
  Ref<SceneObject> cityStage, cityOverlay;
  Ref<SceneObject> topPanel;
  Ref<PlayerRewardPanel> coinRewardPanel, gemRewardPanel;
  Ref<Button> playButton, playToUnlockButton, okButton, friendsAndLocalButton, privateLocalButton, settingButton, cityInfoButton,
      nextRoomProgressButton, playerInfoButton, leaderBoardButton, previousCityButton;
  Ref<SceneObject> nextRoomUnlockContainer, roomNameContainer, roomNamePanel;
  Ref<Slider> roomUnlockProgressBar;
  Ref<Label> roomUnlockProgressBarText, roomDisplayName;
  Ref<Image> nextRoomIcon, nextRoomKeyIcon, leaderBoardButtonImage, previousCityImage;
  Ref<Animator> nextRoomBounce;
  // Tinted with the two colours of the current city.
  std::vector<Ref<Image>> roomPassiveColorItems, roomActiveColorItems;
  // Shown last when the game is opened for the first time.
  std::vector<Ref<SceneObject>> firstTimeShowElements;
  // Hidden while the tutorial presents the first city.
  std::vector<Ref<SceneObject>> controlElements;

  // --- built into the view by the cities ---
  Ref<RoomSelection> roomSelection;
  Ref<CityFirstAppearanceSkeletonController> cityFirstAppearanceSkeletonController;
  Ref<RoomUnlockToolTip> roomUnlcok;
  Ref<SceneObject> redRibbonName;

  void OnCreate() override;
  void Show(Callback<void()> onHide) override;
  void Hide(bool showPrevouse) override;
  void OnUpdate() override;
  // Whether the first city is still locked. It is until the player's first win, and after that until the tutorial opens it.
  static bool IsFirstCityDue();
  // Whether the view is shown and will stay: nothing is left to present, no dialog is open, and the player isn't on the way to a match.
  bool IsSettled() const;
  bool IsBusy() const override;
  // Whether a new city is being presented. Don't change the view meanwhile: that would stop the presentation, and taps would stay blocked.
  bool IsUnlockingRoom() const { return isUnlockingRoom; }
  GetRewardEffect* GetRewardTargetObject(RewardType type) override;
  // The key's cell if the key popup is open, otherwise the button of the collections in the navigation bar.
  GetRewardEffect* GetRewardTargetObject(CollectionItemType type, const std::string& id) override;

  // --- for the carousel and the unlock presentation ---
  void UpdatePlayButtons(bool isUnlocked);
  void UpdateRoomName(const RoomData& roomData);
  void SwitchRoomNameContainer(bool active);
  // Hides the buttons while the cities move.
  void RoomDragStarted();
  void SetFirstRoomSkelet(Skeleton& graphic);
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

  // --- for all callers ---
  // Shows the player's balances, without what the last match has brought and the lobby has not presented yet.
  void UpdateUserInfo();
  void UpdatePlayerLevelPanel(const LevelUpData* levelUpData) { playerInfo->SetNextLevelProgress(levelUpData); }
  void UpdateNavigationBar();
  // Opens the set-up of a match, as soon as the remote configuration is known.
  void ShowGameModeSelectionView();
  void ShowShopView(ShopCategory category);
  void ShowSettingMenu();
  // The glitter of the Play button. It is off while something is being presented.
  void EnableButtonEffect();
  void DisableButtonEffect();

 private:
  // What has happened since the lobby began to present new levels. Unlocking a city in between doesn't reset it.
  struct LevelUpRun {
    bool levelupShown = false, unlocksRace = false, backToGameLobby = false;
  };

  static GameLobbyController& Controller();
  // Whether the lobby shows only the first city. That is so in the skip-tutorial variant until the player's first win.
  static bool IsIntro();
  static bool IsShopUnlocked();
  bool IsFirstSessionFirstShow() const;

  // --- showing the view ---
  void SetUpButtons();
  void SetUpDebugButtons();
  void RefreshView();
  void InitCurrentRoom();
  void TintWith(const RoomData& room);
  void PlayRoomSkeletonAnimation();
  void CurrencyButtonsStateUpdate();
  void PlayButtonSetUp();
  void ShowCurrentRoomSelectionView();
  void ShowRoomSelectionView(const std::shared_ptr<RoomData>& roomData);
  void ShowControlElements();
  void ShowNavigationBar();
  void ShowAllOrIntro();
  Routine TimedFirstShowOfMainScreen();
  void OnAppearanceAnimationComplete();
  void ShowHand();
  void PointAtPlay();
  void HideHand();

  // --- taps on the buttons ---
  void OnAvatarClick();
  void OnShowShopViewCoinClick();
  void OnShowShopViewGemClick();
  void OnPlayButtonClick();
  Routine Play();
  // Before a match, a new player is asked whether they want the tutorial. If the player declines, `show` or `skipped` is called, which
  // opens the set-up of the match.
  static bool IsTutorialQuestionOpen();
  void GoToSetUp(Callback<void()> show);
  void ShowTutorialSkipDialog(Callback<void()> skipped);
  void SendTutorialSkipEvent(const std::string& answer);
  void OnRemoteConfigFetched();
  void OnPlayToUnlockButtonClick();
  void OnFriendsAndLocalButtonCLick();
  void OnShowSettingsViewCLick();
  void OnOkButtonCLick();
  void OpenCityPossibleRewardsPopup() { OpenCityRewardsKeyPopup(true); }
  void OpenCityUnlockKeyPopupByClick() { OpenCityUnlockKeyPopup(true); }
  void OpenCityRewardsKeyPopup(bool hideOnOutsideTap);
  void OpenCityUnlockKeyPopup(bool hideOnOutsideTap);
  Vec2 PopupPointAbove(const Button& button) const;

  // --- what the player does in the settings ---
  void OnSocialLogin(ESocialType type);
  // Asks the backend which log-ins belong to the player, so that the settings show only those. False if the backend doesn't answer.
  Task<bool> CheckLogins();
  Task<> LeaveAccount();
  void OnLanguageChange(const std::string& language);
  void OnSettingChange(bool isMusicOn, bool isSoundOn, bool isHapticsOn);

  // --- after a match, step 1: rewards fly to their counters ---
  void ShowRewardDistributeDialog(Callback<void(bool)> onComplete);
  void OpenCityUnlockKeyPopupFromRewardDistributeDialog();
  void HideRewardDistributeDialog();
  void HideCityUnlockKeyPopup();
  void UpdateBalances();
  void RewardDistributeDialogComplete(bool showed) { InitNextRoomContainer(showed); }
  // --- after a match, step 2: the key bar fills ---
  void InitNextRoomContainer(bool withAnimation);
  void ReceiveFromOutside();
  void SetNextRoomProgress(const RoomData& nextRoomData, bool withAnimation);
  Routine AnimateNextRoomProgress(int userKeysCount, int countToUnlock, bool withAnimation);
  void ShowKeyCount(float keys, int countToUnlock);
  bool MayUnlockRoom() const;
  void NextRoomProgressComplete(bool shouldUnlockNextRoom);
  // --- after a match, step 3: the next city opens ---
  void NextRoomUnlock(Callback<void()> onComplete);
  static void SendRoomUnlockedEvent(const RoomData& room);
  void RoomUnlockComplete(bool unlocked);
  // --- after a match, step 4: new levels are celebrated ---
  void TryToShowLevelup(bool backToGameLobby);
  void ShowLevelUpDialog(Callback<void()> onComplete);
  void ClaimLevelUp(const LevelUpData& step);
  void ApplyUserClaimedRewards();
  void PresentProgress();
  static void SendRewardEvent(const DataList<ChestData>& chests);
  static bool IsLevelUpDialogOpen();
  void LevelUpsComplete();
  void BackToGameLobby();
  // --- after a match, step 5: the player is invited to the race ---
  void ShowLeaderBoardTutorialIfNecessary(bool playLeaderboardItemFlyAnimation);
  Routine ForceOpenLeaderBoardTutorial();
  void ShowLeaderBoardTutorial();
  void OnLeaderBoardClicked();
  void UpdateLeaderBoard();
  void UpdateRemainingLeaderBoardTimer();

  // --- the look ---
  void BuildTopBar(SceneObject& parent);
  void BuildRoomName(SceneObject& parent);
  void BuildPreviousCity(SceneObject& parent);
  void BuildKeyBar(SceneObject& parent);
  void BuildPlayButtons(SceneObject& parent);
  void BuildSideButtons(SceneObject& parent);
  void BuildRaceButton(SceneObject& parent);
  void BuildDebugButtons(SceneObject& parent);

  Ref<PlayerInfoPanel> playerInfo;
  Ref<StartButtonEffects> playButtonAccentEffects;
  Ref<SceneObject> playButtonGlareEffects, nextRoomNotificationIcon;
  Ref<Label> currentUserRank, timeRemainingLeaderBoard;
  Ref<LeaderboardButtonFlyAnimation> leaderboardButtonFlyAnimation;
  Ref<Button> settingsButton, cheatLevelUpButton, accountResetButton;  // debugging aids
  RewardObjectDictionary collectedRewardsTargets;
  float cityUnlockKeyPopupOffset = -14;  // canvas units; a button's area reaches above its picture
  // Seconds.
  float nextRoomProgressAnimationDuration = 0.8F, rewardKeysPopupHideDelay = 0.7F, waitTimeToForceOpenLBTutorial = 0.8F;
  float firstTimeDelayShowCities = 0.2F, firstTimeDelayShowTutorial = 0.7F, firstTimeDelayShowMainElements = 0.3F,
        firstTimeDelayShowHand = 1.2F;

  // State of this visit to the lobby.
  bool isAlreadyShown = false, isPlayButtonClicked = false;
  bool nextRoomClaimable = false;  // a city has been unlocked; the next one has to wait for the next visit
  bool isUnlockingRoom = false, unlockAnimationPlaying = false;
  int lastUserKeysCount = 0;  // the number that the key bar showed last
  Vec2 playButtonStartScale;
  LevelUpRun levelUpRun;
  RoutineHandle firstShow, playTap, keyBarFill, raceInvitation;
  Ref<SceneObject> hand;
  Ref<LeaderBoardManager> leaderBoardManager;
  // State since the view was last shown.
  bool changingSceneStarted = false, showingLeaderBoardTutorial = false, levelupFlowCompleted = false;
  bool hasNewsToPresent = false;  // balances have changed without a match, which may bring a new level or city
};

}  // namespace ludo
