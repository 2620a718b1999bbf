#include "platform/record/record.h"

#include <gtest/gtest.h>

#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

enum class Metal { Silver, Golden = 4 };
LUDO_ENUM_NAMES(Metal, Silver, Golden)
enum class Condition { TokenMove, Wait };
LUDO_ENUM_DESCRIPTIONS(Condition, (TokenMove, "tokenMove"), (Wait, "wait"))

struct Thing : Record {
  LUDO_RECORD(Thing)
  MaybeText Id;
  int Type = 0;
};

struct Coin : Thing {
  LUDO_RECORD(Coin)
  uint8_t Value = 0;  // has the same JSON name as Thing::Type
  Metal Kind = Metal::Silver;
  float Weight = 0;
  bool IsHeavy() const { return Weight > 1; }
};

struct Bag : Thing {
  LUDO_RECORD(Bag)
  MaybeText Id;  // hides Thing::Id
  MaybeText Name;
  int64_t Opened = 0;
  double Size = 0;
  RecordList<Thing> Things;
  std::shared_ptr<Coin> Best;
  MaybeList<int> Numbers;
  MaybeText NumbersJson;
  MaybeMap<Metal, int> Counts;
  MaybeMap<int, OrderedMap<int, int>> Table;
  MaybeList<uint8_t> Bytes;
  MaybeList<JsonValue> Anything;
  int Touched = 7;
};

LUDO_FIELDS(Thing, Record) { return {FIELD(Id, "_id"), FIELD(Type, "a")}; }
LUDO_FIELDS(Coin, Thing) { return {FIELD(Value, "a"), FIELD(Kind).Log("Metal"), FIELD(Weight, "w"), COMPUTED(IsHeavy)}; }
LUDO_FIELDS(Bag, Thing) {
  return {FIELD(Id, "id"),
          FIELD(Name, "name"),
          FIELD(Opened, "opened"),
          FIELD(Size, "size"),
          FIELD(Things, "things"),
          FIELD(Best, "best"),
          FIELD(Numbers, "n"),
          FIELD(NumbersJson),
          FIELD(Counts, "counts"),
          FIELD(Table, "table"),
          FIELD(Bytes, "bytes"),
          FIELD(Anything, "any"),
          FIELD(Touched).NotInJson().NotInLog()};
}

std::shared_ptr<Bag> FullBag() {
  auto coin = std::make_shared<Coin>();
  coin->Id = "c";
  coin->Type = 3;
  coin->Value = 6;
  coin->Kind = Metal::Golden;
  coin->Weight = 0.1F;
  auto bag = std::make_shared<Bag>();
  bag->Name = "a \"b\"";
  bag->Size = 2;
  bag->Things = {coin, nullptr, std::make_shared<Thing>()};
  bag->Best = coin;
  bag->Numbers = MaybeList<int>::Empty();
  bag->Counts = {{Metal::Golden, 2}, {Metal::Silver, 1}, {static_cast<Metal>(9), 3}};
  bag->Table = {{2, {{1, 6}}}, {1, {}}};
  bag->Bytes = {6, 3};
  return bag;
}

constexpr const char* coinJson = R"("_id":"c","a":6,"Kind":4,"w":0.1,"IsHeavy":false)";

TEST(RecordJson, WritesEveryRuleOfTheKeyedForm) {
  EXPECT_EQ(WriteJson(*FullBag()), std::string(R"({"a":0,"id":null,"name":"a \"b\"","opened":0,"size":2.0,"things":[{)") + coinJson +
                                       R"(},null,{"_id":null,"a":0}],"best":{)" + coinJson +
                                       R"(},"n":[],"NumbersJson":null,"counts":{"Golden":2,"Silver":1,"9":3},)" +
                                       R"("table":{"2":{"1":6},"1":{}},"bytes":"BgM=","any":null})");
}

TEST(RecordJson, TypedFormKeepsTheClassesOfAList) {
  std::string text = WriteJson(FullBag()->Things, JsonForm::Typed);
  EXPECT_TRUE(text.starts_with(R"({"$type":"Thing[], Main","$values":[{"$type":"Coin, Main",)")) << text;
  auto things = ReadJson<std::vector<std::shared_ptr<Thing>>>(text, JsonForm::Typed);
  ASSERT_EQ(things.size(), 3);
  auto coin = std::dynamic_pointer_cast<Coin>(things[0]);
  ASSERT_TRUE(coin);
  EXPECT_EQ(coin->Value, 6);
  EXPECT_EQ(coin->Type, 0) << "its place in the JSON belongs to the derived member";
  EXPECT_FALSE(things[1]);

  EXPECT_EQ(WriteJson(std::vector<int>{1, 2}, JsonForm::Typed), R"({"$type":"System.Int32[], mscorlib","$values":[1,2]})");
  OrderedMap<std::string, Scalar> table{{"b", 2}, {"a", 1.0F}, {"c", "x"}, {"d", true}};
  EXPECT_EQ((ReadJson<OrderedMap<std::string, Scalar>>(WriteJson(table, JsonForm::Typed), JsonForm::Typed)), table);
}

TEST(RecordJson, TypedFormCreatesOnlyWhatTheListMayHold) {
  for (const char* text : {R"({"$type":"Thing[], Main","$values":[{"$type":"Nothing, Main"}]})", R"([{"$type":"Bag, Main"}])",
                           R"({"$type":"System.Int32[], mscorlib","$values":[]})", R"([{"$type":5}])", R"({"$values":[]})"})
    EXPECT_THROW(ReadJson<RecordList<Coin>>(text, JsonForm::Typed), DataError) << text;
}

TEST(RecordJson, FieldNamesFormUsesTheNamesInOrder) {
  auto coin = FullBag()->Best;
  EXPECT_EQ(WriteJson(*coin, JsonForm::FieldNames), R"({"Id":"c","Type":3,"Value":6,"Kind":4,"Weight":0.1})");
  EXPECT_EQ(ReadRecord<Coin>(R"({"Value":5,"w":3})", JsonForm::FieldNames)->Weight, 0);
}

TEST(RecordJson, ReadsBackWhatItWrites) {
  std::string text = WriteJson(*FullBag());
  EXPECT_EQ(WriteJson(*ReadRecord<Bag>(text)->Best), std::string("{") + coinJson + "}");
  auto bag = ReadRecord<Bag>(R"({"counts":{"4":1,"Silver":2},"table":{"2":{"1":6}},"bytes":"BgM=","any":["t",{"type":"wait","value":2}],
                                 "size":3,"opened":"12","name":5,"a":20.0,"_id":"lost","unknown":{}})");
  EXPECT_EQ(bag->Counts->begin()->first, Metal::Golden);
  EXPECT_EQ(*bag->Table->Find(2)->Find(1), 6);
  EXPECT_EQ(bag->Bytes, (MaybeList<uint8_t>{6, 3}));
  EXPECT_EQ(bag->Anything[1]["value"].ToScalar(), Scalar(2));
  EXPECT_EQ(bag->Opened, 12);
  EXPECT_EQ(bag->Name, "5");
  EXPECT_EQ(bag->Type, 20);
  EXPECT_FALSE(bag->Thing::Id) << "hidden by Bag::Id";
  EXPECT_TRUE(bag->Things.IsAbsent());
  EXPECT_FALSE(ReadRecord<Bag>(std::string_view("null")));
}

TEST(RecordJson, LeavesOutTheEnumMembersOfANewerVersion) {
  const auto bag = ReadRecord<Bag>(std::string_view(R"({"counts":{"Tin":1,"Golden":2},"best":{"Kind":"Tin","w":3}})"));
  EXPECT_EQ(bag->Counts.size(), 1U);
  EXPECT_EQ(bag->Counts->Get(Metal::Golden), 2);
  EXPECT_EQ(bag->Best->Kind, Metal::Silver);
  EXPECT_EQ(bag->Best->Weight, 3);
}

TEST(RecordJson, RefusesWhatDoesNotFit) {
  for (const char* text : {R"({"a":{}})", R"({"a":1.5})", R"({"a":3000000000})", R"({"opened":99999999999999999999})", R"({"things":{}})",
                           R"({"best":[]})", R"({"name":{}})", R"({"counts":{"Silver":"x"}})", R"({"best":{"Kind":[]}})", "[]", "{", ""})
    EXPECT_THROW(ReadRecord<Bag>(std::string_view(text)), DataError) << text;
  std::string deep(100000, '[');
  EXPECT_THROW(JsonValue::Parse(R"({"any":)" + deep), DataError);
}

TEST(Record, CloneCopiesNestedRecords) {
  auto bag = FullBag();
  bag->Touched = 1;
  auto copy = Clone(*bag);
  EXPECT_EQ(WriteJson(*copy), WriteJson(*bag));
  EXPECT_NE(copy->Best, bag->Best);
  EXPECT_NE(copy->Things[0], bag->Things[0]);
  EXPECT_EQ(copy->Touched, 1);
}

TEST(Record, LogTexts) {
  auto bag = FullBag();
  EXPECT_EQ(LogText(*bag->Best), "(Id=c,Type=3,Value=6,Metal=4,Weight=0.1)");
  EXPECT_EQ(ValueText(*bag->Best), "Coin { Id = c, Type = 3, Value = 6, Metal = Golden, Weight = 0.1 }");
  bag->Things = {bag->Best, bag->Best};
  EXPECT_NE(LogText(*bag).find(",Things=[(Id=c,"), std::string::npos) << LogText(*bag);
}

TEST(Maybe, ReadingAnAbsentListIsLikeReadingAnEmptyOne) {
  MaybeList<int> list;
  for (int item : list) FAIL() << item;
  EXPECT_EQ(list->size(), 0);
  EXPECT_TRUE(list.IsAbsent());
  EXPECT_NE(list, MaybeList<int>::Empty());
  list.push_back(1);
  list.Edit().clear();
  EXPECT_FALSE(list.IsAbsent());
}

TEST(EnumNames, NamesNumbersAndDescriptions) {
  EXPECT_EQ(EnumName(Metal::Golden), "Golden");
  EXPECT_EQ(EnumName(static_cast<Metal>(2)), "2");
  EXPECT_EQ(EnumFromName<Metal>("golden"), std::nullopt);
  EXPECT_EQ(EnumFromNameIgnoringCase<Metal>("golden"), Metal::Golden);
  EXPECT_EQ(EnumFromDescription<Condition>("wait"), Condition::Wait);
  EXPECT_EQ(EnumFromDescription<Condition>("Wait"), std::nullopt);
  EXPECT_FALSE(IsEnumMember<Metal>(1));
}

}  // namespace
}  // namespace ludo
