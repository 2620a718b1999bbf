/*
 * Writes match records to JSON and reads them back, comparing exact text because that text is what
 * devices exchange. The first test covers plain records with one-letter keys, the second a list of
 * steps in the typed form, where the kind of each step travels with its values. Both also pin down
 * which values don't survive the trip.
 */
#include <gtest/gtest.h>

#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/state/steps.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

TEST(MatchRecordsTest, TravelUnderOneLetterNames) {
  TokenData token(2, 1, 5, ETokenHolderType::Normal);
  EXPECT_EQ(token.ToString(), "(PositionId=5,TileType=0,Id=2,PlayerSlotIndex=1)");
  // The letters follow the order in which ToString lists the fields, not that of the constructor:
  // of the arguments 2, 1, 5, the position 5 becomes a, the id 2 becomes c and the slot 1 becomes
  // d.
  EXPECT_EQ(WriteJson(token), R"({"a":5,"b":0,"c":2,"d":1})");
  EXPECT_EQ(WriteJson(TurnHolderPlayerData(3)), R"({"a":3,"b":[],"c":[],"d":[],"e":false,"f":0,"g":0})");
  EXPECT_EQ(PlayerDynamicData(0, 0, 3, true).ToString(), "()");

  // The type of a rolled die isn't sent. So it is missing even on the device that has rolled it.
  auto die = ReadRecord<DiceResultData>(WriteJson(DiceResultData(DiceType::Golden, 6, ERollType::After6)));
  EXPECT_EQ(die->Type, DiceType::Default);
  EXPECT_EQ(die->Value, 6);
  EXPECT_EQ(die->RollType, ERollType::After6);

  PlayerStaticData seat("id", 1, 0, "Ann", {}, false, "dice", "token", "", false, -1, -1);
  auto copy = ReadRecord<PlayerStaticData>(WriteJson(seat));
  EXPECT_EQ(copy->EquippedDiceId, "dice");
  EXPECT_EQ(copy->AvatarUrl, std::nullopt);
  EXPECT_EQ(copy->GetBotDiceWeightModifier(), 1);
}

TEST(MatchRecordsTest, StepsKeepTheirKindsAndOrder) {
  Steps steps{
      std::make_shared<DiceThrowStep>(0, 1, 0.5F, DiceType::Golden, std::vector{6, 259}, false, ERubberBandingType::Positive),
      std::make_shared<TokenMoveStep>(1, 1, 0.F, 3, 7, ETokenHolderType::Finish, 6, ETokenMoveType::Straight, ETokenMoveCause::Capture),
      std::make_shared<DynamicTileUseStep>(2, 4, ETokenHolderType::Yard, BoardTileActionType::Rocket, 5, 1),
      std::make_shared<GameStartStep>(3, 1), std::make_shared<TurnEndStep>(7, 2)};
  std::string text = WriteJson(steps, JsonForm::Typed);
  EXPECT_TRUE(text.starts_with(R"({"$type":"AStep[], Main","$values":[{"$type":"DiceThrowStep, Main","a":0)")) << text;
  // The values travel as base64 of single bytes: 259 keeps only its low byte 3, and the bytes 6
  // and 3 give BgM=.
  EXPECT_NE(text.find(R"("e":"BgM=")"), std::string::npos) << text;

  Steps read = ReadJson<Steps>(text, JsonForm::Typed);
  ASSERT_EQ(read.size(), 5U);
  // A cast to a reference throws if the step is of another kind, so it checks the type before the
  // values are compared.
  EXPECT_EQ(dynamic_cast<DiceThrowStep&>(*read[0]).Values, (std::vector<uint8_t>{6, 3}));
  EXPECT_TRUE(read[1]->InstantPlay());
  auto& used = dynamic_cast<DynamicTileUseStep&>(*read[2]);
  // Built with Yard but read as Normal: the tile type of this step doesn't come across.
  EXPECT_EQ(used.TileType, ETokenHolderType::Normal);
  EXPECT_EQ(used.Type, BoardTileActionType::Rocket);
  EXPECT_EQ(used.PlayerSlotIndex, 1);
  EXPECT_EQ(read[4]->ToString(), "(Number=7,PlayerSlotIndex=2)");

  // A list of steps may only contain steps, whatever another device sends.
  EXPECT_THROW(ReadJson<Steps>(R"({"$type":"AStep[], Main","$values":[{"$type":"TokenData, Main","a":0}]})", JsonForm::Typed), DataError);
  EXPECT_THROW(ReadJson<Steps>(R"({"$type":"AStep[], Main","$values":[{"$type":"Nothing, Main"}]})", JsonForm::Typed), DataError);
}

}  // namespace
}  // namespace ludo
