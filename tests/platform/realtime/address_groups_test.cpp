/*
 * Checks how an address is turned into groups of networks, and who has to give way when a newcomer
 * needs room. Shares are set per client groups and number, and the choice falls on the largest
 * group.
 */
#include "platform/realtime/address_groups.h"

#include <gtest/gtest.h>

namespace ludo {
namespace {

TEST(AddressGroupsTest, AnAddressCountsWithItsNetworks) {
  EXPECT_EQ(GroupsOfAddress("203.0.113.7"), (ClientGroups{"203.0.113.7", "203.0.113.0/24"}));
  // An IPv4 address written in IPv6 form must not count as a second client.
  EXPECT_EQ(GroupsOfAddress("::ffff:203.0.113.7"), GroupsOfAddress("203.0.113.7"));
  EXPECT_EQ(GroupsOfAddress("2001:db8:1:2:3:4:5:6"), (ClientGroups{"2001:db8:1:2::/64", "2001:db8::/32"}));
  for (const char* text : {"", "localhost", "1.2.3", "1.2.3.4.5"}) EXPECT_EQ(GroupsOfAddress(text), ClientGroups()) << text;
}

TEST(AddressGroupsTest, TheLargestGroupGivesHoweverLittleEachMemberHas) {
  SharesByGroup shares;
  const ClientGroups ann{"a", "1.1.1.1", "1.1.1.0/24"}, ben{"b", "2.2.2.2", "2.2.2.0/24"};
  shares.Set(ann, 1, 1);
  EXPECT_EQ(shares.NextToGo(ben), std::nullopt) << "nobody goes for somebody like them";
  const auto stranger = [](uint64_t n) { return ClientGroups{std::to_string(n), "9.9.9." + std::to_string(n), "9.9.9.0/24"}; };
  for (uint64_t n = 10; n < 20; n++) shares.Set(stranger(n), n, 1);
  shares.Set(stranger(15), 20, 1);
  EXPECT_EQ(shares.NextToGo(ben), 15U) << "the oldest of the largest address there";
  EXPECT_EQ(shares.NextToGo(stranger(11)), std::nullopt) << "an address has as little as one may";
  shares.Set(stranger(15), 15, 0);
  shares.Set(stranger(17), 17, 5);
  EXPECT_EQ(shares.NextToGo(stranger(11)), 17U);
  // Number 20 was entered under stranger 15 and has to be cleared under the same groups.
  for (uint64_t n = 10; n <= 20; n++) shares.Set(stranger(n == 20 ? 15 : n), n, 0);
  EXPECT_EQ(shares.NextToGo(ben), std::nullopt);
}

}  // namespace
}  // namespace ludo
