/*
 * Runs the standings dialog of a race: the list, the climb of the player's row and the claim of
 * the prize. GenerateLeaderBoardData copies the race's players into slotViewDataList, from which
 * the list fetches its rows through GetCellView. If the player's rank has improved, the RankUp
 * routine takes the row out, scrolls to its old place and brings it back at the new one. Meanwhile
 * isReRankUser keeps the scroll handler away from the pinned copies. The play button acts on the
 * remaining time: it leads to a match during the race and to the claim afterwards. Show and Hide
 * must stay paired, because they add and remove the listeners.
 */
#include "lobby/race/leader_board_dialog.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "core/managers/event_manager.h"
#include "core/ui/dialog_manager.h"
#include "core/ui/no_internet.h"
#include "core/ui/view_manager.h"
#include "data/data_manager.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leader_board_tutorial_dialog.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/animation/tween.h"
#include "race/leader_board_manager.h"
#include "screens/setup/select_mode_view.h"
#include "services/analytics/analytic_events.h"
#include "services/util/util.h"

namespace ludo {

void LeaderBoardDialog::OnCreate() {
  ADialog::OnCreate();
  tooltipButton->onClick.Add({this, &LeaderBoardDialog::ShowLeaderBoardPreview});
  playButton->onClick.Add({this, &LeaderBoardDialog::OnPlayButtonClick});
  frame.closeButton->onClick.Add({this, &LeaderBoardDialog::OnCloseButtonClick});
  // The dialog is the list's data source, so the list asks it for the number, the size and the
  // content of the rows.
  scroller->SetSource(this);
  scroller->onScrolled.Add({this, &LeaderBoardDialog::UpdateUserSlotViewPosition});
}

void LeaderBoardDialog::Show(Callback<void()> onHideCallback) {
  // Show can be called on an open dialog. The check keeps the listener from being added twice, and
  // has to come before ADialog::Show, which opens the dialog.
  if (!IsOpen()) EventManager::Instance()->StartListening(EventType::UpdateLeaderBoard, {this, &LeaderBoardDialog::StandingsChanged});
  LeaderBoardManager::Instance()->onKnockoutRaceTimeChanged.AddOnce({this, &LeaderBoardDialog::UpdateRemainingLeaderBoardTimer});
  ADialog::Show(std::move(onHideCallback));
  // Must come before GenerateLeaderBoardData, which sets vfxRankUpStay again when a climb begins.
  vfxRankUpStay = wasClaimRefused = false;
  playButtonText->SetText(LocalizationService::Play);
  if (!bannerUrl.empty()) Util::ShowPicture(*frame.bannerImg, bannerUrl, false);
  // The list comes before the timer, because the caption of the button depends on currentUserRank,
  // which is found while the list is built.
  GenerateLeaderBoardData();
  UpdateRemainingLeaderBoardTimer();
  playButtonEffects->PlayStartButtonAccentAnimation(true);
}

void LeaderBoardDialog::Hide() {
  // Doesn't clear playRankUpInLeaderBoard, so a climb that is cut short here can play again the
  // next time the dialog opens.
  StopRankUp();
  EventManager::Instance()->StopListening(EventType::UpdateLeaderBoard, {this, &LeaderBoardDialog::StandingsChanged});
  LeaderBoardManager::Instance()->onKnockoutRaceTimeChanged.Remove({this, &LeaderBoardDialog::UpdateRemainingLeaderBoardTimer});
  ADialog::Hide();
}

void LeaderBoardDialog::UpdateRemainingLeaderBoardTimer() {
  using Text = LocalizationService;
  const LeaderBoardManager& races = *LeaderBoardManager::Instance();
  // Shares ownership of the race, so its data stays valid for the claim even if the manager moves
  // on to another race.
  leaderBoardData = races.CurrentLeaderBoard;
  if (!leaderBoardData) return;
  const float remaining = races.RemainingTimeLeaderBoard();
  const bool isRunning = remaining > 0, hasPrize = leaderBoardData->LeaderBoardConfig->CheckUserHasRewardFromLeaderBoard(currentUserRank);
  clockIcon->SetActive(isRunning);
  checkmarkIcon->SetActive(!isRunning);
  // After the end the cross disappears, so that the player leaves through the button that claims
  // the prize. A refused claim brings it back.
  frame.closeButton->Object().SetActive(isRunning || wasClaimRefused);
  // The cast drops the fraction: with 59.9 seconds left the timer is given 59.
  timer->SetText(isRunning ? Util::IntToTimer(static_cast<int>(remaining)) : Text::FinishLeaderBoard);
  timer->color = isRunning ? colorTimerText : colorFinishTimerText;
  // Only the caption is chosen here. OnPlayButtonClick checks the time and the claim again for
  // itself.
  playButtonText->SetText(isRunning ? Text::Play : hasPrize ? Text::Claim : Text::Continue);
}

// --- the list ---

void LeaderBoardDialog::GenerateLeaderBoardData() {
  // A running climb holds indices into the list that is about to be cleared, so it has to stop
  // first.
  StopRankUp();
  frame.Dress(RaceTheme::Current());
  slotViewDataList.clear();
  // Rank 0 means that the player isn't in the list. No copy of the row is pinned then.
  currentUserRank = 0;
  if (const auto& race = LeaderBoardManager::Instance()->CurrentLeaderBoard)
    for (const auto& entry : race->listPlayers) slotViewDataList.push_back({entry});

  const auto own = std::ranges::find_if(slotViewDataList, [](const SlotViewData& row) { return row.LeaderBoardPlayerData->IsUser; });
  if (own != slotViewDataList.end()) {
    currentUserRank = own->LeaderBoardPlayerData->Rank;
    for (const auto& copy : {topSlotViewItem, botSlotViewItem, botSlotViewItemVFX}) copy->UpdateData(*own);
    const UserData& user = *DataManager::Instance()->userData;
    // The old index may come from a longer list. With 10 rows, an old index of 10 or more starts
    // no climb.
    if (user.playRankUpInLeaderBoard && user.oldUserIndexLeaderBoard < std::ssize(slotViewDataList)) {
      isReRankUser = vfxRankUpStay = true;
      preventTouch->SetActive(true);
      // The routine gets its own copy of the row and the index in the full list, both taken before
      // the erase below makes the iterator invalid. It waits before it touches the list, so the
      // reload below comes first.
      rankUpRoutine = StartRoutine(RankUp(*own, user.oldUserIndexLeaderBoard, static_cast<int>(own - slotViewDataList.begin())));
      slotViewDataList.erase(own);
    }
  }
  scroller->Reload();
  topSlotViewItem->Object().SetActive(false);
  // The list is at its top after the reload. With seven visible rows, rank 7 needs no copy but
  // rank 8 does.
  botSlotViewItem->Object().SetActive(!isReRankUser && currentUserRank > lowestRankWhenInit);
}

ListCell* LeaderBoardDialog::GetCellView(RecyclingList& list, int dataIndex, int /*cellIndex*/) {
  const SlotViewData& data = slotViewDataList.at(static_cast<size_t>(dataIndex));
  SlotViewItem& row = list.TakeCell(viewItemSlotTemplate);
  row.UpdateData(data);
  // Cells are reused while the list scrolls, so the effect has to be started again whenever the
  // player's row gets a cell.
  if (data.LeaderBoardPlayerData->IsUser && vfxRankUpStay) row.DoEffectRankUp();
  return &row;
}

void LeaderBoardDialog::UpdateUserSlotViewPosition() {
  if (isReRankUser || currentUserRank < 1) return;
  // This place is computed from the rank, because the row may have no cell: a fast scroll can move it out of sight between two frames.
  const SceneObject& content = *scroller->Object().Get<ScrollView>()->content;
  // Tells how far the centre of the player's row lies above a pinned copy, in the coordinates of
  // the scrolled content, where y falls downwards from 0. This relies on rank n being row n - 1.
  // If rows were 100 high, rank 8 would have its centre at -750; with the lower copy at -650 the
  // result is -100, so the row is below and the copy appears. The tolerance of 1 keeps both copies
  // hidden when the row lies right behind them.
  const auto heightOver = [&](const SlotViewItem& pinned) {
    return -(static_cast<float>(currentUserRank) - 0.5F) * normalSlotViewSize - content.ToLocal(pinned.Object().Position()).y;
  };
  topSlotViewItem->Object().SetActive(heightOver(*topSlotViewItem) > 1);
  botSlotViewItem->Object().SetActive(heightOver(*botSlotViewItem) < -1);
}

// --- the climb ---

Routine LeaderBoardDialog::RankUp(SlotViewData user, int oldUserIndex, int userIndex) {
  // Gives the dialog time to open. The climb then has three phases: a jump to the old place, a
  // jump to the new one while a copy floats above the list, and the landing of that copy.
  co_yield Seconds(timeWaitForLeaderboardOpenPopup);
  // The list doesn't contain the player's row now, so the old index can be one past its end.
  StartJump(std::min(oldUserIndex, static_cast<int>(slotViewDataList.size()) - 1),
            {scrollOffsetOldPosition, cellOffsetOldPosition, tweenTimeOldPosition, nullptr, nullptr});
  while (isJumping) co_yield NextFrame();

  SceneObject& moving = botSlotViewItemVFX->Object();
  moving.SetPosition(botSlotViewItem->Object().Position());
  moving.SetLocalScale(liftedScale);
  moving.SetActive(true);
  // The row keeps its place in the list but stays hidden, otherwise the player would be seen twice
  // while the copy moves. FinishRankUp shows it again.
  user.IsShowSlotView = false;
  // The index was taken before the row was erased, so inserting it there restores the original
  // order. A row taken from index 4 of 10 goes back to index 4 of the remaining 9.
  slotViewDataList.insert(slotViewDataList.begin() + userIndex, user);
  // The position is kept so that the next jump starts from the player's old place.
  scroller->ReloadKeepingPosition();
  const auto easeOut = [](float t) { return Evaluate(Ease::OutCubic, t); };
  StartJump(userIndex, {scrollOffsetCurrentPosition, cellOffsetCurrentPosition, tweenTimeCurrentPosition, easeOut, nullptr});
  while (isJumping) co_yield NextFrame();
  LandMovingSlot(userIndex);
}

void LeaderBoardDialog::StartJump(int dataIndex, RecyclingList::Jump jump) {
  // Set before the jump starts, because a jump that ends at once would otherwise clear the flag
  // first and leave RankUp waiting forever.
  isJumping = true;
  jump.onEnd = {this, [this] { isJumping = false; }};
  scroller->JumpTo(dataIndex, std::move(jump));
}

void LeaderBoardDialog::LandMovingSlot(int userIndex) {
  const ListCell* row = scroller->CellAt(userIndex);
  // Without a cell there is no place to land on, so the climb ends without the landing.
  if (!row) return FinishRankUp(userIndex);
  SceneObject& moving = botSlotViewItemVFX->Object();
  const float y = row->Object().Position().y;
  // The copy rises past the row, sparkles, and then sinks onto it while it shrinks back to its
  // normal size: 0.6 + 0.25 seconds with the default durations. The tween belongs to the dialog,
  // so that StopRankUp can end it.
  Tween(*this)
      .Append(tween::MoveWorldY(moving, y + overshoot, moveCellDurationPhaseUp, Ease::OutCubic))
      .Call({botSlotViewItemVFX.Get(), &SlotViewItem::DoEffectRankUp})
      .Append(tween::MoveWorldY(moving, y, moveCellDurationPhaseDown, Ease::OutCubic))
      .Join(tween::Scale(moving, 1, moveCellDurationPhaseDown, Ease::OutCubic))
      .OnEnd({this, [this, userIndex] { FinishRankUp(userIndex); }});
}

void LeaderBoardDialog::FinishRankUp(int userIndex) {
  StopRankUp();
  // Cleared only when a climb has reached its end, so that it isn't repeated at the next opening.
  DataManager::Instance()->userData->playRankUpInLeaderBoard = false;
  slotViewDataList[static_cast<size_t>(userIndex)].IsShowSlotView = true;
  scroller->ReloadKeepingPosition();
  // Has an effect only after StopRankUp has reset isReRankUser. It pins the copies anew, because
  // scrolling didn't update them during the climb.
  UpdateUserSlotViewPosition();
}

// Also called when no climb is running, so each step must be harmless then. It leaves
// vfxRankUpStay alone, because the row keeps its effect after the climb.
void LeaderBoardDialog::StopRankUp() {
  StopRoutine(rankUpRoutine);
  Tween::KillAll(*this);
  isReRankUser = false;
  botSlotViewItemVFX->Object().SetActive(false);
  preventTouch->SetActive(false);
}

// --- the buttons ---

void LeaderBoardDialog::ShowLeaderBoardPreview() {
  dialogManager->Show<LeaderBoardTutorialDialog>(LeaderBoardTutorialDialog::ConstructParameters());
}

void LeaderBoardDialog::OnPlayButtonClick() {
  if (LeaderBoardManager::Instance()->RemainingTimeLeaderBoard() > 0) {
    ViewManager::Instance()->Change<SelectModeView>();
    return Hide();
  }
  // The race is over from here on. Nothing has been marked as claimed yet, so the player can try
  // again later.
  if (!Util::IsInternetReachable()) return RefuseClaim();
  // While the dialog was open, the manager may have paid the prize of the race already, or replaced the race with the next one.
  const bool isShownRace = leaderBoardData && leaderBoardData == LeaderBoardManager::Instance()->CurrentLeaderBoard;
  // The remaining time is also 0 before a race begins. The player would then be in the first place, and must not get its prize.
  const bool hasBegun = isShownRace && static_cast<double>(leaderBoardData->schedule->StartTime()) <= DataManager::Instance()->ServerTime();
  // If one of these conditions fails, nothing is paid, but the dialog still closes and the lobby's
  // race button is switched off.
  if (hasBegun && leaderBoardData->IsUserJoinLeaderBoard && !leaderBoardData->IsClaimedReward) ClaimPrize();
  ViewManager::Instance()->Get<LobbyMainView>()->DeActiveLeaderBoardButton();
  Hide();
}

void LeaderBoardDialog::RefuseClaim() {
  // The cross lets the player leave the dialog without a network, for example to play against bots.
  wasClaimRefused = true;
  // Shows the cross at once. The flag above keeps it visible when the timer is next updated.
  frame.closeButton->Object().SetActive(true);
  ShowNoInternet({this, &LeaderBoardDialog::Hide});
}

void LeaderBoardDialog::ClaimPrize() {
  leaderBoardData->IsClaimedReward = true;
  const DataList<RewardData> prize = leaderBoardData->LeaderBoardConfig->GetRewardUserByRank(currentUserRank);
  // A rank without a prize is also marked as claimed, and this save keeps the mark.
  if (prize.empty()) return DataManager::Instance()->SaveUserData();
  // Credits the prize and marks it as claimed in one save, before the chest opens. Otherwise an app that ends in between would keep the
  // mark and lose the prize.
  DataManager::Instance()->GiveRewardsToUser(prize);
  // The ranks from normalRank on share one entry: with a normalRank of 4, rank 9 looks up 4. The
  // map needs an entry for each rank from 1 to normalRank, since at() throws for a missing key.
  dialogManager->Show<ChestRewardOpenDialog>(
      ChestRewardOpenDialog::ConstructParameters(rankSkinChestMap.at(std::min(currentUserRank, normalRank)), prize,
                                                 AnalyticEvents::LeaderBoardReward, {this, &LeaderBoardDialog::PrizeSeen}));
  LeaderBoardManager::Instance()->SendEventLBClaimed();
}

// OnPlayButtonClick goes on to hide this dialog after it has opened the chest, so this callback
// works only through the managers.
void LeaderBoardDialog::PrizeSeen() {
  dialogManager->Hide<ChestRewardOpenDialog>();
  ViewManager::Instance()->Change<LobbyMainView>();
}

}  // namespace ludo
