#pragma once

#include <exception>
#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "platform/outside/outside.h"

namespace ludo {

// The outside service that collects errors, together with the player who met them and further details.
class ErrorMonitor {
 public:
  struct User {
    std::string id, name;
    friend bool operator==(const User&, const User&) = default;
  };

  virtual ~ErrorMonitor() = default;
  // The player to whom the next reports belong.
  virtual User GetUser() = 0;
  virtual void SetUser(const User& user) = 0;
  // Adds a value to all further reports. A new value replaces the old one.
  virtual void SetMetadata(std::string_view section, std::string_view key, const Scalar& value) = 0;
  virtual void Notify(const std::exception& error) = 0;

  static std::shared_ptr<ErrorMonitor> StandIn();
};

// The stand-in for the service: writes reports to the log, and remembers the last ones.
class LocalErrorMonitor : public ErrorMonitor {
 public:
  using Metadata = OrderedMap<std::string, OrderedMap<std::string, Scalar>>;
  struct Report {
    std::string message;
    User user;
    Metadata metadata;
  };
  static constexpr size_t Remembered = 100;

  User user;
  Metadata metadata;
  std::vector<Report> reports;

  User GetUser() override { return user; }
  void SetUser(const User& newUser) override { user = newUser; }
  void SetMetadata(std::string_view section, std::string_view key, const Scalar& value) override { metadata[section][key] = value; }
  void Notify(const std::exception& error) override;
};

// The outside service that collects crashes, and errors that did not end in one.
class CrashLog {
 public:
  virtual ~CrashLog() = default;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
  virtual void LogException(const std::exception& error) = 0;

  static std::shared_ptr<CrashLog> StandIn();
};

// The stand-in for the service: writes errors to the log, and remembers the last messages.
class LocalCrashLog : public CrashLog {
 public:
  std::string userId;
  OrderedMap<std::string, std::string> customKeys;
  std::vector<std::string> exceptions;

  void SetUserId(const std::string& id) override { userId = id; }
  void SetCustomKey(const std::string& key, const std::string& value) override { customKeys[key] = value; }
  void LogException(const std::exception& error) override;
};

}  // namespace ludo
