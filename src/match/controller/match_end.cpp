/*
 * Ends a match for the player: it books the result, leads through the end screens and starts the
 * next match on request. Both exit calls enter ConfirmExitGame, which books before it shows
 * anything, because the screens depend on the chests in GameData::RewardData. Each screen passes
 * control on through callbacks, until the player reaches the lobby, the profile dialog or
 * StartNextMatch. One-way flags keep the booking, the end sequence and the restart from running
 * twice. The last view, stored in PreferenceManager, lets a tutorial that was interrupted between
 * its end screens go on from there.
 */
#include "match/controller/match_end.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/no_internet.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "data/unfinished_match.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_tutorial.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/finish/play_again_offer.h"
#include "persistence/prefs/preference_manager.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"
#include "services/startup/scene_controller.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

using Value = AnalyticEvents::ParametersValue;

// --- the end is booked ---

bool MatchEnd::HasPrizedPlace() const { return match->OwnerPlayer() && match->OwnerPlayer()->HasPrizedPlace; }

void MatchEnd::ExitAfterGameIsFinish(bool shouldSkipViewsAlreadyShown) {
  ConfirmExitGame(true, shouldSkipViewsAlreadyShown).RunWithoutAwait();
}

// Without a prized place the ranking is left out, and the sequence goes straight to the rewards.
void MatchEnd::ExitAfterPlayerFinished() { ConfirmExitGame(HasPrizedPlace(), false).RunWithoutAwait(); }

// Only the tutorial can be opened again in the middle of its end screens. In any other match, the stored view belongs to an earlier match.
bool MatchEnd::WasProfileAskedFor(bool shouldSkipViewsAlreadyShown) const {
  return shouldSkipViewsAlreadyShown && match->IsTutorialGame() && PreferenceManager::GetLastGamePassedView() == EGameplayView::Profile;
}

void MatchEnd::Book(bool shouldSkipViewsAlreadyShown) {
  // This is called twice if the user's seat finishes before the match ends for all. Only the first call counts.
  if (std::exchange(isBooked, true) || WasProfileAskedFor(shouldSkipViewsAlreadyShown)) return;
  UserData& user = *DataManager::Instance()->userData;
  const bool hasPrizedPlace = HasPrizedPlace();
  // A prized place counts as finished even while other seats still play. A player who gives up
  // earlier without one gets no finished match counted.
  const bool isFinished = match->IsGameFinished() || hasPrizedPlace;
  // A training match that the player is leaving isn't counted, even with a prized place. Other
  // matches outside the tutorial are counted despite leaving, as long as they are finished.
  if (isFinished && !match->IsTutorialGame() && !(match->IsTrainingGame() && match->Connection().OwnerIsTryingToLeave()))
    CountFinishedMatch();
  // These steps share GameData::RewardData, so their order matters. WithholdSecondPrize has to
  // come after both collecting steps and before ApplyRewards, which pays out whatever the object
  // then holds.
  CalculateRewards();
  SetCliamedRewards();
  if (match->IsTutorialGame()) WithholdSecondPrize();
  match->Analytics().SendMatchFinishEvent();
  match->Analytics().SendAnalyticsLeaderBoardMatchFinished();
  match->Tutorial().CompleteTutorialIfNecessary();
  if (match->IsTutorialGame()) PreferenceManager::SetIsInTutorialGame(false);  // otherwise the next start would end it and pay for it again
  if (!match->IsTutorialGame() && match->Connection().OwnerIsTryingToLeave() && isFinished)
    if (const auto& gameMode = GameData::Match().gameMode) user.IncreasePlayedGameModesCount(gameMode->GameModeType);
  // The first win opens the whole lobby. A player who has lost all the training matches reaches this with their first win in an online
  // match.
  if (hasPrizedPlace && (match->IsTrainingGame() || GameData::GameStartData()->gameType == EGameType::Multiplayer))
    PreferenceManager::SetUserHasEverWonGame();
  // Noted before the match is forgotten, and kept in a field because ConfirmExitGame needs it
  // after the booking, which may have happened in an earlier call.
  wasUnfinished = user.HasUncompleteGame();
  if (wasUnfinished) match->Connection().ForgetUnfinishedMatch();
  ApplyRewards();
}

Task<> MatchEnd::ConfirmExitGame(bool withPrizeDialog, bool shouldSkipViewsAlreadyShown) {
  // The flag is set before the first wait, so a second exit call returns here even while the first
  // one is still suspended.
  if (std::exchange(matchEndBegan, true)) co_return;
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::ReRollCompleted);
  // On this way back into the tutorial only the profile dialog is left. Nothing is booked or paid
  // again.
  if (WasProfileAskedFor(shouldSkipViewsAlreadyShown)) {
    ShowUserInfoDialog();
    co_return;
  }
  // The ranking was already seen before the interruption, so the sequence resumes at the rewards.
  // The booking below still runs, because the reward dialog needs its chests.
  if (shouldSkipViewsAlreadyShown && match->IsTutorialGame() && PreferenceManager::GetLastGamePassedView() == EGameplayView::Rewards)
    withPrizeDialog = false;
  DialogManager::Instance()->Hide<InfoDialog>();
  // AwaitPlace returns without closing its overlay once the end has begun, so it has to be closed
  // here or it would cover the end screens.
  DialogManager::Instance()->Hide<LoadingOverlayDialog>();
  match->ResetGameState();
  Book(shouldSkipViewsAlreadyShown);
  // The screens start before the waits below, so the player doesn't have to wait for the room to
  // be cleaned up and left.
  ShowGameFinishView(withPrizeDialog);
  if (wasUnfinished) {
    Task<> cleaning = match->Connection().SetUpPlayerBeforeLeft();
    co_await cleaning;
    // The object may have been destroyed during the wait, and `match` must not be used after that.
    if (IsDestroyed()) co_return;
  }
  if (auto manager = match->NetworkGameManager()) {
    Task<> leaving = manager->LeaveMultiplayerGame(false);
    co_await leaving;
  }
}

void MatchEnd::CountFinishedMatch() {
  UserData& user = *DataManager::Instance()->userData;
  if (match->IsPlayWithFriends()) {
    user.IncreasePlayedMatchesWithFriendsCount();
  } else if (match->IsPlayWithBots()) {
    user.IncreasePlayedMatchesWithBotsCount();
  } else {
    user.IncreasePlayedMatchesCount();
    UpdateBotDiceWeight();
  }
}

// Picks the weight by the count of finished matches. With 3 training and 5 easy matches, a count
// of 2 changes nothing, 3 sets the easy maximum, 4 to 7 follow the last result, 8 sets the
// default, and from 9 on the weight moves step by step.
void MatchEnd::UpdateBotDiceWeight() {
  DataManager& data = *DataManager::Instance();
  const auto& tuning = data.configData->botDiceWeightModifierConfig;
  if (!tuning) return;
  const int finished = data.userData->finishedMatchesCount;
  const int training = tuning->ReducedValueMatchesCount, easy = tuning->EasyMatchesCount;
  const bool hasWon = HasPrizedPlace();
  float weight = data.userData->botDiceWeightModifier;
  const char* changeType = Value::HandicapAfterMatch;
  if (finished < training) return;
  // Tested before the end of the training, so that with no easy matches configured, where both
  // counts are equal, the default value wins.
  if (finished == training + easy) {
    weight = tuning->DefaultValue;
    changeType = Value::HandicapEasyMatchesEnd;
  } else if (finished == training) {
    weight = tuning->EasyMatchesMaxWeight;
    changeType = Value::HandicapTutorialEnd;
  } else if (finished < training + easy) {
    weight = hasWon ? tuning->EasyMatchesMaxWeight : tuning->EasyMatchesMinWeight;
  } else if (hasWon) {
    // A win first brings a low weight back to the default and only then raises it. With a default
    // of 1.0, a step of 0.1 and a maximum of 1.2, wins lead from 0.7 to 1.0, 1.1, 1.2 and no
    // further. Losses mirror this downwards to the minimum.
    weight = weight < tuning->DefaultValue ? tuning->DefaultValue : std::min(weight + tuning->IncreaseValue, tuning->MaxWeight);
  } else {
    weight = weight > tuning->DefaultValue ? tuning->DefaultValue : std::max(weight - tuning->DecreaseValue, tuning->MinWeight);
  }
  data.ChangeBotDiceWeightModifier(weight, changeType);
}

void MatchEnd::CalculateRewards() {
  for (LudoPlayer* seat : match->LudoPlayers())
    if (seat->IsInitialized) seat->CalculatePrizedPlaceRewards();
}

void MatchEnd::SetCliamedRewards() {
  auto room = match->CurrentRoom();
  // Without a room or a seat of the user there is nothing to read, and the rewards stay as they
  // are.
  if (!room || !match->OwnerPlayer()) return;
  for (const auto& claimed : room->GetPlayerClaimedData(match->OwnerPlayer()->SlotIndex)) {
    // In an online match, any device could have written this value, so it is limited.
    const int most = match->IsOffline() ? claimed->Value : match->LudoGameLogic()->MostOnBoard(claimed->TypeId);
    // With a limit of 4, a claimed 9 becomes 4 and a claimed -3 becomes 0. The inner max keeps the
    // upper bound from falling below 0, because std::clamp is undefined when its bounds are
    // reversed. Offline the limit is the value itself, so only negative values change.
    const int value = std::clamp(claimed->Value, 0, std::max(0, most));
    if (auto* inBag = dynamic_cast<PlayerClaimedBagData*>(claimed.get()))
      GameData::RewardData()->AddBagReward(claimed->TypeId, value, inBag->BagType);
    else
      GameData::RewardData()->AddReward(claimed->TypeId, value);
  }
}

void MatchEnd::WithholdSecondPrize() {
  GameRewardData& won = *GameData::RewardData();
  if (won.chests.empty()) return;
  // The first tutorial prize passes, because the exchange returns the old false while it sets the
  // flag. From the second time on, the rewards are set up anew without chests, and only the
  // multiplier is kept. A tutorial without chests returns above and leaves the flag alone.
  if (std::exchange(DataManager::Instance()->userData->hasTutorialPrize, true)) won.Init({}, won.rewardMultiplier);
}

void MatchEnd::ApplyRewards() {
  const GameRewardData& won = *GameData::RewardData();
  DataList<RewardData> all, ofBoard;
  if (!won.chests.empty()) {
    const ChestData& chest = *won.chests.front();
    all = chest.fixedRewards;
    all.insert(all.end(), chest.additionalRewards.begin(), chest.additionalRewards.end());
  }
  // Only rewards from the board are multiplied: a value of 5 with a multiplier of 3 gives 15,
  // while the chest's contents are paid as they are. New objects are made, so the values in
  // GameData::RewardData stay unscaled.
  auto addOfBoard = [&](const DataList<RewardData>& rewards) {
    for (const auto& reward : rewards)
      ofBoard.emplace_back(std::make_shared<RewardData>())->Init(reward->rewardType, reward->rewardValue * won.rewardMultiplier);
  };
  addOfBoard(won.rewards);
  for (const auto& bag : won.bagRewards) addOfBoard(bag->rewards);
  all.insert(all.end(), ofBoard.begin(), ofBoard.end());

  DataManager& data = *DataManager::Instance();
  if (match->IsTutorialGame()) {
    data.GiveRewardsToUser(all);  // `hasTutorialPrize` in the player's record notes that they were given
  } else {
    // The lobby gets these rewards to show only if Receive returns true.
    if (data.Receive(LudoGameStartData::PrizeOf(match->NameTable()), all)) data.StoreRewardsToShowInLobby(all);
  }
  auto report = [&](const DataList<RewardData>& rewards, const char* source) {
    for (const auto& reward : rewards)
      AnalyticEvents::SendRewardEvent(*reward, EnumName(reward->rewardType), source, match->Analytics().RoomId(),
                                      match->Analytics().RoomType());
  };
  report(ofBoard, Value::GameBoardReward);
  report(all, Value::MatchWinLootbox);
}

// --- the end is shown ---

void MatchEnd::ShowInterstitial() { AdsManager::Instance()->ShowInterstitial(); }

void MatchEnd::ShowGameFinishView(bool showPrizedPlaces) {
  ShowInterstitial();
  match->HideGameInfoConatiner();
  if (showPrizedPlaces)
    StartRoutine(ShowGameFinishDialogWithDelay());
  else
    ShowGameRewardsView();
}

Routine MatchEnd::ShowGameFinishDialogWithDelay() {
  co_yield Seconds(GameFinishDelay);
  // The seats are read after the pause, so the ranking shows the places as they are by then. This
  // is a copy, and removing or sorting entries doesn't touch the match's own list.
  std::vector<LudoPlayer*> places = match->LudoPlayers(), notFinished;
  std::erase_if(places, [](LudoPlayer* seat) { return !seat->IsInitialized; });
  // Must run before the next line, which removes these seats from `places`. Places of 2, 0, 1 and
  // -1 give a ranking of 1, 2 and one unfinished seat; the seat with 0 appears in neither list.
  std::ranges::copy_if(places, std::back_inserter(notFinished), [](LudoPlayer* seat) { return seat->Place < 0; });
  std::erase_if(places, [](LudoPlayer* seat) { return seat->Place <= 0; });
  std::ranges::stable_sort(places, {}, &LudoPlayer::Place);
  ShowGameFinishDialog(places, notFinished);
  PreferenceManager::SetLastGamePassedView(EGameplayView::Ranking);
  SoundManager::Instance()->Play(HasPrizedPlace() ? SoundManager::MatchWinSoundID : SoundManager::MatchLostSoundID, false);
}

void MatchEnd::ShowGameFinishDialog(const std::vector<LudoPlayer*>& places, const std::vector<LudoPlayer*>& notFinished) {
  DialogManager::Instance()->Show<GameFinishDialog>(GameFinishDialog::ConstructParameters(
      HasPrizedPlace(), match.Get(), match.Get(), {places.begin(), places.end()}, {notFinished.begin(), notFinished.end()},
      match->IsTutorialGame(), {this, &MatchEnd::ShowGameRewardsView}, {this, &MatchEnd::PlayAgain}));
}

void MatchEnd::HideGameFinishDialog() {
  DialogManager::Instance()->Hide<GameFinishDialog>();
  SoundManager::Instance()->FadeOutAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, 0.5F);
}

void MatchEnd::ShowGameRewardsView() {
  // Without a chest there is nothing to open, so the reward dialog is skipped and the stored view
  // doesn't become Rewards.
  if (GameData::RewardData()->chests.empty()) return GoOnAfterRewards();
  HideGameFinishDialog();
  ShowPostMatchDialog({this, &MatchEnd::GoOnAfterRewards});
  PreferenceManager::SetLastGamePassedView(EGameplayView::Rewards);
}

// The last dialog stays open until the lobby appears, so that the player doesn't see how the board is cleared.
void MatchEnd::GoOnAfterRewards() {
  // The dialog's callback can arrive when the player is already on the way out. Going on would
  // start a second departure.
  if (match->Connection().IsLeaving()) return;
  if (!match->IsTutorialGame()) return match->Connection().DisconnectAndExitGame(false, false);
  // Stored before the profile dialog opens, so that a tutorial interrupted from here on comes back
  // to that dialog through WasProfileAskedFor.
  PreferenceManager::SetLastGamePassedView(EGameplayView::Profile);
  if (!DataManager::Instance()->configData->IsSkipTutorial) {
    HidePostMatchDialog();
    return ShowUserInfoDialog();
  }
  match->Connection().DisconnectAndExitGame(false, true);
}

void MatchEnd::ShowPostMatchDialog(Callback<void()> onDialogBecameNonFunctional) {
  const DataManager& data = *DataManager::Instance();
  // Without these settings the last argument is false. The threshold is inclusive: if 3 matches
  // are required, it turns true at a count of 3.
  const auto& video = data.configData->chestVideoRewardSettingsData;
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(ChestRewardOpenDialog::ConstructParameters(
      GameData::Match().FeeMultiplierId(), ChestData::GetRewardsData(GameData::RewardData()->chests), AnalyticEvents::GameReward,
      match.Get(), std::move(onDialogBecameNonFunctional), {this, &MatchEnd::PlayAgain},
      video && PreferenceManager::GetPlayedMatchesCount() >= video->adRewardMatchesRequired));
}

void MatchEnd::HidePostMatchDialog() { DialogManager::Instance()->Hide<ChestRewardOpenDialog>(); }

void MatchEnd::ShowUserInfoDialog() {
  // The button shows the price, because the next match costs something, unlike the tutorial.
  SceneController::Instance()->ShowUserInfoDialog(LocalizationService::Play + "\n" + PlayAgainOffer::PriceText(),
                                                  {this, &MatchEnd::PlayAgain}, !PreferenceManager::UserInfoChanged(), true);
}

// --- the next match ---

void MatchEnd::PlayAgain() {
  // The leaving check comes first, so a press that is refused for that reason doesn't use up the
  // flag. After an accepted press, further ones do nothing.
  if (!match->Connection().IsLeaving() && !std::exchange(playAgainBegan, true)) StartNextMatch().RunWithoutAwait();
}

Task<> MatchEnd::StartNextMatch() {
  // Passing true skips the cleaning and saving in Disconnect. If the booking found an unfinished
  // match, ConfirmExitGame does that cleaning itself.
  Task<> disconnecting = match->Connection().Disconnect(true);
  co_await disconnecting;
  if (IsDestroyed()) co_return;
  if (!PlayAgainOffer::IsWithinReach()) co_return ShowNoInternet({this, [this] { match->ExitGame("MainScreen", false); }});
  UserData& user = *DataManager::Instance()->userData;
  // The player may have set aside a match against people to play on this device. They are first asked to go back to it.
  const auto leaveFor = [this](const std::string& scene) { match->ExitGame(scene, false); };
  // Chosen once, so that the price check and the set-up below are about the same match.
  const MatchStartModel next = PlayAgainOffer::NextMatch();
  if (next.GameType == static_cast<int>(EGameType::Multiplayer) && UnfinishedMatch::Offer({this, leaveFor})) co_return;
  if (user.coins < PlayAgainOffer::Price(next)) {
    match->NotEnoughCoin();
    co_return;
  }
  // Reached only when no other match was offered and the coins suffice, so a refused start leaves
  // the stored rewards untouched.
  GameData::UserClaimedRewards().clear();
  user.ClearLastRoomRewards();  // otherwise the lobby would later show these rewards together with those of the next match
  DataManager::Instance()->SetUpGameStartData(next, std::make_shared<MultiplayerMatchStartData>(false, ""));
  match->ExitGame("Ludo", false);
}

}  // namespace ludo
