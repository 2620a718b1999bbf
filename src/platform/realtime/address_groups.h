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
// network around that. The network counts because a stranger with one address can often use many of its neighbours, and with IPv6 all of a
// small provider.
using ClientGroups = std::vector<std::string>;

// An IPv4 address and its /24, or the /64 and the /32 of an IPv6 address. None when the text is no address.
ClientGroups GroupsOfAddress(std::string_view address);

// Counts how much each client has of something that all share, for example connections. When it runs out, the largest network loses some,
// in there the largest address, and so on, however little each client has. An example with 100 connections, which are all taken:
// - Network A has 70: 50 at address A1, and 20 at address A2. Network B has 30.
// - A new client comes from network B. The oldest connection of A1 has to go.
// - Once both networks have 50, network A loses no more to network B. A client from network C still gets in.
class SharesByGroup {
 public:
  // `amount` is what the member has now, and 0 ends it. The oldest member has the lowest number.
  void Set(const ClientGroups& groups, uint64_t member, size_t amount) { Set(all, groups, member, amount); }
  // The member that has to go so that a new client can have something. None when no other group has more than the client's own would then
  // have: the client has to be refused.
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
