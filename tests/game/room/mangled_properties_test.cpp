/*
 * Hands a room thousands of damaged property tables and checks that it either refuses each with an
 * exception or takes it, and can be used afterwards in both cases. The test plays an offline match
 * far enough to fill its table, unpacks the texts in it once, and then damages a copy of the table
 * in each round. A fresh room caches that copy, and UseRoom runs over whatever the room holds
 * then. The bounds on the refusals show that both outcomes were really tried.
 */
#include "core/util/string_extension.h"
#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "game/room/mangle.h"
#include "match_room_fixture.h"
#include "platform/base/random.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

struct OpenRoom : LudoNetworkGameRoom {
  using LudoNetworkGameRoom::InternalCacheProperties;
  using LudoNetworkGameRoom::LudoNetworkGameRoom;
};

// Calls all functions by which other code uses a room, those that read it and those that change it.
void UseRoom(LudoNetworkGameRoom& room) {
  for (int slot : room.GetActivePlayersSlotsIndices()) room.GetPlayerDynamic(slot)->Verified = true;
  for (auto& tile : room.GetAllBusyTiles()) room.GetTokensInTile(tile->PositionId, tile->TileType);
  room.GetDynamicTilesByType(BoardTileActionType::Rocket);
  // Slots 0 and 3 are the first and the last of four seats; the others lie outside and must do no
  // harm either.
  for (int slot : {-1, 0, 3, 4, 1000}) {
    room.GetPlayerTokenInTile(slot, 0, ETokenHolderType::Yard);
    room.GetEnemyTokensOnBoard(slot);
    room.GetPlayerClaimedData(slot);
    room.AddFinishedPlayer(slot);
  }
  EXPECT_EQ(room.GetRemainingDynamicTiles().size(), 7U);
  room.GetGameCaptureCount();
  room.GetPrizedPlaceCount();
  room.IsRubberBandingEnabled();
  room.GetNextTurnHolderSlotIndex();
  room.InitializeNewBot("", "", 0, 0, 1, 0);
  room.InitializeNewPlayer(PlayerIsReadyEventData(5));
  room.GenerateNextStepId();
  room.IncreaseGameRound();
  room.LeftGame(1);
  room.PlayerLeftHandler(2);
  room.RestoreStateAndCheckGameFinished();
}

// One test for each seed, so that they run in parallel.
class MangledPropertiesTest : public MatchRoomTest, public testing::WithParamInterface<int> {};

TEST_P(MangledPropertiesTest, DoNoHarm) {
  PrepareData(EGameType::VersusAI);
  LudoNetworkGameRoom& room = PlayOffline(4).Room();
  room.AddTurnHolder(std::make_shared<TurnHolderPlayerData>(1));
  room.GetTurnHolder()->UnusedDices.push_back(std::make_shared<DiceResultData>(DiceType::Default, 6, ERollType::After6));
  room.UpdateTurnHolder();
  room.AddPlayerReward(0, RewardType::Gem, 5, RewardType::Coin);
  const RoomProperties sound = room.OfflineCustomProperties()();
  std::vector<std::pair<std::string, std::string>> unpacked;
  for (const char* name : {"PlayersStatics", "PlayersDynamics", "Tokens", "DynamicTiles", "PlayerClaimes", "RemainingDynamicTiles"})
    unpacked.emplace_back(name, StringExtension::DecompressGZip(*sound.At(name).AsText()));
  unpacked.emplace_back(
      "UnplayedSteps",
      WriteJson(Steps{std::make_shared<DiceThrowStep>(0, 1, 0.F, DiceType::Default, std::vector{6}, false, ERubberBandingType::Off),
                      std::make_shared<TokenMoveStep>(1, 1, 0.F, 3, 7, ETokenHolderType::Normal, 6, ETokenMoveType::Normal,
                                                      ETokenMoveCause::Choose)},
                JsonForm::Typed));

  constexpr int rounds = 3'000;
  // Seeded only after the set-up, so that numbers drawn there cannot shift the sequence of a seed.
  Random::Seed(static_cast<uint64_t>(GetParam()));
  NetworkRoomOptions options;
  options.MaxPlayers = 4;
  const std::vector<Scalar> nonsense = {nullptr,   true, -1,    1,  300,    INT64_MAX,
                                        INT64_MIN, 0.5,  1e300, "", "AAAA", std::numeric_limits<double>::quiet_NaN()};
  int refused = 0;
  for (int round = 0; round < rounds; round++) {
    PropertyTable table;
    for (auto& [name, value] : sound) table[name] = value;
    for (int i = Random::Int(1, 4); i > 0; i--) {
      auto& [name, text] = Random::Pick(unpacked);
      // The damage starts from the sound text each time, so a property picked twice holds only the
      // second damage. The JSON is changed before it is compressed, because GZip's checksum would
      // notice most changes to the packed bytes and the JSON reader would never see them.
      std::string mangled = text;
      Mangle(mangled);
      table[name] = StringExtension::CompressGZip(mangled);
      std::string turnHolder = *sound.At("TurnHolder").AsText();
      Mangle(turnHolder);
      if (Random::Int(0, 3) == 0) table["TurnHolder"] = turnHolder;
      const PropertyKey any = table.begin()[Random::Int(0, static_cast<int>(table.size()))].first;
      if (Random::Int(0, 3) == 0) table[any] = Random::Pick(nonsense);
    }
    auto victim = std::make_shared<OpenRoom>("room", options, nullptr, false, 0, 1.F);
    // A refusal must be a std::runtime_error; an exception of another family, such as
    // std::out_of_range, fails the test.
    try {
      victim->InternalCacheProperties(table);
    } catch (const std::runtime_error&) {
      refused++;
    }
    // Runs after a refusal too, when the room may be only partly filled.
    UseRoom(*victim);
  }
  // Of 3000 rounds, between 301 and 2849 must be refused.
  EXPECT_GT(refused, rounds / 10);
  EXPECT_LT(refused, rounds * 95 / 100) << "about one in ten gets through to be used";
}

INSTANTIATE_TEST_SUITE_P(Seeds, MangledPropertiesTest, testing::Range(0, 10));

}  // namespace
}  // namespace ludo
