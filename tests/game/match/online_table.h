#pragma once

#include "match_stage.h"
#include "platform/loop/app_life.h"
#include "support/step_watch.h"

namespace ludo {

// Several devices, each with a `WholeMatch`, and the rooms service between them. They share one clock and take turns frame by frame. Such a
// device needs little time, because it has no start-up, backend or lobby. Tests that need those use `GameStage` and `OtherDevice`.
class OnlineTable {
 public:
  struct Device {
    AppLife life;
    std::unique_ptr<WholeMatch> match;
    std::string user;
    StepWatch steps;

    // Runs `action` on this device, with its singletons and input.
    void Do(const std::function<void(WholeMatch& match)>& action) {
      life.Run([&] { action(*match); });
    }
    // The same for a function that returns something.
    template <class Question>
    auto Ask(Question question) {
      decltype(question(*match)) answer{};
      life.Run([&] { answer = question(*match); });
      return answer;
    }
    ~Device() {
      life.Run([this] { match.reset(); });
    }
  };
  explicit OnlineTable(WholeMatchOptions options);

  // Starts the app of another player, who goes straight into a match.
  Device& Enter(const std::string& user, const std::function<void(WholeMatchOptions&)>& change = {});
  // Ends a player's app as if it was killed.
  void Kill(std::string user);

  // Fails the test when two devices play for one seat.
  void Frames(int count);
  void Wait(double seconds) { Frames(static_cast<int>(seconds * 60)); }
  // Runs until `condition` holds on every device; fails the test after `limit` seconds.
  using Condition = std::function<bool(WholeMatch& match)>;
  bool WaitUntil(const Condition& condition, double limit, std::string_view what);

  // Waits for a moment in which all devices show the same match; there must be one between any two moves.
  bool WaitUntilSame(double limit = 20);

  std::shared_ptr<LocalRooms> rooms = LocalRooms::Start({"local"});
  std::vector<std::unique_ptr<Device>> devices;
  WholeMatchOptions options;  // for all players who enter

 private:
  void ShareTime();
  std::string Difference();
};

// Conditions for `WaitUntil`.
bool IsStarted(WholeMatch& match);
// True when this player's match is over, even if others still play.
bool IsOver(WholeMatch& match);

}  // namespace ludo
