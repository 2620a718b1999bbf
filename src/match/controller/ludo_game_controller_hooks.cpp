/*
 * Looks after what surrounds the play: accents on the board, goals and hints of the game mode, the
 * banner, the dialog for waiting friends and displays for testers. Goals are loaded once, and
 * UpdateGoals then strikes off what is reached and shows the first one left. In a friends' room
 * UpdateWaitForPlayersDialog picks the host; if the maker is away, WatchForMaker notes the time
 * and AwaitMaker refreshes the dialog when they return or stay away too long. The time in
 * makerAwaySince connects these steps and is zero while no absence is being timed.
 */
#include <algorithm>

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "data/cheat_manager.h"
#include "data/data_manager.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "match/board/board_chest_icon_show.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hints/in_game_hint_popup.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/room_code_dialog.h"
#include "platform/loop/time.h"
#include "services/ads/ads_manager.h"
#include "services/util/util.h"

// What surrounds a match: its goals, the banner, and friends who wait for each other in a room.

namespace ludo {

// --- accents on the board ---

void LudoGameController::ShowBoardChest(bool isAnimationPlaying) {
  const auto& stake = GameData::Match().feeMultiplier;
  if (!stake || !boardChest) return;  // in this match there is no chest to win
  boardChest->Object().SetActive(true);
  boardChest->Init(ludoBoard->Object().Position(), stake->multiplierCoef);
  boardChest->PlayAnimation(isAnimationPlaying);
}

void LudoGameController::HideBoardChest() {
  if (boardChest) boardChest->Object().SetActive(false);
}

void LudoGameController::HighlightBoardChest(float delay) {
  // A negative delay selects the chest's own accentDelay; zero is taken as a real delay.
  if (boardChest) CallLater(delay < 0 ? boardChest->accentDelay : delay, {this, &LudoGameController::ShowBoardChestWithAnimation});
}

void LudoGameController::AccentBoardElements() {
  if (IsTutorialGame()) return;
  // Matches with bots share the training delay for the tokens, but not for the chest below.
  if (ownerPlayer) ownerPlayer->AccentSingleTokens(IsTrainingGame() || IsPlayWithBots() ? OwnerTokensAccentDelayTrainingMatches : -1);
  HighlightBoardChest(IsTrainingGame() ? ShowBoardChestDelay : -1);
}

// --- goals ---

void LudoGameController::InitializeGoals() {
  DataManager& data = *DataManager::Instance();
  const auto& mode = GameData::Match().gameMode;
  if (mode && !IsTutorialGame())
    GameViewController::Instance()->InitModeConatiner(mode, {this, &LudoGameController::ShowGameInfoContainer}, true);
  goals.clear();
  // Goals are for players new to a mode: with a MatchesWithGolasCount of 3 they appear after 0, 1
  // or 2 finished matches and no longer from 3 on. The list is copied, so striking goals off
  // leaves the mode's own data whole.
  if (mode && data.userData->FinishedGameModes.Get(mode->GameModeType) < mode->MatchesWithGolasCount) goals = mode->GoalDatas;
  UpdateGoals();
}

void LudoGameController::UpdateGoals() {
  if (!HasGoals() || !ownerPlayer) return;
  // Capture stays open until the home is open, GoHome until the first token is in. Goals of
  // another type are dropped at once. What is erased does not come back during the match.
  std::erase_if(goals, [&](const auto& goal) {
    const bool isOpen = goal->Type == EGamePlayGoalsType::Capture  ? !ownerPlayer->IsHomeOpen
                        : goal->Type == EGamePlayGoalsType::GoHome ? ownerPlayer->InHomeTokensCount() == 0
                                                                   : false;
    return !isOpen;
  });
  GameViewController::Instance()->UpdateGoalsConatiner(ludoBoard->BoardSize(), goals.empty() ? nullptr : goals.front());
}

void LudoGameController::ShowGameInfoContainer() {
  // Makes the button a toggle: if the hint was open, this call has just closed it.
  if (HideGameInfoConatiner()) return;
  auto room = CurrentRoom();
  auto mode = room ? DataManager::Instance()->GetGameModeData(room->GameModeId()) : nullptr;
  if (!mode) return;
  GameViewController& view = *GameViewController::Instance();
  PopupManager::Instance()->Show<InGameHintPopUp>(InGameHintPopUp::ConstructParameters(view.GetInfoButtonPostion(), false, mode->Hints),
                                                  {this, [] {
                                                     // The hint may be hidden while the scene is ending,
                                                     // so the view is looked up again and may be gone.
                                                     if (GameViewController* view = GameViewController::InstanceIfAny())
                                                       view->SetEnableInfoButton(true);
                                                   }});
}

bool LudoGameController::HideGameInfoConatiner() {
  PopupManager& popups = *PopupManager::Instance();
  auto* popup = popups.Get<InGameHintPopUp>(0);
  if (!popup || !popup->IsOpen()) return false;
  popups.Hide<InGameHintPopUp>(0);
  return true;
}

// --- banner ---

void LudoGameController::InitializeAds() {
  AdsManager& ads = *AdsManager::Instance();
  // Subscribed before loading starts, so that a banner that is ready at once is not missed.
  ads.onBannerLoaded.AddOnce({this, &LudoGameController::OnBannerLoadedHandler});
  ads.LoadBanner();
}

void LudoGameController::ShowBanner() {
  // Remembers the wish as well as showing the banner: if it has not loaded yet,
  // OnBannerLoadedHandler shows it later, unless HideBanner has withdrawn the wish by then.
  bannersIsShowing = true;
  AdsManager::Instance()->ShowBanner();
}

void LudoGameController::HideBanner() {
  bannersIsShowing = false;
  if (AdsManager* ads = AdsManager::InstanceIfAny()) ads->HideBanner();
}

void LudoGameController::OnBannerLoadedHandler() {
  if (bannersIsShowing) ShowBanner();
}

// --- friends who wait for each other ---

void LudoGameController::ShowWaitForPlayersDialog(const std::string& roomName, Callback<void(bool)> okButtonHandler) {
  GameViewController::Instance()->ExitButtonHighlight();
  DialogManager::Instance()->Show<RoomCodeDialog>(RoomCodeDialog::ConstructParameters(roomName, "", false, std::move(okButtonHandler)));
  // Must follow Show, because the update looks the open dialog up and returns if there is none.
  UpdateWaitForPlayersDialog();
}

void LudoGameController::UpdateWaitForPlayersDialog() {
  auto room = CurrentRoom();
  auto* dialog = DialogManager::Instance()->Get<RoomCodeDialog>();
  if (!room || !dialog) return;
  dialog->SetReadyToStart(room->GetAllPlayersCount() > 1);

  std::vector<LudoPlayer*> friends = LudoPlayers();
  // Seats without a positive actor number hold no player and must not be taken for the maker, who
  // is the lowest number after sorting.
  std::erase_if(friends, [](const LudoPlayer* seat) { return seat->ActorNumber <= 0; });
  if (friends.empty()) return;
  std::ranges::sort(friends, {}, &LudoPlayer::ActorNumber);
  LudoPlayer* maker = friends.front();
  // Must run before IsMakerMissed is asked, since it sets or clears the time which that test
  // reads.
  WatchForMaker(*maker);
  const auto here = std::ranges::find_if(friends, &LudoPlayer::IsPlayerActive);
  // If player 1 has been away too long, 2 is away and 3 is active, 3 becomes host. If nobody is
  // active, the maker stays host and the text says that the host is away.
  LudoPlayer* host = IsMakerMissed() && here != friends.end() ? *here : maker;
  const std::string& text = host->IsPlayerActive() ? LocalizationService::WaitForGameStart : Localize::GetText("!!HOST_IS_AWAY");
  dialog->SetHost(host == ownerPlayer, FormatText(text, {Util::ShownName(host->PlayerName)}));
}

// The player who has made the room can start the match. They may leave the app for a moment to send the code to friends. If they are away
// for longer, the first of the other players who are there can start the match.
void LudoGameController::WatchForMaker(const LudoPlayer& maker) {
  if (maker.IsPlayerActive()) {
    // Clearing the mark also ends the loop in AwaitMaker. While it is set, further updates neither
    // restart the clock nor begin a second wait.
    makerAwaySince = 0;
  } else if (makerAwaySince == 0) {
    makerAwaySince = Time::UnscaledNow();
    AwaitMaker().RunWithoutAwait();
  }
}

Task<> LudoGameController::AwaitMaker() {
  while (makerAwaySince != 0 && !IsMakerMissed()) {
    co_await Delay(1);
    if (IsDestroyed()) co_return;
  }
  // Needed after both outcomes: the maker is back, or another player may now start. If the maker
  // is still missing, the mark remains set, so this refresh starts no new wait.
  UpdateWaitForPlayersDialog();
}

bool LudoGameController::IsMakerMissed() const {
  // Zero has to be ruled out first, or it would count as an absence since the clock began. Away
  // since 100 with a limit of 30 means missed from 130 on.
  return makerAwaySince != 0 && Time::UnscaledNow() >= makerAwaySince + LongestWaitForMaker;
}

void LudoGameController::HideWaitForPlayersDialog() {
  // Undoes the highlight that ShowWaitForPlayersDialog put on the exit button.
  GameViewController::Instance()->ExitButtonHighlightReset();
  DialogManager::Instance()->Hide<RoomCodeDialog>();
}

// --- testers' aids ---

void LudoGameController::LogPlayersRubberBanding() {
  if (!CheatManager::Instance()->CheatsEnabled()) return;
  for (LudoPlayer* seat : LudoPlayers()) seat->SetRubberBandingLog();
}

void LudoGameController::LogGameRounds() {
  auto room = CurrentRoom();
  // The round is read from the room, so nothing is shown without one, even with cheats enabled.
  if (room && CheatManager::Instance()->CheatsEnabled())
    GameViewController::Instance()->SetRubberBandingLog(room->GameRound(), gameStepGenerator->GetRubberBandingDisableRoundNumber());
}

void LudoGameController::ShowPlayersWinToggle() {
  if (IsTutorialGame() || !CheatManager::Instance()->CheatsEnabled()) return;
  for (LudoPlayer* seat : LudoPlayers()) seat->ShowPlayerWinToggle();
}

}  // namespace ludo
