/*
 * Judges the network by the system's list of interfaces and stores the result in `Device`, again
 * and again through the engine's timer.
 */
#include "platform/device/system_network.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <algorithm>
#include <string_view>

#include "platform/loop/engine.h"

namespace ludo {
namespace {

bool LeadsOutside(const ifaddrs& interface) {
  // An interface may have no address at all. The mask demands that it is running and is not the
  // loopback.
  if (!interface.ifa_addr || (interface.ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) != IFF_RUNNING) return false;
  if (interface.ifa_addr->sa_family != AF_INET6) return interface.ifa_addr->sa_family == AF_INET;
  // Link-local IPv6 addresses reach only the neighbouring machines, and an interface can have one
  // without any way out.
  return !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(interface.ifa_addr)->sin6_addr);
}

bool IsMobileData(std::string_view name) { return name.starts_with("ww") || name.starts_with("rmnet") || name.starts_with("pdp_ip"); }

}  // namespace

Reachability SystemNetwork::Ask() {
  ifaddrs* interfaces = nullptr;
  // When the system gives no answer, assumes that there is a network. The first request will show whether that is true.
  if (getifaddrs(&interfaces) != 0) return Reachability::ReachableViaLocalAreaNetwork;
  Reachability best = Reachability::NotReachable;
  for (const ifaddrs* one = interfaces; one; one = one->ifa_next)
    if (LeadsOutside(*one))
      best = std::max(
          best, IsMobileData(one->ifa_name) ? Reachability::ReachableViaCarrierDataNetwork : Reachability::ReachableViaLocalAreaNetwork);
  freeifaddrs(interfaces);
  return best;
}

void SystemNetwork::Follow() {
  Device::SetNetwork(Ask());
  // Each run orders the next, so one call is enough to start it.
  Engine::Get().CallAfter(2, Follow);
}

}  // namespace ludo
