/*
 * Finds, marks and removes a seat's tokens, and shows on its panel that the player is away, muted,
 * gone or finished. The panel is optional: without it, its part is skipped and getters return
 * null, zero or false. The board part is used without such a check, so it must be set before
 * tokens are removed or the finish is shown. Place drives the end of the match, and two flags keep
 * the reward and the finish from being handled twice.
 */
#include <algorithm>

#include "core/ui/dialog_manager.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/unfinished_match.h"
#include "match/board/ludo_board.h"
#include "match/seats/ludo_player.h"
#include "match/seats/token_movement_controller.h"
#include "match_ui/chat/player_profile_dialog.h"
#include "match_ui/hud/game_view_controller.h"

// The visible part of a seat: its tokens, its panel, and how it finishes the match.

namespace ludo {

// Returns null for an unknown id, and for any id once the tokens are removed. The step methods
// rely on this to end a step that has no token.
Token* LudoPlayer::GetTokenById(int tokenId) const {
  auto found = std::find_if(Tokens.begin(), Tokens.end(), [&](const Ref<Token>& token) { return token && token->Id == tokenId; });
  return found == Tokens.end() ? nullptr : found->Get();
}

// Searches from the back. In a holder with an own token, a foreign one and another own one, it
// returns the third.
Token* LudoPlayer::GetPlayerLastTokenInTokenHolder(const TokenHolder& holder) const {
  const auto isOwn = [&](const Ref<Token>& token) { return token && token->Player == this; };
  auto found = std::find_if(holder.Tokens.rbegin(), holder.Tokens.rend(), isOwn);
  return found == holder.Tokens.rend() ? nullptr : found->Get();
}

void LudoPlayer::HighlightPlayerTokens() {
  for (const Ref<Token>& token : Tokens)
    if (token && token->TokenHolder && !token->IsInYard()) token->SetCurrentPlayingToken();
}

// The size counts tokens of all seats, so a token that shares its holder with an opponent gets no
// accent either.
void LudoPlayer::AccentSingleTokens(float accentStartDelay) {
  for (const Ref<Token>& token : Tokens)
    if (token && token->TokenHolder && !token->IsInYard() && token->TokenHolder->Tokens.size() == 1)
      token->ActivateAccent(accentStartDelay);
}

void LudoPlayer::Reset() {
  moveRequest++;
  // BuyReroll checks this flag after its wait for saving, so clearing it stops a purchase that is
  // still under way. It also lets DoNextMove work again.
  isBuyingReroll = false;
  EndDecision();
  // The panel and the token routines are stopped below, so their animations can't be relied on to
  // end these steps.
  AbandonSteps(Abandoned::All);
  if (playerPanel) playerPanel->Reset();
  for (const Ref<Token>& token : Tokens)
    if (token) token->StopTokenRoutines();
}

// Only hides the seat. The tokens stay in their holders and in Tokens, unlike in ClearFromBoard.
void LudoPlayer::Remove() {
  if (playerPanel) playerPanel->Hide();
  for (const Ref<Token>& token : Tokens)
    if (token) token->Hide();
}

void LudoPlayer::ClearFromBoard() {
  RemoveAllTokensFromBoard();
  if (playerPanel) playerPanel->Object().SetActive(false);
}

// Ends moves but leaves a dice throw running. The list is cleared last because the controller
// needs it to take the tokens out of their holders.
void LudoPlayer::RemoveAllTokensFromBoard() {
  AbandonSteps(Abandoned::Moves);
  TokenMovementController::RemoveTokensFromHolders(Tokens);
  Tokens.clear();
  playerBoardPart->RemoveTokens();
}

// The phone of a player who has finished leaves the match at once. That player keeps face, crown and tokens.
void LudoPlayer::OnLeft() {
  if (!HasFinished()) SetLeftView();
}

// Players who finish get the best places that are free, and players who give up get the worst. So a player has finished if no better place
// than theirs is free.
bool LudoPlayer::HasFinished() const {
  // With place 3 and others on 1 and 2, better is 2 and equals 3 - 1, so the player has finished.
  // With place 4 and only place 1 taken, better is 1, not 3, so the player gave up. Place 0 means
  // no place yet and gives false.
  int better = 0;
  for (int slot = 0; slot < static_cast<int>(board->boardParts.size()); slot++)
    if (const auto other = playerStateProvider->GetPlayerDynamic(slot)) better += other->Place > 0 && other->Place < Place;
  return Place > 0 && better == Place - 1;
}

// Goes by the order in the list, not by token id. With four tokens and two at home, tokens 0 and 1
// go home, and 2 and 3 go to slots 2 and 3. TokenSlots needs an entry for each token, and no token
// may be null.
void LudoPlayer::PutTokensAsFinished(int tokensAtHome) {
  for (size_t i = 0; i < Tokens.size(); i++) {
    TokenHolder* place = TokenSlots[i].Get();
    if (static_cast<int>(i) < tokensAtHome) place = playerBoardPart->Home.Get();
    // Zero time and no callbacks, because no step from the room waits for this.
    TokenMovementController(*this, nullptr).StartMovingProcess(*Tokens[i], {*place}, ETokenMoveType::Straight, place->TileType, 0, nullptr);
  }
}

// Removing the tokens abandons the moves and TurnEnd abandons the throws, so together they end
// whatever this seat was still playing.
void LudoPlayer::SetLeftView() {
  RemoveAllTokensFromBoard();
  if (playerPanel) playerPanel->PlayerLeft();
  TurnEnd();
}

void LudoPlayer::ShowWhetherAway() {
  // Away is shown just for other players who are still in the match without a place. For those who
  // left or have a place, being inactive is no news.
  if (playerPanel) playerPanel->Avatar().SetAway(!IsOwner() && !IsLeft() && Place <= 0 && !IsPlayerActive());
}

void LudoPlayer::SetFinishedView(bool hasPrizedPlace, int place, Color placeColor) {
  const Yard& yard = *playerBoardPart->Yard;
  if (auto* view = GameViewController::InstanceIfAny(); view && IsOwner()) view->UserFinished(yard.Object().Position(), yard.GetYardSize());
  if (playerPanel) playerPanel->FinishedGame(hasPrizedPlace, place, placeColor);
}

// The flag is set only once a place with a prize is known, so an earlier call without one doesn't
// block the reward. After that, further calls do nothing.
void LudoPlayer::CalculatePrizedPlaceRewards() {
  if (Place <= 0 || isPlaceRewardCalculate || !gameInfoProvider || !gameInfoProvider->GetPrizedPlaceRewards().Contains(Place)) return;
  isPlaceRewardCalculate = true;
  AddPlayerPrizedPlace();
}

void LudoPlayer::AddPlayerPrizedPlace() {
  if (playerActionsHandler) playerActionsHandler->AddPlayerPrizedPlace(*this, Place);
}

// Shows the finish once, when the seat has a place. A place without a reward keeps the white
// color.
void LudoPlayer::CheckIfGameEnded(bool shouldTheGameBeEnded) {
  if (Place < 1 || isPlaceSetBefore || !gameInfoProvider) return;
  isPlaceSetBefore = true;
  Color color = colors::White;
  if (auto reward = gameInfoProvider->GetPrizedPlaceRewards().Get(Place)) {
    HasPrizedPlace = true;
    color = reward->Color;
  }
  SetFinishedView(HasPrizedPlace, Place, color);
  // If the whole match ends now, the user doesn't leave it separately.
  if (IsOwner() && !shouldTheGameBeEnded) playerActionsHandler->OwnerPlayerExitTheGame();
}

void LudoPlayer::ShowChatMessage(const std::string& message, ChatMessageType messageType) {
  if (playerPanel) playerPanel->ShowBubbleMessage(message, messageType);
}

void LudoPlayer::HideMessageBubble() {
  if (playerPanel) playerPanel->HideBubbleMessage();
}

bool LudoPlayer::GetIsMuted() { return std::ranges::count(GameData::Match().mutedPlayers, UserId) > 0; }

void LudoPlayer::Mute() { SetMuted(true); }
void LudoPlayer::Unmute() { SetMuted(false); }

// Erasing first keeps the list free of duplicates, so muting twice leaves one entry. ShowMuted
// reads the list, so it must come after the change.
void LudoPlayer::SetMuted(bool isMuted) {
  auto& muted = dynamic_cast<LudoGameStartData&>(*GameData::GameStartData()).mutedPlayers;
  std::erase(muted, UserId);
  if (isMuted) muted.push_back(UserId);
  UnfinishedMatch::KeepOwnFacts();
  ShowMuted();
}

void LudoPlayer::ShowMuted() {
  if (playerPanel) GetIsMuted() ? playerPanel->MutePlayer() : playerPanel->UnmutePlayer();
}

void LudoPlayer::OnAvatarClick() {
  // The user's own avatar opens no profile, nor does any avatar before the match has started.
  if (!IsInitialized || IsOwner() || !gameInfoProvider->GameIsStarted()) return;
  if (auto* dialogs = DialogManager::Instance()) dialogs->Show<PlayerProfileDialog>(PlayerProfileDialog::ConstructParameters(*this));
}

void LudoPlayer::BoardBonusPicked(BoardBonusType bonusType) {
  if (playerPanel && bonusType == BoardBonusType::SilverDice) playerPanel->PlayerDiceContainer().SilverDiceReceived();
}

SceneObject* LudoPlayer::AvatarImageTransform() const { return playerPanel ? &playerPanel->Avatar().AvatarTransform() : nullptr; }
Animator* LudoPlayer::AvatarAnimator() const { return playerPanel ? &playerPanel->AvatarAnimator() : nullptr; }
SceneObject* LudoPlayer::LastDiceContainerTransform() const {
  return playerPanel ? playerPanel->PlayerLastDiceContainerTransform() : nullptr;
}
float LudoPlayer::GetPlayerTurnTime() { return playerPanel ? playerPanel->PlayerActionWaitTime() : 0; }

SpritePtr LudoPlayer::GetColoredAvatarFrame() {
  const auto look = playerBoardPart->Look();
  return look ? look->coloredAvatarFrame : nullptr;
}

SpritePtr LudoPlayer::GetColoredDiceChooseBackground() {
  const auto look = playerBoardPart->Look();
  return look ? look->coloredDiceChooseFrame : nullptr;
}

// Shows on the panel how the dice help works for this seat. It only asks the step generator and
// needs a seat with an actor number.
void LudoPlayer::SetRubberBandingLog() {
  if (ActorNumber == 0 || !stepGenerator || !playerPanel) return;
  IRubberBandingInfoProvider& info = stepGenerator->GetRubberBandingInfoProvider();
  int score = 0, best = 0;
  stepGenerator->GetScores(SlotIndex, score, best);
  const bool mayBeHelped = !IsLeft() && !HasPrizedPlace;
  // The && skips the later questions when help is off. A player who left or has a prized place
  // therefore shows false in all the help values.
  const bool isOn = mayBeHelped && info.RubberBandingLogicActive(SlotIndex);
  const bool isReverseOn = mayBeHelped && info.ReverseRubberBandingLogicActive(SlotIndex);
  const bool helps = isOn && info.CheckRubberBandingEnabledForPlayer(SlotIndex, score, best);
  const bool hinders = isReverseOn && info.CheckReverseRubberBandingEnabledForPlayer(SlotIndex, score, best);
  // True when help or hindrance applies to the seat but isn't used for its present roll number.
  const bool notAffecting = (hinders && !info.ShouldReverseRubberBandingBeUsed(SlotIndex, PlayerDiceRollNumber, score, best)) ||
                            (helps && !info.ShouldRubberBandingBeUsed(SlotIndex, PlayerDiceRollNumber, score, best));
  // With a score of 30 and a best of 50, the first value is false and the gap is 20. At 50 to 50
  // the gap is 0 and the first value is true.
  playerPanel->SetRubberBandingLog(best - score <= 0, score, best - score, isOn, isReverseOn, helps, hinders, notAffecting);
}

void LudoPlayer::ShowPlayerWinToggle() {
  if (playerPanel) playerPanel->ShowPlayerWinToggle();
}

bool LudoPlayer::GetPlayerWinToggleIsOn() const { return playerPanel && playerPanel->GetPlayerWinToggleIsOn(); }

}  // namespace ludo
