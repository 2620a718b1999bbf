#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ludo {

// The groups to which a client belongs, from the smallest to the largest, by unique names: for example its device, its address and the
// network around that. Limits count whole networks, because one person can often use many addresses, and with IPv6 all those of a small
// provider.
using ClientGroups = std::vector<std::string>;

// An IPv4 address and its /24, or the /64 and the /32 of an IPv6 address. None when the text is no address.
ClientGroups GroupsOfAddress(std::string_view address);

// Counts how much each client has of something that all clients share. When nothing is left, the largest group has to give something up:
// inside it the largest subgroup, and so on, however little each of its members has.
class SharesByGroup {
 public:
  // Sets how much a member has now; 0 removes the member. The oldest member has the lowest number.
  void Set(const ClientGroups& groups, uint64_t member, size_t amount) { Set(all, groups, member, amount); }
  // The member that has to make room for a newcomer. None when the newcomer's group would then have as much as the largest one: the
  // newcomer gets nothing.
  std::optional<uint64_t> NextToGo(const ClientGroups& newcomer) const;

 private:
  struct Group {
    size_t amount = 0;
    std::map<std::string, Group> parts;
    std::set<std::pair<size_t, std::string>> bySize;  // of the parts
    std::map<uint64_t, size_t> members;               // only in the smallest groups
  };
  static void Set(Group& group, std::span<const std::string> parts, uint64_t member, size_t amount);

  Group all;
};

}  // namespace ludo
