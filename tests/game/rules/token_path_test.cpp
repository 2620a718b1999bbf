/*
 * Checks how tokens travel from the yard along the track into the finish line and home. Tables of
 * throws go through Check, which compares the resulting tile, the way there and the permission to
 * move. The same tables work for the plain rule and for the one that keeps the home closed until a
 * capture. Other tests hold the rule's numbers against the tiles of a real board, or ask for
 * places that don't exist. The track is numbered from 1 and has 4 * (2 * legTiles + 1) tiles, so
 * 52 with legs of 6 and 36 with legs of 4.
 */
#include <gtest/gtest.h>

#include "data/enums/match.h"
#include "engine/rules/token_path_capture_to_home_rule.h"
#include "game/logic/logic_stage.h"

namespace ludo {
namespace {

using Place = std::pair<ETokenHolderType, int>;

// Yard slots are numbered through all seats, 4 for each, so slot 15 is the last one of seat 3.
constexpr int parts = 4, yardSlots = 4;

template <class Rule = TokenPathDeterminationRule>
Rule MakeRule(int legTiles, bool noSafeSpots = false) {
  SafeSpotsRule safeSpots;
  safeSpots.Init(noSafeSpots);
  Rule rule;
  rule.Init({}, parts, yardSlots, legTiles, safeSpots);
  return rule;
}

// A missing tile becomes "none", so a table can expect it like any other end.
std::string Name(const TileData* tile) { return tile ? EnumName(tile->TileType) + " " + std::to_string(tile->PositionId) : "none"; }
std::string Name(Place place) { return EnumName(place.first) + " " + std::to_string(place.second); }

// One throw of a token: where it ends, how many tiles it passes and whether a player may choose it.
struct Throw {
  const char* name;
  // The slot is the seat, counted from 0. Its start tile is slot * (2 * legTiles + 1) + 1, which
  // is 28 for slot 3 with legs of 4.
  int legTiles, slot;
  Place from;
  int dice;
  std::string end;
  size_t passes;
  // Covers tokens that are already under way. The rows that start in the yard have false even
  // where a 6 leads out.
  bool isPlayable;
};

void Check(const TokenPathDeterminationRule& rule, const Throw& one) {
  SCOPED_TRACE(std::string(one.name) + ", " + Name(one.from) + " by " + std::to_string(one.dice));
  const auto [type, id] = one.from;
  EXPECT_EQ(Name(rule.GetResultTile(one.slot, id, type, one.dice).get()), one.end);
  const TileSpan way = rule.GetMovePath(one.slot, id, type, one.dice);
  // Stops here if the length is wrong, before the last tile is looked at.
  ASSERT_EQ(way.size(), one.passes);
  // An empty way has no last tile, so there is nothing to compare in that case.
  EXPECT_EQ(way.empty() ? one.end : Name(way.back().get()), one.end);
  EXPECT_EQ(rule.CheckCanMoveBy(one.slot, TokenData(0, one.slot, id, type), one.dice), one.isPlayable);
}

TEST(TokenPathTest, Throws) {
  // A seat leaves the track two tiles before its start tile, so seat 0 turns off after 51. From 50
  // a throw of 3 passes 51, Finish 0 and Finish 1. Finish tiles are numbered through all seats,
  // legTiles - 1 for each, so seat 1 begins with Finish 5. A throw beyond home ends its way at
  // home but can't be played.
  const Throw throws[] = {
      {"out of the yard", 6, 0, {ETokenHolderType::Yard, 0}, 6, "Normal 1", 1, false},
      {"out of the last yard", 4, 3, {ETokenHolderType::Yard, 15}, 6, "Normal 28", 1, false},
      {"stays in the yard", 6, 0, {ETokenHolderType::Yard, 0}, 5, "none", 0, false},
      {"along the track", 6, 0, {ETokenHolderType::Normal, 1}, 4, "Normal 5", 4, true},
      {"over the end of the numbers", 6, 2, {ETokenHolderType::Normal, 50}, 5, "Normal 3", 5, true},
      {"over the end of the numbers, short board", 4, 1, {ETokenHolderType::Normal, 35}, 3, "Normal 2", 3, true},
      {"past another seat's finish line", 6, 0, {ETokenHolderType::Normal, 12}, 3, "Normal 15", 3, true},
      {"into the finish line", 6, 0, {ETokenHolderType::Normal, 50}, 3, "Finish 1", 3, true},
      {"into the finish line of a later seat", 6, 1, {ETokenHolderType::Normal, 12}, 1, "Finish 5", 1, true},
      {"into the finish line, short board", 4, 2, {ETokenHolderType::Normal, 17}, 2, "Finish 7", 2, true},
      {"exactly home", 6, 0, {ETokenHolderType::Finish, 2}, 3, "Home 0", 3, true},
      {"home from the track", 6, 0, {ETokenHolderType::Normal, 51}, 6, "Home 0", 6, true},
      {"home from the track, short board", 4, 3, {ETokenHolderType::Normal, 26}, 4, "Home 3", 4, true},
      {"beyond home", 6, 0, {ETokenHolderType::Finish, 2}, 4, "Home 0", 3, false},
      {"from home", 6, 0, {ETokenHolderType::Home, 0}, 1, "Home 0", 0, false},
      {"in another seat's finish line", 6, 0, {ETokenHolderType::Finish, 5}, 1, "none", 0, true},
  };
  for (const Throw& one : throws) Check(MakeRule(one.legTiles), one);
}

TEST(TokenPathTest, ThrowsWithAClosedHomeGoRoundAndRound) {
  // Without a finish line the numbers simply start again: 51 by 3 passes 52, 1 and 2. In the last
  // row 5 + 37 = 42 is 6 on a track of 36, and the way leaves out the full round, so it has one
  // tile.
  const Throw throws[] = {
      {"out of the yard", 6, 0, {ETokenHolderType::Yard, 0}, 6, "Normal 1", 1, false},
      {"past the own finish line", 6, 0, {ETokenHolderType::Normal, 51}, 3, "Normal 2", 3, true},
      {"past the own finish line, later seat", 6, 3, {ETokenHolderType::Normal, 36}, 6, "Normal 42", 6, true},
      {"past the own finish line, short board", 4, 2, {ETokenHolderType::Normal, 17}, 4, "Normal 21", 4, true},
      {"along the track", 6, 2, {ETokenHolderType::Normal, 50}, 5, "Normal 3", 5, true},
      {"more than once around", 4, 0, {ETokenHolderType::Normal, 5}, 37, "Normal 6", 1, true},
  };
  for (const Throw& one : throws) Check(MakeRule<TokenPathCaptureToHomeRule>(one.legTiles), one);

  const auto rule = MakeRule<TokenPathCaptureToHomeRule>(6);
  // Only the track itself, since the finish line and the home are not part of a closed path.
  EXPECT_EQ(rule.GetPlayerPath(2).size(), 52);
  // Counted up to the last tile before the seat's own finish line: 27 + 50 = 77, which is tile 25
  // after one round.
  EXPECT_EQ(rule.GetDistanceFromHome(2, 27, ETokenHolderType::Normal), 50);
  // A finish tile has no place on the closed path, which is answered with -1.
  EXPECT_EQ(rule.GetDistanceFromHome(2, 10, ETokenHolderType::Finish), -1);
}

TEST(TokenPathTest, ACaptureOpensTheHome) {
  LogicStage match;
  // Set before Start, so that the match is built with the closed homes.
  match.setup->hasBlockers = true;
  match.Start();
  const auto& rule = *match.logic->TokenPathDeterminationRule;
  // The lock hangs on the first finish tile of the seat. A missing lock counts as open, just like
  // an inactive one.
  auto isLocked = [&](int seat) {
    const SceneObject* lock = match.board->boardParts[static_cast<size_t>(seat)]->finishTiles.front()->Object().Find("Lock");
    return lock && lock->IsActiveSelf();
  };
  EXPECT_TRUE(isLocked(1) && isLocked(2));
  EXPECT_EQ(Name(rule.GetResultTile(1, 12, ETokenHolderType::Normal, 3).get()), "Normal 15");

  // The test does by hand what belongs to an opened home: the rule, the seat's flag and the view.
  // The lock and the sound are checked only after the view has been updated.
  match.Seat(1).OpenHome();
  match.Seat(1).IsHomeOpen = true;
  match.logic->UpdateBoardViewForPlayer(match.Seat(1));
  EXPECT_TRUE(!isLocked(1) && isLocked(2));
  EXPECT_EQ(match.sounds.back().first, "block_changing_to_regular_home_tile");
  // The same throw that ended on Normal 15 now passes Finish 5 and 6. Seat 2 has captured nothing
  // and still walks past its own finish line.
  EXPECT_EQ(Name(rule.GetResultTile(1, 12, ETokenHolderType::Normal, 3).get()), "Finish 7");
  EXPECT_EQ(Name(rule.GetResultTile(2, 25, ETokenHolderType::Normal, 3).get()), "Normal 28");
  // From 12 it is 5 finish tiles and the home, 6 steps in all, so 7 is too much. Seat 2 has no
  // such end yet.
  EXPECT_FALSE(rule.CheckMoveBy(1, TokenData(0, 1, 12, ETokenHolderType::Normal), 7));
  EXPECT_TRUE(rule.CheckMoveBy(2, TokenData(0, 2, 25, ETokenHolderType::Normal), 7));
}

// What the rules call the next tile must be the next one on the screen, on every board and for every seat, however the board is turned.
TEST(TokenPathTest, WaysLeadFromTileToTileOfTheBoard) {
  for (int legTiles : {4, 6})
    for (int hostIndex : {0, 1, 3}) {
      BoardStage stage({.legTiles = legTiles});
      const auto rule = MakeRule(legTiles);
      for (int slot = 0; slot < parts; slot++) {
        SCOPED_TRACE(std::to_string(legTiles) + " tiles, seat " + std::to_string(slot) + ", turned by " + std::to_string(hostIndex));
        const TileSpan way = rule.GetPlayerPath(slot);
        // The whole track, the finish tiles and the home: 52 + 5 + 1 = 58 with legs of 6.
        ASSERT_EQ(way.size(), static_cast<size_t>(parts * (2 * legTiles + 1) + legTiles));
        auto holderOf = [&](const std::shared_ptr<TileData>& tile) { return stage.board->GetTokenHolderByData(*tile, hostIndex); };
        // The step into the home is left out, as the home isn't measured like a tile of the track.
        for (size_t i = 1; i + 1 < way.size(); i++) {
          const float step = Distance(holderOf(way[i - 1])->Object().Position(), holderOf(way[i])->Object().Position());
          // Neighbours are about 1 apart, and 1.5 also lets a diagonal step of about 1.41 pass at
          // a corner. The first step has to be a straight one.
          EXPECT_LT(step, i == 1 ? 1.1 : 1.5) << Name(way[i].get());
          EXPECT_EQ(rule.GetDistanceFromHome(slot, way[i]->PositionId, way[i]->TileType), static_cast<int>(way.size() - 1 - i));
        }
        // Turning the board moves each seat on by hostIndex parts. Seat 2 turned by 3 is found at
        // part 5 % 4 = 1.
        const LudoBoardPart& part = *stage.board->boardParts[static_cast<size_t>((slot + hostIndex) % parts)];
        EXPECT_EQ(holderOf(way[1]), part.startTiles.front().Get());
        EXPECT_EQ(holderOf(way.back()), part.Home.Get());
        EXPECT_EQ(holderOf(rule.GetPlayerTokenSlots(slot).front()), part.Yard->TokenSlots().front().Get());
        // The same place as it is on the screen, turned back to the room's numbers.
        const TokenHolder* home = part.Home.Get();
        // Turning by the rest of the circle undoes the first turn. For a hostIndex of 0 this is 4,
        // a full circle, which must give the same place as no turn.
        EXPECT_EQ(rule.GetTileDataByPosition(home->Id, ETokenHolderType::Home, parts - hostIndex), rule.GetPlayerHomeTile(slot));
      }
    }
}

TEST(TokenPathTest, OnlySingleTokensOnUnsafeTilesCanBeCaptured) {
  struct Case {
    int legTiles, tile;
    bool noSafeSpots;
    std::vector<std::pair<int, int>> tokens;  // seat and token of those on the tile
    bool canCapture;
  };
  // Safe places depend on the size of the board. With legs of 4, tile 5 is safe and 10 is a start
  // tile, while 9, safe on the larger board, is open to captures.
  const Case cases[] = {
      {6, 5, false, {{1, 0}}, true},           // alone
      {6, 5, false, {{1, 0}, {1, 1}}, false},  // two tokens together can't be captured
      {6, 5, false, {{0, 0}}, false},          // the seat's own token
      {6, 5, false, {}, false},
      {6, 9, false, {{1, 0}}, false},  // safe spot
      {6, 9, true, {{1, 0}}, true},
      {6, 14, true, {{2, 0}}, false},  // start tile of the second seat
      {4, 5, false, {{1, 0}}, false},
      {4, 9, false, {{1, 0}}, true},
      {4, 10, false, {{2, 0}}, false},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(std::to_string(one.legTiles) + " tiles, " + std::to_string(one.tile));
    BoardStage stage({.legTiles = one.legTiles, .hasSafeSpots = false});
    // The stage starts without safe spots, so the ones on the board come only from the rule of
    // this case.
    stage.board->SetSafeSpots(MakeRule(one.legTiles, one.noSafeSpots).GetAllNormalTiles(), 0);
    for (auto [seat, token] : one.tokens) stage.Put(seat, token, ETokenHolderType::Normal, one.tile);
    EXPECT_EQ(stage.Holder(ETokenHolderType::Normal, one.tile).CanCapture(0), one.canCapture);
  }
}

TEST(TokenPathTest, SafeTilesStartWithTheOwnStartTile) {
  auto ids = [](const std::vector<std::shared_ptr<TileData>>& tiles) {
    std::vector<int> list;
    for (const auto& tile : tiles) list.push_back(tile->PositionId);
    return list;
  };
  // The list begins at the seat's own start tile and goes once around: after 48 comes 1, not 53.
  // The second safe tile of each part lies 8 after the start tile here and 4 after it with legs of
  // 4. With legs of 3 only the start tiles are safe.
  EXPECT_EQ(ids(MakeRule(6).GetPlayerSafeTiles(2)), (std::vector{27, 35, 40, 48, 1, 9, 14, 22}));
  EXPECT_EQ(ids(MakeRule(4).GetPlayerSafeTiles(0)), (std::vector{1, 5, 10, 14, 19, 23, 28, 32}));
  EXPECT_EQ(ids(MakeRule(3).GetPlayerSafeTiles(0)), (std::vector{1, 8, 15, 22}));
  // Seat 1 owns the slots 4 to 7. When all of them are taken, the next line gets no tile at all.
  EXPECT_EQ(ids(MakeRule(6).GetAllFreeYardSlots(1, {4, 6})), (std::vector{5, 7}));
  EXPECT_EQ(MakeRule(6).GetFirstFreeYardSlot(1, {4, 5, 6, 7}), nullptr);
}

// Numbers from other devices can have any value.
template <class Rule>
void AskForPlacesThatDontExist() {
  const Rule rule = MakeRule<Rule>(6);
  // The limits of the number range are included because sums and products with them could
  // overflow.
  const int odd[] = {INT_MIN, -1, 0, 3, 4, 52, 1000, INT_MAX};
  int found = 0;
  for (int slot : odd)
    for (int id : odd)
      for (int type : {0, 1, 2, 3, 4, 255})
        for (int dice : odd) {
          const auto holder = static_cast<ETokenHolderType>(type);
          const TokenData token(0, slot, id, holder);
          // The results of these calls don't matter. They only have to return for each
          // combination.
          rule.CheckCanMoveBy(slot, token, dice);
          rule.GetDistanceFromHome(slot, id, holder);
          rule.GetTileDataByPosition(id, holder, slot);
          rule.GetPlayerPartNormalTiles(slot);
          rule.GetPlayerSafeTiles(slot);
          found += rule.GetResultTile(slot, id, holder, dice) != nullptr;
          // A way may be empty, but it must not contain a missing tile.
          for (const auto& tile : rule.GetMovePath(slot, id, holder, dice)) ASSERT_TRUE(tile);
          for (const auto& tile : rule.GetMovePath(slot, id, holder, dice, holder)) ASSERT_TRUE(tile);
          const bool canExist = slot >= 0 && slot < parts && dice >= 0;
          // A seat outside 0 to 3 or a negative throw must never lead to a tile. For the other
          // combinations both answers are accepted.
          EXPECT_TRUE(canExist || !rule.GetResultTile(slot, id, holder, dice));
        }
  // Without this, a rule that finds no tile for any question would pass too.
  EXPECT_GT(found, 0);
}
TEST(TokenPathTest, PlacesThatDontExist) {
  AskForPlacesThatDontExist<TokenPathDeterminationRule>();
  AskForPlacesThatDontExist<TokenPathCaptureToHomeRule>();
}

}  // namespace
}  // namespace ludo
