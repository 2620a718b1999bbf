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

// The main menu: the cities, the player's counters, the key bar, the race button and the ways into a match. Each time it is shown it
// presents what the last match has brought and what follows from that: rewards, keys, a new city, levels, the race. It only presents;
// the match has credited its rewards, and `GameLobbyController` credits the rest.
class LobbyMainView : public AView, public IRewardTargetProvider {
 public:
  static constexpr int FirstLeaderBoardStartDelay = -600;  // seconds
  // Seconds for which the race doesn't invite a player again who has closed its invitation, unless they come back from a match.
  static constexpr double RaceInvitationPause = 600;
  static constexpr float TopBarHeight = 190;

  static LobbyMainView& Build(SceneObject& parent);

  // --- widgets that the cities, the race and the tutorial work with too ---
  // The free room behind the controls, where the carousel stands, and a layer of the same size in front of them.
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
  // Tinted with the current city's two colours.
  std::vector<Ref<Image>> roomPassiveColorItems, roomActiveColorItems;
  // Come last when the game is opened for the first time.
  std::vector<Ref<SceneObject>> firstTimeShowElements;
  // What the tutorial hides while it presents the first city.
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
  // The first city keeps its lock until the first win, and then until the tutorial comes with the key.
  static bool IsFirstCityDue();
  // Whether it is shown and stays so: nothing is left to present, no dialog is open, and the player isn't on the way to a match.
  bool IsSettled() const;
  bool IsBusy() const override;
  // A city is opening. The view must not be changed meanwhile: that would stop the presentation, which alone gives the taps back.
  bool IsUnlockingRoom() const { return isUnlockingRoom; }
  GetRewardEffect* GetRewardTargetObject(RewardType type) override;
  // The key's cell in the open key popup, else the collections in the bar.
  GetRewardEffect* GetRewardTargetObject(CollectionItemType type, const std::string& id) override;

  // --- for the carousel and the unlock presentation ---
  void UpdatePlayButtons(bool isUnlocked);
  void UpdateRoomName(const RoomData& roomData);
  void SwitchRoomNameContainer(bool active);
  // Clears the way for the moving cities.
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

  // --- for everybody ---
  // Shows the player's balances, less what the last match has brought and the lobby has still to present.
  void UpdateUserInfo();
  void UpdatePlayerLevelPanel(const LevelUpData* levelUpData) { playerInfo->SetNextLevelProgress(levelUpData); }
  void UpdateNavigationBar();
  // Leads to the set-up of a match, as soon as the remote configuration is known.
  void ShowGameModeSelectionView();
  void ShowShopView(ShopCategory category);
  void ShowSettingMenu();
  // The glitter of the Play button. It is off while something is being presented.
  void EnableButtonEffect();
  void DisableButtonEffect();

 private:
  // The results of one run of the level-up step. A city unlock in between doesn't end the run.
  struct LevelUpRun {
    bool levelupShown = false, unlocksRace = false, backToGameLobby = false;
  };

  static GameLobbyController& Controller();
  // The skip-tutorial variant before the first win, which shows the bare first city.
  static bool IsIntro();
  static bool IsShopUnlocked();
  bool IsFirstSessionFirstShow() const;

  // Showing.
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

  // Buttons.
  void OnAvatarClick();
  void OnShowShopViewCoinClick();
  void OnShowShopViewGemClick();
  void OnPlayButtonClick();
  Routine Play();
  // Before every match, a new player is asked whether they want the tutorial. For a player who doesn't, `show` and `skipped` lead on.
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

  // What the settings ask for.
  void OnSocialLogin(ESocialType type);
  // Whether the backend has said which log-ins lead to the player. Only then the settings show them.
  Task<bool> CheckLogins();
  Task<> LeaveAccount();
  void OnLanguageChange(const std::string& language);
  void OnSettingChange(bool isMusicOn, bool isSoundOn, bool isHapticsOn);

  // After a match, step by step: the rewards, ...
  void ShowRewardDistributeDialog(Callback<void(bool)> onComplete);
  void OpenCityUnlockKeyPopupFromRewardDistributeDialog();
  void HideRewardDistributeDialog();
  void HideCityUnlockKeyPopup();
  void UpdateBalances();
  void RewardDistributeDialogComplete(bool showed) { InitNextRoomContainer(showed); }
  // ... the key bar, ...
  void InitNextRoomContainer(bool withAnimation);
  void ReceiveFromOutside();
  void SetNextRoomProgress(const RoomData& nextRoomData, bool withAnimation);
  Routine AnimateNextRoomProgress(int userKeysCount, int countToUnlock, bool withAnimation);
  void ShowKeyCount(float keys, int countToUnlock);
  bool MayUnlockRoom() const;
  void NextRoomProgressComplete(bool shouldUnlockNextRoom);
  // ... the next city, ...
  void NextRoomUnlock(Callback<void()> onComplete);
  static void SendRoomUnlockedEvent(const RoomData& room);
  void RoomUnlockComplete(bool unlocked);
  // ... the levels, ...
  void TryToShowLevelup(bool backToGameLobby);
  void ShowLevelUpDialog(Callback<void()> onComplete);
  void ClaimLevelUp(const LevelUpData& step);
  void ApplyUserClaimedRewards();
  void PresentProgress();
  static void SendRewardEvent(const DataList<ChestData>& chests);
  static bool IsLevelUpDialogOpen();
  void LevelUpsComplete();
  void BackToGameLobby();
  // ... and the race.
  void ShowLeaderBoardTutorialIfNecessary(bool playLeaderboardItemFlyAnimation);
  Routine ForceOpenLeaderBoardTutorial();
  void ShowLeaderBoardTutorial();
  void OnLeaderBoardClicked();
  void UpdateLeaderBoard();
  void UpdateRemainingLeaderBoardTimer();

  // The look.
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

  // Of this visit to the lobby.
  bool isAlreadyShown = false, isPlayButtonClicked = false;
  bool nextRoomClaimable = false;  // a city has been unlocked; another one waits for the next visit
  bool isUnlockingRoom = false, unlockAnimationPlaying = false;
  int lastUserKeysCount = 0;            // as the key bar showed it last
  double raceInvitationsRestUntil = 0;  // the player has closed one
  Vec2 playButtonStartScale;
  LevelUpRun levelUpRun;
  RoutineHandle firstShow, playTap, keyBarFill, raceInvitation;
  Ref<SceneObject> hand;
  Ref<LeaderBoardManager> leaderBoardManager;
  // Of this show.
  bool changingSceneStarted = false, showingLeaderBoardTutorial = false, levelupFlowCompleted = false;
  bool hasNewsToPresent = false;  // a new level or city, perhaps, though no match was played
};

}  // namespace ludo
