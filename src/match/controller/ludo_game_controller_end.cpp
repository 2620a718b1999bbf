/*
 * Books the price and the counters of a match, works out and pays its rewards, and leads from the
 * final ranking to the next match. ConfirmExitGame is the centre: it collects the rewards in the
 * shared GameData, opens the first view and pays out, all before its first wait. From there the
 * views hand over through callbacks, from ranking to chest and on to the profile or out of the
 * match, with PlayAgain offered along the way. The last view passed is kept in the preferences, so
 * a repeated end can skip what was seen. StartNextMatch clears the collected rewards before it
 * sets up another match.
 */
#include <algorithm>

#include "core/managers/scene_controller.h"
#include "core/managers/sound_manager.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/records/building.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/finish/play_again_offer.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/localisation/localization_service.h"

// What a match costs, what it gives, and what is shown at its end.

namespace ludo {

using Value = AnalyticEvents::ParametersValue;

// --- the start is booked ---

void LudoGameController::RemovePrice() {
  // The price is taken off first, so the event and the saved total carry the new balance, while
  // the delta carries the change alone. With 500 coins and a price of 100, the event gets 100 and
  // 400, the delta is -100 and the total 400. The balance is not tested here; StartNextMatch, for
  // one, compares it with the price beforehand.
  UserData& user = *DataManager::Instance()->userData;
  const int amount = GameData::GetGamePrice();
  user.coins -= amount;
  AnalyticEvents::SendSpendEvent("Coin", "Coin", amount, user.coins, Value::MatchJoin, analytics.RoomId(), analytics.RoomType());
  CacheService::SaveUserResourcesDelta(user.UserId, -amount, 0, 0);
  CacheService::SaveUserResources(user);
}

void LudoGameController::IncreaseNumberOfGamesPlayed() {
  UserData& user = *DataManager::Instance()->userData;
  // A stored unfinished match means that the player is returning to a match that was counted when
  // it began. This must therefore run before the new match is stored as unfinished.
  if (!user.HasUncompleteGame()) user.IncreaseTotalMatchesCount();
}

void LudoGameController::IncreaseNumberOfGamesPlayedWithBots() {
  UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame()) user.IncreaseTotalMatchesWithBotsCount();
}

void LudoGameController::IncreaseNumberOfGamesPlayedWithFriends(bool gameIsAlreadyStarted) {
  auto room = CurrentRoom();
  // Here the room's name, not the stored match, prevents counting twice: a second call for the
  // same room finds its name and returns.
  if (!room || PreferenceManager::GetLastPlayWithFriendsRoomName() == room->Name()) return;
  DataManager::Instance()->userData->IncreaseTotalMatchesWithFriendsCount();
  StoreLastPlayWithFriendsRoomName();
  if (gameIsAlreadyStarted) DataManager::Instance()->SaveUserData();
}

void LudoGameController::StoreLastPlayWithFriendsRoomName() {
  if (auto room = CurrentRoom()) PreferenceManager::SetLastPlayWithFriendsRoomName(room->Name());
}

// --- the end is booked ---

void LudoGameController::ExitAfterGameIsFinish(bool shouldSkipViewsAlreadyShown) {
  // Always asks for the ranking, whereas ExitAfterPlayerFinished asks for it only with a prized
  // place and otherwise goes straight to the rewards.
  ConfirmExitGame(true, shouldSkipViewsAlreadyShown).RunWithoutAwait();
}

void LudoGameController::ExitAfterPlayerFinished() { ConfirmExitGame(ownerPlayer && ownerPlayer->HasPrizedPlace, false).RunWithoutAwait(); }

Task<> LudoGameController::ConfirmExitGame(bool withPrizeDialog, bool shouldSkipViewsAlreadyShown) {
  // The user's seat may have ended its match before the room ends it for all.
  if (std::exchange(matchEndBegan, true)) co_return;
  UserData& user = *DataManager::Instance()->userData;
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::ReRollCompleted);
  // Rewards as the last view drops the ranking and shows the chest again. Profile comes later than
  // the payout in the same chain, so the booking below is already done and only the profile is
  // shown.
  if (shouldSkipViewsAlreadyShown) {
    const EGameplayView lastView = PreferenceManager::GetLastGamePassedView();
    if (lastView == EGameplayView::Rewards) withPrizeDialog = false;
    if (lastView == EGameplayView::Profile) {
      ShowUserInfoDialog();
      co_return;
    }
  }
  DialogManager::Instance()->Hide<InfoDialog>();
  ResetGameState();

  const bool hasPrizedPlace = ownerPlayer && ownerPlayer->HasPrizedPlace;
  // A prized place settles the result for this player even while the others play on, so it counts
  // as finished before the room says so.
  const bool isFinished = IsGameFinished() || hasPrizedPlace;
  // A tutorial is never counted, nor is a training match that the player is leaving.
  if (isFinished && !IsTutorialGame() && !(IsTrainingGame() && connection->OwnerIsTryingToLeave())) CountFinishedMatch();
  // Both calls fill GameData before the view opens, because without the ranking
  // ShowGameRewardsView looks at the chests at once. ApplyRewards reads the same data further
  // down.
  CalculateRewards();
  SetCliamedRewards();
  ShowGameFinishView(withPrizeDialog);
  analytics.SendMatchFinishEvent();
  analytics.SendAnalyticsLeaderBoardMatchFinished();
  CompleteTutorialIfNecessary();
  if (IsTutorialGame()) PreferenceManager::SetIsInTutorialGame(false);  // else the next start would end it, and pay for it, again
  if (!IsTutorialGame() && connection->OwnerIsTryingToLeave() && isFinished)
    if (auto gameMode = GameModeInPlay(PreferenceManager::GetGameMode())) user.IncreasePlayedGameModesCount(gameMode->GameModeType);
  // The first win opens the lobby, also for somebody who has lost all the training matches.
  if (hasPrizedPlace && (IsTrainingGame() || GameData::GameStartData()->gameType == EGameType::Multiplayer))
    PreferenceManager::SetUserHasEverWonGame();

  // Booked before any wait, during which the scene may end or the app restart.
  const bool wasUnfinished = user.HasUncompleteGame();
  // The answer is kept in wasUnfinished because the cleaning below still depends on it after the
  // match is forgotten. SetUpPlayerBeforeLeft would forget it too, but only after a wait.
  if (wasUnfinished) connection->ForgetUnfinishedMatch();
  ApplyRewards();
  if (wasUnfinished) {
    Task<> cleaning = connection->SetUpPlayerBeforeLeft();
    co_await cleaning;
    if (IsDestroyed()) co_return;
  }
  // Leaves only the room. The connections are dropped later, when a view calls
  // DisconnectAndExitGame or PlayAgain.
  if (auto manager = NetworkGameManager()) {
    Task<> leaving = manager->LeaveMultiplayerGame(false);
    co_await leaving;
  }
}

// Only matches that are neither with friends nor with bots move the bots' dice weight. The count
// is raised first, since the weight is chosen by the number of finished matches.
void LudoGameController::CountFinishedMatch() {
  UserData& user = *DataManager::Instance()->userData;
  if (IsPlayWithFriends()) {
    user.IncreasePlayedMatchesWithFriendsCount();
  } else if (IsPlayWithBots()) {
    user.IncreasePlayedMatchesWithBotsCount();
  } else {
    user.IncreasePlayedMatchesCount();
    UpdateBotDiceWeight();
  }
}

// The weight passes through phases. With 3 training and 5 easy matches, nothing changes up to 2
// finished; at 3 it becomes EasyMatchesMaxWeight; from 4 to 7 a win gives the easy maximum and a
// loss the easy minimum; at 8 it returns to DefaultValue; from 9 on it moves in steps. Without
// tuning data it stays as it is.
void LudoGameController::UpdateBotDiceWeight() {
  DataManager& data = *DataManager::Instance();
  const auto& tuning = data.configData->botDiceWeightModifierConfig;
  if (!tuning) return;
  const int finished = data.userData->finishedMatchesCount;
  const int training = tuning->ReducedValueMatchesCount, easy = tuning->EasyMatchesCount;
  const bool hasWon = ownerPlayer && ownerPlayer->HasPrizedPlace;
  float weight = data.userData->botDiceWeightModifier;
  const char* changeType = Value::HandicapAfterMatch;
  if (finished < training) return;
  // Tested before the end of training, so that with no easy matches, when both conditions hold at
  // the same count, the default value wins.
  if (finished == training + easy) {
    weight = tuning->DefaultValue;
    changeType = Value::HandicapEasyMatchesEnd;
  } else if (finished == training) {
    weight = tuning->EasyMatchesMaxWeight;
    changeType = Value::HandicapTutorialEnd;
  } else if (finished < training + easy) {
    weight = hasWon ? tuning->EasyMatchesMaxWeight : tuning->EasyMatchesMinWeight;
  } else if (hasWon) {
    // A win from below the default returns to the default first and only then climbs. With a
    // default of 1.0, a step of 0.1 and a maximum of 1.5, 0.8 becomes 1.0, 1.0 becomes 1.1 and
    // 1.45 becomes 1.5.
    weight = weight < tuning->DefaultValue ? tuning->DefaultValue : std::min(weight + tuning->IncreaseValue, tuning->MaxWeight);
  } else {
    // The mirror of a win: 1.3 falls back to 1.0 at once, and from 1.0 each loss takes off one
    // step, down to MinWeight.
    weight = weight > tuning->DefaultValue ? tuning->DefaultValue : std::max(weight - tuning->DecreaseValue, tuning->MinWeight);
  }
  data.ChangeBotDiceWeightModifier(weight, changeType);
}

void LudoGameController::CalculateRewards() {
  for (LudoPlayer* seat : LudoPlayers())
    if (seat->IsInitialized) seat->CalculatePrizedPlaceRewards();
}

void LudoGameController::SetCliamedRewards() {
  auto room = CurrentRoom();
  if (!room || !ownerPlayer) return;
  // What was claimed is looked up by the seat's slot. Rewards from a bag keep their bag type and
  // are stored apart from the loose ones; ApplyRewards joins both again.
  for (const auto& claimed : room->GetPlayerClaimedData(ownerPlayer->SlotIndex)) {
    if (auto* inBag = dynamic_cast<PlayerClaimedBagData*>(claimed.get()))
      GameData::RewardData()->AddBagReward(claimed->TypeId, claimed->Value, inBag->BagType);
    else
      GameData::RewardData()->AddReward(claimed->TypeId, claimed->Value);
  }
}

// Pays the first chest as it is and the rewards of the board times the multiplier. With 50 from
// the chest, 10 loose, 5 in a bag and a multiplier of 2, the user gets 50, 20 and 10.
void LudoGameController::ApplyRewards() {
  const GameRewardData& won = *GameData::RewardData();
  DataList<RewardData> all, ofBoard;
  if (!won.chests.empty()) {
    const ChestData& chest = *won.chests.front();
    all = chest.fixedRewards;
    all.insert(all.end(), chest.additionalRewards.begin(), chest.additionalRewards.end());
  }
  auto addOfBoard = [&](const DataList<RewardData>& rewards) {
    // New records are made for the multiplied values, so the rewards held in GameData keep their
    // plain amounts.
    for (const auto& reward : rewards)
      ofBoard.emplace_back(std::make_shared<RewardData>())->Init(reward->rewardType, reward->rewardValue * won.rewardMultiplier);
  };
  addOfBoard(won.rewards);
  for (const auto& bag : won.bagRewards) addOfBoard(bag->rewards);
  all.insert(all.end(), ofBoard.begin(), ofBoard.end());

  DataManager::Instance()->GiveRewardsToUser(all);
  // The tutorial's rewards are given like the others but are not kept for showing in the lobby.
  if (!IsTutorialGame()) DataManager::Instance()->StoreRewardsToShowInLobby(all);
  auto report = [&](const DataList<RewardData>& rewards, const char* source) {
    for (const auto& reward : rewards)
      AnalyticEvents::SendRewardEvent(*reward, EnumName(reward->rewardType), source, analytics.RoomId(), analytics.RoomType());
  };
  report(ofBoard, Value::GameBoardReward);
  report(all, Value::MatchWinLootbox);
}

// --- the end is shown ---

void LudoGameController::ShowInterstitial() { AdsManager::Instance()->ShowInterstitial(); }

void LudoGameController::ShowGameFinishView(bool showPrizedPlaces) {
  ShowInterstitial();
  HideGameInfoConatiner();
  if (showPrizedPlaces)
    StartRoutine(ShowGameFinishDialogWithDelay());
  else
    ShowGameRewardsView();
  // Set at once, even though the ranking may still be waiting for its delay, so connection
  // problems stay quiet from here on while the internet is reachable.
  gameFinishViewWasShown = true;
}

Routine LudoGameController::ShowGameFinishDialogWithDelay() {
  co_yield Seconds(GameFinishDelay);
  // Splits the seats by Place: negative ones have not finished, positive ones are ranked, and zero
  // appears in neither list. Places 2, -1, 1 and 0 give a ranking of 1, 2 and one unfinished seat.
  // The unfinished ones must be copied before the next step erases them.
  std::vector<LudoPlayer*> places = LudoPlayers(), notFinished;
  std::erase_if(places, [](LudoPlayer* seat) { return !seat->IsInitialized; });
  std::ranges::copy_if(places, std::back_inserter(notFinished), [](LudoPlayer* seat) { return seat->Place < 0; });
  std::erase_if(places, [](LudoPlayer* seat) { return seat->Place <= 0; });
  std::ranges::stable_sort(places, {}, &LudoPlayer::Place);
  ShowGameFinishDialog(places, notFinished);
  // ConfirmExitGame tests only for Rewards and Profile, so after this mark a repeated end shows
  // the ranking again.
  PreferenceManager::SetLastGamePassedView(EGameplayView::Ranking);
  SoundManager::Instance()->Play(
      ownerPlayer && ownerPlayer->HasPrizedPlace ? SoundManager::MatchWinSoundID : SoundManager::MatchLostSoundID, false);
}

void LudoGameController::ShowGameFinishDialog(const std::vector<LudoPlayer*>& places, const std::vector<LudoPlayer*>& notFinished) {
  DialogManager::Instance()->Show<GameFinishDialog>(GameFinishDialog::ConstructParameters(
      ownerPlayer && ownerPlayer->HasPrizedPlace, this, this, {places.begin(), places.end()}, {notFinished.begin(), notFinished.end()},
      IsTutorialGame(), {this, &LudoGameController::ShowGameRewardsView}, {this, &LudoGameController::PlayAgain}));
}

void LudoGameController::HideGameFinishDialog() {
  DialogManager::Instance()->Hide<GameFinishDialog>();
  SoundManager::Instance()->FadeOutAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, 0.5F);
}

void LudoGameController::ShowGameRewardsView() {
  HideGameFinishDialog();
  // Without a chest there is nothing to open, so the match is left straight away.
  if (GameData::RewardData()->chests.empty()) {
    connection->DisconnectAndExitGame(false, false);
    return;
  }
  // Runs when the chest dialog is done. An ordinary match ends here; a tutorial goes on to the
  // profile, or to the lobby if the configuration skips the tutorial.
  ShowPostMatchDialog({this, [this] {
                         if (!IsTutorialGame()) {
                           connection->DisconnectAndExitGame(false, false);
                           return;
                         }
                         HidePostMatchDialog();
                         PreferenceManager::SetLastGamePassedView(EGameplayView::Profile);
                         if (!DataManager::Instance()->configData->IsSkipTutorial) {
                           ShowUserInfoDialog();
                           return;
                         }
                         connection->DisconnectAndExitGame(false, true);
                       }});
  PreferenceManager::SetLastGamePassedView(EGameplayView::Rewards);
}

void LudoGameController::ShowPostMatchDialog(Callback<void()> onDialogBecameNonFunctional) {
  const DataManager& data = *DataManager::Instance();
  const auto& video = data.configData->chestVideoRewardSettingsData;
  DialogManager::Instance()->Show<ChestRewardOpenDialog>(ChestRewardOpenDialog::ConstructParameters(
      data.userData->feeMultiplierId, ChestData::GetRewardsData(GameData::RewardData()->chests), AnalyticEvents::GameReward, this,
      std::move(onDialogBecameNonFunctional), {this, &LudoGameController::PlayAgain},
      video && PreferenceManager::GetPlayedMatchesCount() >= video->adRewardMatchesRequired));
}

void LudoGameController::HidePostMatchDialog() { DialogManager::Instance()->Hide<ChestRewardOpenDialog>(); }

void LudoGameController::ShowUserInfoDialog() {
  SceneController::Instance()->ShowUserInfoDialog(LocalizationService::Play, {this, &LudoGameController::PlayAgain},
                                                  !PreferenceManager::UserInfoChanged(), true);
}

// --- the next match ---

void LudoGameController::PlayAgain() {
  // Ranking, chest and profile can all lead here, so the flag lets only the first call start a
  // match.
  if (!std::exchange(playAgainBegan, true)) StartNextMatch().RunWithoutAwait();
}

Task<> LudoGameController::StartNextMatch() {
  // Disconnecting as inactive skips the cleaning of the stored match, which ConfirmExitGame has
  // already forgotten.
  Task<> disconnecting = connection->Disconnect(true);
  co_await disconnecting;
  if (IsDestroyed()) co_return;
  if (!PlayAgainOffer::IsWithinReach()) {
    ExitGame("MainScreen", false);
    co_return;
  }
  DataManager& data = *DataManager::Instance();
  UserData& user = *data.userData;
  if (user.coins < GameData::GetGamePrice()) {
    NotEnoughCoin();
    co_return;
  }
  // ApplyRewards pays the first chest in the list, so a chest left over from this match would be
  // paid again after the next one.
  GameData::UserClaimedRewards().clear();
  GameData::RewardData()->chests.clear();
  const EGameType gameType = TutorialManager::ShouldPlayTrainingMatches() ? EGameType::Training : EGameType::Multiplayer;
  PlayerModeType playerMode = user.playerMode;
  // The tutorial's player mode should not carry over, so the mode marked as default is taken. If
  // none is marked, the user's own mode stays.
  if (IsTutorialGame())
    if (auto mode =
            FindFirst(data.GetPlayerModesByGroup(PlayerModeGroup::Default), [](const PlayerModeData& one) { return one.isDefault; }))
      playerMode = mode->playerModeType;
  const std::string gameModeId = user.gameModeId;
  // TwoPlayer gives 2 players, and every other mode gives 4.
  UpdateGameData(gameType, playerMode == PlayerModeType::TwoPlayer ? 2 : 4, playerMode, gameModeId, "");
  ExitGame("Ludo", false);
}

}  // namespace ludo
