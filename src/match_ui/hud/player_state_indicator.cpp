/*
 * Switches one line of a seat's panel between the name and the rolled values by activating one
 * grid and hiding the other. A penalty passes through three steps: the dice event sets isPenalty,
 * which makes ClearDiceResults keep the values; the first visibility change after the turn starts
 * the crossed-out display; PlayerNameShow ends it, after a delay or when the next turn begins.
 * Init and InitPlayer must run first, because the other methods use their providers without a
 * check.
 */
#include "match_ui/hud/player_state_indicator.h"

#include "core/managers/gameplay_events_manager.h"
#include "engine/events/gameplay_events.h"
#include "match_ui/hud/mirror.h"
#include "services/util/util.h"
#include "tutorial/object_pointer.h"

namespace ludo {

// The plate has room for four values of full size. More of them stand closer, and smaller.
static void FitDiceResults(LinearLayoutGroup& row, const std::vector<Ref<DiceResultItem>>& items) {
  const bool isCrowded = items.size() > 4;
  // In a row 300 wide, six values get a side of 50 each and no spacing. The first child is scaled
  // by the same ratio, so that the contents shrink with their item.
  const float side = isCrowded ? row.Object().Rect().Size().x / static_cast<float>(items.size()) : DiceResultItem::Size;
  row.SetSpacing(isCrowded ? 0 : 4);
  for (const auto& item : items) {
    item->Object().Rect().SetSize({side, side});
    item->Object().Children().front()->SetLocalScale(side / DiceResultItem::Size);
  }
}

void PlayerStateIndicator::Init(IPlayerPanelPositionProvider& positionProvider) {
  playerPanelPositionProvider = &positionProvider;
  playerAutoPlayButton->onClick.Add({this, &PlayerStateIndicator::OnTakeOverClick});
  diceResultsGrid->Object().SetActive(false);
  Reset();
}

void PlayerStateIndicator::InitPlayer(IPlayerInfoProvider& playerInfoProvider) {
  ludoPlayerInfoProvider = &playerInfoProvider;
  SetPlayerName(playerInfoProvider.GetPlayerName());
  InitColor();
  GameplayEventsManager::Instance()->SubscribeToEvent({this, &PlayerStateIndicator::OnGameplayEvent});
}

void PlayerStateIndicator::SetPlayerName(std::string_view name) { playerName->SetText(Util::ShownName(name)); }

void PlayerStateIndicator::InitColor() {
  // Takes the player's colour but keeps each image's own alpha, so that translucent parts stay
  // translucent.
  for (auto& image : playerDistinctiveColorItems) image->color = ludoPlayerInfoProvider->GetPlayerColor().WithAlpha(image->color.a);
}

void PlayerStateIndicator::Reset() {
  AutoplayDisabled();
  if (penaltyCrossSignGrid) penaltyCrossSignGrid->Object().SetActive(false);
}

void PlayerStateIndicator::Hide() {
  AutoplayDisabled();
  // Must be cleared before PlayerNameShow, whose call of ClearDiceResults would otherwise keep the
  // values.
  isPenalty = false;
  PlayerNameShow();
  GameplayEventsManager::Instance()->UnsubscribeFromEvent({this, &PlayerStateIndicator::OnGameplayEvent});
}

void PlayerStateIndicator::FlipHorizontal() {
  // The rows now begin at the right. Their alignment counts from that side, so it stays as it is.
  for (auto& row : {playerInfoGrid, diceResultsGrid}) {
    row->SetReversed(true);
    MirrorAnchors(row->Object(), Mirror::Horizontally);
    MirrorPivot(row->Object(), Mirror::Horizontally);
  }
  if (penaltyCrossSignGrid) penaltyCrossSignGrid->SetChildAlignment(TextAnchor::MiddleRight);
}

void PlayerStateIndicator::OnGameplayEvent(const AGameplayEvent& gameplayEvent) {
  if (auto* dice = dynamic_cast<const DiceResultGameplayEvent*>(&gameplayEvent)) isPenalty = dice->IsPenalty;
}

void PlayerStateIndicator::SetRolledDiceState(const std::vector<std::shared_ptr<DiceResultData>>& unusedDices) {
  if (penaltyDisplay) PlayerNameShow();  // the seat's next turn has begun, so end the display of the penalty
  ClearDiceResults();
  for (auto& dice : unusedDices) AddDiceResult({dice->Value, dice->Type});
  if (diceResultItems.empty()) SetDiceResultsVisibility(false);
}

void PlayerStateIndicator::AddDiceResult(const DiceResult& result) {
  SetDiceResultsVisibility(true);
  DiceResultItem& item = diceResultTemplate.Instantiate(diceResultsGrid->Object());
  item.Init(result);
  diceResultItems.push_back(item);
  FitDiceResults(*diceResultsGrid, diceResultItems);
}

void PlayerStateIndicator::AddDiceResults(const std::vector<DiceResult>& diceResults) {
  for (const DiceResult& result : diceResults) AddDiceResult(result);
}

void PlayerStateIndicator::ClearDiceResults() {
  if (!isPenalty) Util::RemoveObjectsAndClearList(diceResultItems);
}

void PlayerStateIndicator::DiceResultUsed(int result) {
  // With 6, 3, 6 in the row, using a 6 leaves 3, 6. A value that is not in the row removes
  // nothing.
  auto used = std::ranges::find_if(diceResultItems, [&](auto& item) { return item->DiceResult().Value == result; });
  if (used != diceResultItems.end()) {
    (*used)->Object().Destroy();
    diceResultItems.erase(used);
    // Fitting again lets the values grow back to full size when a crowded row falls to four.
    FitDiceResults(*diceResultsGrid, diceResultItems);
  }
  if (diceResultItems.empty()) SetDiceResultsVisibility(false);
}

void PlayerStateIndicator::RemoveDiceResults(int count) {
  if (count < 0) {
    if (penaltyDisplay) return;  // a second call for the same turn must not end the penalty's display
    // While isPenalty is set this keeps the values, and the next call then starts the crossed-out
    // display if IsTurn is already false.
    ClearDiceResults();
    SetDiceResultsVisibility(false);
    return;
  }
  const size_t newest = std::min(static_cast<size_t>(count), diceResultItems.size());
  // A copy is needed because DiceResultUsed erases from diceResultItems during the loop. It
  // removes by value, oldest first: for 6, 2, 6 and a count of 1 the first 6 goes, which leaves 2,
  // 6.
  const std::vector<Ref<DiceResultItem>> removed(diceResultItems.end() - static_cast<ptrdiff_t>(newest), diceResultItems.end());
  for (auto& item : removed) DiceResultUsed(item->DiceResult().Value);
}

void PlayerStateIndicator::SetDiceResultsVisibility(bool show) {
  playerInfoGrid->Object().SetActive(!show);
  diceResultsGrid->Object().SetActive(show);
  // The arrow points at the autoplay state, which is hidden together with the name.
  if (autoPlayPointer) autoPlayPointer->SetActive(!show);
  if (!isPenalty || IsTurn || diceResultItems.empty()) return;

  if (penaltyCrossSignGrid) penaltyCrossSignGrid->Object().SetActive(true);
  playerInfoGrid->Object().SetActive(false);
  diceResultsGrid->Object().SetActive(true);
  // Cleared as soon as the display starts, so that later calls do not start it again and
  // PlayerNameShow can remove the values.
  isPenalty = false;
  // Each display gets its own number, starting at 1. If penalty 1 is ended early and penalty 2 is
  // showing, the delayed call of penalty 1 finds 2 and does nothing.
  penaltyDisplay = ++penaltyCount;
  CallLater(playerNameShowDelay, {this, [this, shown = penaltyDisplay] {
                                    if (penaltyDisplay == shown) PlayerNameShow();
                                  }});
}

void PlayerStateIndicator::PlayerNameShow() {
  penaltyDisplay = 0;
  playerInfoGrid->Object().SetActive(true);
  diceResultsGrid->Object().SetActive(false);
  ClearDiceResults();
  if (penaltyCrossSignGrid) penaltyCrossSignGrid->Object().SetActive(false);
}

void PlayerStateIndicator::AutoplayEnabled() {
  SetDiceResultsVisibility(false);
  playerAutoPlayContainer->SetActive(true);
  SetAutoPlayerPointerEnabled();
}

void PlayerStateIndicator::AutoplayDisabled() {
  // Brings back values still to be played, since AutoplayEnabled put the name in their place.
  if (!diceResultItems.empty()) SetDiceResultsVisibility(true);
  playerAutoPlayContainer->SetActive(false);
  if (auto* pointer = ObjectPointer::InstanceIfAny(); pointer && autoPlayPointer) pointer->StopPointing(autoPlayPointer.Get());
  autoPlayPointer = nullptr;
}

void PlayerStateIndicator::SetAutoPlayerPointerEnabled() {
  if (!autoPlayPointer) autoPlayPointer = playerPanelPositionProvider->PointFromSide(*playerAutoPlayContainer);
}

void PlayerStateIndicator::RepositionAutoPlayerPointer() {
  if (!autoPlayPointer) return;
  // The old arrow has to go first, because SetAutoPlayerPointerEnabled does nothing while one
  // exists. This also hides the container, so it is activated again before the new arrow is
  // placed.
  AutoplayDisabled();
  playerAutoPlayContainer->SetActive(true);
  SetAutoPlayerPointerEnabled();
}

void PlayerStateIndicator::OnTakeOverClick() {
  AutoplayDisabled();
  onPlayerTakeOver.Raise();
}

}  // namespace ludo
