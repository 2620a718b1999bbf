/*
 * Checks how places are numbered, found, layered and protected, how tokens share a place, and how
 * taps reach the places on offer. The tests build a BoardStage, whose tokens start in the yard,
 * move tokens with Put and read the result from the board's objects. Instant placing lets
 * positions be read at once; frames or seconds pass first where a tap, an animation or a removal
 * has to take effect. With legs of 6, a quarter has 13 track tiles, 5 finish tiles, one home and 4
 * yard slots, from which the ids in the tests follow.
 */
#include <gtest/gtest.h>

#include "board_stage.h"
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/match_start.h"
#include "match/board/board_surroundings.h"
#include "platform/base/errors.h"
#include "platform/device/input.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/camera.h"

namespace ludo {
namespace {

// Gives the address as the base type, so that tiles, homes and yard slots can be compared in one
// table.
const TokenHolder* Of(const Ref<BoardTile>& tile) { return tile.Get(); }

TEST(LudoBoardTest, NumbersEveryPlaceAndFindsItAgainFromAnyQuarter) {
  for (int parts : {2, 4})
    for (int leg : {2, 4, 6, 10}) {
      SCOPED_TRACE(std::to_string(parts) + " quarters, legs of " + std::to_string(leg));
      BoardStage stage({.legTiles = leg, .parts = parts});
      const LudoBoard& board = *stage.board;
      const auto& all = board.boardParts;
      const int normal = 2 * leg + 1, finish = leg - 1;
      EXPECT_EQ(board.BoardTilesCount(), 2 * leg + 3);

      struct Case {
        ETokenHolderType type;
        int id, base;
        const TokenHolder* expected;
      };
      const size_t last = static_cast<size_t>(parts) - 1;
      // An id is counted from the quarter base and wraps round the board. With 4 quarters and legs
      // of 6, tile 51 from quarter 1 is (51 + 13) % 52 = 12, the entry tile of quarter 1. Yard
      // slot 5 from quarter 3 is (5 + 12) % 16 = 1, so slot 1 of quarter 0. An id outside the
      // range gives null before any wrapping: home 4 from quarter 1 isn't home 1.
      const Case cases[] = {
          {ETokenHolderType::Normal, 0, 0, Of(all[0]->connectionTile)},
          {ETokenHolderType::Normal, 1, 0, Of(all[0]->startTiles.front())},
          {ETokenHolderType::Normal, leg, 0, Of(all[0]->middleTiles.front())},
          {ETokenHolderType::Normal, 2 * leg, 0, Of(all[1]->entryTile)},
          {ETokenHolderType::Normal, 2 * leg + 1, 0, Of(all[1]->connectionTile)},
          {ETokenHolderType::Normal, 0, parts - 1, Of(all[last]->connectionTile)},
          {ETokenHolderType::Normal, normal * parts - 1, 0, Of(all[0]->entryTile)},
          {ETokenHolderType::Normal, normal * parts - 1, 1, Of(all[1]->entryTile)},
          {ETokenHolderType::Finish, 0, 0, Of(all[0]->finishTiles.front())},
          {ETokenHolderType::Finish, finish, 0, Of(all[1]->finishTiles.front())},
          {ETokenHolderType::Finish, finish * parts - 1, 1, Of(all[0]->finishTiles.back())},
          {ETokenHolderType::Home, 1, parts - 1, all[0]->Home.Get()},
          {ETokenHolderType::Yard, 5, 0, all[1]->Yard->TokenSlots()[1].Get()},
          {ETokenHolderType::Yard, 5, parts - 1, all[0]->Yard->TokenSlots()[1].Get()},
          {ETokenHolderType::Normal, -1, 0, nullptr},
          {ETokenHolderType::Normal, normal * parts, 0, nullptr},
          {ETokenHolderType::Home, parts, 1, nullptr},
          {ETokenHolderType::Yard, 4 * parts, 0, nullptr},
          {static_cast<ETokenHolderType>(9), 0, 0, nullptr},
      };
      for (const Case& one : cases)
        EXPECT_EQ(board.GetTokenHolderById(one.id, one.type, one.base), one.expected)
            << EnumName(one.type) << " " << one.id << " from quarter " << one.base;

      for (ETokenHolderType type : {ETokenHolderType::Normal, ETokenHolderType::Finish, ETokenHolderType::Home, ETokenHolderType::Yard})
        for (int id = 0; TokenHolder* holder = board.GetTokenHolderById(id, type, 0); id++) {
          EXPECT_EQ(holder->Id, id);
          EXPECT_EQ(holder->TileType, type);
        }
    }
}

TEST(LudoBoardTest, TheTrackRunsOnceAroundClockwiseAndEachFinishLineLeadsHome) {
  for (int leg : {2, 4, 6, 10}) {
    BoardStage stage({.legTiles = leg});
    const int count = 4 * (2 * leg + 1);
    float turned = 0;
    for (int id = 0; id < count; id++) {
      const Vec2 here = stage.Holder(ETokenHolderType::Normal, id).Object().Position(),
                 next = stage.Holder(ETokenHolderType::Normal, (id + 1) % count).Object().Position();
      // A step round a corner may be diagonal, about 1.41 long, but skipping a tile on a straight
      // stretch would make it 2.
      EXPECT_LT(Distance(here, next), 1.5F) << "behind tile " << id;
      // Adds up to twice the signed area that the track encloses. With y pointing up, it's
      // negative for a clockwise way.
      turned += here.x * next.y - here.y * next.x;
    }
    EXPECT_LT(turned, 0) << "clockwise";
    for (auto& part : stage.board->boardParts) {
      EXPECT_NEAR(Distance(part->entryTile->Object().Position(), part->finishTiles.front()->Object().Position()), 1, 0.001);
      EXPECT_LT(Distance(part->finishTiles.back()->Object().Position(), part->Home->Object().Position()), 1.5F);
    }
  }
}

TEST(LudoBoardTest, LowerRowsCoverHigherOnes) {
  BoardStage stage;
  // Tile 0 lies in the bottom row and tile 26, two quarters on, in the top row. The offsets of the
  // 15 rows are MaxTokensInSingleTile apart, which leaves room for the tokens of a full tile
  // before the next row begins.
  const int lowest = stage.Holder(ETokenHolderType::Normal, 0).SortingOffset(),
            highest = stage.Holder(ETokenHolderType::Normal, 26).SortingOffset();
  EXPECT_EQ(highest, LudoBoard::MaxTokensInSingleTile);
  EXPECT_EQ(lowest, 15 * LudoBoard::MaxTokensInSingleTile);
  EXPECT_EQ(stage.Holder(ETokenHolderType::Normal, 3).SortingOffset(), stage.Holder(ETokenHolderType::Finish, 2).SortingOffset())
      << "the same row";
}

TEST(LudoBoardTest, SafeTilesProtectAlsoAfterTheColoursChange) {
  BoardStage stage;
  stage.Put(2, 0, ETokenHolderType::Normal, 9);
  stage.Put(2, 1, ETokenHolderType::Normal, 10);
  auto& safe = dynamic_cast<BoardTile&>(stage.Holder(ETokenHolderType::Normal, 9));
  auto& start = dynamic_cast<BoardTile&>(stage.Holder(ETokenHolderType::Normal, 1));
  DataList<PlayerColorAssets> turned;
  // Every quarter takes the colours of the next one, and the last those of the first. The cast is
  // needed because the parts hold them as const.
  for (size_t i = 0; i < 4; i++)
    turned.push_back(std::const_pointer_cast<PlayerColorAssets>(stage.board->boardParts[(i + 1) % 4]->PartPlayerColorAssets));
  stage.board->BoardColorsUpdate(turned, {});

  EXPECT_EQ(safe.BoardTileType, EBoardTileType::Safe);
  EXPECT_EQ(start.BoardTileType, EBoardTileType::Start);
  EXPECT_FALSE(safe.CanCapture(0));
  EXPECT_TRUE(stage.Holder(ETokenHolderType::Normal, 10).CanCapture(0));
  EXPECT_FALSE(stage.Holder(ETokenHolderType::Normal, 10).CanCapture(2)) << "its own token";
  EXPECT_EQ(stage.TokenOf(0, 0).PlayerColorId, turned[0]->id);
  // The two tokens belong to different seats and still block a third one.
  stage.Put(3, 0, ETokenHolderType::Normal, 10);
  EXPECT_FALSE(stage.Holder(ETokenHolderType::Normal, 10).CanCapture(0)) << "two tokens hold together";
}

TEST(LudoBoardTest, RefusesWhatNoBoardCanBe) {
  LudoBoardSettings settings;
  // Together with the tests above, which build legs of 2 and 10, this fixes both ends of the
  // allowed range.
  EXPECT_THROW(settings.SetLegTilesCount(1), ArgumentError);
  EXPECT_THROW(settings.SetLegTilesCount(11), ArgumentError);
  BoardStage stage;
  LudoBoard& other = BuildLudoBoard(SceneObject::New("Other"), BoardKind::Regular);
  // What is refused here is the empty list of player colours; the same call with colours works in
  // the background test below.
  EXPECT_THROW(other.Init(false, 4, nullptr, other.boardSettings, {}, {}, false), ArgumentError);
  EXPECT_NE(other.GetTokenHolderById(0, ETokenHolderType::Normal, 0), nullptr) << "it stands all the same";
}

TEST(LudoBoardTest, ATutorialHasItsOwnSettings) {
  BoardStage stage;
  EXPECT_EQ(stage.board->BoardSettings()->LegTilesCount(), 6);
  GameData::GameStartData() = std::make_shared<GameStartData>();
  // The settings are chosen at each call from the current game type, so the same board answers 6
  // before and 4 after this.
  GameData::GameStartData()->gameType = EGameType::Tutorial;
  EXPECT_EQ(stage.board->BoardSettings()->LegTilesCount(), 4);
}

TEST(LudoBoardTest, TheTutorialHasLargerTapAreasAndItsOwnTokenSizes) {
  BoardStage stage({.legTiles = 4, .kind = BoardKind::Simple, .isTutorial = true});
  EXPECT_FLOAT_EQ(stage.Holder(ETokenHolderType::Normal, 3).tapArea->x, 1.2F * 1.72F);
  stage.Wait(1);
  EXPECT_FLOAT_EQ(stage.TokenOf(0, 0).Object().LocalScale().x, 1.55F);
  EXPECT_FLOAT_EQ(stage.TokenOf(0, 0).Effects().movingScaleSize, 1.3F);
}

TEST(LudoBoardTest, LiesOnTheBackgroundOfItsCityOrElseOnItsOwn) {
  BoardStage stage({.legTiles = 4, .city = "cairo"});
  const SpriteRenderer& background = *stage.board->smallBackground;
  EXPECT_TRUE(background.Object().IsActive());
  EXPECT_FALSE(stage.board->largeBackground->Object().IsActive());
  EXPECT_EQ(background.sprite->name, "boards/cairo");
  EXPECT_FLOAT_EQ(background.sprite->size.x - background.sprite->border.left - background.sprite->border.right, 4);
  EXPECT_NEAR(background.LocalBounds().Size().x, stage.board->BoardSize(), 1);

  LudoBoard& bare = BuildLudoBoard(SceneObject::New("Other"), BoardKind::Regular);
  bare.Init(false, 4, nullptr, bare.boardSettings, bare.boardSettings->playersColorAssets, {}, false);
  EXPECT_TRUE(bare.largeBackground->Object().IsActive());
  EXPECT_FALSE(bare.smallBackground->Object().IsActive());
}

TEST(YardTest, ASmallDecorationLiesInTheCornerTowardsTheMiddle) {
  BoardStage stage;
  for (const auto& part : stage.board->boardParts) {
    part->Yard->SetYardDecoration(PackagedSprite("board/tile"));
    const SpriteRenderer& decoration = *part->Yard->decorationImage;
    // The middle of the picture is taken from its bounds, since the object's position need not be
    // there. Half the yard's position is the point halfway between the yard and the world origin.
    const Vec2 middle = decoration.Object().ToWorld(decoration.LocalBounds().Center()), yard = part->Yard->Object().Position();
    EXPECT_LT(Distance(middle, yard / 2), 0.1);
  }
}

// --- several tokens on one place ---

struct LayoutCase {
  const char* name;
  ETokenHolderType type;
  int id;
  std::vector<std::pair<int, int>> tokens;  // quarter and number, in the order of arrival
  std::vector<Vec2> offsets;                // distance from the middle of the place, in token sizes
  float scale;
};

TEST(TokenHolderTest, ArrangesItsTokens) {
  // Seats are ordered by quarter, not by arrival: in "three seats" quarter 3 comes first but
  // stands last. Tokens of one seat stay together, as in "a pair and a guest", where the guest
  // came between them. On the track, the scale follows the number of seats, 1, 0.92 and 0.84 for
  // two, three and four, so four tokens of one seat are as large as two. A home uses 0.92 even for
  // a single token.
  const LayoutCase cases[] = {
      {"one", ETokenHolderType::Normal, 5, {{0, 0}}, {{0, 0}}, 1.2F},
      {"two of one seat", ETokenHolderType::Normal, 5, {{0, 0}, {0, 1}}, {{-0.15F, 0}, {0.15F, 0}}, 1.06F},
      {"two seats", ETokenHolderType::Normal, 5, {{0, 0}, {2, 0}}, {{-0.3F, 0.2F}, {0.3F, -0.2F}}, 1},
      {"three seats", ETokenHolderType::Normal, 5, {{3, 0}, {0, 0}, {1, 0}}, {{0.3F, -0.25F}, {-0.3F, 0.25F}, {0, 0}}, 0.92F},
      {"four seats",
       ETokenHolderType::Normal,
       5,
       {{0, 0}, {1, 0}, {2, 0}, {3, 0}},
       {{-0.3F, 0.25F}, {-0.12F, 0.25F / 3}, {0.12F, -0.25F / 3}, {0.3F, -0.25F}},
       0.84F},
      {"a pair and a guest", ETokenHolderType::Normal, 5, {{0, 0}, {2, 0}, {0, 1}}, {{-0.15F, 0.2F}, {0, -0.2F}, {0.15F, 0.2F}}, 1},
      {"four of one seat",
       ETokenHolderType::Normal,
       5,
       {{0, 0}, {0, 1}, {0, 2}, {0, 3}},
       {{-0.25F, 0}, {-0.25F / 3, 0}, {0.25F / 3, 0}, {0.25F, 0}},
       1.06F},
      {"home below", ETokenHolderType::Home, 0, {{0, 0}, {0, 1}}, {{-0.15F, 0}, {0.15F, 0}}, 0.92F},
      {"home on the left", ETokenHolderType::Home, 1, {{1, 0}, {1, 1}}, {{0, -0.2F}, {0, 0.2F}}, 0.92F},
      {"alone at home", ETokenHolderType::Home, 2, {{2, 0}}, {{0, 0}}, 0.92F},
  };
  for (const LayoutCase& one : cases) {
    SCOPED_TRACE(one.name);
    BoardStage stage;
    TokenHolder& place = stage.Holder(one.type, one.id);
    for (auto [part, token] : one.tokens) stage.Put(part, token, one.type, one.id);
    Vec2 middle = place.Object().Position();
    // Tokens at home are centred 0.37 from the middle of the place towards their own quarter:
    // down, left, up and right for homes 0 to 3.
    if (one.type == ETokenHolderType::Home)
      middle += std::array<Vec2, 4>{Vec2{0, -0.37F}, {-0.37F, 0}, {0, 0.37F}, {0.37F, 0}}[static_cast<size_t>(one.id)];
    for (size_t i = 0; i < one.tokens.size(); i++) {
      Token& token = stage.TokenOf(one.tokens[i].first, one.tokens[i].second);
      const Vec2 offset = (token.Object().Position() - middle) / token.SizeWithBorders;
      EXPECT_NEAR(offset.x, one.offsets[i].x, 0.001) << "token " << i;
      EXPECT_NEAR(offset.y, one.offsets[i].y, 0.001) << "token " << i;
      EXPECT_FLOAT_EQ(token.Object().LocalScale().x, one.scale) << "token " << i;
      for (size_t j = 0; j < i; j++) {
        Token& other = stage.TokenOf(one.tokens[j].first, one.tokens[j].second);
        // Only a token that stands clearly higher counts as behind; the margin keeps rounding from
        // ordering tokens of the same height.
        const bool isBehind = other.Object().Position().y > token.Object().Position().y + 0.01F;
        EXPECT_TRUE(!isBehind || other.Dept() < token.Dept()) << "who is nearer covers";
      }
    }
  }
}

TEST(TokenHolderTest, ATokenIsThereOnceAndLeavesNoGap) {
  BoardStage stage;
  Token& one = stage.Put(0, 0, ETokenHolderType::Normal, 5);
  Token& two = stage.Put(0, 1, ETokenHolderType::Normal, 5);
  TokenHolder& place = stage.Holder(ETokenHolderType::Normal, 5);
  place.AddToken(one, TokenPace::Instant);
  EXPECT_EQ(place.Tokens.size(), 2U);
  one.SetCurrentPlayingToken();
  EXPECT_EQ(place.Tokens.back(), &one) << "on top";
  place.RemoveToken(one, TokenPace::Instant);
  place.RemoveToken(one, TokenPace::Instant);
  EXPECT_EQ(two.Object().Position(), place.Object().Position());
  // The place still lists a token of this quarter. The frame lets the removal take effect, and the
  // next arrival must find the place empty.
  stage.board->boardParts[0]->RemoveTokens();
  stage.Frames(1);
  place.AddToken(stage.TokenOf(1, 0), TokenPace::Instant);
  EXPECT_EQ(place.Tokens.size(), 1U) << "removed tokens stand nowhere";
}

TEST(TokenTest, ComesToTheFrontAndGoesBackToItsDepth) {
  BoardStage stage;
  Token& chosen = stage.Put(0, 0, ETokenHolderType::Normal, 5);
  Token& other = stage.Put(0, 1, ETokenHolderType::Normal, 8);
  const int before = chosen.Dept(), others = other.Dept();
  chosen.MoveToFront();
  const int front = chosen.Dept();
  EXPECT_GT(front, before);
  // Coming forward twice must neither raise it again nor replace the depth it returns to.
  chosen.MoveToFront();
  EXPECT_EQ(chosen.Dept(), front);
  // `EndActiveAnimation` is called for every token of the seat, even for those that couldn't be chosen.
  chosen.EndActiveAnimation();
  other.EndActiveAnimation();
  EXPECT_EQ(chosen.Dept(), before);
  EXPECT_EQ(other.Dept(), others);
}

TEST(TokenTest, WearsTheSkinInTheColourOfItsSeat) {
  BoardStage stage;
  auto skin = std::make_shared<SkinData>();
  for (const char* color : {"", "green", "red"}) {
    auto layer = std::make_shared<SkinLayerData>();
    layer->ColorId = color;
    // A copy for each layer, so that the layers can be told apart by address though they show the
    // same picture.
    layer->Image = std::make_shared<Sprite>(*Sprite::Missing());
    skin->layers.push_back(layer);
  }
  Token &red = stage.TokenOf(0, 0), &yellow = stage.TokenOf(2, 0);
  const SpritePtr plain = yellow.tokenImage->sprite;
  red.InitPlayer(*stage.seats[0], skin);
  yellow.InitPlayer(*stage.seats[2], skin);
  EXPECT_EQ(red.tokenImage->sprite, skin->layers[2]->Image);
  EXPECT_EQ(yellow.tokenImage->sprite, plain) << "the skin has no picture for yellow";
  // Only the colour is new here; the skin given by InitPlayer has to stay, with its layer chosen
  // again.
  red.Init("green", plain, 0);
  EXPECT_EQ(red.tokenImage->sprite, skin->layers[1]->Image) << "the seat was turned to another colour";
}

// --- taps ---

class BoardTapTest : public testing::Test {
 protected:
  void Tap(Vec2 world) {
    Input::FeedPress(Camera::WorldToScreen(world));
    stage.Frames(1);
    Input::FeedRelease(Camera::WorldToScreen(world));
    stage.Frames(2);
  }
  void Offer(TokenHolder& holder) {
    holder.EnableClick([this](TokenHolder& tapped) { taps.push_back(&tapped); });
  }
  // Hands over the taps and empties the list, so each check sees only those since the last one.
  std::vector<TokenHolder*> Taps() { return std::exchange(taps, {}); }
  using Holders = std::vector<TokenHolder*>;

  BoardStage stage;
  std::vector<TokenHolder*> taps;
};

TEST_F(BoardTapTest, FindTheNearestPlaceOnOffer) {
  TokenHolder &tile = stage.Holder(ETokenHolderType::Normal, 3), &next = stage.Holder(ETokenHolderType::Normal, 4),
              &slot = stage.Holder(ETokenHolderType::Yard, 0);
  const Vec2 at = tile.Object().Position();
  Tap(at);
  EXPECT_EQ(Taps(), Holders()) << "nothing is on offer";
  Offer(tile);
  Offer(next);
  Offer(slot);
  // This is 0.5 from tile 3 and about 0.67 from tile 4, which lies 1 above it. The next tap, 0.6
  // up, is only 0.4 from tile 4.
  Tap(at + Vec2{0.3F, 0.4F});
  EXPECT_EQ(Taps(), Holders{&tile});
  Tap(at + Vec2{0, 0.6F});
  EXPECT_EQ(Taps(), Holders{&next});
  Tap(slot.Object().Position());
  EXPECT_EQ(Taps(), Holders{&slot});
  Tap(at + Vec2{1.1F, 0});
  EXPECT_EQ(Taps(), Holders()) << "beside it";
  tile.DisableClick();
  // Tile 4 is still on offer, but 1 away is too far for a tap.
  Tap(at);
  EXPECT_EQ(Taps(), Holders());
}

// Tiles 3 and 4 are neighbours, one above the other. So the head of the token on one covers the feet of the token on the other.
TEST_F(BoardTapTest, OnAnyPartOfAFigureMeanItsToken) {
  TokenHolder &tile = stage.Holder(ETokenHolderType::Normal, 3), &above = stage.Holder(ETokenHolderType::Normal, 4);
  for (TokenHolder* place : {&tile, &above}) stage.Put(0, place == &tile ? 0 : 1, ETokenHolderType::Normal, place->Id).MoveToFront();
  const Vec2 at = tile.Object().Position();
  ASSERT_FLOAT_EQ(above.Object().Position().y, at.y + 1);
  Offer(tile);
  // Points all over the figure. The upper ones are closer to the middle of tile 4, for example 0.8
  // up is only 0.2 from it, so here the figure has to decide and not the distance.
  const Vec2 figure[] = {{0, 0}, {0, -0.3F}, {0.4F, 0}, {-0.4F, 0}, {0, 0.5F}, {0.2F, 0.6F}, {0, 0.8F}};
  for (bool isNeighbourOffered : {false, true}) {
    if (isNeighbourOffered) Offer(above);
    for (Vec2 part : figure) {
      Tap(at + part);
      EXPECT_EQ(Taps(), Holders{&tile}) << part.x << ", " << part.y << (isNeighbourOffered ? " beside another choice" : "");
    }
    // This is 0.3 above the middle of tile 4. While only tile 3 is on offer, the tap must not fall
    // through to it.
    Tap(at + Vec2{0, 1.3F});
    EXPECT_EQ(Taps(), isNeighbourOffered ? Holders{&above} : Holders()) << "the head of the neighbour";
  }
  Tap(at + Vec2{0.8F, 0.2F});
  EXPECT_EQ(Taps(), Holders{&tile}) << "3 mm beside its middle";
}

TEST_F(BoardTapTest, StayOutWhileTheInterfaceIsInTheWay) {
  TokenHolder& tile = stage.Holder(ETokenHolderType::Normal, 3);
  Offer(tile);
  bool allowed = false;
  // The flag is captured by reference, so the test can switch it between taps. A refused tap isn't
  // kept for later: the second check finds one tap, not two.
  BoardSurroundings::Current().allowsTouches = [&] { return allowed; };
  Tap(tile.Object().Position());
  EXPECT_EQ(Taps(), Holders());
  allowed = true;
  Tap(tile.Object().Position());
  EXPECT_EQ(Taps(), Holders{&tile});
}

// When the match doesn't count for the race, the race's tiles are still there, but without items.
TEST(BoardTileTest, AFunctionalTileIsTintedAlsoWithoutAnItem) {
  BoardStage stage;
  auto& tile = dynamic_cast<BoardTile&>(stage.Holder(ETokenHolderType::Normal, 5));
  const Color plain = tile.tileSprite->look.color, tint = Color::Hex(0xBFE9F2);
  tile.InitAction(BoardTileActionType::LeaderboardReward, nullptr, tint, nullptr);
  EXPECT_EQ(tile.tileSprite->look.color, tint);
  // The tile has to remember its colour from before InitAction to get it back here.
  tile.RemoveAction();
  EXPECT_EQ(tile.tileSprite->look.color, plain);
}

}  // namespace
}  // namespace ludo
