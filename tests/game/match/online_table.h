#pragma once

#include "match_stage.h"
#include "platform/loop/app_life.h"

namespace ludo {

// Several devices, each with the whole app, and the rooms service between them. They share one clock and take turns frame by frame.
class OnlineTable {
 public:
  struct Device {
    AppLife life;
    std::unique_ptr<WholeMatch> match;
    std::string user;
    ~Device() {
      life.Run([this] { match.reset(); });
    }
  };
  explicit OnlineTable(WholeMatchOptions options);

  // Starts the app of another player, who goes straight into a match.
  Device& Enter(const std::string& user, const std::function<void(WholeMatchOptions&)>& change = {});
  // Ends a player's app as if it was killed.
  void Kill(const std::string& user);

  void Frames(int count);
  void Wait(double seconds) { Frames(static_cast<int>(seconds * 60)); }
  // Runs until `condition` holds on every device; fails the test after `limit` seconds.
  using Condition = std::function<bool(WholeMatch& match)>;
  bool WaitUntil(const Condition& condition, double limit, std::string_view what);
  // Asks one device.
  template <class T>
  T On(Device& device, const std::function<T(WholeMatch& match)>& question) {
    T answer{};
    device.life.Run([&] { answer = question(*device.match); });
    return answer;
  }
  void At(Device& device, const std::function<void(WholeMatch& match)>& action) {
    device.life.Run([&] { action(*device.match); });
  }

  // Waits for a moment in which all devices show the same match; there must be one between any two moves.
  bool WaitUntilSame(double limit = 20);

  std::shared_ptr<LocalRooms> rooms = LocalRooms::Start({"local"});
  std::vector<std::unique_ptr<Device>> devices;
  WholeMatchOptions options;  // of every player who enters

 private:
  void ShareTime();
  std::string Difference();
};

}  // namespace ludo
