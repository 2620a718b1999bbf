/*
 * Carries a token to its place, with a trail, a change of size and effects for arriving.
 * PrepareMovingEffects comes first: it picks the way and the trail while the token still belongs
 * to its old place. MoveToPosition then turns the way into a routine, either hops over tiles or a
 * flight along a Bezier curve. Movement, scaling and shrinking away each have a routine handle of
 * their own, so they can run side by side and be stopped together by StopTokenRoutines. The
 * scene's runner executes them all, so each checks after every frame whether the token still
 * exists.
 */
#include "match/board/token_effects.h"

#include <algorithm>
#include <cmath>

#include "core/singletons/coroutine_runner.h"
#include "core/util/geometry.h"
#include "data/enums/match.h"
#include "match/board/board_look.h"
#include "match/board/ludo_board_part.h"
#include "match/board/token.h"
#include "match/items/item_look.h"
#include "match/items/vfx_manager.h"
#include "platform/base/errors.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

const BezierAnimationData& WayFromYard() {
  // Asked for only when a token leaves the yard. A missing entry throws here, before the trail is
  // shown or the move begins.
  const BezierAnimation* way = BezierAnimationsManager::Instance()->GetBezierAnimationById(BezierAnimationsManager::TokenFlyingFromYardID);
  if (!way) throw MissingKeyError("There is no way on which tokens fly from the yard");
  return way->bezierAnimationData;
}

}  // namespace

// --- choosing the way ---

void TokenEffects::PrepareMovingEffects(const TokenHolder& targetHolder, const TokenHolder* oldHolder, ETokenMoveType moveType,
                                        int numberOfTilesMoving) {
  // Kept for TravelTime, which sets the pace of the windup flight home and of the rocket.
  tilesMoving = numberOfTilesMoving;
  way = Way::Tiles;
  Trail trail = Trail::Regular;
  const bool isHome = targetHolder.TileType == ETokenHolderType::Home, isYard = targetHolder.TileType == ETokenHolderType::Yard;
  // Without an old place the token just goes over tiles with the regular trail, whatever the
  // target is.
  if (oldHolder) {
    // The order of the cases matters. Home is tested first, so even a token from the yard or on a
    // rocket takes a way home. The yard test asks the token itself, so this must run before
    // MoveToTile gives it the new place.
    const bool isStraightHome = isHome && moveType == ETokenMoveType::Straight, isRocket = moveType == ETokenMoveType::Rocket;
    // A token that a rocket carries home flies like every token on its way home, but with the rocket's trail.
    if (isHome)
      way = isStraightHome ? Way::FlyHome : Way::WindUpHome;
    else if (Object().Get<Token>()->IsInYard())
      way = Way::FromYard;
    else if (isYard)
      way = Way::ToYard;
    else if (isRocket)
      way = Way::Rocket;
    // Chosen apart from the way: a rocket that ends at home gives the way WindUpHome with the
    // rocket trail.
    trail = isRocket ? Trail::Rocket : isHome ? Trail::Home : isYard ? Trail::Yard : Trail::Regular;
  }
  if (way == Way::FromYard) bezierAnimationData = WayFromYard();
  ShowTrail(trail);
}

void TokenEffects::ShowTrail(Trail kind) {
  // The order of the names must match the values of Trail, which serve as indexes here and in
  // `trails`.
  static constexpr std::string_view names[] = {"board/trail_move", "board/trail_home", "board/trail_yard", "board/trail_rocket"};
  if (activeTrail) activeTrail->SetActive(false);
  Ref<SceneObject>& trail = trails[static_cast<size_t>(kind)];
  // Each kind is built when first needed and then reused.
  if (!trail) trail = BuildEffect(Object(), names[static_cast<size_t>(kind)]);
  activeTrail = trail;
  activeTrail->SetActive(true);
  // Counts every showing, even of the same trail, so that a delayed switch-off can tell whether a
  // newer move has begun.
  shownTrails++;
}

void TokenEffects::StopMovingTrail() {
  if (!activeTrail) return;
  // Looping systems have to be told to stop. The object itself stays on for a while, so that
  // particles already in the air can fade.
  for (ParticleSystem* particles : activeTrail->GetAllInChildren<ParticleSystem>())
    if (particles->settings.loop) particles->Stop();
  // If the next move has begun by then, leave its trail on.
  CallLater(moveParticlesDisableDelay, {this, [this, mine = shownTrails] {
                                          if (mine == shownTrails && activeTrail) activeTrail->SetActive(false);
                                        }});
}

// --- moving ---

float TokenEffects::TravelTime(float shortest, float longest) const {
  // Grows in a straight line with the number of tiles. From 0.5 to 1.5 seconds with a maximum of
  // 10 tiles, a move of 5 tiles takes 1 second. The count isn't capped, so more tiles than the
  // maximum take longer than `longest`.
  return shortest + (longest - shortest) / MaxNumberOfTilesMoving * static_cast<float>(tilesMoving);
}

void TokenEffects::MoveToPosition(Vec2 target, Callback<void()> onComplete, float time) {
  Token& token = *Object().Get<Token>();
  // An instant move runs no routine, and the callback comes before this function returns. The
  // figure is put to rest and the size set to match the new place.
  if (time <= 0) {
    Object().SetPosition(target);
    token.Figure().Rest();
    InstantScale(token.IsInYard() ? yardScaleSize : defaultScaleSize);
    onComplete();
    return;
  }
  token.ChangeDept(0, SortingLayer::Active);

  const Vec2 from = Object().Position();
  // Stretches only the two ways home. The other ways ignore it.
  const float length = isLastFlight ? lastFlightLength : 1;
  // Stop the trail first: the listener may start the next move at once, with a trail of its own.
  Callback<void()> landed{this, [this, onComplete] {
                            StopMovingTrail();
                            onComplete();
                          }};
  switch (way) {
    case Way::Tiles:
      // Gets the bare callback instead of `landed`, so the trail stays on after a step over tiles.
      StartMove(MoveOverTiles(target, time, std::move(onComplete)));
      break;
    case Way::FlyHome:
      FlyHome(target, time * length, std::move(landed));
      break;
    case Way::WindUpHome: {
      // Straight down in the first quarter, turned to this seat's quarter, which gives the
      // direction away from the board's centre.
      Vec2 outwards = Affine::From({}, token.BoardPart->AngleRotation, {1, 1}).ApplyVector({0, -1});
      // This way and the rocket take their time from the number of tiles and not from `time`.
      float seconds = TravelTime(minMovingHomeTravelTime, maxMovingHomeTravelTime) * length;
      // The middle point lies behind the token, seen from the centre, so the curve first pulls it
      // outwards and then sends it home. The last flight goes higher and adds one tumble.
      Flight flight{{from, from + outwards * movingHomeWindupOffset, target},
                    seconds,
                    movingToHomeCurve,
                    isLastFlight ? 1.3F : 0.7F,
                    isLastFlight ? 1.F : 0.F};
      StartMove(Fly(std::move(flight), std::move(landed)));
      break;
    }
    case Way::FromYard: {
      const BezierAnimationData& drawn = bezierAnimationData;
      // The drawn curve has fixed end points. It is fitted so that it runs from the token's
      // present position to the target.
      BezierPath path = FitOnto({drawn.StartPoint, drawn.StartControlPoint, drawn.EndControlPoint, drawn.EndPoint}, from, target);
      Flight flight{{path.start, path.startControl, path.endControl, path.end}, time, drawn.AnimationSpeed, 0.5F};
      StartMove(Fly(std::move(flight), std::move(landed)));
      break;
    }
    case Way::ToYard: {
      // The sign makes the token tumble one way when it flies to the left and the other way when
      // it flies to the right or straight up or down.
      Flight flight{LoopingWay(target, false), time, flyingToYardCurve, 0, target.x < from.x ? 2.F : -2.F};
      StartMove(Fly(std::move(flight), std::move(landed)));
      break;
    }
    case Way::Rocket: {
      Flight flight{LoopingWay(target, true), TravelTime(minFlyingRocketTime, maxFlyingRocketTime), rocketAnimationCurve, 0,
                    target.x < from.x ? 1.F : -1.F};
      StartMove(Fly(std::move(flight), std::move(landed)));
      break;
    }
  }
  // The token's place is already the target here, so this applies to tokens on their way into the
  // yard. It runs alongside the flight, because scaling has its own handle.
  if (token.IsInYard()) ScaleToYardSize();
}

// The token first flies towards the inner end of the seat's finish line, and then turns into the home.
void TokenEffects::FlyHome(Vec2 target, float time, Callback<void()> onComplete) {
  const Vec2 from = Object().Position();
  const auto& tiles = Object().Get<Token>()->BoardPart->finishTiles;
  // A short finish line has no fourth tile. The home's place is used instead.
  auto placeAt = [&](size_t index) { return index < tiles.size() ? tiles[index]->Object().Position() : target; };
  const Vec2 turning = placeAt(FinishTileFlyTargetIndex), inner = placeAt(FinishTileWindupTargetIndex);
  // Each half takes half the time. The second starts at the very point where the first ends, so
  // the token doesn't jump between them.
  Flight first{{from, Lerp(from, target, 0.5F), turning}, time / 2, AnimationCurve(), 0.6F};
  Flight second{{turning, inner, target}, time / 2, AnimationCurve(), 0.6F, 1};
  // The second half is started from the callback of the first and takes over the move handle, so
  // StopTokenRoutines can stop either half. The flight and the callback are captured by value, as
  // this function has long returned by then.
  StartMove(Fly(std::move(first), {this, [this, second, onComplete] { StartMove(Fly(second, onComplete)); }}));
}

std::vector<Vec2> TokenEffects::LoopingWay(Vec2 target, bool startsUpwards) {
  const Vec2 from = Object().Position();
  // Only the first and last points lie on the curve for certain; the others pull at it. From (0,
  // 0) to (4, 0) the distance is 4 and the middle 2, so the three random points get an x between
  // -2 and 6.
  const float distance = Distance(from, target), middle = (from.x + target.x) / 2;
  std::vector<Vec2> points{from, from + Vec2{0, startsUpwards ? distance : -distance}};
  for (int i = 0; i < 3; i++) {
    float x = ChanceOfLook(middle - distance, middle + distance);
    points.push_back({x, ChanceOfLook(from.y, target.y)});
  }
  // A point straight above the target makes the token come down onto it from above.
  points.push_back(target + Vec2{0, distance});
  points.push_back(target);
  return points;
}

// The scene runs the routine, so that a token that is hidden on its way still arrives.
void TokenEffects::StartMove(Routine routine) {
  SceneCoroutineRunner* runner = SceneCoroutineRunner::Instance();
  // Without a runner nothing moves and the callback isn't called. A move already under way isn't
  // stopped here.
  if (runner) moveRoutine = runner->StartRoutine(std::move(routine));
}

Routine TokenEffects::MoveOverTiles(Vec2 target, float seconds, Callback<void()> onComplete) {
  const Vec2 from = Object().Position();
  const Token& token = *Object().Get<Token>();
  const float tileSize = token.LudoBoardSettings->tileSizeInUnits;
  // The number of hops. A distance of 2.9 tiles counts as 3, and a very short one still as 1.
  const float tiles = std::max(1.F, std::round(Distance(from, target) / tileSize));
  int landed = 0;
  float elapsed = 0;
  do {
    co_yield NextFrame();
    // The token can be destroyed while the routine waits, so nothing of it may be touched before
    // this check.
    if (IsDestroyed()) co_return;
    elapsed += Time::Delta();
    // No closing step sets the exact target here, so the speed curve has to end at 1 for the token
    // to stop right on it.
    const float share = Clamp01(tokenMoveSpeedCurve.Evaluate(elapsed / seconds));
    Object().SetPosition(Lerp(from, target, share));
    token.Figure().Hop(tiles * share);
    // The small addition makes up for rounding: 3 tiles at a share of 0.9999 give 2.9997, which
    // still counts as the third landing. Each landing replays the trail's dust, once per frame at
    // most.
    if (int now = static_cast<int>(tiles * share + 0.001F); now > landed) {
      landed = now;
      if (activeTrail)
        for (SceneObject* part : activeTrail->Children())
          if (auto* dust = part->Get<ParticleSystem>(); dust && !dust->settings.loop) dust->Play();
    }
  } while (elapsed < seconds);
  token.Figure().Land();
  onComplete();
}

Routine TokenEffects::Fly(Flight flight, Callback<void()> onComplete) {
  const Token& token = *Object().Get<Token>();
  float elapsed = 0;
  do {
    co_yield NextFrame();
    if (IsDestroyed()) co_return;
    elapsed += Time::Delta();
    // Can pass 1 in the last frame, for example 1.02. A flight of no length gets 1 at once, which
    // avoids a division by zero.
    const float share = flight.seconds > 0 ? elapsed / flight.seconds : 1;
    token.Figure().Fly(share, flight.height, flight.tumbles);
    Object().SetPosition(PointOnBezier(flight.points, flight.speed.Evaluate(share)));
  } while (elapsed < flight.seconds);
  // Puts the token exactly on the target, whatever the curve gave for the last share.
  Object().SetPosition(flight.points.back());
  token.Figure().Land();
  onComplete();
}

// --- size ---

void TokenEffects::StartScale(Routine routine) {
  // Two scaling routines would overwrite each other's size in every frame, so the older one has to
  // go first.
  StopScaling();
  SceneCoroutineRunner* runner = SceneCoroutineRunner::Instance();
  if (runner) scaleRoutine = runner->StartRoutine(std::move(routine));
}

Routine TokenEffects::ScaleWithSpeed(float target, Callback<void()> onComplete) {
  float scale = Object().LocalScale().x;
  // With the sign, one loop serves growing and shrinking. If the size already fits, the loop is
  // skipped and the callback comes at once.
  const float direction = target >= scale ? 1.F : -1.F;
  while ((target - scale) * direction > 0) {
    scale += direction * Time::Delta() * FadeAnimationSpeedCoef;
    // Cuts off an overshoot: from 1 to 1.2 in steps of 0.15 the sizes are 1.15 and then 1.2, not
    // 1.3. It also makes the comparison below exact.
    if ((target - scale) * direction < 0) scale = target;
    Object().SetLocalScale(scale);
    if (scale == target) break;
    co_yield NextFrame();
    if (IsDestroyed()) co_return;
  }
  onComplete();
}

Routine TokenEffects::ScaleInTime(float target, float seconds, AnimationCurve curve) {
  const float from = Object().LocalScale().x;
  float elapsed = 0;
  do {
    co_yield NextFrame();
    if (IsDestroyed()) co_return;
    elapsed += Time::Delta();
    // The last frame sets the target itself, so the curve needn't end at 1, and a duration of 0
    // never reaches the division.
    Object().SetLocalScale(elapsed < seconds ? Lerp(from, target, Clamp01(curve.Evaluate(elapsed / seconds))) : target);
  } while (elapsed < seconds);
}

void TokenEffects::InstantScale(float targetScale) {
  StopScaling();
  Object().SetLocalScale(targetScale);
}

void TokenEffects::ScaleToOverlappingSize(int numberOfDifferentTokens, TokenPace pace) {
  // Counts from 1 to 4 map to the entries 0 to 3. A count of 0 uses the first entry, and one of 7
  // the last.
  float target = targetOverlappingScale[static_cast<size_t>(std::clamp(numberOfDifferentTokens, 1, 4) - 1)];
  pace == TokenPace::Instant ? InstantScale(target) : StartScale(ScaleWithSpeed(target, nullptr));
}

void TokenEffects::ScaleToOnBoardSize(TokenPace pace) {
  pace == TokenPace::Instant ? InstantScale(TargetOnBoardScale) : StartScale(ScaleWithSpeed(TargetOnBoardScale, nullptr));
}

void TokenEffects::ScaleToYardSize() { StartScale(ScaleWithSpeed(yardScaleSize, nullptr)); }
void TokenEffects::ScaleToMovingSize() { StartScale(ScaleInTime(movingScaleSize, scaleUpTime, tokenScaleUpCurve)); }
void TokenEffects::ScaleReset() { StartScale(ScaleInTime(defaultScaleSize, scaleDownTime, tokenScaleDownCurve)); }

void TokenEffects::ScaleDown(Callback<void()> onComplete) {
  SceneCoroutineRunner* runner = SceneCoroutineRunner::Instance();
  if (!runner) return;
  // Shrinking away has its own handle, so StopScaling doesn't end it. A second call replaces the
  // first, whose callback then doesn't come.
  runner->StopRoutine(fadeRoutine);
  fadeRoutine = runner->StartRoutine(ScaleWithSpeed(0, std::move(onComplete)));
}

void TokenEffects::StopScaling() {
  // The handle is emptied as it is passed on, so the same routine isn't stopped twice.
  if (SceneCoroutineRunner* runner = SceneCoroutineRunner::InstanceIfAny()) runner->StopRoutine(std::exchange(scaleRoutine, {}));
}

void TokenEffects::SetScaleSizes(float defaultScale, float movingScale, float yardScale) {
  // Zero or a negative number leaves the present size as it is, so a caller can change just some
  // of the three.
  if (defaultScale > 0) defaultScaleSize = defaultScale;
  if (movingScale > 0) movingScaleSize = movingScale;
  if (yardScale > 0) yardScaleSize = yardScale;
}

void TokenEffects::StopTokenRoutines() {
  SceneCoroutineRunner* runner = SceneCoroutineRunner::InstanceIfAny();
  if (!runner) return;
  // Stopped routines don't reach their last lines, so their callbacks are not called, and the
  // token keeps the position and size it has at this moment.
  for (RoutineHandle* routine : {&fadeRoutine, &moveRoutine, &scaleRoutine}) runner->StopRoutine(std::exchange(*routine, {}));
}

// --- celebrating ---

void TokenEffects::PlayOnce(Ref<SceneObject>& effect, std::string_view name) {
  // A new effect is shown by being built. One that exists is switched off and on again, to start
  // it from the beginning.
  if (!effect) {
    effect = BuildEffect(Object(), name);
    return;
  }
  effect->SetActive(false);
  effect->SetActive(true);
}

void TokenEffects::PlayEnterHomeEffect(bool isOwner) {
  // The two effects are kept in separate members, so each is built once and then replayed.
  isOwner ? PlayOnce(playerEntersHomeEffect, "board/home_own") : PlayOnce(enemyEntersHomeEffect, "board/home_other");
}

void TokenEffects::PlayFinishEffect() {
  // Not kept in a member: each call builds another effect on the token.
  BuildEffect(Object(), "board/home_won");
  Object().Get<Token>()->ActivateAccent(0);
}

void TokenEffects::CreateFlyEffect(bool takenByOpponent, RewardType rewardType, int rewardValue, int multiplierCoef, SceneObject* target,
                                   Animator* targetAnimator) {
  // Rewards that an opponent takes don't fly, so the flight below is always the player's own.
  if (takenByOpponent) return;
  BoardRewardItemFly* fly = VFXManager::Instance()->CreateEffectOnCanvas(item_look::RewardFly(item_look::Flight::Own));
  if (!fly) return;
  fly->Init({.takenByOpponent = false, .value = rewardValue, .multiplierCoef = multiplierCoef}, item_look::RewardLabel(),
            EffectAt(item_look::RewardArrivals(), rewardType), ItemWay::Between(Object(), target, targetAnimator), rewardType);
}

}  // namespace ludo
