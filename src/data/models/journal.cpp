#include "data/models/journal.h"

#include <algorithm>

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(GainModel, Record) { return {FIELD(Name, "name"), FIELD(What, "what").AtMost(100)}; }

bool Journal::Has(const std::string& name) const {
  return std::ranges::count(heard, name) || std::ranges::any_of(unheard, [&](const auto& gain) { return gain && gain->Name == name; });
}

template <class List>
static void Trim(List& list) {
  auto& all = list.Edit();
  if (all.size() > Journal::Kept) all.erase(all.begin(), all.end() - Journal::Kept);
}

void Journal::Add(const std::string& name, Amounts what) {
  const auto gain = std::make_shared<GainModel>();
  gain->Name = name;
  gain->What = std::move(what);
  unheard.push_back(gain);
  Trim(unheard);
}

void Journal::MarkHeard(const Gains& gains) {
  const Journal known{gains};
  std::erase_if(unheard.Edit(), [&](const auto& gain) {
    const bool isHeard = gain && known.Has(gain->Name);
    if (isHeard) heard.push_back(gain->Name);
    return isHeard || !gain;
  });
  Trim(heard);
}

Gains Journal::MissingFrom(const Gains& gains) const {
  Gains missing;
  for (const auto& gain : gains)
    if (gain && !Has(gain->Name)) missing.push_back(gain);
  return missing;
}

}  // namespace ludo
