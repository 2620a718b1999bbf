#pragma once

#include <string>
#include <string_view>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"

namespace ludo {

// What the game tells analytics and attribution, with the names it goes by there. For now it all goes to the log.
class AnalyticEvents {
 public:
  using Parameters = OrderedMap<std::string, Scalar>;

  static constexpr const char *LevelUp = "pro_levelUp", *ReachedLevel = "reached_{0}_level", *HandicapChange = "pro_playerRating_change",
                              *TutorialStep = "gp_tutorial_engage", *Spend = "ge_currency_spend";
  struct ParametrType {
    static constexpr const char *PreviousLevel = "previous_level", *LeftoverExperience = "leftover_experience",
                                *UnlockedFeature = "unlocked_feature", *Handicap = "handicap", *HandicapChangeType = "handicap_change_type",
                                *HandicapChangeDelta = "handicap_change_delta", *Id = "id", *Name = "name", *Type = "type";
  };
  struct ParametersValue {
    static constexpr const char *LevelUp = "Level Up", *HandicapAwayResetException = "handicap_away_reset_exception";
  };

  static void SendEvent(std::string_view eventName, const Parameters& parameters = {});
  static void SendMMPEvent(std::string_view eventName, const Parameters& parameters = {});
  static void SendSpendEvent(const std::string& type, const std::string& name, int delta, int count, const std::string& source,
                             const std::string& matchId, const std::string& connectionType);
};

}  // namespace ludo
