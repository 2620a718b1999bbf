/*
 * Runs the interface around the board: player panels, goal, game mode, exit buttons and the veils
 * over yards. `Initialize` connects the buttons and screen events, the `Init` methods store what
 * the match supplies, and `InitPlayerPanels` builds the panels. Things that belong to a place on
 * the board are converted from the world through the camera to their parent's rectangle, so they
 * must be placed again when the camera or the screen changes. `BannerSafeArea` asks for this
 * through `UpdatePlayerPanelsPosition`, while the goal follows screen and keyboard events by
 * itself.
 */
#include "match_ui/hud/game_view_controller.h"

#include "core/ui/dialog_manager.h"
#include "core/ui/popup_manager.h"
#include "core/ui/ui_hover_listener.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/features.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "match_ui/hud/keyboard_safe_area.h"
#include "platform/device/screen.h"
#include "platform/scene/camera.h"
#include "platform/ui/interface.h"
#include "platform/ui/rect_transform.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"
#include "tutorial/actionable_object.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// Converts a point of the world into a point of an interface rectangle.
std::optional<Vec2> PlaceOn(SceneObject& rectangle, Vec2 world) { return rectangle.Rect().ScreenToLocal(Camera::WorldToScreen(world)); }

}  // namespace

void GameViewController::Initialize() {
  exitBtn->onClick.Add({this, &GameViewController::SendQuitEvent});
  exitBtn->onClick.Add({this, &GameViewController::TryToEndGame});
  // Unlike `exitBtn`, this button sends no quit event.
  finishExitBtn->onClick.Add({this, &GameViewController::TryToEndGame});
  finishExitBtn->Object().SetActive(false);
  rubberBandingRoundContainer->SetActive(false);
  gameInfoButton->onClick.Add({this, &GameViewController::OnGameInfoButtonClick});
  goalInfoContainer->SetActive(false);
  gameModeContainer->SetActive(false);
  Screen::Changed().AddOnce({this, &GameViewController::UpdateGoalsContainerPosition});
  KeyboardSafeArea::OnScreenVisibleHeightChange().Add({this, [this](bool) { UpdateGoalsContainerPosition(); }});
}

void GameViewController::Init(IGameInfoProvider& infoProvider, Callback<void()> onExitHandler, Callback<bool()> isChatWriting,
                              Callback<bool()> activePlayerIsOwnerHandler) {
  // This keeps the address and not a copy, so the provider must live as long as it is used here.
  // The shorter `Init` leaves it unset, and `SendQuitEvent` allows for that.
  gameInfoProvider = &infoProvider;
  checkChatWritingView = std::move(isChatWriting);
  Init(std::move(onExitHandler), std::move(activePlayerIsOwnerHandler));
}

void GameViewController::Init(Callback<void()> onExitHandler, Callback<bool()> activePlayerIsOwnerHandler) {
  onExit = std::move(onExitHandler);
  activePlayerIsOwner = std::move(activePlayerIsOwnerHandler);
}

void GameViewController::InitPlayerPanels(IGameInfoProvider& infoProvider, float uiScaleFactor, const std::vector<IShownSeat*>& players,
                                          float worldBoardSize, int diceCount, int playerMaxCount, bool tutorialMatch) {
  auto user = DataManager::Instance()->userData;
  // In a resumed match or a match with friends, the panels need not scroll through avatars as if
  // they were still looking for players. A tutorial match does not count as resumed, even if the
  // user has an unfinished game.
  const bool seatsAreKnown = (user && user->HasUncompleteGame() && !tutorialMatch) || infoProvider.IsPlayWithFriendsMatch();
  goalPanelContainer->SetLocalScale(uiScaleFactor);
  for (const auto& part : overBoard) part->SetLocalScale(uiScaleFactor);
  for (size_t i = 0; i < players.size(); i++) {
    // The first seat of a tutorial match gets the usual panel, and the seats after it get the
    // tutorial's panel.
    const bool isForTutorial = tutorialMatch && i > 0;
    PlayerPanelBase& panel = (isForTutorial ? playerPanelTutorialTemplate : playerPanelTemplate).Instantiate(*playerPanelsParent);
    panel.Init(infoProvider, *players[i], worldBoardSize, diceCount, playerMaxCount);
    players[i]->SetPlayerPanel(panel);
    if (seatsAreKnown) panel.StopScrollingAvatars();
    playerPanels.push_back(panel);
    panel.Object().SetLocalScale(uiScaleFactor);
  }
  // The first panel gets the user's own picture, so `players` must begin with the user's seat.
  if (!playerPanels.empty() && user) playerPanels[0]->SetPlayerAvatarFoMatchMaking(user->userAvatarUrl, user->isAvatarEmbedded);
}

void GameViewController::UpdatePlayerPanelsPosition() {
  for (auto& panel : playerPanels) panel->UpdatePanelPosition();
  const Vec2 middleOfBoard{0, 0};
  // Each part is placed within its own parent. If the point cannot be converted, the part stays
  // where it was.
  for (const auto& part : overBoard)
    if (auto place = PlaceOn(*part->Parent(), middleOfBoard)) part->Rect().SetAnchoredPosition(*place);
}

void GameViewController::SetCurrency() {
  auto user = DataManager::Instance()->userData;
  dimondAmount->SetText(user ? Util::NumberToFormattedTextWithSpace(user->gems) : "0");
}

void GameViewController::UpdatePlayerPanelsColor() {
  for (auto& panel : playerPanels) panel->UpdateColor();
}

void GameViewController::UpdateDiceItems(int diceCount) {
  for (auto& panel : playerPanels) {
    panel->UpdateDiceItems(diceCount);
    panel->UpdatePanelPosition();
  }
}

void GameViewController::InitModeConatiner(const std::shared_ptr<GameModeData>& gameModeData, Callback<void()> gameInfo, bool show) {
  gameModeContainer->SetActive(show);
  // With `show` false, the data is not read and may be null, and the earlier `onGameInfo` stays.
  if (!show) return;
  Util::ShowPicture(*gameModeIcon, gameModeData->featureImageUrl, gameModeData->isIconEmbedded);
  gameMode->SetText(gameModeData->displayName);
  onGameInfo = std::move(gameInfo);
}

// The result is a point on the screen, not in the world.
Vec2 GameViewController::GetInfoButtonPostion() const {
  return Camera::WorldToScreen(ObjectPointer::GetPositionOnRectTransform(*modeToolitp, {0, -1}));
}

void GameViewController::OnGameInfoButtonClick() {
  // Switched off before the handler runs, so that a second tap does not call it again. It must be
  // enabled again afterwards.
  SetEnableInfoButton(false);
  onGameInfo();
}

void GameViewController::UpdateGoalsConatiner(float worldBoardSize, const std::shared_ptr<GameModeGoalData>& goalData) {
  // Stored even without a goal, because screen and keyboard events use it later to place the
  // container.
  boardSize = worldBoardSize;
  goalInfoContainer->SetActive(goalData != nullptr);
  if (!goalData) return;
  UpdateGoalsContainerPosition();
  goalInfoText->SetText(goalData->Text);
  Util::ShowPicture(*goalInfoIcon, goalData->ImgUrl, goalData->isEmbeded);
}

void GameViewController::UpdateGoalsContainerPosition() { StartRoutine(UpdateGoalsContainerPositionWithDelay()); }

Routine GameViewController::UpdateGoalsContainerPositionWithDelay() {
  // `BannerSafeArea` reacts to the same screen and keyboard events. By the end of the frame it has
  // moved the camera and the interface, so the conversion below uses their new places.
  co_yield EndOfFrame();
  // The board's middle is at (0, 0), so a board of size 10 puts the goal at a height of 5 plus the
  // offset.
  const Vec2 aboveBoard{0, boardSize / 2 + GoalsPostionOffset};
  if (auto place = PlaceOn(*goalPanelContainer->Parent(), aboveBoard)) goalPanelContainer->Rect().SetAnchoredPosition(*place);
}

UIHoverListener& GameViewController::UIHoverListener() const { return *uiHoverListener; }

// A single obstacle is enough to keep touches from the board: the tutorial, a widget under the
// finger, chat writing, an open dialog, a blocking popup or a stray tap.
bool GameViewController::AllowWorldTouches() const {
  return TutorialManager::Instance()->WorldTouchesEnabled() && !uiHoverListener->CheckIsUndeUI() && !InWritingView() &&
         !DialogManager::Instance()->IsAnyDialogOpen() && !PopupManager::Instance()->BlockWorldTouch() && !Interface::IsStrayTap();
}

void GameViewController::ExitButtonHighlight() { exitBtnHighlighter->Highlight({}, true); }
void GameViewController::ExitButtonHighlightReset() { exitBtnHighlighter->Reset(); }

void GameViewController::SetActiveTopBarButtons(bool active) {
  // The player must be able to leave a friends' room, because the friends may never come.
  const bool isWithFriends = GameData::GameStartData() && GameData::GameStartData()->gameType == EGameType::MultiplayerWithFriends;
  // In the first training match the exit button stays hidden even when `active` is true, unless
  // the configuration allows skipping the tutorial or the match is with friends.
  const bool mayLeave = isWithFriends || DataManager::Instance()->configData->IsSkipTutorial || !TutorialManager::IsFirstTrainingMatch();
  exitBtn->Object().SetActive(active && mayLeave);
  dimond->SetActive(active);
  goalPanelContainer->SetActive(active);  // the keyboard would push the goal up, behind the game mode
}

void GameViewController::UserFinished(Vec2 yardMiddle, Vec2 yardSize) { DisableYard(yardMiddle, yardSize); }

// Lays a veil over a yard, given in world units, and returns it. If the middle cannot be
// converted, it makes no veil and returns null.
SceneObject* GameViewController::DisableYard(Vec2 middle, Vec2 size) {
  auto place = PlaceOn(*disabledYardsParent, middle);
  if (!place) return nullptr;
  SceneObject& veil = disabledYardsTemplate.Instantiate(*disabledYardsParent);
  veil.Rect().SetAnchoredPosition(*place);
  // The way from the middle to a corner is half the size. If they land at (100, 50) and (160,
  // 110), the veil becomes 120 by 120. Without a converted corner, it keeps the size from its
  // template.
  if (auto corner = PlaceOn(*disabledYardsParent, middle + size / 2)) veil.Rect().SetSizeDelta((*corner - *place) * 2);
  disabledYards.push_back(veil);
  return &veil;
}

void GameViewController::SetRubberBandingLog(int roundNumber, int maxRoundNumber) {
  // Without a maximum, the display stays as it was, which is hidden after `Initialize`. Otherwise
  // round 3 of 10 reads "3/10".
  if (maxRoundNumber <= 0) return;
  rubberBandingRoundContainer->SetActive(true);
  rubberBandingRoundNumber->SetText(std::to_string(roundNumber) + "/" + std::to_string(maxRoundNumber));
}

void GameViewController::SendQuitEvent() {
  auto user = DataManager::Instance()->userData;
  auto rewards = GameData::RewardData();
  using Name = AnalyticEvents::ParametrType;
  // The user, the provider and the rewards may each be missing. Their values then fall back to an
  // empty text or 0, so the event is still sent.
  AnalyticEvents::SendEvent(AnalyticEvents::GameScreenBack,
                            {{Name::MatchId, user ? user->lastUncompleteRoomId : ""},
                             {Name::ConnectionType, gameInfoProvider ? gameInfoProvider->GetRoomConnectionType() : ""},
                             {Name::GameMode, GameData::Match().GameModeName()},
                             {Name::PlayerNumber, GameData::Match().playersCount},
                             {Name::PrizeMultiplier, rewards ? rewards->rewardMultiplier : 0},
                             {Name::Handicap, user ? user->botDiceWeightModifier : 0}});
}

}  // namespace ludo
