#pragma once

#include "data/records/rewards.h"

namespace ludo {

struct FriendGiftConfigModel;
struct FriendGiftDataModel;
struct LevelUpDataModel;
struct ReferralConfigModel;
struct SocialRewardConfigModel;

// How friends can give each other something. Times are in seconds.
struct FriendGiftConfig : Data {
  LUDO_RECORD(FriendGiftConfig)
  int giftPerFriend = 0;  // nothing reads it
  int giftPerDay = 0, giftCollectPerDay = 0;
  int64_t mileStone = 0;  // how many seconds after the beginning of a period the gift counters start anew
  int64_t duration = 0;   // how long a period lasts
  DataList<RewardData> rewards;

  void Init(const FriendGiftConfigModel& model);
};

struct SocialRewardConfigData : Data {
  LUDO_RECORD(SocialRewardConfigData)
  std::shared_ptr<ludo::FriendGiftConfig> friendGiftConfig;
  DataList<RewardData> fbRewardData;  // for the first log-in with a Facebook account

  // Adds the log-in rewards of the model to `fbRewardData`.
  void Init(const SocialRewardConfigModel& model);
};

// The reward for inviting a player who then reaches a level.
struct ReferralConfigData : Data {
  LUDO_RECORD(ReferralConfigData)
  int level = 0;
  DataList<RewardData> rewardData;

  ReferralConfigData() = default;
  explicit ReferralConfigData(const ReferralConfigModel& model);
};

// How many gifts the player may still send and collect in this period.
struct FriendGiftData : Data {
  LUDO_RECORD(FriendGiftData)
  int remainSendGifts = 0, remainCollectGifts = 0;
  int64_t endTime = 0;

  // Copies the values of the model. Null changes nothing.
  void Init(const std::shared_ptr<FriendGiftDataModel>& model);
};

// One player level: the experience it takes to pass it, and the chests for having reached it.
struct LevelUpData : Data {
  LUDO_RECORD(LevelUpData)
  int level = 0, exp = 0;
  DataList<ChestData> chests;

  LevelUpData() = default;
  LevelUpData(int level, int exp, DataList<ChestData> chests) : level(level), exp(exp), chests(std::move(chests)) {}
  int PrevLevel() const { return level - 1; }
  void Init(const LevelUpDataModel& model);
  std::shared_ptr<Data> Clone() const override;
};

}  // namespace ludo
