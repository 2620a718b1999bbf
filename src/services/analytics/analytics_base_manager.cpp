/*
 * Adds memory use and frame rate to an event's parameters. `SendEvent` here only returns the
 * merged list; a derived back-end calls it and sends the result on.
 */
#include "services/analytics/analytics_base_manager.h"

#include <cmath>

#include "core/localisation/format_text.h"
#include "platform/base/log.h"
#include "platform/device/device.h"
#include "platform/loop/time.h"

namespace ludo {

AnalyticsParameters AnalyticsBaseManager::SendEvent(std::string_view, const AnalyticsParameters& parameters) {
  return InitBaseParamsAndMerge(parameters);
}

AnalyticsParameters AnalyticsBaseManager::InitBaseParamsAndMerge(const AnalyticsParameters& secondParrams) const {
  if (!userMainProperties) return secondParrams;
  try {
    // Whole megabytes, rounded down: 2047 kilobytes give "1".
    const auto megabytes = [](int64_t kilobytes) { return std::to_string(kilobytes / 1024); };
    const double frame = Time::UnscaledDelta();
    AnalyticsParameters all{
        {RAM, FormatText("{0}_{1}_{2}_{3}", {megabytes(Device::ReservedMemoryKb()), megabytes(Device::ProcessMemoryKb()),
                                             megabytes(Device::AvailableMemoryKb()), megabytes(Device::TotalMemoryKb())})},
        {FPS, std::to_string(frame > 0 ? std::lrint(1 / frame) : 0)}};
    all.insert(all.end(), secondParrams.begin(), secondParrams.end());
    return all;
  } catch (const std::exception& error) {
    Log::Info(std::string("=====Analytycs catched expetion ") + error.what());
    return {};
  }
}

}  // namespace ludo
