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

// The groups that a client belongs to, by names that no others have, the narrowest first: perhaps a device, then its address, then the
// network around that. Whoever has one address can often have many, and of IPv6 all that a small provider has.
using ClientGroups = std::vector<std::string>;

// An IPv4 address and its /24, or the /64 and the /32 of an IPv6 address. None for what is no address.
ClientGroups GroupsOfAddress(std::string_view address);

// Who has how much of something that all clients share. Where it runs out, the largest group gives, in there its largest part, and so on,
// however little each member has.
class SharesByGroup {
 public:
  // What a member has now; 0 ends it. The lowest number is the oldest member.
  void Set(const ClientGroups& groups, uint64_t member, size_t amount) { Set(all, groups, member, amount); }
  // Who has to go so that a newcomer can have something. None while no other group has more than the newcomer's would: then it is full.
  std::optional<uint64_t> NextToGo(const ClientGroups& newcomer) const;

 private:
  struct Group {
    size_t amount = 0;
    std::map<std::string, Group> parts;
    std::set<std::pair<size_t, std::string>> bySize;  // of the parts
    std::map<uint64_t, size_t> members;               // in the narrowest
  };
  static void Set(Group& group, std::span<const std::string> parts, uint64_t member, size_t amount);

  Group all;
};

}  // namespace ludo
