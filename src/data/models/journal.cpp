#include "data/models/journal.h"

#include <algorithm>

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GainModel, Record) { return {FIELD(Name, "name"), FIELD(What, "what").AtMost(100)}; }

bool Journal::Has(const std::string& name) const {
  return std::ranges::count(heard, name) || std::ranges::any_of(unheard, [&](const auto& gain) { return gain && gain->Name == name; });
}

void Journal::Add(const std::string& name, Amounts what) {
  constexpr size_t mostUnheard = 900, mostHeard = 1000;  // the backend refuses longer lists
  const auto gain = std::make_shared<GainModel>();
  gain->Name = name;
  gain->What = std::move(what);
  unheard.push_back(gain);
  if (unheard.size() <= mostUnheard) return;
  heard.push_back(unheard[0]->Name);
  unheard.Edit().erase(unheard.begin());
  if (heard.size() > mostHeard) heard.Edit().erase(heard.begin());
}

void Journal::MarkHeard(const Gains& gains) {
  constexpr size_t namesKept = 200;
  const Journal known{gains};
  std::vector<std::string>& names = heard.Edit();
  std::erase_if(unheard.Edit(), [&](const auto& gain) {
    const bool isHeard = gain && known.Has(gain->Name);
    if (isHeard) names.push_back(gain->Name);
    return isHeard || !gain;
  });
  if (names.size() > namesKept) names.erase(names.begin(), names.end() - namesKept);
}

Gains Journal::MissingFrom(const Gains& gains) const {
  Gains missing;
  for (const auto& gain : gains)
    if (gain && !Has(gain->Name)) missing.push_back(gain);
  return missing;
}

bool Journal::LacksNamesOf(const Journal& other) const {
  return !MissingFrom(other.unheard).empty() || !std::ranges::all_of(other.heard, [this](const auto& name) { return Has(name); });
}

}  // namespace ludo
