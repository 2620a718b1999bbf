/*
 * Plays a seat's dice throws, token moves, captures and turn ends on the board and the panel, and
 * reports when they are over. A throw, move or capture first puts a record with its callback into
 * playingSteps. The end of its animation, or its abandonment, leads to CompleteStep, which removes
 * the record and then runs the callback. An animation that ends after its record is gone changes
 * nothing. A turn end needs no animation, so it runs its callback directly.
 */
#include <algorithm>

#include "core/managers/effects_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "data/enums/match.h"
#include "engine/generator/dice_result.h"
#include "engine/rules/match_rules.h"
#include "match/board/ludo_board.h"
#include "match/seats/ludo_player.h"
#include "match/seats/seat_reports.h"
#include "match/seats/token_movement_controller.h"
#include "match_ui/hud/player_panel_base.h"
#include "platform/base/unicode.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"

// How a seat plays the steps that come from the room. When a seat reports the end of a step, the next step may start before that call
// returns. So after the call, the match may already be further on.

namespace ludo {

// Returns a shared pointer that serves as the step's ticket. Later checks compare pointers, not
// contents, so two equal throws stay distinct.
LudoPlayer::PlayingStepPtr LudoPlayer::BeginStep(Callback<void()> playStepComplete, bool isDiceThrow) {
  return playingSteps.emplace_back(std::make_shared<PlayingStep>(PlayingStep{std::move(playStepComplete), isDiceThrow}));
}

bool LudoPlayer::IsPlaying(const PlayingStepPtr& step) const {
  return std::find(playingSteps.begin(), playingSteps.end(), step) != playingSteps.end();
}

// The record is erased before the callback runs, so a second call for the same step finds nothing
// and the callback can't run twice. Callers must pass a pointer of their own, not an element of
// playingSteps, because the erase would destroy that element before it is used.
void LudoPlayer::CompleteStep(const PlayingStepPtr& step) {
  if (std::erase(playingSteps, step) > 0) step->complete();
}

// Ends steps whose animation may no longer finish. For Moves, the comparison on the right is
// false, so the steps with isDiceThrow false are taken; for DiceThrows it is the other way round.
// The steps stay in playingSteps until the routine runs, so one that ends by itself before then is
// completed as usual.
void LudoPlayer::AbandonSteps(Abandoned which) {
  std::vector<PlayingStepPtr> abandoned;
  for (const PlayingStepPtr& step : playingSteps)
    if (which == Abandoned::All || step->isDiceThrow == (which == Abandoned::DiceThrows)) abandoned.push_back(step);
  if (abandoned.empty()) return;
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(CompleteSteps(std::move(abandoned)));
}

// The vector is taken by value because the routine outlives the call that starts it. Callbacks may
// also add new steps to playingSteps, so the loop must not run over that list.
Routine LudoPlayer::CompleteSteps(std::vector<PlayingStepPtr> steps) {
  // Waiting a frame lets the caller, such as TurnEnd or Reset, finish its own work before a
  // callback starts the next step.
  co_yield NextFrame();
  for (const PlayingStepPtr& step : steps) CompleteStep(step);
}

void LudoPlayer::PlayDiceThrowStep(const DiceThrowStep& step, float /*stepPlayTime*/, Callback<void()> playStepComplete) {
  auto playing = BeginStep(std::move(playStepComplete), true);
  // A reroll replaces the dice of the previous throw. As many old results go as new values come,
  // so two new values remove two results.
  if (step.Rerolled && playerPanel) playerPanel->RemoveDiceResults(static_cast<int>(step.Values.size()));
  if (IsOwner()) SendRollDiceStartEvent(step);
  seat_reports::Raise(DiceResultGameplayEvent(step.Values, seat_reports::PlayTime(), CheckDicePenalty()));
  // Without a panel or values there is nothing to animate, so the throw ends at once and the
  // room's next step isn't held up.
  if (!playerPanel || step.Values.empty()) return DiceThrown(step, playing);
  // The callback keeps copies of the step and its record, because the references passed in may be
  // gone when the animation ends.
  playerPanel->AnimateDice({step.Values.begin(), step.Values.end()}, step.Type, board->BoardSettings()->diceAnimationTime,
                           {this, [this, step, playing] { DiceThrown(step, playing); }});
}

void LudoPlayer::DiceThrown(const DiceThrowStep& step, const PlayingStepPtr& playing) {
  // TurnEnd may have abandoned this throw. Its late result must not put dice on a panel that has
  // moved on.
  if (!IsPlaying(playing)) return;
  if (playerPanel) {
    std::vector<DiceResult> results;
    for (uint8_t value : step.Values) results.push_back({value, step.Type});
    playerPanel->AllRollsComplete(results);
    // Asked before CompleteStep, because the next step could change the throw that CanRollAgain
    // judges.
    if (CanRollAgain()) playerPanel->EnableReroll();
  }
  CompleteStep(playing);
  seat_reports::TellTutorial(ETutorialStepCondition::DiceRoll);
  seat_reports::Raise(DiceRolledGameplayEvent(ActorNumber, step.Values, step.Rerolled, seat_reports::PlayTime()));
  if (!stepGenerator) return;
  for (const auto& possible : stepGenerator->CalculatePossibleGamePlayEvents()) seat_reports::Raise(*possible);
}

// Moves a token of this seat and ends the step in TokenArrived. The rule is held as a shared
// pointer, so it still exists when the token lands.
void LudoPlayer::PlayMoveTokenStep(const TokenMoveStep& step, float /*stepPlayTime*/, std::shared_ptr<GameFinishRule> gameFinishRule,
                                   Callback<void()> playStepComplete) {
  auto playing = BeginStep(std::move(playStepComplete), false);
  // Steps come from other devices. One with a token or place that this board lacks does nothing, but its end must be reported.
  if (!GetTokenById(step.TokenId) || !board->GetTokenHolderById(step.ResultPositionId, step.ResultTileType, hostProvider.GetHostIndex()))
    return CompleteStep(playing);
  // This token is still on its way, but the room already counts it as home. So the rule can tell whether it is the seat's last one.
  if (step.ResultTileType == ETokenHolderType::Home && gameFinishRule)
    GetTokenById(step.TokenId)->Effects().isLastFlight = gameFinishRule->CheckPlayerFinished(*this);
  MoveTokenToPosition(step.TokenId, step.ResultPositionId, step.ResultTileType, step.MoveType, board->BoardSettings()->tokenTileMoveTime,
                      {this, [this, step, gameFinishRule, playing] { TokenArrived(step, gameFinishRule, playing); }});
}

void LudoPlayer::TokenArrived(const TokenMoveStep& step, const std::shared_ptr<GameFinishRule>& gameFinishRule,
                              const PlayingStepPtr& playing) {
  // If the tokens were removed or the seat was reset meanwhile, the step has already been ended
  // and the arrival no longer counts.
  if (!IsPlaying(playing)) return;
  // The used die leaves the panel before the step ends, so that it is gone when the next step
  // starts.
  if (playerPanel) playerPanel->DiceResultUsed(step.UsedDiceValue);
  CompleteStep(playing);
  if (step.ResultTileType == ETokenHolderType::Home && playerActionsHandler) {
    playerActionsHandler->PlayerTokenFinished(*this, step.TokenId, step.MoveCause == ETokenMoveCause::Capture);
    if (gameFinishRule) PlayHomeSound(*gameFinishRule);
  }
  ShowShield(step);
  seat_reports::TellTutorial(ETutorialStepCondition::TokenMove);
  seat_reports::Raise(TokenChosenGameplayEvent(ActorNumber, step.TokenId, seat_reports::PlayTime()));
}

// The user's last token makes no sound here, because the victory has its own.
void LudoPlayer::PlayHomeSound(GameFinishRule& gameFinishRule) {
  if (!IsOwner())
    seat_reports::PlaySound(SoundManager::EnemyEnteredHomeSoundID);
  else if (!gameFinishRule.CheckPlayerFinished(*this))
    seat_reports::PlaySound(SoundManager::TokenEnteredHomeSoundID);
}

// Shows a shield on a token that can't be captured where it stands now.
void LudoPlayer::ShowShield(const TokenMoveStep& step) const {
  if (!board) return;
  TokenHolder* holder = board->GetTokenHolderById(step.ResultPositionId, step.ResultTileType, hostProvider.GetHostIndex());
  if (!holder) return;
  // Holders that aren't board tiles give null here, so for them only the number of tokens decides.
  auto* tile = dynamic_cast<BoardTile*>(holder);
  const bool isSafe = tile && (tile->BoardTileType == EBoardTileType::Start || tile->BoardTileType == EBoardTileType::Safe);
  // One token on a start or safe tile gets a shield. On another holder it takes two, whichever
  // seats they belong to.
  if (!isSafe && holder->Tokens.size() < 2) return;
  seat_reports::PlaySound(SoundManager::DefenseActiveSoundID);
  if (auto* effects = EffectsManager::Instance()) effects->CreateEffect(EffectsManager::ShieldEffect, holder->Object().Position());
}

// Gives the turn that, added to the host index, makes a full round of the board. With four parts,
// host index 1 gives 3, and index 0 gives 4 % 4 = 0. The board must have at least one part.
int LudoPlayer::PartIndexOffset() const {
  const auto parts = static_cast<int>(board->boardParts.size());
  return (parts - hostProvider.GetHostIndex()) % parts;
}

// Walks a token along its path or sends it straight to the target. If the token or the target
// doesn't exist, the callback runs at once, so nobody waits for a flight that never starts.
void LudoPlayer::MoveTokenToPosition(int tokenId, int resultTilePositionId, ETokenHolderType resultTileType, ETokenMoveType moveType,
                                     float tokenMoveTime, Callback<void()> onComplete) {
  Token* token = GetTokenById(tokenId);
  TokenHolder* target = board ? board->GetTokenHolderById(resultTilePositionId, resultTileType, hostProvider.GetHostIndex()) : nullptr;
  if (!token || !target) return onComplete();
  std::vector<Ref<TokenHolder>> holders;
  if (moveType == ETokenMoveType::Normal && tokenMoveTime > 0 && token->TokenHolder)
    holders = HoldersToPass(*token, resultTilePositionId, resultTileType);
  // The path counts only if it ends at the target. Otherwise the token goes there in one go, so it
  // always heads for the place that the step names.
  if (holders.empty() || !(holders.back() == target)) holders = {target};
  TokenMovementController(*this, {this, &LudoPlayer::CaptureEnd})
      .StartMovingProcess(*token, std::move(holders), moveType, resultTileType, tokenMoveTime, std::move(onComplete));
}

// An empty result tells MoveTokenToPosition to go straight to the target. Besides finding the
// path, this reports the user's passing of the connection tile, so call it just once for a move.
std::vector<Ref<TokenHolder>> LudoPlayer::HoldersToPass(const Token& token, int resultTilePositionId, ETokenHolderType resultTileType) {
  if (!tileInfoProvider) return {};
  auto tile = tileInfoProvider->GetTileById(token.TokenHolder->Id, token.TokenHolder->TileType, PartIndexOffset());
  if (!tile) return {};
  const auto path = tileInfoProvider->GetMovePath(SlotIndex, tile->PositionId, tile->TileType, resultTilePositionId, resultTileType);
  // The search begins at the second entry, so a connection tile in first place isn't reported. The
  // size check also keeps begin() + 1 valid when the path is empty.
  if (IsOwner() && path.size() > 1) {
    auto connection = tileInfoProvider->GetConnectionTile(SlotIndex);
    const auto isTurnHome = [&](const auto& passed) {
      return passed->TileType == ETokenHolderType::Normal && connection && passed->PositionId == connection->PositionId;
    };
    if (std::any_of(path.begin() + 1, path.end(), isTurnHome)) SendPlayerPassHomeEvent();
  }
  std::vector<Ref<TokenHolder>> holders;
  for (const auto& passed : path)
    if (TokenHolder* holder = board->GetTokenHolderByData(*passed, hostProvider.GetHostIndex())) holders.emplace_back(holder);
  return holders;
}

void LudoPlayer::CaptureEnd() {
  if (playerActionsHandler) playerActionsHandler->CaptureEnd();
}

// Runs on the seat that loses the token and flies it back to its yard.
void LudoPlayer::PlayMoveCaptureStep(const TokenCaptureStep& step, float /*stepPlayTime*/, bool instantNextStep,
                                     Callback<void()> playStepComplete) {
  auto playing = BeginStep(std::move(playStepComplete), false);
  seat_reports::PlaySound(SoundManager::TokenCapturedSoundID);
  // In the room, the token is already back in its yard. So its record names the slot to which it must fly.
  auto place = playerStateProvider ? playerStateProvider->GetPlayerToken(step.TargetPlayerSlotIndex, step.TargetTokenId) : nullptr;
  Token* token = GetTokenById(step.TargetTokenId);
  TokenHolder* target = place ? board->GetTokenHolderByData(*place, hostProvider.GetHostIndex()) : nullptr;
  if (!token || !target) return CompleteStep(playing);
  if (auto* effects = EffectsManager::Instance(); effects && token->TokenHolder)
    effects->CreateEffect(EffectsManager::TokenCollision, token->TokenHolder->Object().Position());

  const LudoBoardSettings& settings = *board->BoardSettings();
  const float widestWay = board->BoardSize() - static_cast<float>(TokenSlotsFromEdgeOffsetTiles) * settings.tileSizeInUnits;
  const float distance = (target->Object().Position() - token->Object().Position()).Length();
  // The time grows with the distance, within the two limits. With a widest way of 10, a maximum of
  // 1 and a minimum of 0.4, a distance of 5 takes 0.5, while 2 would take 0.2 and is raised to
  // 0.4.
  float time = std::clamp(distance * settings.maxTokenToYardTime / widestWay, settings.minTokenToYardTime, settings.maxTokenToYardTime);
  // Applied after the clamp, so in the tutorial the time may lie outside the limits.
  if (gameInfoProvider->IsTutorialMatch()) time *= TutorialCapturedTokenSpeedCoef;
  Callback<void()> arrived;
  // With instantNextStep the flight gets no callback, and the step ends below while the token is
  // still in the air.
  if (!instantNextStep) arrived = {this, [this, playing] { CompleteStep(playing); }};
  MoveTokenToPosition(step.TargetTokenId, place->PositionId, place->TileType, ETokenMoveType::Straight, time, std::move(arrived));
  if (instantNextStep) CompleteStep(playing);
}

// Called on the capturing seat: tokenId is its own token, and targetTokenId belongs to the other
// seat.
void LudoPlayer::PlayerCaptured(int tokenId, LudoPlayer& targetLudoPlayer, int targetTokenId) {
  if (playerActionsHandler) playerActionsHandler->PlayerCaptured(*this, tokenId);
  seat_reports::Raise(
      TokenCaptureGameplayEvent(ActorNumber, tokenId, targetLudoPlayer.ActorNumber, targetTokenId, seat_reports::PlayTime()));
}

void LudoPlayer::PlayTurnEndStep(const TurnEndStep& /*step*/, float /*stepPlayTime*/, Callback<void()> playStepComplete) {
  if (IsOwner()) seat_reports::PlaySound(SoundManager::PlayerTurnFinishedSoundID);
  // The turn must be closed before the callback, which may already start the next step. Throws
  // that TurnEnd abandons are completed a frame later, so after this callback.
  TurnEnd();
  playStepComplete();
}

void LudoPlayer::SendRollDiceStartEvent(const DiceThrowStep& step) const {
  using P = AnalyticEvents::ParametrType;
  if (!gameInfoProvider) return;
  std::string rubberBanding = EnumName(step.RubberBandingType);
  rubberBanding = ToLowerAscii(rubberBanding);
  AnalyticsParameters parameters{
      {P::TurnNumber, PlayerTurnNumber}, {P::Automated, IsAuto()}, {P::RubberBandingType, std::move(rubberBanding)}};
  // The dice are numbered from 1, so the values 6 and 2 are sent under the die name with _1 and
  // _2. The cast sends them as numbers, not as characters.
  for (size_t i = 0; i < step.Values.size(); i++)
    parameters.emplace_back(std::string(P::Die) + "_" + std::to_string(i + 1), static_cast<int>(step.Values[i]));
  seat_reports::SendEvent(AnalyticEvents::DiceRoll, *gameInfoProvider, parameters);
}

// Sent while the path is worked out, so before the token starts to move.
void LudoPlayer::SendPlayerPassHomeEvent() const {
  using P = AnalyticEvents::ParametrType;
  if (gameInfoProvider)
    seat_reports::SendEvent(AnalyticEvents::PassHome, *gameInfoProvider, {{P::TurnNumber, PlayerTurnNumber}, {P::Automated, IsAuto()}});
}

}  // namespace ludo
