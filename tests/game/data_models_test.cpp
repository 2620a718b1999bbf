/*
 * Checks the records that carry the configuration, the player and the social data: their tables of
 * fields, their way from JSON and back, and the ids that tie children to parents. ReadRecord() and
 * WriteJson() are the two directions, and whole texts are compared where the order and the names
 * of members matter. Model() makes bare records for tests that need no JSON to begin with.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/models/config_models.h"
#include "data/models/social_models.h"
#include "data/models/user_models.h"
#include "platform/base/errors.h"
#include "platform/record/describe.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// Sets the id of the base class by its full name, because models such as ItemModel have an Id of
// their own that hides it. Without an argument the id stays null.
template <class T>
std::shared_ptr<T> Model(MaybeText id = {}) {
  auto model = std::make_shared<T>();
  model->DataModel::Id = std::move(id);
  return model;
}

// Finds mistakes in the tables of fields: two members with the same name, or a marker or sort key that the child records don't have.
TEST(DataModels, EveryTableOfFieldsIsSound) {
  for (const RecordClass* recordClass : RecordClass::All()) {
    if (!recordClass->IsA(DataModel::Class())) continue;
    SCOPED_TRACE(recordClass->Name());
    std::set<std::string_view> keys, columns;
    // insert() reports false for a name that is already there. JSON names and column names are
    // tested apart, since they may differ for the same field.
    for (const Field* field : recordClass->JsonFields()) EXPECT_TRUE(keys.insert(field->key).second) << field->key;
    for (const Field* field : recordClass->Columns()) EXPECT_TRUE(columns.insert(field->name).second) << field->name;
    for (const Field& field : recordClass->Fields()) {
      if (!field.marker && !field.sortKey) continue;
      // The casts aren't checked, so fields without marker and sort key are left out first. Only
      // lists of records may have either of them.
      auto& child = static_cast<const RecordType&>(static_cast<const ListType*>(field.type)->element).Class();
      EXPECT_TRUE(!field.marker || child.FindField(field.marker)) << field.name;
      EXPECT_TRUE(!field.sortKey || child.FindField(field.sortKey)) << field.name;
    }
  }
}

TEST(DataModels, HiddenIdentitiesStayOutOfTheJson) {
  auto item = Model<ItemModel>("row");
  item->Id = "dice_1";
  // The "row" given to Model() appears nowhere in the text; "id" comes from the item's own Id.
  EXPECT_EQ(WriteJson(*item), R"({"ReferenceId":null,"id":"dice_1","itemType":0})");
  auto standard = Model<DefaultCollectionItemsDataModel>("row");
  standard->CollectionItemId = "token_1";
  EXPECT_EQ(WriteJson(*standard), R"({"ReferenceId":null,"_id":"token_1","itemType":0})");
  // One column more than the JSON has members.
  EXPECT_EQ(standard->GetClass().Columns().size(), 4);
  EXPECT_EQ(item->GetClass().Columns().size(), 3);
}

TEST(DataModels, ThePlayerTravelsWithAllMarkersAndBothIds) {
  auto user = ReadRecord<UserDataModel>(
      R"({"_id":"u1","userId":"other","level":7,"userAnalyticsData":{"finishedGameModes":{"Classic":2,"Quick":1}}})");
  EXPECT_EQ(user->Id, "u1");
  EXPECT_EQ(user->Level, 7);
  EXPECT_FALSE(user->FriendGift);
  EXPECT_EQ(user->UserAnalyticsDataModel->FinishedGameModes->Get("Quick"), 1);
  // "userId" was read as "other" but is written as "u1", the same as "_id". Values that the text
  // didn't have are written too, as false or null.
  std::string text = WriteJson(*user);
  for (const char* part : {R"("_id":"u1")", R"("userId":"u1")", R"("IsStartingData":false)", R"("IsUserDataSynced":false)",
                           R"("referral":null)", R"("FinishedGameModesJson":null)", R"("finishedGameModes":{"Classic":2,"Quick":1})"})
    EXPECT_NE(text.find(part), std::string::npos) << part << " in " << text;
}

TEST(DataModels, TutorialConditionsAreTextsOrObjects) {
  auto script = ReadRecord<TutorialDataModel>(R"({"steps":[{"endConditions":["tokenMove",{"type":"wait","value":2}],"bubble":{}}]})");
  auto& step = *script->Steps[0];
  // The conditions stay as they were read, and the reader of each decides whether to take it as a
  // plain value or as a record.
  EXPECT_EQ(step.EndConditions[0].ToScalar(), Scalar("tokenMove"));
  auto condition = ReadRecord<TutorialObjectDataModel>(step.EndConditions[1]);
  EXPECT_EQ(condition->Type, "wait");
  EXPECT_EQ(condition->Value.ToScalar(), Scalar(2));
  EXPECT_FALSE(step.Bubble->Button);
  // A fraction is refused with an error here and not rounded.
  EXPECT_THROW(ReadRecord<TutorialDataModel>(R"({"steps":[{"hand":{"delay":1.5}}]})"), DataError);
}

TEST(DataModels, ReferencesPointToTheDirectParent) {
  auto config = Model<ConfigDataModel>();
  auto room = Model<RoomDataModel>("room");
  auto chest = Model<ChestDataModel>("");
  auto reward = Model<RewardDataModel>();
  auto item = Model<ItemModel>();
  item->Id = "dice_1";
  // The empty entry shows that InitReferences() gets over gaps in a list.
  chest->FixedRewards = {reward, nullptr};
  room->UnlockRewardChest = chest;
  room->PossibleItems = {item};
  config->RoomCities = {room};
  config->UserStartingDataModel = Model<UserDataModel>();
  config->UserStartingDataModel->UserKeyDataModels = {Model<UserCollectionItemModel>()};
  config->InitReferences();

  EXPECT_EQ(config->Id->size(), 36);
  EXPECT_EQ(room->ReferenceId, config->Id);
  EXPECT_EQ(chest->ReferenceId, "room");
  // The reward points to its chest and not to the room around it.
  EXPECT_EQ(reward->ReferenceId, chest->Id);
  EXPECT_EQ(item->Id, "dice_1");
  EXPECT_EQ(item->ReferenceId, "room");
  // The missing base id was generated, while the item's own "dice_1" stayed.
  EXPECT_EQ(item->DataModel::Id->size(), 36);
  auto& player = *config->UserStartingDataModel;
  EXPECT_FALSE(player.Id) << "a player's id comes from the backend";
  // The player has no id yet, so there is nothing to refer to, but the key still gets its own id.
  EXPECT_FALSE(player.UserKeyDataModels[0]->ReferenceId);
  EXPECT_TRUE(player.UserKeyDataModels[0]->Id);
  std::string before = WriteJson(*config);
  // A second run must keep the ids already given, or records that refer to them would lose their
  // parents.
  config->InitReferences();
  EXPECT_EQ(WriteJson(*config), before);
}

// The flag is a number in the JSON. Neither 2 nor a missing member counts as claimed.
TEST(DataModels, SocialFlagsAreTrueOnlyForOne) {
  for (auto& [text, expected] :
       {std::pair(R"({"claimed":1})", true), {R"({"claimed":0})", false}, {R"({"claimed":2})", false}, {"{}", false}})
    EXPECT_EQ(ReadRecord<ReceivedGiftModel>(std::string_view(text))->IsClaimed(), expected) << text;
  auto request = std::make_shared<ClaimedGiftRequestDataModel>();
  request->GiftId = "g";
  EXPECT_EQ(WriteJson(*request), R"({"_id":null,"ReferenceId":null,"giftId":"g"})");
}

}  // namespace
}  // namespace ludo
