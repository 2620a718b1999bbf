/*
 * Plays the steps of a match on the screen and passes on the end of each, after its delay.
 * PlayStep sorts a step by its class: item steps are shown here and end at once, a capture
 * involves two seats, and the other kinds go to the seat that the step names. PlayerCaptured and
 * PlayerTokenFinished handle the results of moves, such as an open home or experience that flies
 * to the avatar. Analytics are sent along the way, and some of them depend on how the board looks
 * before the step changes it.
 */
#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/records/user_data.h"
#include "match/board/board_arrows.h"
#include "match/board/board_item.h"
#include "match/board/ludo_board.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match/seats/seat_reports.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"

namespace ludo {

using Parameter = AnalyticEvents::ParametrType;

// The routine is static and holds its own copies of the arguments, so the wait itself needs
// nothing from a logic object that may be replaced meanwhile.
Routine LudoGameLogic::WaitDelay(float delay, Callback<void()> playStepComplete) {
  co_yield Seconds(delay);
  playStepComplete();
}

// `step` is passed by value, which keeps it alive. When it ends, the next step may start before this function returns.
void LudoGameLogic::PlayStep(std::shared_ptr<AStep> step, float stepPlayTime, float stepDelay, bool instantNextStep,
                             Callback<void()> playStepComplete) {
  playerStateProvider.LogPlayersRubberBanding();
  // The controller may replace this object before the step ends. The end must be reported even then, so this callback doesn't use `this`.
  const Callback<void()> complete([&players = playerStateProvider, stepDelay, playStepComplete] {
    // `players` refers directly to the provider given to the constructor, which therefore has to
    // outlive the step.
    players.LogPlayersRubberBanding();
    // With a delay of 0 or less, the end is reported within the call that finished the step. A
    // delay of 0.5 reports it half a second later, through a routine.
    if (stepDelay <= 0) return playStepComplete();
    if (SceneCoroutineRunner* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(WaitDelay(stepDelay, playStepComplete));
  });

  // Steps about items don't wait for any animation. The item's flight goes on by itself while the
  // step already counts as shown.
  if (auto* use = dynamic_cast<DynamicTileUseStep*>(step.get())) {
    PlayTileUse(*use);
    return complete();
  }
  if (auto* add = dynamic_cast<DynamicTileAddStep*>(step.get())) {
    PlayTileAdd(*add);
    return complete();
  }
  // Tested before the general lookup of the seat below, because a capture is animated by the
  // target's seat, not by the one in `PlayerSlotIndex`.
  if (auto* capture = dynamic_cast<TokenCaptureStep*>(step.get())) return PlayCapture(*capture, stepPlayTime, instantNextStep, complete);

  auto* playerStep = dynamic_cast<APlayerStep*>(step.get());
  LudoPlayer* player = playerStep ? GetPlayerBySlotId(playerStep->PlayerSlotIndex) : nullptr;
  // A step that no seat can show must still report its end, or the caller would wait for it
  // forever.
  if (!player) return complete();
  if (auto* dice = dynamic_cast<DiceThrowStep*>(step.get())) return player->PlayDiceThrowStep(*dice, stepPlayTime, complete);
  if (auto* end = dynamic_cast<TurnEndStep*>(step.get())) return player->PlayTurnEndStep(*end, stepPlayTime, complete);
  if (auto* move = dynamic_cast<TokenMoveStep*>(step.get())) {
    // Must be sent before the move is played. TokenActionKind looks at the token's present place
    // and at the tokens on the destination, and after the move the token would find itself there.
    if (player->IsOwner()) SendTokenMoveEvent(*player, *move);
    return player->PlayMoveTokenStep(*move, stepPlayTime, GameFinishRule, complete);
  }
  complete();
}

void LudoGameLogic::PlayCapture(const TokenCaptureStep& step, float stepPlayTime, bool instantNextStep, const Callback<void()>& complete) {
  LudoPlayer* target = GetPlayerBySlotId(step.TargetPlayerSlotIndex);
  // Without the target's seat, the attacker gets no reward and no event either, but the step still
  // ends.
  if (!target) return complete();
  target->PlayMoveCaptureStep(step, stepPlayTime, instantNextStep, complete);
  LudoPlayer* attacker = GetPlayerBySlotId(step.PlayerSlotIndex);
  // The target's seat has already received `complete`, so a missing attacker must not report the
  // end a second time.
  if (!attacker) return;
  // `step` is still valid here even if the target has finished at once, because PlayStep holds it
  // until this method returns.
  attacker->PlayerCaptured(step.TokenId, *target, step.TargetTokenId);
  SendCaptureEvent(*attacker, step);
}

void LudoGameLogic::PlayTileUse(const DynamicTileUseStep& step) {
  BoardTile* tile = TileAt(step.PositionId, step.TileType);
  if (!tile) return;
  if (LudoPlayer* player = GetPlayerBySlotId(step.PlayerSlotIndex)) {
    if (IsOwned(*player)) {
      if (step.Type == BoardTileActionType::SilverDice) SendRewardClaimedEvent(*player, Parameter::SilverDice);
      // The kind of reward is read from the data on the tile, so this has to happen while the item
      // still lies there.
      if (const auto* reward = dynamic_cast<const BoardRewardData*>(tile->DynamicTileData.get()))
        SendRewardClaimedEvent(*player, EnumName(reward->RewardType));
    }
    // Only a board reward passes its value on. A silver die whose step has the value 5, for
    // example, is handled with 0.
    const int value = step.Type == BoardTileActionType::BoardReward ? step.Value : 0;
    // A race item flies only if the owner took it. When another seat did, it just leaves the board
    // below.
    if (step.Type != BoardTileActionType::LeaderboardReward)
      HandleBoardRewardItemTaking(*player, *tile, step.Type, value);
    else if (player->IsOwner())
      HandleLBGameBoardRewardItemTaking(*player, *tile, step.Value);
  }
  // Comes last, because the flight starts from the item on the tile. The types are compared so
  // that an item of another kind that lies there by now stays. This also runs when the step names
  // no known seat.
  if (tile->DynamicTileData && tile->DynamicTileData->Type == step.Type) ludoBoard->Items.Remove(tile);
}

void LudoGameLogic::PlayTileAdd(const DynamicTileAddStep& step) {
  // The class of the step decides the class of the tile's data. PlayTileUse depends on that later,
  // when it casts the data to BoardRewardData to learn the kind of reward.
  if (auto* reward = dynamic_cast<const BoardRewardAddStep*>(&step))
    return LayFunctionalTiles(
        {std::make_shared<BoardRewardData>(step.PositionId, step.TileType, step.Type, step.Value, reward->RewardType)});
  auto* objective = dynamic_cast<const LeaderboardRewardAddStep*>(&step);
  if (!objective) return LayFunctionalTiles({std::make_shared<DynamicTileData>(step.PositionId, step.TileType, step.Type, step.Value)});
  // Each added objective counts, even if LayFunctionalTiles then finds no place for it on this
  // board.
  if (LeaderBoardManager* race = LeaderBoardManager::Instance()) race->CountObjectiveSpawned++;
  LayFunctionalTiles(
      {std::make_shared<LeaderboardRewardTileData>(step.PositionId, step.TileType, step.Type, step.Value, objective->ObjectiveType)});
}

// --- what steps have earned ---

void LudoGameLogic::ShowExperience(LudoPlayer& player, Token& token, int value) {
  // A value of 0 or less starts no flight.
  if (value > 0)
    token.Effects().CreateFlyEffect(!player.IsOwner(), RewardType::Exp, value, FeeCoefficient(player), player.AvatarImageTransform(),
                                    player.AvatarAnimator());
}

void LudoGameLogic::PlayerCaptured(LudoPlayer& player, int tokenId) {
  // The seat's home opens at once, even if the token can't be found. Only the picture of the lock
  // may follow later.
  player.OpenHome();
  Token* token = player.GetTokenById(tokenId);
  if (token) {
    BoardArrows::ShowWayHome(player, *ArrowsRule);
    ShowExperience(player, *token, CaptureExperience());
  }
  SceneCoroutineRunner* runner = gameInfoProvider.IsTutorialMatch() ? SceneCoroutineRunner::Instance() : nullptr;
  // Outside the tutorial match, or when no runner exists, the lock changes immediately.
  if (!runner) return UpdateBoardViewForPlayer(player);
  const Callback<void()> refresh(&player, [this, &player] { UpdateBoardViewForPlayer(player); });
  runner->StartRoutine(WaitDelay(TutorialBoardUpdateAfterCaptureDelay, refresh));
}

void LudoGameLogic::PlayerTokenFinished(LudoPlayer& player, int tokenId, bool captureToHome) {
  Token* token = player.GetTokenById(tokenId);
  if (!token) return;
  token->Effects().PlayEnterHomeEffect(player.IsOwner());
  if (token->Effects().isLastFlight) token->Effects().PlayFinishEffect();
  // After a capture that leads home, no experience is shown here. PlayerCaptured shows the
  // experience for captures itself.
  if (!captureToHome) ShowExperience(player, *token, HomeExperience());
}

void LudoGameLogic::HandleLBGameBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, int value) {
  if (auto* item = tile.ActionObject ? tile.ActionObject->GetInChildren<LBGameBoardItem>() : nullptr)
    item->RemoveFromBoard(!ludoPlayer.IsOwner(), value, FeeCoefficient(ludoPlayer), ludoPlayer.AvatarImageTransform(),
                          ludoPlayer.AvatarAnimator());
}

void LudoGameLogic::HandleBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, BoardTileActionType stepType, int rewardValue) {
  auto* item = tile.ActionObject ? tile.ActionObject->GetInChildren<BoardRewardItem>() : nullptr;
  if (!item) return;
  const bool isSilverDice = stepType == BoardTileActionType::SilverDice;
  // Follows the test for an item, so taking from a tile that shows none makes no sound.
  if (isSilverDice) seat_reports::PlaySound(SoundManager::ClaimSilverDieSoundID);
  // A silver die flies to the seat's dice container, and other items fly to its avatar.
  item->RemoveFromBoard(!ludoPlayer.IsOwner(), rewardValue, FeeCoefficient(ludoPlayer),
                        isSilverDice ? ludoPlayer.LastDiceContainerTransform() : ludoPlayer.AvatarImageTransform(),
                        ludoPlayer.AvatarAnimator(), {&ludoPlayer, &LudoPlayer::BoardBonusPicked});
}

bool LudoGameLogic::TakeRaceItem() {
  LeaderBoardManager* race = LeaderBoardManager::Instance();
  if (!race) return false;
  // The count rises even when the player isn't racing and the result is false.
  race->CollectedObjectivePerGame++;
  return race->IsPlayerRacing();
}

// --- analytics ---

std::string LudoGameLogic::TokenActionKind(const LudoPlayer& player, const TokenMoveStep& step) const {
  using Kind = AnalyticEvents::ParametersValue;
  const Token* token = player.GetTokenById(step.TokenId);
  // Tested first, so leaving the yard counts as a deployment even though the destination may be a
  // start or safe tile.
  if (token && token->TokenHolder && token->TokenHolder->TileType == ETokenHolderType::Yard) return Kind::Deploy;
  const TokenHolder* destination = HolderAt(step.ResultPositionId, step.ResultTileType);
  if (!destination) return "";
  auto* tile = dynamic_cast<const BoardTile*>(destination);
  if (tile && (tile->BoardTileType == EBoardTileType::Start || tile->BoardTileType == EBoardTileType::Safe)) return Kind::SafeSpot;
  const auto& there = destination->Tokens;
  // Two or more tokens make a stack, whoever owns them, but a single one does so only if it
  // belongs to this seat. A lone token of another seat falls through to the name of the tile's
  // type.
  if (there.size() > 1 || (there.size() == 1 && there.front()->OwnerSlotIndex() == player.SlotIndex)) return Kind::Stack;
  return std::string(EnumName(step.ResultTileType));
}

void LudoGameLogic::SendTokenMoveEvent(const LudoPlayer& player, const TokenMoveStep& step) const {
  seat_reports::SendEvent(AnalyticEvents::TokenActionFirst, gameInfoProvider,
                          {{Parameter::ActionType, TokenActionKind(player, step)},
                           {Parameter::Automated, player.IsAuto()},
                           {Parameter::TokenId, step.TokenId},
                           {Parameter::TurnNumber, player.PlayerTurnNumber}});
}

void LudoGameLogic::SendCaptureEvent(const LudoPlayer& attacker, const TokenCaptureStep& step) const {
  const int ownerSlotIndex = ownerProvider.GetOwnerSlotIndex();
  // The event is told from the owner's side, as a capture made or a token lost. A capture between
  // two other seats sends nothing. `Automated` describes the attacker in both cases.
  if (attacker.SlotIndex == ownerSlotIndex)
    seat_reports::SendEvent(AnalyticEvents::TokenActionSecond, gameInfoProvider,
                            {{Parameter::ActionType, Parameter::PlayerCapture},
                             {Parameter::Automated, attacker.IsAuto()},
                             {Parameter::TokenId, step.TokenId},
                             {Parameter::TurnNumber, attacker.PlayerTurnNumber}});
  else if (step.TargetPlayerSlotIndex == ownerSlotIndex)
    seat_reports::SendEvent(AnalyticEvents::TokenLost, gameInfoProvider,
                            {{Parameter::Automated, attacker.IsAuto()}, {Parameter::TokenId, step.TargetTokenId}});
}

void LudoGameLogic::SendRewardClaimedEvent(const LudoPlayer& player, std::string_view kind) const {
  seat_reports::SendEvent(
      AnalyticEvents::TokenActionSecond, gameInfoProvider,
      {{Parameter::ActionType, kind}, {Parameter::TurnNumber, player.PlayerTurnNumber}, {Parameter::Automated, player.IsAuto()}});
}

}  // namespace ludo
