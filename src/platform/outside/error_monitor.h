#pragma once

#include <exception>
#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "platform/outside/outside.h"

namespace ludo {

// The outside service that collects errors together with who met them and under which circumstances.
class ErrorMonitor {
 public:
  struct User {
    std::string id, name;
    friend bool operator==(const User&, const User&) = default;
  };

  virtual ~ErrorMonitor() = default;
  // Who the next reports are about.
  virtual User GetUser() = 0;
  virtual void SetUser(const User& user) = 0;
  // Goes along with all further reports; a new value takes the place of the old one.
  virtual void SetMetadata(std::string_view section, std::string_view key, const Scalar& value) = 0;
  virtual void Notify(const std::exception& error) = 0;

  static std::shared_ptr<ErrorMonitor> StandIn();
};

// Writes reports to the log and remembers the last ones.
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

// Writes errors to the log and remembers the last messages.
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
