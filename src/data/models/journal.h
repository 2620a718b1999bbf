#pragma once

#include "platform/record/record.h"

namespace ludo {

using Amounts = OrderedMap<std::string, int>;  // each amount under its name: a RewardType, the id of a collectible or the name of a race

// A reward that came to a player from outside, or a cost of a match. Each has a name that is unique for the player. When two devices come
// to the same reward, they use the same name.
struct GainModel : Record {
  LUDO_RECORD(GainModel)
  static constexpr std::string_view Race = "race ";  // the names of races in `What` begin with this; the amount of a race is its points
  std::string Name;
  Amounts What;
  int64_t Save = 0;  // the number of the first save that contains this gain
};

using Gains = RecordList<GainModel>;

// The latest gains of a player, as one of their devices knows them. The balances already contain them. The journal is needed when the
// player has played on two devices that didn't know of each other. The newer copy of the player then counts, and gets the gains that only
// the other copy has.
struct Journal {
  static constexpr size_t Kept = 500, Told = 100;

  Gains unheard;  // the latest gains: the last `Told`, which other devices may not know yet, and all that no save contains yet
  MaybeList<std::string> heard;  // the names of older gains, so that the player doesn't get any of them again

  bool Has(const std::string& name) const;
  // Adds a gain. `lastSave` is the number of the player's last save. If more than `Kept` gains wait for a save, the oldest ones are
  // replaced by their sum.
  void Add(const std::string& name, Amounts what, int64_t lastSave);
  Gains After(int64_t save) const;
  Gains MissingFrom(const Gains& gains) const;
};

}  // namespace ludo
