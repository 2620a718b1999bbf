#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "data/unfinished_match.h"
#include "engine/rules/match_rules.h"
#include "match/board/ludo_board.h"
#include "match/seats/human_controller.h"
#include "match/seats/ludo_player.h"
#include "match/seats/seat_reports.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/hud/player_panel_base.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"
#include "tutorial/tutorial_hint_popup.h"
#include "tutorial/tutorial_manager.h"

// How a seat takes its turns: it begins and ends them, and has its next steps made by the controller that decides for it.

namespace ludo {
namespace {

void NoteRerolls(int price, int paidGems) {
  auto& match = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData());
  match.rerollPrice = price;
  match.paidGems = paidGems;
  UnfinishedMatch::KeepOwnFacts();
}

}  // namespace

void LudoPlayer::TurnStart(const std::vector<std::shared_ptr<DiceResultData>>& unusedDices,
                           const std::vector<std::shared_ptr<DiceResultData>>& lastRolledDice) {
  if (!IsInitialized || IsTurnActive()) return;
  if (IsOwner()) seat_reports::PlaySound(SoundManager::DiceRollReadySoundID);
  playerActionsHandler->SetLastPlayerTurnEnded();
  if (playerPanel) playerPanel->TurnStart(unusedDices, lastRolledDice);
  UpdateTurnView();
  playerBoardPart->Yard->AnimateYard();
  HighlightPlayerTokens();
  playerActionsHandler->PlayerTurnStarted(*this);
  PlayerDiceRollNumber = PlayerActionNumber = 0;
  PreferenceManager::SetTurnNumber(++TurnNumber);
  seat_reports::TellTutorial(ETutorialStepCondition::TurnStart);
}

void LudoPlayer::CatchUpWithTurn(const TurnHolderPlayerData& turnHolder) {
  if (!IsTurnActive() || !playerPanel) return;
  playerPanel->TurnStart(turnHolder.UnusedDices, turnHolder.LastRolledDice);
  UpdateTurnView();
}

bool LudoPlayer::CanRollAgain() const {
  const auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  // A six has already earned another roll, so it can't be repeated. Only the third six in a row can, because it costs the dice.
  return turnHolder && turnHolder->IsLastThrowUnspent() && (turnHolder->SixDiceCount == 0 || CheckDicePenalty());
}

void LudoPlayer::OfferRerollAgain() {
  if (playerPanel && IsOwner() && CanRollAgain()) playerPanel->OfferRerollAgain();
}

void LudoPlayer::TurnEnd() {
  // Withdraw what was offered to the user, and end a roll that is still shown, because the dice disappear with the turn.
  moveRequest++;
  EndDecision();
  AbandonSteps(Abandoned::DiceThrows);
  if (playerPanel) playerPanel->TurnEnd();
  if (auto* tutorial = TutorialManager::Instance(); tutorial && tutorial->IsTutorialActive()) {
    if (auto* popups = PopupManager::Instance()) popups->Hide<TutorialHintPopUp>(0);
    tutorial->TriggerEvent(ETutorialStepCondition::ReRollCompleted);
  }
  playerBoardPart->Yard->StopYardAnimation();
  if (std::exchange(readyForGreeting, false) && reactionController) reactionController->InitiateGreeting();
}

bool LudoPlayer::IsTurnOnlyShown() const { return !IsOwner() || (playerController && IsAuto()); }

void LudoPlayer::UpdateTurnView() {
  if (playerPanel && IsTurnOnlyShown()) playerPanel->WaitForPlayerTurn();
}

void LudoPlayer::StopTurnView() {
  if (playerPanel && IsTurnOnlyShown()) playerPanel->StopWaitingUserAction();
}

void LudoPlayer::ResetUserTimers() {
  if (!playerPanel) return;
  playerPanel->StopWaitingUserAction();
  playerPanel->StopWaitingReroll();
}

void LudoPlayer::DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) {
  if (!isBuyingReroll) Seat::DoNextMove(predefinedDiceValue, clickableTokenId, fromTakeOver);
}

void LudoPlayer::WaitRerollOrDelay(Callback<void()> onComplete) {
  if (playerPanel && playerPanel->RerollTimerActive()) return playerPanel->AddRerollTimeUpListener(std::move(onComplete));
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(WaitForSeconds(TokenAutoPlayDelayTime, std::move(onComplete)));
}

float LudoPlayer::ReactionDelay() const { return reactionController ? reactionController->GetWaitingReactionDelay() : -1; }

void LudoPlayer::OnRollBegins(ERollType rollType, bool automated) {
  seat_reports::SendPlayerTurnStartEvent(*gameInfoProvider, PlayerTurnNumber, rollType, automated);
}

void LudoPlayer::OnMoveBegins() {
  seat_reports::Raise(StartMoveGameplayEvent(ActorNumber, seat_reports::UnusedDiceValues(*roomState), seat_reports::PlayTime()));
}

void LudoPlayer::OnDicePenalty() { seat_reports::Raise(DicePenaltyGameplayEvent(ActorNumber, seat_reports::PlayTime())); }

void LudoPlayer::OnPlayerTakeOverClick() {
  if (!IsInitialized) return;
  ChangeToPlayer();
  ShowReroll();
  if (IsTurnHolder() && !gameInfoProvider->IsGameStepPlaying()) DoNextMove(0, -1, true);
}

void LudoPlayer::OnRollDiceClick() {
  if (auto human = std::dynamic_pointer_cast<HumanController>(playerController); human && IsInitialized) human->RollDiceClicked();
}

void LudoPlayer::OnRerollDiceClick() {
  HumanController* human = Human();
  const int price = GetRerollPrice();
  if (!human || isBuyingReroll || !IsTurnHolder() || price <= 0 || DataManager::Instance()->Profile().gems < price) return;
  // The turn waits until the room has accepted the reroll. If the connection is broken, that never happens; the move is offered again when
  // the device returns to the room.
  isBuyingReroll = true;
  human->ResetActiveActions();
  BuyReroll(price).RunWithoutAwait();
}

Task<> LudoPlayer::BuyReroll(int price) {
  // Every device can write the price in the room, so that price alone must never make the player pay. First store on this device which
  // price the player has tapped.
  NoteRerolls(price, GameData::Match().paidGems);
  Task<> saving = CacheService::Saved();
  co_await saving;
  if (!isBuyingReroll) co_return;
  isBuyingReroll = false;
  // The device that played for the player while they were away may just have used a die. Then the throw can't be repeated.
  if (!Human() || !IsTurnHolder() || !CanRollAgain()) {
    NoteRerolls(0, GameData::Match().paidGems);
    co_return;
  }
  const auto roll = [this] {
    Human()->RerollDiceClicked();
    isBuyingReroll = true;
  };
  const auto pay = [this] {
    isBuyingReroll = false;
    PayReroll();
  };
  roomActionsHandler->BuyReroll(SlotIndex, {this, roll}, {this, pay});
}

void LudoPlayer::PayReroll() {
  const auto [price, paid] = std::pair(GameData::Match().rerollPrice, GameData::Match().paidGems);
  if (price == 0) return;
  const bool isRolled = GetRerollPrice() > price && playerPanel;
  const int amount = isRolled ? std::min(price, DataManager::Instance()->Profile().gems) : 0;
  NoteRerolls(0, paid + amount);
  if (isRolled) playerPanel->PayReroll(amount);
}

void LudoPlayer::ReturnGemsOfLostRerolls() {
  // Each reroll doubles the price. So the rerolls that the stored match contains have cost the present price minus the first one.
  const int price = GetRerollPrice(), paid = GameData::Match().paidGems, lost = paid - (price - Util::RerollPrice);
  if (price <= 0 || lost <= 0) return;
  NoteRerolls(0, paid - lost);
  DataManager::Instance()->GiveBack(0, lost);
  if (auto* display = GameViewController::InstanceIfAny()) display->SetCurrency();
}

}  // namespace ludo
