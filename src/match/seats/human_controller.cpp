/*
 * Lets the user decide the moves of a seat. DoNextMove keeps the callback and offers a roll or a
 * choice of tokens, and Complete hands the resulting steps to that callback. `isDeciding` tells
 * whether an answer is still awaited, and `request` changes with each question and answer, so
 * delayed actions can notice that they are out of date. The user's choices first pass through
 * ResetActiveActions, which withdraws whatever else was on offer. When the time runs out, or the
 * screen and the room disagree, TimeIsUp hands the seat to the automatic player.
 */
#include "match/seats/human_controller.h"

#include <algorithm>

#include "core/singletons/coroutine_runner.h"
#include "core/ui/popup_manager.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/records/config_data.h"
#include "data/records/user_profile.h"
#include "match/board/ludo_board.h"
#include "match/board/token.h"
#include "match/seats/ludo_player.h"
#include "match/seats/seat_reports.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/hud/player_panel_base.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"

namespace ludo {

using P = AnalyticEvents::ParametrType;

void HumanController::DoNextMove(Callback<void(Steps)> onComplete, int turnNumber, int diceValue, int tokenId, float /*minDelay*/,
                                 float /*maxDelay*/) {
  // Has to be read before the flag is set again. A call that arrives while the user is still
  // deciding repeats the same question, and the event below must not be sent twice for it.
  const bool isRepeated = isDeciding;
  WithdrawOffers();
  // The new number cancels whatever AfterReroll still holds back for an earlier question.
  request++;
  isDeciding = true;
  onMoveComplete = std::move(onComplete);
  predefinedDiceValue = diceValue;
  clickableTokenId = tokenId;

  auto turnHolder = player.roomState->GetTurnHolder();
  // An empty list of steps still answers the question, so the caller isn't left waiting.
  if (!turnHolder) return Complete({});
  const auto rolls = static_cast<int>(turnHolder->DiceRolls.size()), unspent = static_cast<int>(turnHolder->UnusedDices.size());
  const ELudoMoveType moveType = player.tileInfoProvider->GetMoveType(rolls, unspent);
  if (moveType == ELudoMoveType::TokenMove) return MoveToken();
  if (moveType != ELudoMoveType::DiceRoll) return Complete({});
  // Concerns a further roll within the same turn. For the first roll, `rolls` is 0 and nothing is
  // sent here.
  if (rolls > 0 && !isRepeated)
    seat_reports::SendPlayerTurnStartEvent(*player.gameInfoProvider, turnNumber, turnHolder->DiceRolls.front()->RollType, false);
  RollDice();
}

void HumanController::Complete(Steps steps) {
  isDeciding = false;
  request++;
  // TakeEarlyTap measures from this moment which taps can belong to the next choice.
  decidedAt = Time::Now();
  // The callback is taken out before it is called, because it may ask for the next move at once.
  // DoNextMove then stores a new callback, which must not be erased afterwards. For the same
  // reason, the flag and the number are changed first.
  auto complete = std::exchange(onMoveComplete, nullptr);
  complete(std::move(steps));
}

void HumanController::AfterReroll(Callback<void()> action) {
  // `asked` keeps the number from the moment when the wait begins. If that was 7 and a tap has
  // raised `request` to 8 in the meantime, the action is dropped.
  player.WaitRerollOrDelay({this, [this, asked = request, action] {
                              if (asked == request) action();
                            }});
}

void HumanController::TimeIsUp() {
  if (player.playerPanel) player.playerPanel->AITakeOver();
  // The offers are withdrawn before the automatic player starts, so that a late tap can't compete
  // with its move.
  ResetActiveActions();
  player.AiTakeOver();
}

// Ends the offers without answering the question. `onMoveComplete` stays set, and that is why
// RollDiceClicked and ChooseTokenComplete can still call Complete afterwards.
void HumanController::ResetActiveActions() {
  isDeciding = false;
  request++;
  WithdrawOffers();
  player.ResetUserTimers();
}

void HumanController::WithdrawOffers() {
  for (const Ref<TokenHolder>& holder : clickableHolders)
    if (holder) holder->DisableClick();
  // Tokens are animated only by EnableTokenClick, which also records the holder. Without recorded
  // holders, there is no animation to end.
  if (!clickableHolders.empty())
    for (const Ref<Token>& token : player.Tokens)
      if (token) token->EndActiveAnimation();
  clickableHolders.clear();
  RemoveHandHint();
  if (auto* popups = PopupManager::Instance()) popups->Hide<DiceChoosePopup>(0);
}

// --- rolling ---

void HumanController::RollDice() {
  if (player.playerPanel)
    player.playerPanel->WaitForRollDice({this, &HumanController::TimeIsUp}, !player.gameInfoProvider->IsTutorialMatch());
}

int HumanController::TrainingDice(int turnNumber) {
  const DataManager& data = *DataManager::Instance();
  if (!data.configData->trainingMatchesConfig) return 0;
  // The table is keyed by the match being played, not by those finished: after 2 finished matches,
  // entry 3 is looked up. A result of 0 means that no number is prescribed.
  const auto* turns = data.configData->trainingMatchesConfig->TrainingMatchesDiceValuesConfig.Find(data.Profile().finishedMatchesCount + 1);
  return turns ? turns->Get(turnNumber) : 0;
}

void HumanController::RollDiceClicked() {
  // A tap that comes after the question was settled has no effect.
  if (!isDeciding) return;
  // The device that played for the user while they were away may have rolled already.
  if (player.IsTurnHolder() && player.roomState->GetTurnHolder()->DiceRolls.empty()) return;
  ResetActiveActions();
  // Tested after the reset, so a seat that has lost the turn loses its offers as well.
  if (!player.IsTurnHolder()) return;
  const int match = DataManager::Instance()->Profile().finishedMatchesCount + 1, turn = player.TurnNumber;
  // A prescribed number is used once for each match and turn, because the turn is marked as soon
  // as the number is taken. Otherwise the value given to DoNextMove stays in force.
  if (player.gameInfoProvider->IsTrainingMatch() && !PreferenceManager::GetTrainingMatchStepPassed(match, turn))
    if (const int value = TrainingDice(turn)) {
      predefinedDiceValue = value;
      PreferenceManager::SetTrainingMatchStepPassed(match, turn);
    }
  Complete(
      player.stepGenerator->GenerateRollDiceStep(0, player.PlayerActionNumber, player.PlayerDiceRollNumber, predefinedDiceValue, false));
  seat_reports::TellTutorial(ETutorialStepCondition::DiceClick);
}

// The user can tap the reroll before the match asks for the next move. `onMoveComplete` may not be set then, so set it here.
void HumanController::RerollDiceClicked() {
  seat_reports::SendPlayerTurnStartEvent(*player.gameInfoProvider, player.PlayerTurnNumber, ERollType::Reroll, false);
  // Withdraws the choices that rest on the number being thrown away. It also cancels an automatic
  // move that AfterReroll is holding back.
  ResetActiveActions();
  onMoveComplete = {&player, &LudoPlayer::DoMoveComplete};
  if (auto* race = LeaderBoardManager::Instance()) race->CountReroll++;
  Complete(player.stepGenerator->GenerateRollDiceStep(0, player.PlayerActionNumber, player.PlayerDiceRollNumber,
                                                      TrainingDice(player.PlayerTurnNumber), true));
}

// --- moving a token ---

void HumanController::MoveToken() {
  if (player.playerPanel) player.playerPanel->ownerPlayerDiceContainer->DisableClick();  // another device may have rolled already
  availableTilesDataToPlay = player.tileInfoProvider->GetAvailableTilesToPlay();
  PlayableHolders holders;
  // Turns the rules' tiles into places on the screen, each with the dice values that can be played
  // from it. A tile that the board lacks is left out.
  for (const auto& [tile, values] : availableTilesDataToPlay)
    if (TokenHolder* holder = player.board->GetTokenHolderByData(*tile, player.hostProvider.GetHostIndex())) holders[holder] = values;
  // Even with nothing to play, the empty answer waits, because a reroll may still bring a number
  // that allows a move.
  if (holders.empty()) return AfterReroll({this, [this] { Complete({}); }});
  ChooseTokenToMove(holders);
  seat_reports::Raise(
      StartMoveGameplayEvent(player.ActorNumber, seat_reports::UnusedDiceValues(*player.roomState), seat_reports::PlayTime()));
  // Comes after the offers have been made, so an early tap is treated like one on a place that is
  // already clickable.
  TakeEarlyTap(holders);
}

void HumanController::TakeEarlyTap(const PlayableHolders& holders) {
  if (player.gameInfoProvider->IsTutorialMatch()) return;
  // A tap counts from the later of two moments. If decidedAt is 10.0, numberShownAfter 0.5, the
  // time now 11.0 and earlyTapTime 0.8, the limit is max(10.5, 10.2) = 10.5. A tap at 10.4 is
  // ignored, and one at 10.6 counts.
  double latest = std::max(decidedAt + numberShownAfter, Time::Now() - earlyTapTime);
  const PlayableHolders::value_type* tapped = nullptr;
  for (const auto& one : holders) {
    if (one.first->TappedEarlyAt() < latest) continue;
    // Raising the limit to each accepted tap makes the most recent one win.
    latest = one.first->TappedEarlyAt();
    tapped = &one;
  }
  if (tapped) TokenHolderClicked(*tapped->first, tapped->second);
}

void HumanController::ChooseTokenToMove(const PlayableHolders& holders) {
  const bool isTutorial = player.gameInfoProvider->IsTutorialMatch();
  // There must be at least one holder. MoveToken makes sure of that by returning early when there
  // is none.
  const auto& [firstHolder, firstValues] = *holders.begin();
  // One place with one value leaves nothing to choose, so the token moves without a tap. A single
  // place with the values 6 and 2, or two places with 6 each, are offered to the user instead.
  if (!isTutorial && holders.size() == 1 && firstValues.size() == 1) {
    AfterReroll({this, [this, holder = Ref(firstHolder), value = firstValues.front()] { ChooseLastToken(holder, value); }});
    // While the reroll can still be used, the token is made clickable as well, so the user needn't
    // wait. A tap then raises `request`, which cancels the waiting automatic move.
    if (!player.playerPanel || !player.playerPanel->RerollTimerActive()) return;
  }
  for (const auto& [holder, values] : holders) {
    const auto isWanted = [&](const Ref<Token>& token) { return token && token->Player == &player && token->Id == clickableTokenId; };
    // A negative `clickableTokenId` allows every place. Otherwise, only the place where that token
    // of this seat stands is offered.
    if (clickableTokenId >= 0 && std::none_of(holder->Tokens.begin(), holder->Tokens.end(), isWanted)) continue;
    // Leaves the whole method, so nothing more is offered once the move has been made.
    if (isTutorial && DataManager::Instance()->configData->IsAutomaticDice) return ChooseLastToken(holder, values.front());
    EnableTokenClick(*holder, values);
  }
  // The tutorial match gets neither the time limit nor the hand hint that follow.
  if (isTutorial || !player.playerPanel) return;
  player.playerPanel->WaitForTokenMove({this, &HumanController::TimeIsUp});
  auto* runner = SceneCoroutineRunner::Instance();
  const auto& training = DataManager::Instance()->configData->trainingMatchesConfig;
  if (runner) handHintRoutine = runner->StartRoutine(ShowHandHintAfterDelay(training ? training->HandHintShowDelay : 0));
}

void HumanController::EnableTokenClick(TokenHolder& holder, std::vector<int> values) {
  // Recorded so that WithdrawOffers can later undo the click and the animation.
  clickableHolders.emplace_back(holder);
  // The handler owns its values, because it outlives the map in MoveToken from which they came.
  holder.EnableClick({this, [this, values = std::move(values)](TokenHolder& tapped) { TokenHolderClicked(tapped, values); }});
  for (const Ref<Token>& token : player.Tokens)
    if (token) token->MoveToFront();
  // Animates the token that TokenHolderClicked will pick, as both use the seat's last token in the
  // holder.
  if (Token* token = player.GetPlayerLastTokenInTokenHolder(holder)) token->StartActiveAnimation(player.gameInfoProvider->IsSimpleBoard());
}

void HumanController::TokenHolderClicked(TokenHolder& holder, const std::vector<int>& values) {
  // Looked up at the moment of the tap, since the tokens in the holder may have changed after the
  // offer was made.
  Token* token = player.GetPlayerLastTokenInTokenHolder(holder);
  if (!token) return;
  if (values.size() == 1)
    ChooseTokenComplete(*token, values.front());
  else
    ShowDiceChoosePopup(*token, values);
  seat_reports::TellTutorial(ETutorialStepCondition::TokenClick);
}

void HumanController::ShowDiceChoosePopup(Token& token, const std::vector<int>& values) {
  // The hint is read before RemoveHandHint takes it away. It counts only if it points at this very
  // token, and -1 stands for no highlighted value.
  const bool isHinted = hintType != EHintType::NoHint && tokenMoveDataWithHint && tokenWithHint == &token;
  const int highlightedValue = isHinted ? tokenMoveDataWithHint->Value : -1;
  RemoveHandHint();
  std::string options;
  // The values 6 and 2 become "6, 2".
  for (int value : values) options += (options.empty() ? "" : ", ") + std::to_string(value);
  SendMovementSelectionEvent(token.Id, "Opened", {{P::Options, options}});

  auto* popups = PopupManager::Instance();
  if (!popups) return;
  // The popup can outlast the token, so the callback holds a reference that it tests before use.
  Callback<void(int)> onDiceChosen{this, [this, chosen = Ref(token)](int value) {
                                     seat_reports::TellTutorial(ETutorialStepCondition::DiceChoose);
                                     if (!chosen) return;
                                     const int tokenId = chosen->Id;
                                     ChooseTokenComplete(*chosen, value);
                                     SendMovementSelectionEvent(tokenId, "Confirmed", {{P::Result, value}});
                                   }};
  popups->Show<DiceChoosePopup>(
      DiceChoosePopup::ConstructParameters(token.GetPositionForPointing(), player.PlayerColor(), player.GetColoredDiceChooseBackground(),
                                           values, std::move(onDiceChosen), !player.gameInfoProvider->IsTutorialMatch(), highlightedValue),
      {this, [this, tokenId = token.Id] { SendMovementSelectionEvent(tokenId, "Closed"); }});
}

void HumanController::ChooseLastToken(const Ref<TokenHolder>& holder, int value) {
  if (Token* token = holder ? player.GetPlayerLastTokenInTokenHolder(*holder) : nullptr) return ChooseTokenComplete(*token, value);
  // On the screen, the token stands at another place than in the room. Let the automatic player move, because it uses the room's places.
  TimeIsUp();
}

void HumanController::ChooseTokenComplete(Token& token, int value) {
  // Ignores a second tap, or an answer from the popup, once the question has been settled.
  if (!isDeciding) return;
  ResetActiveActions();
  // The turn may have ended while this device was away. A move now would count for another seat.
  if (!player.IsTurnHolder()) return;
  // Translates the place on the screen back into the rules' tile, with quarters counted from the
  // seat's offset, because the result of a move is worked out on the rules' tiles.
  auto tile = player.tileInfoProvider->GetTileById(token.TokenHolder->Id, token.TokenHolder->TileType, player.PartIndexOffset());
  auto resultTile =
      tile ? player.tileInfoProvider->GetResultTile(player.roomState->GetTurnHolder()->PlayerSlotIndex, *tile, value) : nullptr;
  // It is still this seat's turn, so returning silently would leave the match waiting. The
  // automatic player moves instead.
  if (!resultTile) return TimeIsUp();
  Complete(player.stepGenerator->GenerateTokenMoveStepForChosenToken(0, token.Id, value, *resultTile, ETokenMoveType::Normal,
                                                                     ETokenMoveCause::Choose));
}

void HumanController::SendMovementSelectionEvent(int tokenId, std::string_view action,
                                                 const std::vector<AnalyticsParameterData>& detail) const {
  if (!player.gameInfoProvider) return;  // a popup can close after the seat has been emptied
  AnalyticsParameters parameters{{P::TokenId, tokenId}};
  parameters.insert(parameters.end(), detail.begin(), detail.end());
  parameters.emplace_back(P::ActionType, action);
  seat_reports::SendEvent(AnalyticEvents::MovementSelectionPopUp, *player.gameInfoProvider, parameters);
}

}  // namespace ludo
