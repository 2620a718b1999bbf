/*
 * Runs the screen on which an online match is set up, from the choice of modes and stake to the
 * loading of the match scene. Init builds the pickers and the stakes, and Show then presents them.
 * Each change of stake moves selectedFeeMultiplierIndex and ends in UpdateMultiplierState, which
 * brings the buttons, the fee, the chest and the start button into line with it. A tap on start
 * leads through PlayGame and PlayGameAsync into the match or, without enough coins, to a cheaper
 * city or to ways of getting coins.
 */
#include "screens/setup/select_mode_view.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/theme/theme.h"
#include "core/ui/no_internet.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/toast_message_manager.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "lobby/main/lobby_main_view.h"
#include "match/controller/cheaper_city.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/object/scenes.h"
#include "platform/ui/interface.h"
#include "race/leader_board_manager.h"
#include "screens/setup/local_multiplayer_view.h"
#include "screens/shop/shop_view.h"
#include "services/analytics/analytic_events.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

void SelectModeView::OnCreate() {
  ASetupView::OnCreate();
  startButton->onClick.Add({this, &SelectModeView::OnPlayButtonClick});
  minusButton->onClick.Add({this, &SelectModeView::MinusBtnClick});
  plusButton->onClick.Add({this, &SelectModeView::PlusBtnClick});
}

void SelectModeView::Init() {
  // This must come first, because it may replace the saved modes, and the stakes are looked up by
  // them.
  ValidateModes();
  CreatePlayerModeItems(PlayerModeGroup::Default);
  CreateGameModeItems();
  CreateFeeMultiplierItems();
}

void SelectModeView::Show(Callback<void()> onHideCallback) {
  using Parameter = AnalyticEvents::ParametrType;
  const DataManager& data = *DataManager::Instance();
  ShowPickers(std::move(onHideCallback));
  // Where the tutorial is skipped, a player who has never won gets a simpler screen: the stake
  // picker is hidden together with its plus and minus buttons, and a hand points at the start
  // button.
  if (data.configData->IsSkipTutorial && !PreferenceManager::GetHasUserEverWonGame()) {
    multiplierArea->SetActive(false);
    Layout::RebuildNow(*viewContainer);  // the pointing hand needs the final position of the start button
    // If the view is shown twice, the earlier hand has to go before its reference is overwritten,
    // or nothing could remove it later.
    RemoveHand();
    hand = SceneController::Instance()->ShowHand(startButton->Object(), false);
  }
  ShowCoins();
  multiplierChestEffects->Show();
  PrizeProgressEffects::Show(feeMultiplierItems);
  multiplierTypeEffects->Show();
  SendShownEvent({{Parameter::DefaultEntryFee, EntryFee()}, {Parameter::ConnectionType, AnalyticEvents::ParametersValue::MultiplayerView}});
}

void SelectModeView::ShowCoins() {
  // Keeps the number behind the text, so that OnUpdate can compare numbers and do nothing in a
  // frame without a change.
  shownCoins = DataManager::Instance()->userData->coins;
  coinsText->SetText(Util::NumberToFormattedTextWithSpace(shownCoins));
}

// Looks for new coins in each frame, because the coins of a purchase can arrive long after the player has left the shop.
void SelectModeView::OnUpdate() {
  if (shownCoins == DataManager::Instance()->userData->coins) return;
  ShowCoins();
  InitEntryFee();
  // Without this, a tap after the coins have arrived would still lead to the shop. The flag alone
  // is enough, because the look of the button depends on the lock and not on the coins.
  startButtonInteractable = IsEnoughMoney();
}

void SelectModeView::Hide(bool showPrevious) {
  if (showPrevious) viewManager->ChangeViewToRoot<LobbyMainView>();
  // With `true`, the view would go back once more and show the lobby a second time.
  ASetupView::Hide(false);
  RemoveHand();
}

void SelectModeView::ValidateModes() {
  const DataManager& data = *DataManager::Instance();
  const DataList<PlayerModeData> modes = data.GetPlayerModesByGroup(PlayerModeGroup::Default);
  const auto mode = FindFirst(modes, [&](const PlayerModeData& one) { return one.playerModeType == data.userData->playerMode; });
  const auto usual = FindFirst(modes, [](const PlayerModeData& one) { return one.isDefault; });
  // The saved mode is given up if it is not in the group, is not visible or is still locked. The
  // test of `mode` comes first because the other two dereference it. If no mode is marked as
  // default, the saved one stays.
  const bool isPlayable = mode && CheckFeatureShouldBeVisible(*mode) && CheckFeatureUnlocked(*mode);
  if (!isPlayable && usual) data.userData->playerMode = usual->playerModeType;
  ValidateGameMode();
}

void SelectModeView::PlayerModeChanged(PlayerModeItem& item) {
  ASetupView::PlayerModeChanged(item);
  // The new list is looked up by the modes in the user data, so the base class has to handle the
  // change first.
  ReloadFeeMultiplierItems();
}

void SelectModeView::GameModeChanged(GameModeItem& item) {
  ASetupView::GameModeChanged(item);
  ReloadFeeMultiplierItems();
}

void SelectModeView::ShowTooltipPopup() {
  RemoveHand();
  ASetupView::ShowTooltipPopup();
}

void SelectModeView::RemoveHand() {
  // The exchange empties `hand` before the pointer is removed, so a second call finds nothing to
  // do. ShowTooltipPopup and Hide can therefore both call this in any order.
  if (hand) SceneController::Instance()->RemovePointer(std::exchange(hand, {}).Get());
}

// --- the stake ---

SelectModeView::StakeSource SelectModeView::StakeSource::Current() {
  const UserData& user = *DataManager::Instance()->userData;
  return {GameData::CurrentRoom()->id, user.gameModeId, user.playerMode};
}

// Keeps the existing items if the city and both modes are the same as when they were made, and
// then refreshes only the locks, which can open in the meantime. On the first call the source is
// empty, which equals no selection, so the items are built.
void SelectModeView::CreateFeeMultiplierItems() {
  // The modes matter as well as the city: each mode has its own chests, and the other set-up screen can change the modes.
  if (feeMultiplierSource == StakeSource::Current())
    UpdateUnlockedFeeMultiplierItems();
  else
    InitFeeMultiplierItems();
  // Puts out every stake above the lowest, so that UpdateFeeMultiplierItems can light them again
  // from the bottom. The lowest is left alone, as MinusBtnClick never turns it off either.
  for (size_t i = 1; i < feeMultiplierItems.size(); i++) feeMultiplierItems[i]->SetEnable(false, true);
  // A player who comes back from the shop finds the stake for which they lacked the coins.
  const bool isBack = std::exchange(isPlayerInShop, false);
  // UpdateMultiplierDetails writes feeMultiplierId whenever an unlocked stake is selected, so it
  // still holds the choice made before the shop. The exchange clears the flag, which makes this
  // count for one return only. Otherwise the stored preference decides.
  UpdateFeeMultiplierItems(isBack ? DataManager::Instance()->userData->feeMultiplierId : PreferenceManager::GetFeeMultiplier());
}

void SelectModeView::InitFeeMultiplierItems() {
  feeMultiplierSource = StakeSource::Current();
  const auto stakes = DataManager::Instance()->GetFeeMultiplierData(feeMultiplierSource->playerMode, feeMultiplierSource->gameModeId);
  Util::RemoveObjectsAndClearList(feeMultiplierItems);
  for (size_t i = 0; i < stakes.size(); i++) {
    // A hidden stake gets no item, so from here on the index in `stakes` and the position in the
    // list can differ. If stakes[1] is hidden, stakes[2] is initialised with 2, but a tap on it
    // calls StepTo(1).
    if (!CheckFeatureShouldBeVisible(*stakes[i])) continue;
    FeeMultiplierItem& item = feeMultiplierTemplate.Instantiate(multiplierGrid->Object());
    item.Init(stakes[i], i, feeMultiplierItems.empty(), CheckFeatureUnlocked(*stakes[i]));
    // The position is copied into the callback before the item is appended, when the size of the
    // list is exactly the index the item will get.
    item.OnTap().Add({this, [this, position = feeMultiplierItems.size()] { StepTo(position); }});
    feeMultiplierItems.push_back(item);
  }
  // The arc spans the gaps between the stakes and not the stakes themselves: with 21 degrees
  // between neighbours, five stakes take 21 * 4 = 84. The size becomes a float before 1 is
  // subtracted, because an unsigned zero would wrap round.
  multiplierGrid->angleRange = degreesBetweenStakes * (static_cast<float>(feeMultiplierItems.size()) - 1);
  Layout::RebuildNow(multiplierGrid->Object());
}

void SelectModeView::UpdateUnlockedFeeMultiplierItems() {
  for (const auto& item : feeMultiplierItems) item->SetLockedState(!CheckFeatureUnlocked(*item->Data()));
}

void SelectModeView::ReloadFeeMultiplierItems() {
  InitFeeMultiplierItems();
  // An empty list must leave here, since size() - 1 below would wrap round to a huge index.
  if (feeMultiplierItems.empty()) return UpdateFeeMultiplierItems("");
  // A shorter list limits the old position: index 4 in a new list of three becomes min(4, 2) = 2.
  // InitFeeMultiplierItems leaves the index untouched, so it still holds the old position here.
  UpdateFeeMultiplierItems(feeMultiplierItems[std::min(selectedFeeMultiplierIndex, feeMultiplierItems.size() - 1)]->Data()->id);
}

void SelectModeView::UpdateFeeMultiplierItems(const std::string& targetId) {
  // The remembered stake may not be offered any more. Then the lowest one is selected.
  const auto target = std::ranges::find(feeMultiplierItems, targetId, [](const auto& item) { return item->Data()->id; });
  const size_t position = target == feeMultiplierItems.end() ? 0 : static_cast<size_t>(target - feeMultiplierItems.begin());
  // The climb starts at the bottom because each step lights one item. For position 3 it lights
  // items 1, 2 and 3. This relies on the items above the lowest being unlit beforehand.
  selectedFeeMultiplierIndex = 0;
  while (selectedFeeMultiplierIndex < position) AddFeeMultiplier(true);
  // Needed for position 0, where the loop makes no step and nothing else would refresh the screen.
  UpdateMultiplierState(true);
}

void SelectModeView::AddFeeMultiplier(bool firstShow) {
  // Adding 1 on the left avoids size() - 1, which would wrap round for an empty list. At the last
  // stake the call does nothing.
  if (selectedFeeMultiplierIndex + 1 >= feeMultiplierItems.size()) return;
  feeMultiplierItems[++selectedFeeMultiplierIndex]->SetEnable(true, false);
  UpdateMultiplierState(firstShow);
  // A preselected stake appears without effects. They are kept for steps the player makes.
  if (!firstShow) PlayStakeEffects();
}

void SelectModeView::PlayStakeEffects() {
  const size_t position = selectedFeeMultiplierIndex;
  // Dereferences the selected stake, so the list must not be empty. Both callers ensure this: one
  // has just made a step, and the other was started by a tap on an item.
  const bool unlocked = CheckFeatureUnlocked(*SelectedFeeMultiplier());
  multiplierChestEffects->PlayForwardAnimation(position, unlocked);
  prizeProgressEffects->PlayForwardAnimation(feeMultiplierItems, position, unlocked);
  multiplierTypeEffects->PlayForwardAnimation(position, unlocked);
}

void SelectModeView::MinusBtnClick() {
  if (selectedFeeMultiplierIndex == 0) return;
  // The stake being left goes out before the index moves. From position 2, item 2 is turned off,
  // the index becomes 1, and the effects then play for position 1.
  feeMultiplierItems[selectedFeeMultiplierIndex]->SetEnable(false, false);
  const size_t position = --selectedFeeMultiplierIndex;
  UpdateMultiplierState(false);
  const bool unlocked = CheckFeatureUnlocked(*SelectedFeeMultiplier());
  multiplierChestEffects->PlayBackwardAnimation(position, unlocked);
  prizeProgressEffects->PlayBackwardAnimation(feeMultiplierItems, position, unlocked);
  multiplierTypeEffects->PlayBackwardAnimation(position, unlocked);
}

// The position must be a valid index. PlusBtnClick stops moving at the last stake, so a larger
// number would keep the second loop running for ever.
void SelectModeView::StepTo(size_t position) {
  if (selectedFeeMultiplierIndex == position) return PlayStakeEffects();
  while (selectedFeeMultiplierIndex > position) MinusBtnClick();
  while (selectedFeeMultiplierIndex < position) PlusBtnClick();
}

std::shared_ptr<FeeMultiplierData> SelectModeView::SelectedFeeMultiplier() const {
  return feeMultiplierItems.empty() ? nullptr : feeMultiplierItems[selectedFeeMultiplierIndex]->Data();
}

int SelectModeView::EntryFee() const {
  const auto stake = SelectedFeeMultiplier();
  // Without a stake the plain fee of the city applies. With a minimum of 500 and a coefficient of
  // 3 the fee is 1500.
  return GameData::CurrentRoom()->minEntryFee * (stake ? stake->multiplierCoef : 1);
}

bool SelectModeView::IsEnoughMoney() const { return DataManager::Instance()->userData->coins >= EntryFee(); }

void SelectModeView::UpdateMultiplierState(bool firstShow) {
  const auto stake = SelectedFeeMultiplier();
  // No stake counts as locked, which makes the start button unusable. This matters because
  // InitGameData dereferences the stake without a test.
  const bool unlocked = stake && CheckFeatureUnlocked(*stake);
  minusButton->SetInteractable(selectedFeeMultiplierIndex > 0);
  // With five stakes and index 4 the test is 5 < 5, so plus is off. With an empty list both
  // buttons are off.
  plusButton->SetInteractable(selectedFeeMultiplierIndex + 1 < feeMultiplierItems.size());
  InitEntryFee();
  if (stake) UpdateMultiplierDetails(*stake, unlocked);
  UpdateStartButtonState(IsEnoughMoney(), unlocked, firstShow);
}

void SelectModeView::InitEntryFee() {
  entryFeeText->SetText(Util::NumberToFormattedTextWithSpace(EntryFee()));
  entryFeeText->color = IsEnoughMoney() ? colors::White : Color{1, 0, 0, 1};
}

void SelectModeView::UpdateMultiplierDetails(const FeeMultiplierData& stake, bool unlocked) {
  entryFeeArea->SetActive(unlocked);
  lockedArea->SetActive(!unlocked);
  // Only an unlocked stake is written to the user data. Stepping to a locked one just to look at
  // it leaves the last usable choice in place.
  if (unlocked)
    DataManager::Instance()->userData->feeMultiplierId = stake.id;
  else
    unlockText->SetText(LocalizationService::UnlocksAtLevel + " " + std::to_string(stake.unlockLevel));
  FeeMultiplierItem::Paint(multiplierTypeColorImages, stake.ColorsList);
  // The last colour is the darkest one. Text that is not a colour gives black, and an empty list
  // keeps the outline as it was, because back() must not be called on it.
  if (!stake.ColorsList.empty()) chestName->SetOutlineColor(Color::Parse(stake.ColorsList.back()).value_or(colors::Black));
  chestName->SetText(stake.chest ? stake.chest->displayName : "");
  // Every item is painted in the colours of the selected stake. Comparing addresses finds the
  // selected item, since `stake` is the very object that the item holds.
  for (const auto& item : feeMultiplierItems) item->UpdateMultiplierItem(stake.ColorsList, item->Data().get() == &stake);
  multiplierChestEffects->SetSpineSkin(stake.id);
  multiplierChestEffects->SetGrowth(selectedFeeMultiplierIndex);
}

void SelectModeView::UpdateStartButtonState(bool enough, bool unlocked, bool firstShow) {
  // With too few coins the button still works, but leads to the shop.
  theme::SetUsable(*startButton, Tone::Green, unlocked);
  // Kept apart from the lock: OnPlayButtonClick reads this flag to choose between the match and
  // the ways to coins.
  startButtonInteractable = enough;
  startButtonEffects->PlayStartButtonReactAnimation(unlocked, firstShow);
  startButtonText->SetOutlineColor(unlocked ? activeOutlineColor : inactiveOutlineColor);
  unlockTextAnimator->SetEnabled(!unlocked);
  if (!unlocked && !firstShow) unlockTextAnimator->Replay();
}

// --- the start ---

void SelectModeView::OnPlayButtonClick() {
  const DataManager& data = *DataManager::Instance();
  // This path does not look at startButtonInteractable. The dialog leads to PlayGame, and
  // PlayGameAsync checks the coins itself before it loads anything.
  if (data.configData->IsSkipTutorial && PreferenceManager::GetHasUserEverWonGame() && !PreferenceManager::UserInfoChanged()) {
    SceneController::Instance()->ShowUserInfoDialog(LocalizationService::Go, {this, &SelectModeView::PlayGame}, false, false);
  } else if (startButtonInteractable) {
    // The rank is stored as an index before the match starts, so rank 1 becomes 0.
    if (const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard)
      data.userData->oldUserIndexLeaderBoard = race->GetUserRankInLeaderBoard() - 1;
    PlayGame();
  } else if (CheaperCity::MoveTo()) {
    // The city is part of the stake source, so the stakes are made anew before one is selected. No
    // match starts here: the player sees the new fee and has to tap again.
    ShowCity();
    InitFeeMultiplierItems();
    UpdateFeeMultiplierItems("");  // the lowest stake
    Interface::OfferAnew(startButton->Object());
    CheaperCity::Announce();
  } else {
    ShowWaysToCoins();
  }
}

// A player without coins is first shown how to get free ones.
void SelectModeView::ShowWaysToCoins() {
  const auto openShop = [this] {
    // Tells CreateFeeMultiplierItems to restore the chosen stake when the player comes back.
    isPlayerInShop = true;
    viewManager->Get<ShopView>()->SetOpenCategory(ShopCategory::DailyGift);  // free coins, listed above the packs
    viewManager->Change<ShopView>();
  };
  const UserData& user = *DataManager::Instance()->userData;
  // Goes straight to the shop if the daily gift is ready, or if the coins would pay for the plain
  // fee and only the chosen stake is too high. With 800 coins, a minimum of 500 and a fee of 1500,
  // the shop opens. Otherwise a dialog offers a match with bots first.
  if (user.DailyGiftRemainingTime() <= 0 || user.coins >= GameData::CurrentRoom()->minEntryFee) {
    ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::NoCoins);
    return openShop();
  }
  DialogManager::Instance()->Show<ProblemExplanationDialog>(ProblemExplanationDialog::ConstructParameters(
      LocalizationService::NoCoins, Localize::GetText("!!WITHOUT_COINS"), EUnexpectedProblemType::UnexpectedError,
      LocalizationService::PlayWithBots, {this, &SelectModeView::PlayGameWithBots}, Localize::GetText("!!SHOP"), {this, openShop}, true));
}

void SelectModeView::PlayGame() {
  using Parameter = AnalyticEvents::ParametrType;
  // Training matches need no connection and do not ask about an unfinished match, so both checks
  // are for online play only.
  const bool isOnline = !TutorialManager::ShouldPlayTrainingMatches();
  if (isOnline && !Util::IsInternetReachable()) return ShowOfflineDialog();
  if (isOnline && UnfinishedMatch::Offer()) return;
  // A second tap during loading must not start a second routine.
  if (!sceneIsLoading) StartRoutine(PlayGameAsync());
  AnalyticEvents::SendEvent(AnalyticEvents::GameLobbyScreenStart, {{Parameter::SelectedMode, selectedGameMode->Data()->displayName},
                                                                   {Parameter::SelectedPlayers, selectedPlayerMode->Data()->displayName},
                                                                   {Parameter::SelectedEntryFee, EntryFee()},
                                                                   {Parameter::EnoughMoney, IsEnoughMoney()}});
}

Routine SelectModeView::PlayGameAsync() {
  const bool isTraining = TutorialManager::ShouldPlayTrainingMatches();
  InitGameData(isTraining ? EGameType::Training : EGameType::Multiplayer);
  if (!isTraining && !Util::IsInternetReachable()) {
    ShowNoInternet();
    co_return;
  }
  // The last check of the coins, which also covers the way through the user info dialog. It stands
  // before CommitToLoading, so that leaving early keeps the screen in use.
  if (!IsEnoughMoney()) co_return;
  CommitToLoading();
  // The scene is loaded only when the tap animation has ended, since loading it at once would cut
  // the animation off.
  co_yield StartRoutine(startButtonEffects->PlayStartButtonTapAnimation());
  Scenes::Load("Ludo");
}

void SelectModeView::InitGameData(EGameType gameType) const {
  DataManager& data = *DataManager::Instance();
  const auto stake = SelectedFeeMultiplier();
  const auto& playerMode = selectedPlayerMode->Data();
  const auto& gameMode = selectedGameMode->Data();
  // Every player mode except TwoPlayer is set up for four players.
  const int playersCount = playerMode->playerModeType == PlayerModeType::TwoPlayer ? 2 : 4;
  data.userData->SetPlaySetupWithMultiplier(gameType, playersCount, playerMode->playerModeType, gameMode->id, stake->id, "", false);
  data.SetUpGameStartData(gameType, playersCount, gameMode, playerMode, stake, std::make_shared<MultiplayerMatchStartData>(false, ""));
}

void SelectModeView::PlayGameWithBots() {
  viewManager->ChangeViewToNextAndReplace<LocalMultiplayerView>();
  viewManager->Get<LocalMultiplayerView>()->SelectBotsMode();
}

}  // namespace ludo
