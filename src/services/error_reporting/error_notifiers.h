#pragma once

#include <exception>
#include <optional>

#include "platform/base/ordered_map.h"
#include "platform/base/scalar.h"
#include "services/analytics/user_main_properties.h"

namespace ludo {

// One outside service that errors are reported to. `ErrorReportingService` has one for each that is switched on.
class IErrorNotifier {
 public:
  using Properties = OrderedMap<std::string, Scalar>;

  virtual ~IErrorNotifier() = default;
  virtual void InitUser(const UserMainProperties& userProperties) = 0;
  virtual void Init() = 0;
  virtual void Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties, const Properties& userProps,
                      const Properties& customProperties) = 0;
};

// Reports an error with who met it and under which circumstances.
class ErrorMonitorService : public IErrorNotifier {
 public:
  void InitUser(const UserMainProperties& userProperties) override;
  // The outside service starts by itself.
  void Init() override {}
  void Notify(const std::exception& error, const std::optional<UserMainProperties>& userProperties, const Properties& userProps,
              const Properties& customProperties) override;

 private:
  static void AddMetadata(std::string_view section, const Properties& addingMetadata);
};

// Logs an error beside the crashes, as one that did not end in a crash.
class CrashLogService : public IErrorNotifier {
 public:
  void InitUser(const UserMainProperties& properties) override { userProperties = properties; }
  void Init() override;
  void Notify(const std::exception& error, const std::optional<UserMainProperties>&, const Properties&, const Properties&) override;

 private:
  UserMainProperties userProperties;
};

}  // namespace ludo
