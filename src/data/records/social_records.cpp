/*
 * Fills the records for friend gifts, social log-in, referrals and player levels from their
 * models. The three reward lists are built by one helper, which makes new RewardData objects.
 * Levels make their own chests from the model, but a cloned level points to configured chests.
 */
#include "data/records/social_records.h"

#include "data/models/service_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(FriendGiftConfig, Data) {
  return {FIELD(giftPerFriend), FIELD(giftPerDay), FIELD(giftCollectPerDay), FIELD(mileStone), FIELD(duration), FIELD(rewards)};
}

LUDO_FIELDS(SocialRewardConfigData, Data) { return {FIELD(friendGiftConfig), FIELD(fbRewardData)}; }

LUDO_FIELDS(ReferralConfigData, Data) { return {FIELD(level), FIELD(rewardData)}; }

LUDO_FIELDS(FriendGiftData, Data) { return {FIELD(remainSendGifts), FIELD(remainCollectGifts), FIELD(endTime)}; }

LUDO_FIELDS(LevelUpData, Data) { return {FIELD(level), FIELD(exp), FIELD(chests)}; }

namespace {

// Appends without clearing, so rewards that are already in the list stay in front. Null models are
// skipped and leave no gap.
void AddRewards(DataList<RewardData>& rewards, const RecordList<RewardModel>& models) {
  for (const auto& model : models) {
    if (!model) continue;
    rewards.push_back(std::make_shared<RewardData>());
    rewards.back()->Init(model->Type, model->Amount);
  }
}

}  // namespace

void FriendGiftConfig::Init(const FriendGiftConfigModel& model) {
  id = Text(model.Id);
  giftPerFriend = model.GiftPerFriend;
  giftPerDay = model.GiftPerDay;
  giftCollectPerDay = model.GiftCollectPerDay;
  mileStone = model.MileStone;
  duration = model.Duration;
  AddRewards(rewards, model.Rewards);
}

void SocialRewardConfigData::Init(const SocialRewardConfigModel& model) {
  id = Text(model.Id);
  AddRewards(fbRewardData, model.FbLoginRewards);
  friendGiftConfig = std::make_shared<ludo::FriendGiftConfig>();
  // Without a gift model the config keeps its zeros, but friendGiftConfig is never null after
  // Init.
  if (model.FriendGiftConfig) friendGiftConfig->Init(*model.FriendGiftConfig);
}

ReferralConfigData::ReferralConfigData(const ReferralConfigModel& model) : level(model.Level) {
  // The id belongs to the base class, so it can't be set in the initializer list.
  id = Text(model.Id);
  AddRewards(rewardData, model.Rewards);
}

void FriendGiftData::Init(const std::shared_ptr<FriendGiftDataModel>& model) {
  if (!model) return;
  remainSendGifts = model->RemainSendGifts;
  remainCollectGifts = model->RemainCollectGifts;
  endTime = model->EndTime;
}

void LevelUpData::Init(const LevelUpDataModel& model) {
  id = Text(model.Id);
  level = model.Level;
  exp = model.Exp;
  chests = MakeRecords<ChestData>(model.Chests);
}

// A chest that isn't configured is dropped, so the copy can have fewer chests than the original.
// The entries of chests must not be null, because their ids are read.
std::shared_ptr<Data> LevelUpData::Clone() const {
  auto copy = std::static_pointer_cast<LevelUpData>(Data::Clone());
  copy->chests.clear();
  for (const auto& chest : chests)
    if (auto found = FindConfigured(&ConfigData::chests, chest->id)) copy->chests.push_back(found);
  return copy;
}

}  // namespace ludo
