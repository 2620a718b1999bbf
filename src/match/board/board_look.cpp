/*
 * Assembles the object trees of the board and its pieces. `BuildLudoBoard` makes the settings, two
 * frames and the empty quarters; the other builders each make one piece under a given parent. They
 * share `AddBoardPicture`, which puts a picture on the background layer, and store references to
 * the parts in the piece's component. Colours, and some pictures, are left for later steps to fill
 * in. The built-in content and the random generator are created on first use and then kept.
 */
#include "match/board/board_look.h"

#include <optional>
#include <random>

#include "data/content/built_in_content.h"
#include "data/content/embedded_records.h"
#include "data/enums/match.h"
#include "match/board/ludo_board.h"
#include "match/board/yard_glow.h"
#include "platform/animation/tween.h"
#include "platform/base/app_static.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/time.h"
#include "platform/object/build.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// Scales the pictures of tokens, which are 1.6 units wide, so that a token is about as wide as its tile.
constexpr float tokenPictureScale = 0.5F;
// Enlarges the slots, so that four tokens fill the yard.
constexpr float slotScale = 1.9F;
// Tiles are only half as wide as the tip of a finger, so they take taps beyond their edges.
constexpr Vec2 tileTapArea{1.72F, 1.8F}, figureMiddle{0, 0.24F};
// How far the board's frame with its shadow reaches beyond the tiles. The camera leaves a margin for it around the board.
constexpr float frameWidth = 0.47F;

AppStatic<std::shared_ptr<const BuiltInContent>> builtInLooks;
AppStatic<std::optional<std::minstd_rand>> lookChance;

// The built-in content is read on the first call and reused, but each call returns a new record.
// It can be changed only in here, since callers get it as const. A count outside 2 to 10 throws.
BoardSettingsPtr MakeBoardSettings(int legTilesCount) {
  if (!*builtInLooks) *builtInLooks = ReadBuiltInContent();
  auto settings = std::make_shared<LudoBoardSettings>();
  settings->SetLegTilesCount(legTilesCount);
  settings->playersColorAssets = MakePlayerColorAssets(**builtInLooks);
  settings->simpleBoardColorAssets = MakeSimpleColors(**builtInLooks);
  return settings;
}

SpriteRenderer& BuildBoardFrame(SceneObject& object, const LudoBoardSettings& settings) {
  SpriteRenderer& frame = AddBoardPicture(object, "board/frame", BoardOrder::Frame, PictureForm::Sliced);
  // Two arms, the centre and a margin on both sides. With 6 tiles per arm that is 12 plus the
  // centre's tiles plus 0.94.
  const float tiles = static_cast<float>(2 * settings.LegTilesCount() + LudoBoard::BoardCenterTilesCount) + 2 * frameWidth;
  frame.drawnSize = Vec2{tiles, tiles} * settings.tileSizeInUnits;
  // Both frames start hidden, so the one that fits the chosen board length must be activated.
  object.SetActive(false);
  return frame;
}

}  // namespace

SpriteRenderer& AddBoardPicture(SceneObject& object, std::string_view id, int order, PictureForm form) {
  return object.Add<SpriteRenderer>([&](SpriteRenderer& renderer) {
    // Without an id the renderer has no sprite yet, as with the home's triangle and the yard's
    // decoration.
    if (!id.empty()) renderer.sprite = PackagedSprite(id);
    renderer.layer = SortingLayer::Background;
    renderer.order = order;
    renderer.look.form = form;
  });
}

float ChanceOfLook(float from, float to) {
  // Seeded once from the clock; a new seed on each call could repeat values for calls close
  // together. The draw lies between 0 and 1 and is stretched to the range: 0.25 between 2 and 4
  // gives 2.5.
  if (!*lookChance) lookChance->emplace(static_cast<uint32_t>(Time::UtcMicros()));
  return Lerp(from, to, std::uniform_real_distribution<float>(0, 1)(**lookChance));
}

LudoBoard& BuildLudoBoard(SceneObject& parent, BoardKind kind) {
  return Build([&]() -> LudoBoard& {
    SceneObject& object = parent.AddChild(kind == BoardKind::Simple ? "SimpleBoard" : "Board");
    return object.Add<LudoBoard>([&](LudoBoard& board) {
      board.isSimpleBoard = kind == BoardKind::Simple;
      // The full board takes its length from a default record, which has 6 tiles per arm. The
      // short board below gets a record of its own, and each frame is sized from the record it
      // belongs to.
      const BoardSettingsPtr settings = board.boardSettings = MakeBoardSettings(LudoBoardSettings().LegTilesCount());
      board.tutorialShortBoardSettings = MakeBoardSettings(Util::ShortBoardLegTileCount);
      board.largeBackground = BuildBoardFrame(object.AddChild("LargeBackground"), *settings);
      board.smallBackground = BuildBoardFrame(object.AddChild("SmallBackground"), *board.tutorialShortBoardSettings);
      // The index becomes the quarter's position, so the values 0 to 3 of `BoardPartPositionType`
      // must stay the four quarters. The object names count from 1.
      for (int i = 0; i < settings->playersMaxCount; i++)
        board.boardParts.push_back(object.AddChild("GamePart" + std::to_string(i + 1)).Add<LudoBoardPart>([i](LudoBoardPart& part) {
          part.yardPosition = static_cast<BoardPartPositionType>(i);
        }));
    });
  });
}

BoardTile& BuildPathTile(SceneObject& parent) {
  SceneObject& object = parent.AddChild("Tile");
  SpriteRenderer& picture = AddBoardPicture(object, "board/tile", BoardOrder::Tile);
  return object.Add<BoardTile>([&](BoardTile& tile) {
    tile.tileSprite = picture;
    tile.plainTile = picture.sprite;
    tile.safeMark = PackagedSprite("board/tile_safe");
    // The area reaches 0.86 to each side and, around the raised middle, from 0.66 below to 1.14
    // above the tile's centre. With tiles 1 apart, neighbouring areas overlap, so one tap can fall
    // into several.
    tile.tapArea = tileTapArea;
    tile.tapMiddle = figureMiddle;
  });
}

HomeTile& BuildHome(SceneObject& parent) {
  SceneObject& object = parent.AddChild("HomeTile");
  return object.Add<HomeTile>([&](HomeTile& home) {
    home.TileType = ETokenHolderType::Home;
    home.tileSprite = AddBoardPicture(object.AddChild("Triangle"), "", BoardOrder::Home);
  });
}

Yard& BuildYard(SceneObject& parent, BoardPartPositionType yardPosition) {
  SceneObject& object = parent.AddChild("Yard");
  return object.Add<Yard>([&](Yard& yard) {
    yard.yardPosition = yardPosition;
    yard.colorBackground = AddBoardPicture(object, "board/yard_tint", BoardOrder::Yard, PictureForm::Sliced);
    yard.decorationImage = AddBoardPicture(object.AddChild("Decoration"), "", BoardOrder::YardDecoration);
    yard.tokenBackground = AddBoardPicture(object.AddChild("Inner"), "board/yard_inner", BoardOrder::YardInner, PictureForm::Sliced);
    yard.slotsParent = object.AddChild("TokenPositions");
    // Scaling the holder enlarges all slots placed under it, along with the distances between
    // them, and leaves the yard's own pictures alone.
    yard.slotsParent->SetLocalScale(slotScale);
  });
}

TokenSlot& BuildTokenSlot(SceneObject& parent) {
  SceneObject& object = parent.AddChild("TokenSlot");
  return object.Add<TokenSlot>([&](TokenSlot& slot) {
    slot.TileType = ETokenHolderType::Yard;
    slot.colorBackground = AddBoardPicture(object, "board/token_slot_tint", BoardOrder::Slot);
    slot.colorBackground->drawnSize = slot.ComponentSizeCoef();
    slot.tapArea = Vec2{1, 1};
  });
}

// The figure and the shadow are siblings, so the figure can move while the shadow stays on the
// ground. Under the figure, the gesture level carries the accent animation and the image level the
// picture's scale, so that neither overwrites the other.
Token& BuildToken(SceneObject& parent) {
  return Build([&]() -> Token& {
    SceneObject& object = parent.AddChild("Token");
    SceneObject& shadow = object.AddChild("Shadow");
    SceneObject& figure = object.AddChild("Figure");
    SceneObject& gesture = figure.AddChild("Gesture");
    SceneObject& image = gesture.AddChild("Image");
    image.SetLocalScale(tokenPictureScale);
    // Tokens leave the background layer that `AddBoardPicture` sets, so they are drawn above the
    // board's pieces whatever the order of those.
    auto layer = [](SceneObject& on, std::string_view picture) -> SpriteRenderer& {
      SpriteRenderer& renderer = AddBoardPicture(on, picture, 0);
      renderer.layer = SortingLayer::Default;
      return renderer;
    };
    object.Add<TokenFigure>([&](TokenFigure& one) {
      one.figure = figure;
      one.shadow = shadow;
    });
    // The helper components are added before `Token`, so they already exist on the object when it
    // is added.
    object.Add<TokenEffects>();
    Animator& animator = gesture.Add<Animator>([](Animator& one) { one.SetEnabled(false); });
    object.Add<TokenAccentLauncher>([&](TokenAccentLauncher& launcher) { launcher.tokenAccentAnimator = animator; });
    return object.Add<Token>([&](Token& token) {
      SceneObject& ground = shadow.AddChild("Picture");
      ground.SetLocalPosition({0, -0.12F});
      token.tokenBackground = layer(ground, "tokens/shadow");
      token.tokenBackground->drawnSize = Vec2{0.84F, 0.38F};
      // Both fields refer to the same renderer, so a change through one shows in the other.
      token.coloredPart = token.tokenImage = layer(image, "tokens/red");
      // As a child of the image, the light shares its place and scale and covers the figure
      // exactly. It is blended additively and starts with alpha 0, so it adds nothing until the
      // alpha is raised.
      token.tokenImageAdditive = layer(image.AddChild("Light"), "tokens/red");
      token.tokenImageAdditive->look.blend = Blend::Additive;
      token.tokenImageAdditive->look.color.a = 0;
    });
  });
}

// The lock stays until someone destroys the returned object.
SceneObject& BuildEntryLock(SceneObject& tile) {
  SceneObject& lock = tile.AddChild("Lock");
  AddBoardPicture(lock, "board/tile_lock", BoardOrder::Lock);
  return lock;
}

void ShowOpeningLock(SceneObject& tile) {
  SceneObject& lock = BuildEntryLock(tile);
  // Appended steps follow each other, and the joined scaling runs together with the move. The lock
  // shakes for 0.27 seconds, springs up for 0.4 and fades for 0.25, which ends at 0.92 seconds.
  Tween(lock)
      .Append(tween::Turn(lock, 14, 0.07))
      .Append(tween::Turn(lock, -14, 0.12))
      .Append(tween::Turn(lock, 0, 0.08))
      .Append(tween::Move(lock, {0, 0.75F}, 0.4, Ease::OutBack))
      .Join(tween::Scale(lock, 1.35F, 0.4, Ease::OutBack))
      .Append(tween::Fade(lock, 0, 0.25));
  // Must stay longer than the 0.92 seconds of the tween, or the fade is cut off.
  lock.DestroyAfter(1);
}

TokenMoveArrow& BuildMoveArrow(SceneObject& parent, ArrowKind kind) {
  const bool isBent = kind == ArrowKind::Bent;
  SceneObject& object = parent.AddChild(isBent ? "RotatedArrow" : "StraightArrow");
  SceneObject& picture = object.AddChild("Picture");
  AddBoardPicture(picture, isBent ? "board/shortcut_bent" : "board/shortcut_straight", BoardOrder::Arrow);
  // The picture is shifted away from the object's origin, so that turning the object swings the
  // arrow around its beginning. Only the straight picture needs a quarter turn to point up.
  picture.SetLocalPosition(isBent ? Vec2{0.3F, 0.5F} : Vec2{0, 0.7F});
  picture.SetLocalRotation(isBent ? 0 : 90);
  picture.SetLocalScale(0.7F);
  return object.Add<TokenMoveArrow>();
}

SceneObject& BuildYardGlow(Yard& yard) {
  SceneObject& glow = yard.Object().AddChild("Glow");
  // The size is read once, so the yard must have its final measures before the glow is built.
  glow.Add<YardGlow>([&](YardGlow& view) { view.size = yard.GetYardSize(); });
  return glow;
}

}  // namespace ludo
