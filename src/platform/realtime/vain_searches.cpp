/*
 * Keeps each search twice: the sorted map answers questions about a user, and the queue lets
 * `Forget` stop at the first entry that hasn't ended.
 */
#include "platform/realtime/vain_searches.h"

namespace ludo {

static constexpr int64_t rememberedMicros = 300'000'000;

void VainSearches::Note(const std::string& userId, const std::string& origin, int64_t now) {
  const Search search(userId, origin);
  ends[search] = now + rememberedMicros;
  byAge.emplace_back(now + rememberedMicros, search);
}

bool VainSearches::WereMany(const std::string& userId) const {
  constexpr int many = 3;
  int count = 0;
  // The empty origin sorts before all others, so this starts at the user's first entry.
  for (auto search = ends.lower_bound({userId, ""}); search != ends.end() && search->first.first == userId; search++)
    if (++count == many) return true;
  return false;
}

void VainSearches::Forget(int64_t now) {
  // A repeated search has a later end in the map, so its older queue entry leaves it there.
  for (; !byAge.empty() && byAge.front().first <= now; byAge.pop_front())
    if (const auto search = ends.find(byAge.front().second); search != ends.end() && search->second <= now) ends.erase(search);
}

}  // namespace ludo
