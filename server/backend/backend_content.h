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

// What a backend tells everybody alike, ready to be sent, and the rules that it takes from the configuration. It never changes, so cores
// and threads can share one.
class BackendContent {
 public:
  struct GiftRules {
    int sendsPerDay = 0, claimsPerDay = 0;
    int64_t daySeconds = 86'400, dayOffset = 0;

    // Gift days are numbered from 1970 on.
    int64_t DayOf(int64_t time) const { return (time - dayOffset) / daySeconds; }
    int64_t EndOf(int64_t day) const { return (day + 1) * daySeconds + dayOffset; }
  };

  // The configuration and the texts of a folder of assets. Throws DataError when something is damaged or missing.
  static std::shared_ptr<const BackendContent> Read(const Resources& assets);
  // The same with another configuration.
  BackendContent(const ConfigDataModel& config, const Resources& assets);

  // JSON texts. `now` is in seconds since 1970; `languages` are code names with commas between them, of which unknown ones are left out.
  using TextForm = backend::TextWriter::Form;
  std::string Configuration(int64_t now, TextForm form = TextForm::Plain) const;
  std::string Texts(std::string_view languages, TextForm form = TextForm::Plain) const;
  // The lists of the configuration that have an endpoint of their own, by its path.
  const std::map<std::string_view, std::string>& Sections() const { return sections; }

  // A copy of the template; the records nested in it are shared and must stay as they are.
  std::shared_ptr<UserDataModel> NewPlayer() const;
  const GiftRules& Gifts() const { return gifts; }
  // The level at which an invited player pays the inviter.
  int ReferralLevel() const { return referralLevel; }
  // Whether a player can have some of it: a currency or experience by its name in RewardType, or a collectible by its id.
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
