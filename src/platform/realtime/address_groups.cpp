/*
 * Turns an address into the names of its groups, and keeps a tree of totals that decides who gives
 * way when something shared runs out. `Set` walks from the broadest group to the narrowest and
 * carries each change back up, so that the totals above stay right. `NextToGo` then follows the
 * largest part at each level. Both read the group list from its back.
 */
#include "platform/realtime/address_groups.h"

#include <arpa/inet.h>

#include <algorithm>
#include <array>

namespace ludo {

ClientGroups GroupsOfAddress(std::string_view address) {
  std::string text(address.substr(0, address.find('%')));
  if (text.starts_with("::ffff:") && text.find('.') != text.npos) text.erase(0, 7);  // an IPv4 address, as a socket for both kinds shows it
  const auto network = [&](auto bytes, int family, size_t kept) {
    std::fill(bytes.begin() + static_cast<std::ptrdiff_t>(kept), bytes.end(), uint8_t{0});
    char name[INET6_ADDRSTRLEN];
    return std::string(inet_ntop(family, bytes.data(), name, sizeof name)) + '/' + std::to_string(kept * 8);
  };
  if (std::array<uint8_t, 4> bytes; inet_pton(AF_INET, text.c_str(), bytes.data()) == 1) return {text, network(bytes, AF_INET, 3)};
  if (std::array<uint8_t, 16> bytes; inet_pton(AF_INET6, text.c_str(), bytes.data()) == 1)
    return {network(bytes, AF_INET6, 8), network(bytes, AF_INET6, 4)};
  return {};
}

void SharesByGroup::Set(Group& group, std::span<const std::string> parts, uint64_t member, size_t amount) {
  if (parts.empty()) {
    size_t& own = group.members[member];
    // If the amount falls from 5 to 3, the unsigned difference wraps around, but the sum still
    // comes out 2 lower.
    group.amount += amount - own;
    own = amount;
    if (amount == 0) group.members.erase(member);
    return;
  }
  const std::string& name = parts.back();
  Group& part = group.parts[name];
  const size_t before = part.amount;
  Set(part, parts.first(parts.size() - 1), member, amount);
  if (part.amount == before) return;
  group.amount += part.amount - before;
  // The amount is part of the key, so the entry has to be replaced, not changed.
  group.bySize.erase({before, name});
  if (part.amount > 0)
    group.bySize.emplace(part.amount, name);
  else
    group.parts.erase(name);
}

std::optional<uint64_t> SharesByGroup::NextToGo(const ClientGroups& newcomer) const {
  const Group* group = &all;
  bool isAmongTheirOwn = true;
  for (size_t depth = 1; !group->bySize.empty(); depth++) {
    const std::string& largest = group->bySize.rbegin()->second;
    if (isAmongTheirOwn) {
      const std::string own = depth <= newcomer.size() ? newcomer[newcomer.size() - depth] : "";
      const auto found = group->parts.find(own);
      isAmongTheirOwn = own == largest;
      // Compared where the two paths part: with 50 against 49, the newcomer would make it 50 each,
      // so nobody goes.
      if (!isAmongTheirOwn && group->bySize.rbegin()->first <= 1 + (found == group->parts.end() ? 0 : found->second.amount)) return {};
    }
    group = &group->parts.at(largest);
  }
  if (group == &all || group->members.empty()) return {};
  return group->members.begin()->first;
}

}  // namespace ludo
