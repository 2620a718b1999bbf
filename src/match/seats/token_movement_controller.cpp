/*
 * Moves one token from its holder to the last of the given tiles, as a chain of timed steps.
 * `StartMovingProcess` fills a `TokenMove`, which grows the token, takes it off its old holder,
 * carries it from bend to bend and puts it down or strikes first. Each step names the next one as
 * a member function, to be called when a motion or a wait is over. The steps share `tiles`,
 * `stretches` and `current`, so they work only in this order.
 */
#include "match/seats/token_movement_controller.h"

#include "core/singletons/coroutine_runner.h"
#include "data/enums/match.h"
#include "match/board/board_surroundings.h"
#include "match/board/board_tile.h"
#include "match/board/token.h"

namespace ludo {
namespace {

using Stretch = std::vector<Ref<TokenHolder>>;

bool IsCorner(const Ref<TokenHolder>& holder) {
  auto* tile = dynamic_cast<BoardTile*>(holder.Get());
  return tile && tile->IsCorner;
}

// Each stretch of the way ends with a higher sound than the one before, as far as there are clips.
void PlayStepSound(size_t bend) {
  constexpr size_t clipsCount = 6;
  // From the sixth bend on (`bend` 5 and more) the last clip repeats, because the index stops at
  // 5.
  BoardSurroundings::PlaySound("token_moving", static_cast<int>(std::min(bend, clipsCount - 1)));
}

// One move of a token, from its start to its end. The callbacks of its motions keep this object alive.
struct TokenMove : std::enable_shared_from_this<TokenMove> {
  Ref<Token> token;
  Ref<TokenHolder> oldHolder, lastHolder;
  Stretch tiles;
  ETokenMoveType moveType{};
  ETokenHolderType resultType{};
  float moveTime = 0;
  int slotIndex = -1;
  Callback<void()> captureEnd, onComplete;

  std::vector<Stretch> stretches;
  size_t current = 0;
  bool isCapture = false;

  bool IsAnimated() const { return moveTime > 0; }
  TokenPace Pace() const { return IsAnimated() ? TokenPace::Animated : TokenPace::Instant; }
  // The time grows with the number of tiles, so the pace stays even: 3 tiles at 0.2 seconds take
  // 0.6 seconds. An instant move gets 0.
  float TimeFor(const Stretch& some) const { return moveTime * static_cast<float>(some.size()); }

  using Step = void (TokenMove::*)();
  void After(float seconds, Step step);
  void CarryTo(TokenHolder& holder, float time, Step arrived);

  void Start();
  void Grow() { token->Effects().ScaleToMovingSize(); }
  void Shrink() { token->Effects().ScaleToYardSize(); }
  void Leave();
  void DividePath();
  void StretchDone();
  void Strike();
  void Arrive();
  void ArriveHome();
};

// The routine holds the move by a shared pointer, taken by value, so the move outlives the wait.
// The token may be gone by then, and the step is skipped in that case.
Routine Wait(std::shared_ptr<TokenMove> move, float seconds, TokenMove::Step step) {
  co_yield Seconds(seconds);
  if (move->token) ((*move).*step)();
}

void TokenMove::After(float seconds, Step step) {
  // Without a runner the step never comes, and neither does anything that would follow it.
  if (auto* runner = SceneCoroutineRunner::Instance()) runner->StartRoutine(Wait(shared_from_this(), seconds, step));
}

void TokenMove::CarryTo(TokenHolder& holder, float time, Step arrived) {
  token->MoveToTile(holder, oldHolder.Get(), time, [move = shared_from_this(), arrived] { ((*move).*arrived)(); });
}

// The token grows before it leaves, or on its way. `tokenScaleUpTimeOffset` says when.
void TokenMove::Start() {
  if (!IsAnimated()) return Leave();
  const float offset = token->Effects().tokenScaleUpTimeOffset;
  // An offset of 0.1 lets the token leave now and grow 0.1 seconds later. An offset of -0.1 makes
  // it grow now and leave 0.1 seconds later.
  if (offset >= 0) {
    Leave();
    return After(offset, &TokenMove::Grow);
  }
  Grow();
  // On the way to these places the token doesn't wait for its growth, even with a negative offset.
  if (resultType == ETokenHolderType::Home || resultType == ETokenHolderType::Yard) return Leave();
  After(-offset, &TokenMove::Leave);
}

void TokenMove::Leave() {
  oldHolder = token->TokenHolder;
  lastHolder = tiles.back();
  // A token without animation is only put down, as when a match is restored. It doesn't capture.
  isCapture = IsAnimated() && lastHolder->CanCapture(slotIndex);
  // The walk ends one tile before the opponent, and `Strike` covers the last one. `lastHolder`
  // still names the destination, so it must be read before this.
  if (isCapture) tiles.pop_back();
  DividePath();
  if (oldHolder) oldHolder->RemoveToken(*token, Pace());
  if (IsAnimated()) {
    token->Effects().PrepareMovingEffects(*lastHolder, oldHolder.Get(), moveType, static_cast<int>(tiles.size()));
    // The shrinking is timed from the departure. With 4 tiles at 0.2 seconds and an offset of
    // -0.3, it begins after 0.5 seconds.
    if (resultType == ETokenHolderType::Yard) After(TimeFor(tiles) + token->Effects().tokenScaleDownTimeOffset, &TokenMove::Shrink);
  }
  // The way home is a single motion, so the stretches aren't used for it. Otherwise an empty first
  // stretch means that the captured tile was the only one, and the strike begins at once.
  if (resultType == ETokenHolderType::Home)
    CarryTo(*lastHolder, TimeFor(tiles), &TokenMove::ArriveHome);
  else if (stretches.front().empty())
    Strike();
  else
    CarryTo(*stretches.front().back(), TimeFor(stretches.front()), &TokenMove::StretchDone);
}

// Cuts the way into straight stretches: at each corner, and at the entry tile if the token turns into its finish line there.
void TokenMove::DividePath() {
  // There is at least one stretch even when `tiles` is empty, because `Leave` looks at the first
  // without checking.
  stretches.assign(1, {});
  const bool endsInFinishLine = !tiles.empty() && tiles.back()->TileType == ETokenHolderType::Finish;
  for (size_t i = 0; i < tiles.size(); i++) {
    stretches.back().push_back(tiles[i]);
    auto* tile = dynamic_cast<BoardTile*>(tiles[i].Get());
    const bool isTurn = tile && (tile->IsCorner || (endsInFinishLine && tile->BoardTileType == EBoardTileType::Entry));
    // The bend itself ends its stretch. Five tiles with a corner at index 2 give stretches of 3
    // and 2 tiles. A bend on the last tile opens no new stretch, so only the first can be empty.
    if (isTurn && i + 1 < tiles.size()) stretches.emplace_back();
  }
}

void TokenMove::StretchDone() {
  current++;
  if (current < stretches.size()) {
    const Stretch& next = stretches[current];
    // Two corners in a row make a stretch of one tile, since the second corner ends it at once. It
    // gets double time: 0.4 seconds instead of 0.2.
    const bool isBetweenCorners = IsCorner(stretches[current - 1].back()) && IsCorner(next.front());
    PlayStepSound(current - 1);
    return CarryTo(*next.back(), TimeFor(next) * (isBetweenCorners ? 2 : 1), &TokenMove::StretchDone);
  }
  if (isCapture) return Strike();
  Arrive();
  if (IsAnimated()) PlayStepSound(current - 1);
}

// `current` is the number of stretches walked so far, so the strike sounds higher after a longer
// way, and is 0 if the token strikes without walking.
void TokenMove::Strike() {
  const float time = token->Effects().CaptureAnimtionSpeed;
  token->ActivateCaptureAnimation(time, captureEnd);
  PlayStepSound(current);
  CarryTo(*lastHolder, time, &TokenMove::Arrive);
}

void TokenMove::Arrive() {
  lastHolder->AddToken(*token, Pace());
  if (IsAnimated()) {
    token->Effects().MovementFinished();
    PlayStepSound(current);
  }
  onComplete();
}

// Unlike `Arrive`, this doesn't add the token to `lastHolder`.
void TokenMove::ArriveHome() {
  token->SetCurrentPlayingToken();
  onComplete();
  PlayStepSound(0);
}

}  // namespace

void TokenMovementController::StartMovingProcess(Token& token, std::vector<Ref<TokenHolder>> tilesToMove, ETokenMoveType moveType,
                                                 ETokenHolderType resultTileType, float moveTime, Callback<void()> onComplete) {
  // The move must be owned by a shared pointer, because its steps call `shared_from_this`. It
  // takes copies of all it needs from the controller, even the slot index, so it never reaches
  // back to it.
  auto move = std::make_shared<TokenMove>();
  move->token = token;
  move->tiles = std::move(tilesToMove);
  move->moveType = moveType;
  move->resultType = resultTileType;
  move->moveTime = moveTime;
  move->slotIndex = player.GetSlotIndex();
  move->captureEnd = captureEnd;
  move->onComplete = std::move(onComplete);
  move->Start();
}

// Empty references and tokens that stand nowhere are skipped.
void TokenMovementController::RemoveTokensFromHolders(const std::vector<Ref<Token>>& tokens) {
  for (const Ref<Token>& token : tokens)
    if (token && token->TokenHolder) token->TokenHolder->RemoveToken(*token, TokenPace::Animated);
}

}  // namespace ludo
