#pragma once

#include "platform/record/record.h"

namespace ludo {

using Amounts = OrderedMap<std::string, int>;  // by the names of RewardType, the ids of collectibles and the names of races

// A reward that came to a player from outside, or a cost of a match. Each has a name that is unique for the player. When two devices come
// to the same reward, they use the same name.
struct GainModel : Record {
  LUDO_RECORD(GainModel)
  static constexpr std::string_view Race = "race ";  // so begins the name of one, whose points these are
  std::string Name;
  Amounts What;
  int64_t Save = 0;  // the number of the first save that has it
};

using Gains = RecordList<GainModel>;

// The latest gains of one copy of a player. The balances hold them already. They matter only when a player has gone on with two copies: the
// newer copy then counts, and gets the gains that only the other one has.
struct Journal {
  static constexpr size_t Kept = 500, Told = 100;

  Gains unheard;                 // the latest, of which other copies may not have heard: at least `Told`, and all that no save has yet
  MaybeList<std::string> heard;  // the names of those before, so that they don't come again

  bool Has(const std::string& name) const;
  // `lastSave` is the number of the player's record. What goes beyond `Kept` is added up.
  void Add(const std::string& name, Amounts what, int64_t lastSave);
  Gains After(int64_t save) const;
  Gains MissingFrom(const Gains& gains) const;
};

}  // namespace ludo
