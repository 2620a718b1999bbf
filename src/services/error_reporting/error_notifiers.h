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

// Reports an error together with the player who met it and the circumstances.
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

// Reports an error to the crash service, as one that the app has survived.
class CrashLogService : public IErrorNotifier {
 public:
  void InitUser(const UserMainProperties& properties) override { userProperties = properties; }
  void Init() override;
  void Notify(const std::exception& error, const std::optional<UserMainProperties>&, const Properties&, const Properties&) override;

 private:
  UserMainProperties userProperties;
};

}  // namespace ludo
