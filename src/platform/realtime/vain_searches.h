#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

namespace ludo {

// Remembers which player has waited in vain with which other one, so that a new search doesn't bring them together for some minutes.
class VainSearches {
 public:
  // Of a user, with a stranger who comes from there.
  void Note(const std::string& userId, const std::string& origin, int64_t now);
  bool Contain(const std::string& userId, const std::string& origin) const { return ends.contains({userId, origin}); }
  // From so many on, a player makes a room of their own, which others can find.
  bool WereMany(const std::string& userId) const;
  void Forget(int64_t now);

 private:
  using Search = std::pair<std::string, std::string>;  // the user and the stranger's origin
  std::map<Search, int64_t> ends;
  std::deque<std::pair<int64_t, Search>> byAge;  // the same, the oldest first
};

}  // namespace ludo
