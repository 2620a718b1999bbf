#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

namespace ludo {

// Remembers which players have waited together for a match that never began. For some minutes, a new search doesn't bring them together
// again.
class VainSearches {
 public:
  // Notes that a user has waited in vain in the room of a stranger from this address.
  void Note(const std::string& userId, const std::string& origin, int64_t now);
  bool Contain(const std::string& userId, const std::string& origin) const { return ends.contains({userId, origin}); }
  // Whether the user has waited in vain so often that the next search should open a room of its own, which others can find.
  bool WereMany(const std::string& userId) const;
  void Forget(int64_t now);

 private:
  using Search = std::pair<std::string, std::string>;  // the user and the stranger's origin
  std::map<Search, int64_t> ends;
  std::deque<std::pair<int64_t, Search>> byAge;  // the searches with their ends, the oldest first
};

}  // namespace ludo
