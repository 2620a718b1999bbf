#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "server/backend/packed_text.h"

namespace ludo {

class Resources;
struct ConfigDataModel;
struct UserDataModel;

// What the backend sends to all players alike, ready to be sent, and the rules that it takes from the configuration. An object never
// changes, so cores and threads can share it.
class BackendContent {
 public:
  struct GiftRules {
    int sendsPerDay = 0, claimsPerDay = 0;
    int64_t daySeconds = 86'400, dayOffset = 0;

    // Gift days are numbered from 1970 on.
    int64_t DayOf(int64_t time) const { return (time - dayOffset) / daySeconds; }
    int64_t EndOf(int64_t day) const { return (day + 1) * daySeconds + dayOffset; }
  };

  // Reads the configuration and the texts in a folder of assets. Throws DataError when something is damaged or missing.
  static std::shared_ptr<const BackendContent> Read(const Resources& assets);
  // Takes the configuration from `config` and everything else from `assets`.
  BackendContent(const ConfigDataModel& config, const Resources& assets);

  // JSON texts. `now` is in seconds since 1970; `languages` are code names with commas between them, of which unknown ones are left out.
  using TextForm = backend::TextWriter::Form;
  std::string Configuration(int64_t now, TextForm form = TextForm::Plain) const;
  std::string Texts(std::string_view languages, TextForm form = TextForm::Plain) const;
  // The lists of the configuration that have an endpoint of their own, by its path.
  const std::map<std::string_view, std::string>& Sections() const { return sections; }

  // The record of a new player. All copies share the records nested in it, so don't change those.
  std::shared_ptr<UserDataModel> NewPlayer() const;
  const GiftRules& Gifts() const { return gifts; }
  // The level that an invited player must reach before the inviter gets the reward.
  int ReferralLevel() const { return referralLevel; }
  // Whether `what` is something that a player can get: a currency or experience by its name in RewardType, or a collectible by its id.
  bool HasReward(const std::string& what) const { return rewards.contains(what); }
  // The regions of the rooms service, by their tokens: first those that have no server of their own.
  const std::vector<std::string>& Regions() const { return regions; }
  // Addresses of the faces that come with the game; never empty.
  const std::vector<std::string>& Avatars() const { return avatars; }

 private:
  backend::PackedText beforeTime, afterTime;  // the configuration around the value of "serverTime"
  std::map<std::string_view, std::string> sections;
  std::map<std::string, backend::PackedText, std::less<>> texts;
  std::shared_ptr<const UserDataModel> newPlayer;
  GiftRules gifts;
  int referralLevel = 1;
  std::set<std::string> rewards = {"Coin", "Gem", "Exp"};
  std::vector<std::string> regions, avatars;
};

}  // namespace ludo
