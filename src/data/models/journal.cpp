/*
 * Remembers gains by name, so that one can be recognised when it turns up again. Recent gains
 * stand whole in `unheard`, each with the number of the save it belongs to; older ones move to
 * `heard` as bare names. Has searches both lists, and Add keeps them short.
 */
#include "data/models/journal.h"

#include <algorithm>

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GainModel, Record) { return {FIELD(Name, "name"), FIELD(What, "what").AtMost(300), FIELD(Save, "save")}; }

namespace {

constexpr std::string_view SumName = "sum since ";

// Rewards that a player can get only once ever. Their names are never forgotten, because a backend that was restored from an earlier time
// would grant them again.
bool IsForLife(const std::string& name) { return name.starts_with("invitation-") || name.starts_with("login-"); }

std::shared_ptr<GainModel> SumOf(const GainModel& older, const GainModel& newer) {
  const auto sum = std::make_shared<GainModel>(older);
  sum->Save = newer.Save;
  for (const auto& [what, amount] : newer.What) {
    if (what.starts_with(GainModel::Race)) continue;  // only old gains are added up, and the races of that time are over
    int& total = sum->What[what];
    // A sum that grows too large stays at the limit: 2147483600 + 100 gives 2147483647.
    if (__builtin_add_overflow(total, amount, &total)) total = INT32_MAX;
  }
  return sum;
}

}  // namespace

bool Journal::Has(const std::string& name) const {
  return std::ranges::count(heard, name) || std::ranges::any_of(unheard, [&](const auto& gain) { return gain && gain->Name == name; });
}

void Journal::Add(const std::string& name, Amounts what, int64_t lastSave) {
  const auto gain = std::make_shared<GainModel>();
  gain->Name = name;
  gain->What = std::move(what);
  gain->Save = lastSave + 1;
  auto& all = unheard.Edit();
  std::erase(all, nullptr);
  all.push_back(gain);
  while (all.size() > Told && all[0]->Save <= lastSave) {
    heard.push_back(all[0]->Name);
    all.erase(all.begin());
  }
  while (all.size() > Kept) {
    // The first pass puts an empty sum in front, named after the oldest gain, and merges that gain
    // into it. This leaves the length unchanged; the next pass shortens it.
    if (!all[0]->Name.starts_with(SumName)) {
      all.insert(all.begin(), std::make_shared<GainModel>());
      all[0]->Name = std::string(SumName) + all[1]->Name;
    }
    heard.push_back(all[1]->Name);
    all[0] = SumOf(*all[0], *all[1]);
    all.erase(all.begin() + 1);
  }
  auto& names = heard.Edit();
  while (names.size() > Kept) {
    // Looks for the oldest name in the older half that isn't for life. If there is none, the very
    // first goes, so that the loop comes to an end.
    const auto half = names.begin() + Kept / 2, oldest = std::find_if_not(names.begin(), half, IsForLife);
    names.erase(oldest == half ? names.begin() : oldest);
  }
}

Gains Journal::After(int64_t save) const {
  Gains later;
  for (const auto& gain : unheard)
    if (gain && gain->Save > save) later.push_back(gain);
  return later;
}

Gains Journal::MissingFrom(const Gains& gains) const {
  Gains missing;
  for (const auto& gain : gains)
    if (gain && !Has(gain->Name)) missing.push_back(gain);
  return missing;
}

}  // namespace ludo
