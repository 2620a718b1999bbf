#pragma once

#include "platform/record/record.h"

namespace ludo {

using Amounts = OrderedMap<std::string, int>;  // by the names of RewardType, the ids of collectibles and the names of races

// A reward that came to a player from outside, or a cost of a match. Each has a name that is unique for the player. When two devices come
// to the same reward, they use the same name.
struct GainModel : Record {
  LUDO_RECORD(GainModel)
  static constexpr std::string_view Race = "race ";  // with this begins the name of a race in `What`; the amount is its points
  std::string Name;
  Amounts What;
  int64_t Save = 0;  // the number of the first save that has it
};

using Gains = RecordList<GainModel>;

// The latest gains of a player, as one of their devices knows them. The balances already contain them. The journal is needed when the
// player has gone on with two copies, on two devices: the newer copy then counts, and gets the gains that only the other one has.
struct Journal {
  static constexpr size_t Kept = 500, Told = 100;

  Gains unheard;                 // the latest gains, of which other devices may not know: the last `Told`, and all that are in no save yet
  MaybeList<std::string> heard;  // the names of older gains, so that the player doesn't get these again

  bool Has(const std::string& name) const;
  // `lastSave` is the number of the player's last save. When more than `Kept` gains wait for a save, the oldest ones are added up to one.
  void Add(const std::string& name, Amounts what, int64_t lastSave);
  Gains After(int64_t save) const;
  Gains MissingFrom(const Gains& gains) const;
};

}  // namespace ludo
