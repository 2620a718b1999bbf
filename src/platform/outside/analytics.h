#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/outside/outside.h"

namespace ludo {

// The outside service that collects what happens in the game.
class Analytics {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  virtual ~Analytics() = default;
  // Switches the collecting of events on or off. It is off at first. While it is off, events are dropped.
  virtual void SetCollecting(bool on) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  virtual void LogEvent(const std::string& name, const Parameters& parameters) = 0;

  static std::shared_ptr<Analytics> StandIn();
};

// The stand-in for the service: writes events to the log, and remembers the last ones.
class LocalAnalytics : public Analytics {
 public:
  struct Event {
    std::string name;
    Parameters parameters;
    // The value of a parameter; empty when there is none.
    std::string operator[](std::string_view parameter) const;
  };
  static constexpr size_t Remembered = 1000;

  bool isCollecting = false;
  std::string userId;
  OrderedMap<std::string, std::string> userProperties;
  std::vector<Event> events;

  void SetCollecting(bool on) override { isCollecting = on; }
  void SetUserId(const std::string& id) override { userId = id; }
  void SetUserProperty(const std::string& name, const std::string& value) override { userProperties[name] = value; }
  void LogEvent(const std::string& name, const Parameters& parameters) override;
};

}  // namespace ludo
