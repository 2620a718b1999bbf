/*
 * Drives what the set-up screens have in common: choosing a player mode and a game mode, showing
 * the current city, and offering bots when there is no connection. The choice itself is kept in
 * `userData`. The two Create methods read it, replace it if it isn't among the visible modes, and
 * write it back; a tap updates it through the Changed methods. `selectedPlayerMode` and
 * `selectedGameMode` point at the matching items, so the items have to exist before ShowPickers
 * places the popup or SendShownEvent reports the choice.
 */
#include "screens/setup/setup_view.h"

#include "core/localisation/localization_service.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/popup_manager.h"
#include "core/ui/problem_explanation_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/user_data.h"
#include "lobby/navigation/navigation_bar.h"
#include "match/board/board_backdrop.h"
#include "screens/setup/tooltip_popup.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

void ASetupView::OnCreate() {
  AView::OnCreate();
  closeButton->onClick.Add({this, [this] { Hide(true); }});
  tooltipButton->onClick.Add({this, &ASetupView::ShowTooltipPopup});
}

void ASetupView::ShowPickers(Callback<void()> onHideCallback) {
  DataManager::Instance()->LeaveLockedCity();
  // Passes a copy, because the callback is needed again in the next line; moving it here would
  // leave `onHide` empty.
  AView::Show(onHideCallback);
  onHide = std::move(onHideCallback);
  SetGameModePopupPosition(true);
  NavigationBar::Instance()->Hide();
  ShowCity();
}

void ASetupView::Hide(bool showPrevious) {
  AView::Hide(showPrevious);
  // Empties `onHide` before the call, so a callback that shows this screen again can set a new one
  // without losing it.
  std::exchange(onHide, nullptr)();
}

void ASetupView::ShowCity() {
  const RoomData& city = *GameData::CurrentRoom();
  title->SetText(city.roomDisplayName);
  // Without a skyline for this city, the present picture stays. The alignment comes afterwards
  // because it has to suit whichever sprite is set by then.
  if (SpritePtr skyline = BoardBackdrop::SkylineOf(city)) background->SetSprite(std::move(skyline));
  Util::AlignBackgroundSprite(*background, background->Object().Rect());
}

void ASetupView::CommitToLoading() {
  sceneIsLoading = true;
  tapBlocker->SetActive(true);
}

// --- the pickers ---

bool ASetupView::CheckFeatureShouldBeVisible(const FeatureData& feature) {
  // Visible is not the same as unlocked: from `previewLevel` on, a mode is listed, but its item
  // may still be told that it is locked.
  return DataManager::Instance()->userData->level >= feature.previewLevel;
}

bool ASetupView::CheckFeatureUnlocked(const FeatureData& feature) { return DataManager::Instance()->IsFeatureUnlocked(feature); }

void ASetupView::ValidateGameMode() {
  const DataManager& data = *DataManager::Instance();
  const auto mode = data.GetGameModeData(data.userData->gameModeId);
  // Keeps the stored mode only if it exists, is visible and is unlocked. CreateGameModeItems
  // checks only visibility, so this has to run before it to replace a locked choice. If there is
  // no default mode either, the stored id stays.
  if (mode && CheckFeatureShouldBeVisible(*mode) && CheckFeatureUnlocked(*mode)) return;
  if (const auto usual = data.configData->GetDefaultGameMode()) data.userData->gameModeId = usual->id;
}

void ASetupView::CreatePlayerModeItems(PlayerModeGroup group) {
  const DataManager& data = *DataManager::Instance();
  Util::RemoveObjectsAndClearList(playerModeItems);
  DataList<PlayerModeData> modes = data.GetPlayerModesByGroup(group);
  // Hidden modes go first, so that the fallback to the first mode below can't pick one the player
  // doesn't see.
  std::erase_if(modes, [](const auto& mode) { return !CheckFeatureShouldBeVisible(*mode); });
  // The old items are already gone at this point, so after this exception the row is empty.
  if (modes.empty()) throw MissingKeyError("there is no player mode to choose");
  auto chosen = FindFirst(modes, [&](const PlayerModeData& mode) { return mode.playerModeType == data.userData->playerMode; });
  if (!chosen) chosen = modes.front();
  for (const auto& mode : modes) {
    PlayerModeItem& item = playerModeTemplate.Instantiate(playerModeGroup->Object());
    item.Init(mode, *playerModeGroup, mode == chosen, {this, &ASetupView::PlayerModeChanged}, CheckFeatureUnlocked(*mode));
    playerModeItems.push_back(item);
    if (mode == chosen) selectedPlayerMode = item;
  }
  // Written back because the stored mode may have been missing from the list and replaced by the
  // first one.
  data.userData->playerMode = chosen->playerModeType;
}

void ASetupView::CreateGameModeItems() {
  const DataManager& data = *DataManager::Instance();
  Util::RemoveObjectsAndClearList(gameModeItems);
  DataList<GameModeData> modes = data.configData->gameModesData;
  std::erase_if(modes, [](const auto& mode) { return !CheckFeatureShouldBeVisible(*mode); });
  if (modes.empty()) throw MissingKeyError("there is no game mode to choose");
  auto chosen = FindById(modes, data.userData->gameModeId);
  if (!chosen) chosen = modes.front();
  for (const auto& mode : modes) {
    GameModeItem& item = gameModeTemplate.Instantiate(gameModeContainer->Object());
    item.Init(mode, *gameModeGroup, mode == chosen, {this, &ASetupView::GameModeChanged}, CheckFeatureUnlocked(*mode));
    gameModeItems.push_back(item);
    if (mode == chosen) selectedGameMode = item;
  }
  data.userData->gameModeId = chosen->id;
  tooltipButton->Object().SetAsLastSibling();

  RectTransform& container = gameModeContainer->Object().Rect();
  const float count = static_cast<float>(modes.size()), cell = gameModeContainer->CellSize().x;
  // Room for all cells, the gaps between them and a border on both sides that is a share of a
  // cell. Three cells of 200 with gaps of 20 and a share of 0.5 make 600 + 40 + 200 = 840. The
  // height stays.
  container.SetSize(
      {cell * count + gameModeContainer->Spacing().x * (count - 1) + cell * GameModeContainerSizeBorderCoef * 2, container.Size().y});
}

void ASetupView::SetGameModePopupPosition(bool firstShow) {
  if (!viewContainer->IsActive()) return;
  // Items that were just made get their positions only from a layout pass, and the next line
  // already reads one.
  Layout::RebuildNow(playerModeGroup->Object());
  gameModePopup->SetPosition({selectedPlayerMode->Object().Position().x, gameModePopup->Position().y});
  const Vec2 popup = gameModePopup->Rect().AnchoredPosition();
  RectTransform& container = gameModeContainer->Object().Rect();
  // Moves the modes back by as much as the popup moved, so only the popup follows the chosen
  // player mode: with the popup at 150, the container goes to -150.
  container.SetAnchoredPosition({-popup.x, container.AnchoredPosition().y});
  playerModeSwitchArrow->MoveToPosition(popup, firstShow);
}

void ASetupView::PlayerModeChanged(PlayerModeItem& item) {
  // Has to come first, since SetGameModePopupPosition reads the position of `selectedPlayerMode`.
  selectedPlayerMode = item;
  SetGameModePopupPosition(false);
  DataManager::Instance()->userData->playerMode = item.Data()->playerModeType;
}

void ASetupView::GameModeChanged(GameModeItem& item) {
  selectedGameMode = item;
  DataManager::Instance()->userData->gameModeId = item.Data()->id;
}

void ASetupView::ShowTooltipPopup() {
  PopupManager::Instance()->Show<TooltipPopup>(TooltipPopup::ConstructParameters({0, 0}, false, gameModeItems));
}

void ASetupView::SendShownEvent(AnalyticsParameters parameters) const {
  using Parameter = AnalyticEvents::ParametrType;
  DataManager& data = *DataManager::Instance();
  // Puts the common parameters before those of the caller. The first is the experience still
  // missing for the next level: if that level needs 500 in total and the player has 420, it is 80.
  parameters.insert(parameters.begin(), {{Parameter::RequiredXp, data.GetExpSumToReachLevel(data.userData->level + 1) - data.userData->exp},
                                         {Parameter::DefaultMode, selectedGameMode->Data()->displayName},
                                         {Parameter::DefaultPlayers, selectedPlayerMode->Data()->displayName}});
  AnalyticEvents::SendEvent(AnalyticEvents::GameLobbyScreenView, std::move(parameters));
}

// --- without a connection ---

void ASetupView::ShowOfflineDialog() {
  using Text = LocalizationService;
  using Value = AnalyticEvents::ParametersValue;
  // The dialog calls back after this method has returned, so the callbacks hold copies of `report`
  // and no references to locals.
  const auto report = [](const char* answer) {
    AnalyticEvents::SendEvent(AnalyticEvents::NoInternetWithBotsClick, {{AnalyticEvents::ParametrType::PlayGameWithBots, answer}});
  };
  // Starts the match first, so the answer is reported only if PlayGameWithBots returns without an
  // exception.
  const auto playWithBots = [this, report] {
    PlayGameWithBots();
    report(Value::Bots);
  };
  AnalyticEvents::SendEvent(AnalyticEvents::NoInternetWithBotsView);
  DialogManager::Instance()->Show<ProblemExplanationDialog>(ProblemExplanationDialog::ConstructParameters(
      Text::NoInternet, Text::NoInternetDescription, EUnexpectedProblemType::NoInternet, Text::Retry, [report] { report(Value::Retry); },
      Text::PlayWithBots, {this, playWithBots}, true));
}

}  // namespace ludo
