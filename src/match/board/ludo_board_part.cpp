/*
 * Builds one quarter of the board and sets up its pieces. Generate works in the tile coordinates
 * of the first quarter, and PlaceOf turns each place to this quarter, so the layout is written
 * down once for all seats. Generate comes first, because it creates the yard, tiles and home that
 * InitPartTiles then colours and the token list that the later methods use. Both InitPartTiles
 * overloads store their look and pass it to the same template. Showing, hiding and removing tokens
 * goes through the yard's StartTokens, not through `tokens`.
 */
#include "match/board/ludo_board_part.h"

#include "match/board/board_look.h"

namespace ludo {

// Converts a place in the first quarter, in tiles from the centre of the board, into the same place in this quarter, in world units.
Vec2 LudoBoardPart::PlaceOf(Vec2 tiles) const {
  // Turns first and scales afterwards. In a quarter turned by half a circle, the tile place (-1,
  // -6) becomes (1, 6), and is then multiplied by the tile size. Needs the yard and its settings,
  // so it can't be used before Generate has built and generated the yard.
  return Affine::From({}, AngleRotation, {1, 1}).Apply(tiles) * Yard->LudoBoardSettings->tileSizeInUnits;
}

void LudoBoardPart::Generate(const BoardPlan& plan, float angleRotation) {
  // Must be set before the first call of PlaceOf, which reads it.
  AngleRotation = angleRotation;
  const int legTiles = plan.settings->LegTilesCount();
  const float leg = static_cast<float>(legTiles);

  if (!Yard) {
    Yard = BuildYard(Object(), yardPosition);
    // Done only when the yard is built. On a repeated call the factor would pile up: 0.67, then
    // about 0.45.
    if (plan.boardIsShort) Yard->slotsParent->SetLocalScale(Yard->slotsParent->LocalScale() * ShortBoardYardScaleFactor);
  }
  if (!plan.isSimpleBoard && plan.gameBoardData && plan.gameBoardData->decorationImagesReady)
    for (const auto& part : plan.gameBoardData->boardParts)
      if (part && part->boardPartPosition == yardPosition && part->decorationImage) Yard->SetYardDecoration(part->decorationImage);
  Yard->QuarterRotationAngle = angleRotation;
  Yard->Generate(plan.settings);
  // The yard's centre. With 6 tiles in a leg it is (-4.5, -4.5).
  Yard->Object().SetLocalPosition(PlaceOf({-(leg + 3) / 2, -(leg + 3) / 2}));

  auto tile = [&](Ref<BoardTile>& one, SceneObject& parent, Vec2 place) {
    if (!one) one = BuildPathTile(parent);
    one->Generate(plan.settings);
    one->Object().SetLocalPosition(PlaceOf(place));
  };
  auto line = [&](std::vector<Ref<BoardTile>>& tiles, const char* name, int count, Vec2 first, Vec2 step) {
    // A line that already has tiles keeps its parent object, so generating again adds no second
    // "StartLine" beside the first.
    SceneObject* parent = tiles.empty() ? &Object().AddChild(name) : tiles.front()->Object().Parent();
    // New entries are null after this, and `tile` builds a piece for each of them.
    tiles.resize(static_cast<size_t>(count));
    for (int k = 0; k < count; k++) tile(tiles[static_cast<size_t>(k)], *parent, first + step * static_cast<float>(k));
  };
  line(startTiles, "StartLine", legTiles - 1, {-1, -leg}, {0, 1});
  line(middleTiles, "MiddleLine", legTiles, {-2, -1}, {-1, 0});
  tile(connectionTile, Object(), {-1, -(leg + 1)});
  tile(entryTile, Object(), {0, -(leg + 1)});
  line(finishTiles, "FinishLine", legTiles - 1, {0, -leg}, {0, 1});

  if (!Home) Home = BuildHome(Object());
  Home->Generate(plan.settings);
  Home->Object().SetLocalPosition(PlaceOf({0, -0.75F}));
  Home->tileSprite->Object().SetPosition(Object().Position());  // the triangles of all homes meet at the centre of the board

  GenerateTokens(plan);
}

void LudoBoardPart::GenerateTokens(const BoardPlan& plan) {
  if (tokens.empty()) {
    SceneObject& parent = Object().AddChild("Tokens");
    for (int i = 0; i < plan.tokensPerPlayer; i++) {
      Token& token = BuildToken(parent);
      token.Id = i;
      token.BoardPart = *this;
      tokens.push_back(token);
    }
  }
  for (size_t i = 0; i < tokens.size(); i++) {
    Token& token = *tokens[i];
    token.Generate(plan.settings);
    if (plan.isTutorialMatch) {
      token.SetActiveAnimationScale(TutorialTokenAnimationScale);
      token.Effects().SetScaleSizes(TutorialTokenDefaultScale, TutorialTokenMoveScale, TutorialTokenYardScale);
    }
    if (plan.isSimpleBoard) token.Effects().yardScaleSize = SimpleBoardTokenYardScale;
    token.Object().SetActive(false);
    // A token without a slot of its own is left out of StartTokens, so EnableTokens doesn't show
    // it.
    if (i >= Yard->TokenSlots().size()) continue;
    token.Object().SetPosition(Yard->TokenSlots()[i]->Object().Position());
    Yard->StartTokens.push_back(token);
  }
}

template <class Look>
void LudoBoardPart::InitTiles(const std::shared_ptr<const Look>& look, Color mainColor) {
  auto common = [&](BoardTile& tile, EBoardTileType type, bool isCorner) { tile.InitWithType(type, mainColor, AngleRotation, isCorner); };
  Yard->Init(look, AngleRotation);
  // Starts at 1 because the front tile gets the start type below. The last tile, at the inner end,
  // is a corner.
  for (size_t i = 1; i < startTiles.size(); i++) common(*startTiles[i], EBoardTileType::Common, i + 1 == startTiles.size());
  startTiles.front()->InitWithType(look->id, EBoardTileType::Start, look->coloredStartTile, AngleRotation);
  // The safe mark must be on the tile before this call, since the type is read here and written
  // back. Both ends of the line are corners.
  for (auto& tile : middleTiles)
    common(*tile, tile->BoardTileType == EBoardTileType::Safe ? EBoardTileType::Safe : EBoardTileType::Common,
           tile == middleTiles.front() || tile == middleTiles.back());
  common(*connectionTile, EBoardTileType::Common, true);
  common(*entryTile, EBoardTileType::Entry, false);
  for (auto& tile : finishTiles) tile->InitWithType(look->id, EBoardTileType::Finish, look->coloredTile, AngleRotation);
  Home->Init(look, AngleRotation);
}

void LudoBoardPart::InitPartTiles(std::shared_ptr<const ludo::PlayerColorAssets> partColorAssets) {
  PartPlayerColorAssets = std::move(partColorAssets);
  // Reads the member, because the parameter is empty after the move.
  InitTiles(PartPlayerColorAssets, PartPlayerColorAssets->mainColor);
}

void LudoBoardPart::InitPartTiles(std::shared_ptr<const ludo::SimpleColorPalette> colorPalette) {
  SimpleColorPalette = std::move(colorPalette);
  InitTiles(SimpleColorPalette, SimpleColorPalette->mainBackgroundColor);
}

void LudoBoardPart::EnableTokens() {
  for (auto& token : Yard->StartTokens)
    if (token) token->Object().SetActive(true);
}

void LudoBoardPart::Deactivate() {
  for (auto& token : Yard->StartTokens)
    if (token) token->Object().SetActive(false);
}

void LudoBoardPart::RemoveTokens() {
  for (auto& token : Yard->StartTokens)
    if (token) {
      token->Hide();  // otherwise a moving token could still arrive in this frame and stay in a place's list
      token->Object().Destroy();
    }
  // With the list empty, a later EnableTokens or Deactivate finds nothing to do.
  Yard->StartTokens.clear();
}

Color LudoBoardPart::MainColor() const {
  // The asset colours take precedence over the simple palette, here and in Look.
  if (PartPlayerColorAssets) return PartPlayerColorAssets->mainColor;
  return SimpleColorPalette ? SimpleColorPalette->mainBackgroundColor : colors::White;
}

std::shared_ptr<const SeatColors> LudoBoardPart::Look() const {
  if (PartPlayerColorAssets) return PartPlayerColorAssets;
  return SimpleColorPalette;
}

}  // namespace ludo
