#pragma once

#include "platform/record/record.h"

namespace ludo {

using Amounts = OrderedMap<std::string, int>;  // by the names of RewardType, the ids of collectibles and the names of races

// What has come to a player from outside, or what a match has cost, under a name that an account has only once: two devices that come to
// the same thing have it under the same name.
struct GainModel : Record {
  LUDO_RECORD(GainModel)
  static constexpr std::string_view Race = "race ";  // so begins the name of one, whose points these are
  std::string Name;
  Amounts What;
};

using Gains = RecordList<GainModel>;

// The latest gains of one copy of a player. Its balances hold them already, so they only matter when two copies have gone on apart. Then
// the newer copy is the player, and gets what the other lists and it doesn't.
struct Journal {
  static constexpr size_t Kept = 500;  // entries of each list, of some 200 matches; the oldest are forgotten

  Gains unheard;                 // of which the backend may not know yet
  MaybeList<std::string> heard;  // the names of those of which it does

  bool Has(const std::string& name) const;
  void Add(const std::string& name, Amounts what);
  // The backend has these now.
  void MarkHeard(const Gains& gains);
  Gains MissingFrom(const Gains& gains) const;
};

}  // namespace ludo
