/*
 * Holds the state of one token and passes the visible work on to its three helper components. A
 * move first records the new place, then chooses the duration, then lets TokenEffects carry the
 * token. Sliding, offering and resting go to the figure, and capture gestures to the accent
 * launcher. Depth is kept here: MoveToFront saves it and EndActiveAnimation restores it.
 */
#include "match/board/token.h"

#include <algorithm>

#include "data/enums/match.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "match/board/board_surroundings.h"
#include "match/board/ludo_board_part.h"

namespace ludo {
namespace {

// Whether the rules of the match send a token that captures straight home.
bool CapturesToHome() {
  const auto& start = GameData::GameStartData();
  // Without start data, or with the setup of another kind of logic, the result is false.
  auto* setup = start ? dynamic_cast<const LudoGameLogicSetup*>(start->logicSetup.get()) : nullptr;
  return setup && setup->captureToHome;
}

}  // namespace

// The other methods use these three references without a check, so the components must already be
// on the object.
void Token::OnCreate() {
  effects = Object().Get<TokenEffects>();
  figure = Object().Get<TokenFigure>();
  accentLauncher = Object().Get<TokenAccentLauncher>();
}

void Token::Generate(const BoardSettingsPtr& ludoBoardSettings) {
  BoardComponent::Generate(ludoBoardSettings);
  float border = 4 * componentBorderOffset;
  // The border adds 4 * 0.04 = 0.16 units to both sides of the size. With tiles of 1 unit the
  // token takes 0.86 by 0.944.
  SizeWithBorders = ComponentSizeCoef() * LudoBoardSettings->tileSizeInUnits + Vec2{border, border};
}

void Token::InitPlayer(IPlayerInfoProvider& player, std::shared_ptr<const SkinData> tokenSkin) {
  // Only the address is kept, so the provider has to live as long as the token uses it.
  Player = &player;
  skin = std::move(tokenSkin);
  InitViewSprite();
  // The number is unique across the board: with 4 tokens per seat, token 3 of board part 2 becomes
  // "Token_11".
  if (auto& add = BoardSurroundings::Current().addTutorialTarget)
    add(Object(), "Token_" + std::to_string(Id + player.GetPlayerBoardPartIndex() * static_cast<int>(BoardPart->tokens.size())));
}

void Token::InitView() {
  figure->SetOffered(false);
  coloredPart->look.color = DistinctiveColor;
}

void Token::InitViewSprite() {
  figure->SetOffered(false);
  // PartImage is the fallback. The first skin layer that has both the seat's colour and an image
  // replaces it.
  SpritePtr picture = PartImage;
  if (skin && !PlayerColorId.empty())
    for (const auto& layer : skin->layers)
      if (layer->ColorId == PlayerColorId && layer->Image) {
        picture = layer->Image;
        break;
      }
  if (!picture) return;
  tokenImage->sprite = tokenImageAdditive->sprite = picture;
  // Measured after the new sprite is set, because GetTokenSize reads the bounds of the picture
  // shown.
  TokenHeight = GetTokenSize().y;
}

void Token::MoveToTile(ludo::TokenHolder& holder, const ludo::TokenHolder* oldHolder, float time, Callback<void()> onComplete) {
  // Set before the move starts: TokenEffects asks IsInYard to pick the size, and means the place
  // the token is going to.
  TokenHolder = holder;
  if (time < 0) time = LudoBoardSettings->tokenTileMoveTime;
  // A time of 0 stays 0, so an instant move is never stretched. Any other time gives way to the
  // special ones when the token leaves the yard, or goes home from outside the finish line in a
  // match where captures lead home.
  if (time > 0 && oldHolder) {
    if (oldHolder->TileType == ETokenHolderType::Yard) time = LudoBoardSettings->tokenFromYardTime;
    if (oldHolder->TileType != ETokenHolderType::Finish && holder.TileType == ETokenHolderType::Home && CapturesToHome())
      time = LudoBoardSettings->tokenFlyToHomeTime;
  }
  effects->MoveToPosition(holder.Object().Position(), std::move(onComplete), time);
}

void Token::ChangePositonInTile(Vec2 position, TokenPace pace) {
  // The offset has to be taken before the object moves. The object jumps to its new point at once,
  // and only the figure starts from the old one.
  if (pace == TokenPace::Animated) figure->SlideFrom(Object().Position() - position);
  Object().SetPosition(position);
}

bool Token::IsInYard() const { return TokenHolder && TokenHolder->TileType == ETokenHolderType::Yard; }
bool Token::IsInHome() const { return TokenHolder && TokenHolder->TileType == ETokenHolderType::Home; }

void Token::SetCurrentPlayingToken() {
  if (TokenHolder && !IsInYard()) TokenHolder->SetLastToken(*this);
}

void Token::ChangeDept(int deptOffset, SortingLayer sortingLayer) {
  dept = deptOffset;
  int order = deptOffset;
  // The layers get consecutive orders from back to front: an offset of 6 gives 6, 7 and 8. A
  // missing layer uses up no number.
  for (SpriteRenderer* sprite : {tokenBackground.Get(), tokenImage.Get(), tokenImageAdditive.Get()}) {
    if (!sprite) continue;
    sprite->layer = sortingLayer;
    sprite->order = order++;
  }
}

void Token::MoveToFront() {
  // A second call must not get past this line, or the raised depth would be saved as the one to
  // return to.
  if (activated || !TokenHolder || IsInHome() || IsInYard()) return;
  activated = true;
  currentSortingOrder = dept;
  ChangeDept(TokenHolder->SortingOffset() + CurrentOverlapIndex + FrontSortingValue, SortingLayer::Default);
}

void Token::StartActiveAnimation(bool isSimpleBoard) {
  // On the simple board the rings are 1.56 times as large in the yard and of normal size
  // elsewhere. On other boards the scale set before stays.
  if (isSimpleBoard) SetActiveAnimationScale(IsInYard() ? TargetYardScale : 1);
  figure->SetOffered(true);
}

void Token::EndActiveAnimation() {
  // This is called for all tokens of a seat. Only those that were brought to the front get their former depth back.
  if (activated && !IsInHome() && !IsInYard()) {
    activated = false;
    ChangeDept(currentSortingOrder, SortingLayer::Default);
  }
  figure->SetOffered(false);
}

void Token::ActivateCaptureAnimation(float delay, Callback<void()> onAnimationEnd) {
  accentLauncher->CaptureAnimation(delay, std::move(onAnimationEnd));
}

void Token::StopTokenRoutines() {
  effects->StopTokenRoutines();
  figure->Rest();
  accentLauncher->Stop();
}

void Token::Hide() {
  // Hiding alone wouldn't end a move, since the scene runs that routine and not this object.
  StopTokenRoutines();
  Object().SetActive(false);
}

Vec2 Token::GetTokenSize() const { return tokenImage->LocalBounds().Size() * tokenImage->Object().LocalScale(); }

Vec2 Token::GetPositionForPointing() const {
  // GetTokenSize leaves out the token's own scale, so it is multiplied in here. The result is half
  // a figure above the picture's origin.
  return tokenImage->Object().Position() + Vec2{0, TokenHeight * 0.5F * Object().LocalScale().y};
}

// Treats the figure as an upright bar with round ends.
float Token::DistanceTo(Vec2 worldPoint) const {
  const SceneObject& image = tokenImage->Object();
  const Rect bounds = tokenImage->LocalBounds();
  const float radius = 0.42F * bounds.width;
  const Vec2 local = image.ToLocal(worldPoint);
  // The nearest point on the bar's middle line. For a picture 1 wide and 2 high with its bottom at
  // 0, y is held between 0.42 and 1.58. The inner max keeps the upper limit from falling below the
  // lower one when the picture is flat.
  const Vec2 inside{bounds.Center().x,
                    std::clamp(local.y, bounds.y + radius, std::max(bounds.y + radius, bounds.y + bounds.height - radius))};
  // The radius is measured again in world units, so that the scale of the token and its picture
  // counts.
  const float reach = Distance(image.ToWorld(inside), image.ToWorld(inside + Vec2{radius, 0}));
  return std::max(0.F, Distance(image.ToWorld(inside), worldPoint) - reach);
}

}  // namespace ludo
