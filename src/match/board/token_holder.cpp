/*
 * Arranges the tokens that share a place, and handles its hints and taps. Adding or removing a
 * token ends in UpdateTileTokens, which groups the tokens by overlap index, puts the groups in
 * rows and then picks the sizes. GroupTokens has to run before PlaceTokens, because it fills
 * `differentTokenTypes` and the ranks that placing reads. Taps are separate from this: a place is
 * offered exactly while `onClick` is set.
 */
#include "match/board/token_holder.h"

#include <algorithm>
#include <span>

#include "data/enums/match.h"
#include "match/board/token.h"
#include "platform/loop/time.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

// When several seats have one token each on a place, the tokens fan out. One table for each number of seats says how far to the right each
// row stands.
constexpr float lineup2[] = {1, -1}, lineup3[] = {1, 0, -1}, lineup4[] = {1, 0.4F, -0.4F, -1};
// Indexed by the number of seats. The entries for 0 and 1 are empty and must not be read, so
// PlaceTokens uses the table only for 2 to 4 seats.
constexpr std::span<const float> singleTokensLineupIndexes[] = {{}, {}, lineup2, lineup3, lineup4};

// The distance between neighbours when `count` tokens of this size share the room.
float Step(float size, float maxCoef, size_t count) {
  // Caps the whole spread at half a token's size. With size 1 and a coefficient of 0.4, two tokens
  // stand 0.4 apart, but three only 0.5 / 2 = 0.25. Fewer than two tokens have no gap to divide
  // by.
  return count < 2 ? 0 : std::min(maxCoef * size, 0.5F * size / static_cast<float>(count - 1));
}

float FromMiddle(float step, size_t index, size_t count) {
  return step * static_cast<float>(index) - 0.5F * step * static_cast<float>(count - 1);
}

}  // namespace

void TokenHolder::SetTileId(int id, ETokenHolderType tileType, bool isTutorialMatch) {
  Id = id;
  TileType = tileType;
  // Multiplies the present area, so `tapArea` must be set before this call, and a second call in a
  // tutorial match would enlarge it again.
  if (isTutorialMatch && tapArea) *tapArea *= TutorialColliderSizeCoef;
}

void TokenHolder::AddToken(Token& token, TokenPace pace) {
  if (std::find(Tokens.begin(), Tokens.end(), &token) != Tokens.end()) return;
  Tokens.push_back(token);
  UpdateTileTokens(pace);
}

void TokenHolder::SetLastToken(Token& token) {
  RemoveToken(token, TokenPace::Instant);
  AddToken(token, TokenPace::Instant);
}

void TokenHolder::RemoveToken(Token& token, TokenPace pace) {
  std::erase(Tokens, Ref<Token>(token));
  // The arrangement below no longer reaches this token, so the depth it got here is given up now.
  token.ResetDept();
  UpdateTileTokens(pace);
}

TokenHolder::Groups TokenHolder::GroupTokens() {
  // Empty references go first, because the loop below uses each token without a check.
  std::erase_if(Tokens, [](const Ref<Token>& token) { return !token; });
  Groups groups;
  differentTokenTypes.clear();
  for (const Ref<Token>& token : Tokens) {
    groups[static_cast<size_t>(std::clamp(token->GeneralOverlapIndex, 0, 4))].push_back(token.Get());
    differentTokenTypes.insert(token->OwnerActorNumber());
  }
  int rank = 0;
  // The ranks run on from group to group: two tokens with overlap index 1 and one with index 3 get
  // 1, 2 and 3.
  for (auto& group : groups)
    for (Token* token : group) token->CurrentOverlapIndex = ++rank;
  return groups;
}

void TokenHolder::PlaceTokens(const Groups& groups, Rows rows, Vec2 middle, TokenPace pace) {
  size_t groupCount = 0, largest = 0;
  for (auto& group : groups) {
    groupCount += !group.empty();
    largest = std::max(largest, group.size());
  }
  const size_t owners = differentTokenTypes.size();
  const bool isSingleLineup = TileType != ETokenHolderType::Home && owners >= 2 && owners <= 4 && largest < 2;
  const bool isStacked = rows == Rows::Stacked;

  size_t row = 0;
  // Index 4 comes first and gets row 0, which has the most negative offset. Its tokens also have
  // the highest ranks, so when rows are stacked, a lower row covers the one above it.
  for (size_t key = 4; key >= 1; key--) {  // tokens without an overlap index stay where they are
    const auto& group = groups[key];
    if (group.empty()) continue;
    Vec2 size = group.front()->SizeWithBorders;
    float rowStep = isStacked ? Step(size.y, TokensMaxOffsetCoefY, groupCount) : Step(size.x, TokensMaxOffsetCoefX, groupCount);
    float across = FromMiddle(rowStep, row, groupCount);
    for (size_t i = 0; i < group.size(); i++) {
      Token& token = *group[i];
      // Multiplying the rank by the number of layers keeps the sprites of two tokens from mixing:
      // with 3 layers, ranks 1 and 2 start at 3 and 6 above the place's offset.
      token.ChangeDept(sortingOffset + token.SpriteLayersCount() * token.CurrentOverlapIndex, SortingLayer::Default);
      size = token.SizeWithBorders;
      float step = isStacked ? Step(size.x, TokensMaxOffsetCoefX, group.size()) : Step(size.y, TokensMaxOffsetCoefY, group.size());
      float along = FromMiddle(step, i, group.size());
      // A group of one would stand in the middle of its row. For two seats with tokens of size 1,
      // stacked, this gives (0.3, -0.2) and (-0.3, 0.2), a diagonal. The limit on `row` keeps the
      // index inside the table.
      if (isSingleLineup) along = TokensMaxOffsetCoefX * size.x * singleTokensLineupIndexes[owners][std::min(row, owners - 1)];
      token.ChangePositonInTile(middle + (isStacked ? Vec2{along, across} : Vec2{across, along}), pace);
    }
    row++;
  }
}

void TokenHolder::UpdateTileTokens(TokenPace pace) {
  Groups groups = GroupTokens();
  if (Tokens.empty()) return;
  PlaceTokens(groups, Rows::Stacked, Object().Position(), pace);
  for (const Ref<Token>& token : Tokens) {
    // The size depends on the number of seats, not of tokens: two tokens of one seat pass 1 here.
    // The yard size is only for a token that stands alone.
    if (Tokens.size() >= 2)
      token->Effects().ScaleToOverlappingSize(static_cast<int>(differentTokenTypes.size()), pace);
    else if (token->IsInYard())
      token->Effects().ScaleToYardSize();
    else
      token->Effects().ScaleToOnBoardSize(pace);
  }
}

Ref<SceneObject>& TokenHolder::Highlight(EHintType hintType) {
  const bool isCapture = hintType == EHintType::Capture;
  Ref<SceneObject>& highlight = isCapture ? highlightTile : highlightColoredTile;
  if (!highlight) {
    highlight = BuildEffect(Object(), isCapture ? "board/capture_hint" : "board/home_hint");
    highlight->SetActive(false);
  }
  return highlight;
}

void TokenHolder::HighlightTile(const SeatColors& look, EHintType hintType) {
  if (hintType != EHintType::Capture && hintType != EHintType::GoHome) return;
  // Turns off the other type of hint too, so that both are never shown together.
  StopHighlightingTile();
  SceneObject& highlight = *Highlight(hintType);
  const Color color = hintType == EHintType::Capture ? look.tileHighlightColor : look.tileToHomeHighlightColor;
  for (ParticleSystem* particles : highlight.GetAllInChildren<ParticleSystem>()) particles->SetStartColor(color);
  highlight.SetActive(true);
  CallLater(1, {this, &TokenHolder::StopHighlightingTile});
}

void TokenHolder::StopHighlightingTile() {
  if (highlightTile) highlightTile->SetActive(false);
  if (highlightColoredTile) highlightColoredTile->SetActive(false);
}

void TokenHolder::EnableClick(Callback<void(TokenHolder&)> click) { onClick = std::move(click); }
void TokenHolder::DisableClick() { onClick = nullptr; }

bool TokenHolder::TakesTapAt(Vec2 worldPoint) const { return onClick && IsInReach(worldPoint); }

bool TokenHolder::IsInReach(Vec2 worldPoint) const {
  if (!tapArea || !IsActive()) return false;
  // Measured in the place's own space, so the box turns and scales with the place.
  Vec2 point = Object().ToLocal(worldPoint) - tapMiddle;
  return std::abs(point.x) <= tapArea->x / 2 && std::abs(point.y) <= tapArea->y / 2;
}

TokenHolder::Nearness TokenHolder::NearnessOf(Vec2 worldPoint) const {
  std::optional<Nearness> nearest;
  for (const Ref<Token>& token : Tokens) {
    if (!token || !token->IsActive()) continue;
    const Nearness one{token->DistanceTo(worldPoint), token->Dept()};
    if (!nearest || one.IsBefore(*nearest)) nearest = one;
  }
  // The minimum of 0.001 lets a token that is hit at distance 0 win over an empty place whose
  // middle is at the same point.
  return nearest.value_or(Nearness{std::max(0.001F, Distance(Object().Position(), worldPoint)), 0});
}

// Call this only while the place is offered, as TakesTapAt reports, because it runs `onClick`
// directly.
void TokenHolder::OnTileTapped() { onClick(*this); }

void TokenHolder::OnTappedEarly() {
  tappedEarlyAt = Time::Now();
  for (const Ref<Token>& token : Tokens)
    if (token && token->Player && token->Player->GetIsOwner()) token->Figure().Land();
}

}  // namespace ludo
