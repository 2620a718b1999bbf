#include <algorithm>

#include "core/managers/sound_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/bots.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/rules/match_rules.h"
#include "engine/seats/human_controller.h"
#include "engine/seats/ludo_player.h"
#include "engine/seats/seat_reports.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/board/ludo_board.h"
#include "match_ui/hints/tutorial_hint_popup.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/hud/player_panel_base.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"

// How a seat takes its turns: it begins and ends them, and has its next steps made by whoever decides for it.

namespace ludo {
namespace {

// In the player's record, with what is played.
void NoteRerolls(int price, int paidGems) {
  auto& match = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData());
  match.rerollPrice = price;
  match.paidGems = paidGems;
  DataManager::Instance()->Profile().unfinishedMatch = DataManager::DescribeMatch();
  DataManager::Instance()->SaveUserData();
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

void LudoPlayer::TurnEnd() {
  // What was offered to the user belongs to the turn, and a roll that is still shown goes with the dice.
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

// Online the room names a seat whose turn has ended until the next player's device has opened theirs.
bool LudoPlayer::IsTurnHolder() const {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  return turnHolder && turnHolder->PlayerSlotIndex == SlotIndex && !turnHolder->TurnEnded;
}

void LudoPlayer::DoNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) {
  if (isBuyingReroll) return;
  const int request = ++moveRequest;
  if (!CheckDicePenalty()) return StartNextMove(predefinedDiceValue, clickableTokenId, fromTakeOver);
  // The user may still buy the third six away.
  WaitRerollOrDelay({this, [=, this] {
                       if (request == moveRequest) StartNextMove(predefinedDiceValue, clickableTokenId, fromTakeOver);
                     }});
}

void LudoPlayer::WaitRerollOrDelay(Callback<void()> onComplete) {
  if (playerPanel && playerPanel->RerollTimerActive()) return playerPanel->AddRerollTimeUpListener(std::move(onComplete));
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(WaitForSeconds(TokenAutoPlayDelayTime, std::move(onComplete)));
}

void LudoPlayer::StartNextMove(int predefinedDiceValue, int clickableTokenId, bool fromTakeOver) {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  if (!turnHolder) return;
  if (CheckDicePenalty()) {
    auto& unused = turnHolder->UnusedDices;
    unused.resize(unused.size() - std::min(unused.size(), static_cast<size_t>(std::max(sixDiceMaxCount, 0))));
    roomActionsHandler->UpdateTurnHolder();
    seat_reports::Raise(DicePenaltyGameplayEvent(ActorNumber, seat_reports::PlayTime()));
  }
  // Asked again while the user decides, it is still the same action.
  HumanController* human = Human();
  if (!fromTakeOver && !(human && human->IsDeciding())) {
    PlayerActionNumber++;
    const auto rolls = static_cast<int>(turnHolder->DiceRolls.size()), unspent = static_cast<int>(turnHolder->UnusedDices.size());
    if (tileInfoProvider->GetMoveType(rolls, unspent) == ELudoMoveType::DiceRoll) PlayerDiceRollNumber++;
  }
  if (IsBot) return PlayBotMove(predefinedDiceValue);
  if (auto controller = playerController)
    controller->DoNextMove({this, &LudoPlayer::DoMoveComplete}, PlayerTurnNumber, predefinedDiceValue, clickableTokenId, -1, -1);
}

void LudoPlayer::PlayBotMove(int predefinedDiceValue) {
  // Drawn in any case: the draw remembers that a long delay has been used.
  auto delay = gameInfoProvider->GetAIActionDelayData(PlayerActionNumber < 2);
  const float reactionDelay = reactionController ? reactionController->GetWaitingReactionDelay() : -1;
  float minDelay = delay ? delay->minDelayTime : -1, maxDelay = delay ? delay->maxDelayTime : -1;
  if (gameInfoProvider->IsTutorialMatch() || gameInfoProvider->IsPlayWithBotsMatch()) {
    minDelay = FastStepMinDelay;
    maxDelay = FastStepMaxDelay;
  }
  ELudoMoveType moveType{};
  const Steps steps = stepGenerator->GenerateOneStep(moveType, PlayerActionNumber, PlayerDiceRollNumber, predefinedDiceValue, minDelay,
                                                     maxDelay, reactionDelay);
  stepHandler->SynchronizeGeneratedSteps(steps);
  if (moveType == ELudoMoveType::TokenMove && roomState)
    seat_reports::Raise(StartMoveGameplayEvent(ActorNumber, seat_reports::UnusedDiceValues(*roomState), seat_reports::PlayTime()));
}

void LudoPlayer::DoMoveComplete(Steps steps) {
  if (!IsTurnHolder()) return;  // a late answer would be played in another seat's turn
  if (steps.empty())
    steps.push_back(std::make_shared<TurnEndStep>(roomActionsHandler->GenerateNextStepId(), SlotIndex));
  else if (IsOwner() && std::dynamic_pointer_cast<DiceThrowStep>(steps.front()))
    PlayerTurnNumber++;
  stepHandler->SynchronizeGeneratedSteps(steps);
}

bool LudoPlayer::CheckDicePenalty() const {
  auto turnHolder = roomState ? roomState->GetTurnHolder() : nullptr;
  return turnHolder && turnHolder->SixDiceCount >= Util::SixDiceMaxCount && HasSixesPenalty(gameInfoProvider->IsTutorialMatch());
}

void LudoPlayer::AiTakeOver() {
  ChangeToAI();
  if (IsTurnHolder()) DoNextMove(0, -1, true);
}

void LudoPlayer::OnPlayerTakeOverClick() {
  if (!IsInitialized) return;
  ChangeToPlayer();
  if (IsTurnHolder() && !gameInfoProvider->IsGameStepPlaying()) DoNextMove(0, -1, true);
}

void LudoPlayer::OnRollDiceClick() {
  if (auto human = std::dynamic_pointer_cast<HumanController>(playerController); human && IsInitialized) human->RollDiceClicked();
}

void LudoPlayer::OnRerollDiceClick() {
  HumanController* human = Human();
  const int price = GetRerollPrice();
  if (!human || isBuyingReroll || !IsTurnHolder() || price <= 0 || DataManager::Instance()->Profile().gems < price) return;
  // The turn stands still until the room has agreed. On a dead line it never does, and the return to the room offers the move again.
  isBuyingReroll = true;
  human->ResetActiveActions();
  BuyReroll(price).RunWithoutAwait();
}

Task<> LudoPlayer::BuyReroll(int price) {
  // The room's price alone is no reason to pay: everybody there can write it. So the player's word reaches the disk before the room hears.
  NoteRerolls(price, GameData::Match().paidGems);
  Task<> saving = CacheService::Saved();
  co_await saving;
  if (!isBuyingReroll) co_return;
  isBuyingReroll = false;
  if (!Human() || !IsTurnHolder()) co_return;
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
  // Each doubles the price, so those that the table has were paid with as many gems as it has risen by.
  const int price = GetRerollPrice(), paid = GameData::Match().paidGems, lost = paid - (price - Util::RerollPrice);
  if (price <= 0 || lost <= 0) return;
  NoteRerolls(0, paid - lost);
  DataManager::Instance()->GiveBack(0, lost);
  if (auto* display = GameViewController::InstanceIfAny()) display->SetCurrency();
}

}  // namespace ludo
