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

// The groups that a client belongs to, the narrowest first: for example the user, the address, and the network around the address. Each
// group has a unique name. The network counts because an attacker with one address can often use many neighbouring ones as well.
using ClientGroups = std::vector<std::string>;

// Returns an IPv4 address and its /24, or the /64 and the /32 of an IPv6 address. Empty when the text is no address.
ClientGroups GroupsOfAddress(std::string_view address);

// Counts how much each client has of a resource that all clients share, for example connections. When the resource runs out, the network
// that has the most loses some, and in this network the address that has the most. An attacker with many small clients therefore gains
// nothing. An example with 100 connections, which are all taken:
// - Network A has 70: 50 at address A1, and 20 at address A2. Network B has 30.
// - A new client comes from network B. The oldest connection of A1 has to go.
// - Once both networks have 50, network A loses no more to network B. A client from network C still gets in.
class SharesByGroup {
 public:
  // Sets how much a member, for example one connection, has now; 0 removes the member. An older member must have a lower number.
  void Set(const ClientGroups& groups, uint64_t member, size_t amount) { Set(all, groups, member, amount); }
  // The member that has to go so that a new client gets something. None when the client's own group would then have as much as the largest
  // one. In this case, the client has to be refused.
  std::optional<uint64_t> NextToGo(const ClientGroups& newcomer) const;

 private:
  struct Group {
    size_t amount = 0;
    std::map<std::string, Group> parts;
    std::set<std::pair<size_t, std::string>> bySize;  // the parts, ordered by their amounts
    std::map<uint64_t, size_t> members;               // only in the smallest groups
  };
  static void Set(Group& group, std::span<const std::string> parts, uint64_t member, size_t amount);

  Group all;
};

}  // namespace ludo
